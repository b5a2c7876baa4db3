#pragma once

#include "battle/DVector3.h"
#include "runtime/base/Vectors.h"

namespace Client::Engine::Utils {

// Between the world's vectors and the scene's.
struct Extenders {
    static Runtime::Vector3 ToVector3(const ::Engine::Physics::DVector3& v) {
        return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z)};
    }
    static ::Engine::Physics::DVector3 ToDVector3(Runtime::Vector3 v) { return {v.x, v.y, v.z}; }
};

}  // namespace Client::Engine::Utils
