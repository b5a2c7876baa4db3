#pragma once

#include "battle/damage/DamageInstance.h"

namespace Korvath::Model {
struct SceneData;
}

namespace Korvath::Model::Damage {

// The one road of every hit, whoever deals it.
class DamageController {
public:
    using Creature = Drund::Agents::Creature;
    using Hero = Drund::Agents::Hero;

    static void CreatureDamage(DamageInstance instance, bool canHeadstrike, const DamageModifiers* dm = nullptr);

    // The same, but if it is the hero's hit, his OnHit listeners first say what is special about it.
    static void DamageAfterOnHit(const DamageInstance& instance, bool canHeadstrike);

    static bool CheckCrit(float chance);
    static float ApplyHeroBonuses(const Hero& hero, const DamageInstance& instance, const DamageModifiers* dm);
    static bool CheckHeadstrike(const Creature* target, float chance);
    static void ApplyHeadstrike(Creature& target, Hero& hero);
    static float ApplyPetBonuses(const DamageInstance& instance);
    static float ApplyMonsterBonuses(float baseDamage, const Drund::Agents::AiCreature& source);
    static bool CheckDodge(float chance, DamageType damageType);
    static float ApplyDefences(float baseDamage, DamageType damageType, const Hero& hero, const Creature* source);
    // What the run tells the server.
    static void UpdateBattlePassDamage(const Creature& creature, float damage, SceneData& sceneData);
    static void UpdateBattlePassKills(const Creature& creature, SceneData& sceneData);
};

}  // namespace Korvath::Model::Damage
