/*
 * Moves scene objects along a three-point arc with a tween. The walker version picks a landing
 * point, switches the walker off and hands over to the object version, whose completion switches
 * it on again. Each new leap first kills the tweens already running on the object.
 */
#include "scene/MovementUtils.h"

#include <cmath>

#include "common/GraphicsHelper.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/SceneObject.h"

namespace Korvath::Game::Utils {

using Runtime::Vector3;

// On the ground, on the way to the target.
static Vector3 landingPoint(const Runtime::Walker& agent, Vector3 target, float distance) {
    constexpr float SEARCHED = 4;
    const Vector3 start = agent.object().position();
    const float angle = (signedAngle(target - start, agent.object().forward()) + 90) * Runtime::RADIANS;
    const Vector3 wanted{start.x + std::cos(angle) * distance, 0, start.z + std::sin(angle) * distance};
    // When the search finds no place on the mesh near the wanted point, the leap goes all the way
    // to the target.
    return Runtime::Navigation::nearest(wanted, SEARCHED).value_or(target);
}

void MovementUtils::Jump(Runtime::Walker& agent, Vector3 target, float height, float duration, Runtime::Ease ease,
                         float distance, std::function<void()> onComplete) {
    const Vector3 landing = distance > 0 ? landingPoint(agent, target, distance) : target;
    agent.setEnabled(false);
    // The walker is held as a Ref and tested, since it may be gone when the tween ends. It is
    // switched on before onComplete, so the callback can already use it.
    Jump(agent.object(), landing, height, duration, ease,
         [walker = Runtime::Ref(agent), onComplete = std::move(onComplete)] {
             if (walker) walker->setEnabled(true);
             if (onComplete) onComplete();
         });
}

void MovementUtils::Jump(Runtime::SceneObject& object, Vector3 target, float height, float duration, Runtime::Ease ease,
                         std::function<void()> onComplete) {
    const Vector3 start = object.position();
    // The height is added to the middle of both ends: from y 0 to y 1 with height 2, the top is at
    // 2.5.
    const Vector3 top = mix(start, target, 0.5f) + Vector3{0, height, 0};
    killTweens(object);
    moveAlong(object, {start, top, target}, duration).ease(ease).onComplete(std::move(onComplete)).play();
}

void MovementUtils::StopJump(Runtime::SceneObject& object, bool complete) {
    killTweens(object, complete);
    // A leap stopped halfway would otherwise leave the object hanging in the air.
    Quorvane::Utils::GraphicsHelper::SetPositionY(object, 0);
}

}  // namespace Korvath::Game::Utils
