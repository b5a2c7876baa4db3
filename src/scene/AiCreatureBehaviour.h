/*
 * Declares the scene side of a computer-driven creature and its pet variant. SetAgent() fills
 * aiCreature, InitOnStart() then looks up the hero, and the remaining methods build on both.
 */
#pragma once

#include "data/DropLayout.h"
#include "runtime/sound/Audio.h"
#include "scene/CreatureBehaviour.h"

namespace Drund::Agents {
class AiCreature;
class Hero;
}  // namespace Drund::Agents
namespace Drund::Skills {
class CreatureSkill;
}

namespace Client::Engine {
class HeroBehaviour;
}

namespace Client::Engine::Behaviours {

// A monster in the scene.
class AiCreatureBehaviour : public CreatureBehaviour {
public:
    using Drops = ::Korvath::Resources::Loot::DropLayout::Drops;

    void InitOnStart() override;
    void SetAgent(Drund::Agent& value) override;
    void UpdateState() override;
    bool CanBePushed() const override { return !IsImmobile(); }
    void OnDamaged(const DamageInstance& instance) override;
    void PlayTakeDamageSound(const DamageInstance& instance) override;
    void OnDisposed() override;
    bool IsWeaponActive() const override;
    void SetObstacleAvoidance(bool enabled) override;
    void ResetToPreInitialState(Runtime::SceneObject& returned) override;
    int32_t RunningSkillId() const override;
    void Stun() override;

    void AddDrop(Drops::value_type item) { drops.push_back(std::move(item)); }
    void SelectSkill(int32_t index);
    void StartCurrentSkill();
    Drund::Skills::CreatureSkill* GetCurrentSkill() const;
    bool IsImmobile() const;
    void HandleSkillStage(int32_t stageId);  // 0 preparing, 1 running, 2 ending
    void RemoveFromScene();                  // back to its pool

    void onDestroyed() override;

    Runtime::Ref<HeroBehaviour> heroBhvr;
    // Not owned; taken from heroBhvr and null if no player was found at the start.
    Drund::Agents::Hero* hero = nullptr;
    // The same agent as in the base class under its own type; not owned, and valid from SetAgent()
    // until the reset.
    Drund::Agents::AiCreature* aiCreature = nullptr;
    // Collected through AddDrop() and emptied on reset, so that a reused creature does not inherit
    // them.
    Drops drops;
    Runtime::Audio::Sound idleSound;
    // This and the radius are read from the navigation agent at the start, for
    // SetObstacleAvoidance() to restore.
    bool defaultObstacleAvoidance = true;
    float navMeshAgentRadius = 0;
};

}  // namespace Client::Engine::Behaviours

namespace Korvath::Game::Behaviours {

// The pet shoots at the hero's target.
class PetCreatureBehaviour : public ::Client::Engine::Behaviours::AiCreatureBehaviour {
public:
    void InitOnStart() override;
    void UpdateState() override;
    // A pet makes no sound when hit; OnDamaged() is inherited unchanged.
    void PlayTakeDamageSound(const DamageInstance&) override {}

    void describe(Runtime::Fields& fields) override;

    Runtime::Ref<Runtime::SceneObject> shieldCollider;
};

}  // namespace Korvath::Game::Behaviours
