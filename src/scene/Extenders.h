#pragma once

#include "battle/DVector3.h"
#include "runtime/base/Vectors.h"

namespace Client::Engine::Utils {

// Between the world's vectors and the scene's.
struct Extenders {
    using DVector3 = ::Engine::Physics::DVector3;
    using Vector3 = Runtime::Vector3;

    static Vector3 ToVector3(const DVector3& v) {
        return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z)};
    }
    static DVector3 ToDVector3(Vector3 v) { return {v.x, v.y, v.z}; }
    static void FromVector3(DVector3& target, Vector3 source) { target.Set(source.x, source.y, source.z); }
    static Vector3 WithZeroY(Vector3 v) { return {v.x, 0.00001f, v.z}; }  // just above the ground
};

}  // namespace Client::Engine::Utils
