/*
 * Collects running totals of one hero's fight. Each event method adds to its own counters and
 * nothing here resets them, so a fresh count needs a fresh object. The fields are open to read at
 * any time.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "data/EnumsNames.h"

namespace Korvath::Model {
struct SceneData;
}
namespace Korvath::Model::Damage {
struct DamageInstance;
}

namespace Korvath::Model::Agents::Utils {

// What the hero did and suffered in this stage.
struct GamePlayStats {
    void OnReceivedDamage(const Damage::DamageInstance& instance);
    void OnAttack(const Damage::DamageInstance& instance);
    void OnHeadshot() { ++headShotCount; }
    // Sums the deltas as given; a negative one would lower the total.
    void OnHeal(int32_t delta) { totalHeal += delta; }
    void OnRevival() { ++revivalsCount; }
    void OnLevelStart(const SceneData& sceneData);
    void OnAbilityAdded(Abilities::AbilityType ability, bool isLevelRunning);

    int32_t totalHpLost = 0;
    int32_t totalHeal = 0;
    int32_t beenDamagedCount = 0;
    int32_t totalDamage = 0;
    int32_t attacksCount = 0;
    int32_t critCount = 0;
    int32_t headShotCount = 0;
    // In order of arrival; an ability gained twice is listed twice.
    std::vector<Abilities::AbilityType> abilities;
    int32_t revivalsCount = 0;
};

}  // namespace Korvath::Model::Agents::Utils
