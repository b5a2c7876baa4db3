/*
 * Adds up the hero's hits, losses and abilities as events report them.
 */
#include "battle/GamePlayStats.h"

#include "battle/damage/DamageInstance.h"
#include "data/SceneData.h"

namespace Korvath::Model::Agents::Utils {

void GamePlayStats::OnReceivedDamage(const Damage::DamageInstance& instance) {
    // System damage counts neither as a hit nor as lost hit points.
    if (instance.damageType == Damage::DamageType::System) return;
    ++beenDamagedCount;
    totalHpLost += instance.value;
}

void GamePlayStats::OnAttack(const Damage::DamageInstance& instance) {
    totalDamage += instance.value;
    ++attacksCount;
    // The flag adds 1 or 0.
    critCount += instance.isCrit;
}

void GamePlayStats::OnLevelStart(const SceneData& sceneData) {
    // Appends, so what is already recorded stays in front.
    abilities.insert(abilities.end(), sceneData.abilities.begin(), sceneData.abilities.end());
}

void GamePlayStats::OnAbilityAdded(Abilities::AbilityType ability, bool isLevelRunning) {
    // Abilities gained while no level runs are left out here; OnLevelStart takes its own from the
    // scene data.
    if (isLevelRunning) abilities.push_back(ability);
}

}  // namespace Korvath::Model::Agents::Utils
