#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "runtime/base/Ref.h"
#include "runtime/base/Vectors.h"

namespace Runtime {

class Collider;
class SceneObject;

// Where two solid shapes met; the normal points toward whoever is told.
struct Strike {
    Vector3 point;
    Vector3 normal;
};

namespace Physics {

struct RayHit {
    Ref<SceneObject> object;
    Vector3 point;
    Vector3 normal;
    float distance = 0;
};

constexpr uint32_t EVERYTHING = ~0u;
uint32_t usualLayers();  // monsters, walls and borders

// The nearest shape on the way, triggers included; INFINITY is a length, too. A shape that holds the start doesn't
// count, nor does the surface on which the ray begins.
std::optional<RayHit> ray(Vector3 from, Vector3 direction, float length, uint32_t layers = usualLayers());
std::optional<RayHit> ray(Vector3 from, Vector3 direction, float length, const Collider& only);

// The shapes as they stand at this moment, for whoever sends many rays at once.
class Sight {
public:
    explicit Sight(uint32_t layers = usualLayers());
    ~Sight();
    std::optional<RayHit> ray(Vector3 from, Vector3 direction, float length) const;

private:
    struct Target;
    std::vector<Target> targets;
};

}  // namespace Physics
}  // namespace Runtime
