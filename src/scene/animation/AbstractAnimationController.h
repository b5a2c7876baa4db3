#pragma once

#include <cstdint>
#include <initializer_list>

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Drund::Skills {
struct SkillDef;
}
namespace Korvath::Game::Movement {
class Navigation;
}

namespace Client::Animation {

// Plays a creature's model and turns it. The model is the object's first child; the object itself never turns.
class AbstractAnimationController : public Runtime::Component {
public:
    using Vector3 = Runtime::Vector3;

    virtual void Init(Runtime::SceneObject& unit);
    virtual float GetSpeed() const = 0;
    virtual float GetAttackSpeed() const = 0;
    virtual Vector3 GetDirection() = 0;
    virtual Vector3 GetDirectionToTarget() = 0;
    virtual void HandleAttack(uint8_t animationTypeId);
    virtual void StopAttack();
    virtual void HandleDispose();
    virtual void Revive();
    virtual void OnReset() {}

    void HandleAttackStage(int32_t stageId);
    void FlashWhite();                                        // it was hit
    void TurnAgent(Vector3 lookDirection, float smoothRate);  // at once without a rate
    void TurnAgent(Runtime::Rotation wanted, float smoothRate);

    // Walks one way and looks another.
    void ToggleAiming(bool aiming, Vector3 targetDirection);
    void UpdateAiming(Vector3 targetDirection, Vector3 moveDirection, float speed);
    void StopAiming();

protected:
    static constexpr float turnSmoothing = 7.5f;
    static constexpr float speedDampTime = 0.1f;
    static constexpr float strafeSpeedThreshold = 0.2f;

    static constexpr float STANDING = 1e-7f;  // a speed below this is none

    // The navigation's direction on the ground, or the last one that it had.
    Vector3 DirectionOf(const ::Korvath::Game::Movement::Navigation* navigation);
    void ResetTriggers(std::initializer_list<int> triggers) const;
    void StrikeWith(const Drund::Skills::SkillDef& skill) const;  // the body strikes when the skill does

    Vector3 direction;
    bool isAiming = false;
    bool startedAttack = false;
    bool disposing = false;
    float origAttackAnimationSpeed = 1;
    Runtime::Ref<Runtime::SceneObject> unitTransform;
    Runtime::Ref<Runtime::Animator> animator;
    Runtime::Ref<Runtime::Renderer> renderer;
};

}  // namespace Client::Animation
