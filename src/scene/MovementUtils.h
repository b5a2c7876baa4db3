#pragma once

#include <functional>

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/motion/Tween.h"

namespace Korvath::Game::Utils {

// Leaps in an arc of some height. The call at the end comes once; a killed leap doesn't call.
class MovementUtils {
public:
    using Vector3 = Runtime::Vector3;

    // With a distance it lands that far along the way; the walker is off until then.
    static void Jump(Runtime::Walker& agent, Vector3 target, float height, float duration, Runtime::Ease ease,
                     float distance, std::function<void()> onComplete);
    static void Jump(Runtime::SceneObject& object, Vector3 target, float height, float duration, Runtime::Ease ease,
                     std::function<void()> onComplete = {});
    static void StopJump(Runtime::SceneObject& object, bool complete);
};

}  // namespace Korvath::Game::Utils
