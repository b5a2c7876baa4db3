#pragma once

#include "battle/DVector3.h"
#include "runtime/base/Vectors.h"

namespace Client::Engine::Utils {

// Between the world's vectors and the scene's.
struct Extenders {
    using DVector3 = ::Engine::Physics::DVector3;
    using Vector3 = Runtime::Vector3;

    static Vector3 ToVector3(const DVector3& v) { return Vector3(v); }
    static DVector3 ToDVector3(Vector3 v) { return v; }
    static void FromVector3(DVector3& target, Vector3 source) { target = source; }
    static Vector3 WithZeroY(Vector3 v) { return v.withY(0.00001f); }  // just above the ground
};

}  // namespace Client::Engine::Utils
