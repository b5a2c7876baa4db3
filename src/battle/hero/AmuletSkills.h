/*
 * Attacks that unfold over time: Execute begins one and Update carries it on, so what is still due
 * stays in fields between the calls. Each of the four skills pairs a count of pieces left with the
 * time of the next, and draws on the shared base for hits, damage zones and places. Parameters,
 * prefab names and effects describe the attack in general; the counters and timers after them
 * describe the one under way.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battle/CustomParams.h"
#include "battle/DVector3.h"
#include "battle/damage/DamageElement.h"
#include "battle/hero/ActiveSkill.h"
#include "common/ObjectPool.h"
#include "runtime/base/Vectors.h"

namespace Drund::Agents {
class Creature;
}
namespace Korvath::Game {
class GameContext;
}
namespace Korvath::Game::Behaviours::Obstacles {
class DelayedDamageZone;
}
namespace Korvath::Model::Agents::Missiles {
class EffectPlacer;
}
namespace Korvath::Model::Effects {
class TemporalEffect;
}

namespace Korvath::Model::Skills::Heroic::Active {

// What the four amulets' attacks share.
class AmuletSkill : public ActiveSkill {
public:
    using Creature = Drund::Agents::Creature;
    using DVector3 = ::Engine::Physics::DVector3;
    using Vector3 = Runtime::Vector3;

    // The derived skills declare a table of the same name, which hides this one: within them plain
    // PARAMS means their own, and the shared fields need AmuletSkill::PARAMS.
    static const CustomParams<AmuletSkill> PARAMS;

    AmuletSkill(const ActiveSkillDef& def, Hero& owner);

protected:
    using Effect = std::shared_ptr<Effects::TemporalEffect>;
    static constexpr int32_t BORDER = 2;  // tiles, kept clear

    void Hit(Creature& target, Damage::DamageElement element) const;
    // A zone of the hero's; null when its template is missing.
    Game::Behaviours::Obstacles::DelayedDamageZone* DropZone(const std::string& name, const DVector3& place) const;
    // Static, so it works from its arguments and cannot read the skill's context or radius.
    static DVector3 Near(const DVector3& place, float distance);
    DVector3 RandomTile(const DVector3& otherwise) const;  // for a stage without any

    // A reference, bound once in the constructor, so the context has to outlive the skill.
    Game::GameContext& context;
    float radius = 0;
};

// Freezes whom it explodes under, and lets shards fall.
class FrozenSealSkill : public AmuletSkill {
public:
    static const CustomParams<FrozenSealSkill> PARAMS;
    static constexpr float SEAL_DURATION = 3.5f;

    FrozenSealSkill(const ActiveSkillDef& def, Hero& owner);
    void Update(float dTime) override;
    void Execute() override;

private:
    void DealDamage();
    void DropShard() const;

    float damageDelay = 0, freezeDuration = 0, shardDamageFactor = 0, shardsRadius = 0;
    int32_t shards = 0;
    std::string sealPrefabName, explosionPrefabName, shardsPrefabName;
    Effect freeze;
    // A bare pointer neither keeps the creature alive nor turns null when it goes. The damage
    // centre is a value of its own and does not move with the target.
    Creature* target = nullptr;
    DVector3 damageCenter;
    Utils::Borrowed sealObject;
    float timeToDamage = 0;
    bool startShardsDrop = false;
    int32_t shardsToSpawn = 0;
    float nextShardTime = 0;
};

// The blow at the first target has its own timer, timeToStrike, apart from the pair that spaces
// out the meteors.
class MeteorsRainSkill : public AmuletSkill {
public:
    static const CustomParams<MeteorsRainSkill> PARAMS;

    MeteorsRainSkill(const ActiveSkillDef& def, Hero& owner);
    void Update(float dTime) override;
    void Execute() override;

private:
    void DropMeteor(const DVector3& place) const;
    DVector3 RandomPlace() const;

    int32_t meteors = 0;
    float meteorsSpawnDelay = 0, meteorsSpawnOnEnemyChance = 0;
    std::string meteorsPrefabName;
    Effect burn;
    Creature* firstTarget = nullptr;  // struck when the first meteor lands
    float timeToStrike = 0;
    int32_t meteorsToSpawn = 0;
    float nextMeteorTime = 0;
};

// Ghosts that rise behind the hero and sweep ahead.
class PoisonGhostSkill : public AmuletSkill {
public:
    static const CustomParams<PoisonGhostSkill> PARAMS;

    PoisonGhostSkill(const ActiveSkillDef& def, Hero& owner);
    void Update(float dTime) override;
    void Execute() override;

private:
    void SendGhost();

    int32_t ghosts = 0;
    float ghostsDelay = 0, ghostsSpeed = 0;
    bool pierce = false;
    std::string ghostPrefabName;
    MissileDef missileDef;
    // A list, where the seal and the meteors hold a single effect, so a ghost can carry several or
    // none.
    std::vector<Effect> poison;
    std::shared_ptr<Agents::Missiles::EffectPlacer> effectPlacer;
    int32_t ghostsToSpawn = 0;
    float nextSpawnTime = 0;
};

// Clouds that strike those below them.
class StormCloudSkill : public AmuletSkill {
public:
    static const CustomParams<StormCloudSkill> PARAMS;
    static constexpr float CLOUD_DURATION = 4.5f;
    static constexpr float CLOUD_Y_POS = 2.0f;

    StormCloudSkill(const ActiveSkillDef& def, Hero& owner);
    void Update(float dTime) override;
    void Execute() override;

private:
    // The cloud may have gone back to its pool before its last shot.
    struct Cloud {
        // Kept apart from the object, so a shot still has its position when the object is no
        // longer there.
        DVector3 place;
        Utils::Borrowed object;
    };
    void AddCloud(const DVector3& place);
    void Shoot(const Cloud& cloud) const;

    int32_t shots = 0, targetsPerShot = 0, additionalClouds = 0;
    std::string cloudPrefabName;
    std::vector<Cloud> clouds;
    // One count and one time for the whole skill, not per cloud: the clouds share a single rhythm.
    int32_t shotsLeft = 0;
    float nextShotTime = 0;
};

}  // namespace Korvath::Model::Skills::Heroic::Active
