#pragma once

#include "battle/CustomParams.h"
#include "battle/DVector3.h"
#include "battle/skills/CreatureSkill.h"
#include "battle/skills/SkillDef.h"
#include "runtime/base/Ref.h"

namespace Client::Engine::Behaviours {
class AiCreatureBehaviour;
}
namespace Drund::Agents {
class AiCreature;
class Creature;
}  // namespace Drund::Agents
namespace Korvath::Game {
class GameContext;
}
namespace Korvath::Game::Behaviours::Obstacles {
class IDamageZone;
}

namespace Korvath::Model::Skills {

// A run of some length, then a cooldown. A repeatable one begins anew as long as its owner lives. Calls for later name
// the skill as their owner: it ends with its stage, while scene objects go on in their pools.
class PeriodicSkill : public Drund::Skills::CreatureSkill, public Runtime::Tracked {
public:
    using AiCreature = Drund::Agents::AiCreature;
    using AiView = ::Client::Engine::Behaviours::AiCreatureBehaviour;
    using Creature = Drund::Agents::Creature;
    using DamageZone = Game::Behaviours::Obstacles::IDamageZone;
    using DVector3 = ::Engine::Physics::DVector3;
    using SkillDef = Drund::Skills::SkillDef;
    using SoundKey = Common::SoundKey;

    static const CustomParams<PeriodicSkill> PARAMS;
    static constexpr float SHORTEST_RUN = 0.00001f;  // a shorter one is over at once

    PeriodicSkill(const SkillDef& def, Creature& owner);

    const SkillDef& Def() const override { return def; }
    void Start() override;
    void Update(float dTime) override;
    void UpdateCooldown(float dTime) override;
    void SetOnCooldown() override;
    void SetParamModifier(float modifier) override { paramModifier = modifier; }
    void SetTriggerAgent(Drund::Agent* agent) override { triggerAgent = agent; }
    void SetRange(float value) override;
    void Halt() override;
    bool IsActive() const override { return active; }
    bool CanStart() const override { return !active && !HasCooldown(); }
    uint8_t AnimationTypeId() const override { return def.animationTypeId; }
    float Range() const override { return range; }
    float SqrRange() const override { return sqrRange; }

    bool HasCooldown() const { return cooldownTime > 0; }

protected:
    static Game::GameContext& Stage();
    static std::optional<DVector3> RandomFreeTile();

    void PlaySound(SoundKey key) const;  // the definition's, at the owner
    // Ground that hurts, with a sound of the definition. Null when there is no such zone.
    DamageZone* LayZone(const std::string& name, const DVector3& position, SoundKey sound) const;
    // Hits the hero if he is that near, and shows its size.
    void Blast(const DVector3& position, int32_t damage, float radius, const std::string& effect) const;
    // An empty name is no effect, a scale of 0 the effect's own.
    void PlayEffect(const std::string& name, const DVector3& position, float scale = 0) const;
    void PlayEffectOnOwner(const std::string& name) const;

    AiView* OwnerAiView() const;    // null for a hero's, and once the owner is dead
    AiView& RequireAiView() const;  // for constructors: raises for any other owner
    AiCreature& RequireAiCreature() const;

    const SkillDef& def;
    Creature& owner;
    Drund::Agent* triggerAgent = nullptr;
    float curTime = 0;
    float totalTime;
    float cooldownTime = 0;
    float paramModifier = 1;
    bool active = false;
    float sqrRange;
    float range;
};

}  // namespace Korvath::Model::Skills
