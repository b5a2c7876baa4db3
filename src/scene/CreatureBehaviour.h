/*
 * Declares the common base of creature views and leaves sound, weapon state and the running skill
 * to its subclasses. Damage, Heal and the status methods are the ways in; OnDamaged, OnHeal and
 * OnDisposed are the steps that follow and can be extended. Component references are looked up
 * when the view starts and may stay empty, so the code tests them before use.
 */
#pragma once

#include <memory>

#include "battle/damage/DamageElement.h"
#include "battle/skills/SkillDef.h"
#include "common/ObjectPool.h"
#include "runtime/base/Names.h"
#include "scene/AgentBehaviour.h"

namespace Client::Animation {
class AbstractAnimationController;
}
namespace Drund::Agents {
class Creature;
}
namespace Korvath::GUI::Scene {
class HealthBar;
}
namespace Korvath::Game::Behaviours::Helpers {
class FloatingText;
}
namespace Korvath::Game::Movement {
class Navigation;
}
namespace Korvath::Game::Scene::Effects {
class CreatureEffects;
}
namespace Korvath::Model::Damage {
struct DamageInstance;
}

namespace Client::Engine {

// A creature in the scene: takes its hits, shows them, and carries it through death and back to its pool.
class CreatureBehaviour : public AgentBehaviour {
public:
    using DamageInstance = ::Korvath::Model::Damage::DamageInstance;
    using DamageType = ::Korvath::Model::Damage::DamageType;
    using CreatureEffectType = ::Korvath::Game::Scene::Effects::CreatureEffectType;
    using FloatingText = ::Korvath::Game::Behaviours::Helpers::FloatingText;

    CreatureBehaviour();
    ~CreatureBehaviour() override;

    void InitOnStart() override;
    void SetAgent(Drund::Agent& value) override;
    bool CanUpdate() const override;
    void UpdateState() override;

    virtual void Damage(const DamageInstance& instance);
    virtual void Headstrike();
    virtual void Heal(int32_t value);
    // Push does nothing unless a subclass returns true here.
    virtual bool CanBePushed() const { return false; }
    // Runs for misses as well as hits. The hp has been taken off by then, so an override must not
    // subtract it again.
    virtual void OnDamaged(const DamageInstance& instance);
    virtual void OnHeal(int32_t value);
    virtual void PlayTakeDamageSound(const DamageInstance& instance) = 0;
    // UpdateState calls this while the creature is still linked but already inactive.
    virtual void OnDisposed();
    virtual bool IsWeaponActive() const = 0;
    virtual void SetObstacleAvoidance(bool enabled);
    virtual void ResetToPreInitialState(Runtime::SceneObject& returned);
    virtual int32_t RunningSkillId() const = 0;  // 0 = none

    void Push(Runtime::Vector3 offset);
    virtual void Stun();
    void RemoveStun();
    void Freeze();
    // Takes the type of the damage because not every kind ends a freeze.
    void BreakFreeze(DamageType type);
    void ToggleEffect(CreatureEffectType type, bool on);
    void EnableHealthBar(bool enabled);
    void EnableCollider(bool enabled);
    void HandleAttackAnimation(uint8_t animationType);

    void describe(Runtime::Fields& fields) override;

    Runtime::Ref<Runtime::Particles> effectOnHit;
    Runtime::Ref<Runtime::SceneObject> barrelPoint;
    ::Korvath::Utils::Borrowed freezeVfx;
    Runtime::Ref<Runtime::Walker> navMeshAgent;
    Runtime::Ref<Runtime::Collider> collider;
    Runtime::Ref<::Korvath::Game::Movement::Navigation> navigation;
    Runtime::Ref<::Client::Animation::AbstractAnimationController> animController;
    Runtime::Ref<::Korvath::GUI::Scene::HealthBar> healthBar;
    Runtime::Ref<::Korvath::Utils::PooledObject> pooledObj;
    // Not owned. It is null before SetAgent and again after the return to the pool.
    Drund::Agents::Creature* creature = nullptr;
    // Made anew by each SetAgent, so the methods that show text need an agent first.
    std::unique_ptr<FloatingText> floatingText;
    Runtime::Ref<::Korvath::Game::Scene::Effects::CreatureEffects> effects;

private:
    void PauseWhileHeld();

    // Held from InitOnStart until the pool takes the object back.
    Runtime::Subscription returning;  // to its pool
};

}  // namespace Client::Engine
