#pragma once

#include <cstdint>

#include "runtime/base/Enum.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Runtime {

// An upright prism with rounded edges, in world space: what every collider is reduced to. A sphere is a point with
// a radius, a capsule an upright line with one, a box a rectangle between two heights.
struct Prism {
    Vector3 center;
    Vector2 half;             // of the rectangle, along its own axes
    Vector2 side{1, 0};       // the rectangle's x axis on the ground
    float low = 0, high = 0;  // heights
    float radius = 0;

    Bounds bounds() const;
    Prism moved(Vector3 by) const;
    friend bool operator==(const Prism&, const Prism&) = default;
};

// A box of an object, turned about the vertical axis only.
Prism boxSolid(const SceneObject& object, Vector3 center, Vector3 size);

// What a shape is to walkers. Usual: solid ones block, triggers are ignored.
enum class Walking { Usual, Ground, Blocks, Ignored };
constexpr auto enumRows(Walking) {
    return std::to_array<EnumRow<Walking>>({{Walking::Usual, "usual"},
                                            {Walking::Ground, "ground"},
                                            {Walking::Blocks, "blocks"},
                                            {Walking::Ignored, "ignored"}});
}

// A shape that touches others. It counts while it is enabled on an active object.
class Collider : public Component {
public:
    Collider();

    bool trigger = false;  // a trigger is felt but stops nothing
    Vector3 center;        // in the object's own space
    Walking walking = Walking::Usual;

    Bounds bounds() const { return solid().bounds(); }
    virtual Prism solid() const = 0;
    uint32_t age() const { return number; }

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;

private:
    uint32_t number;
};

class BoxCollider : public Collider {
public:
    Vector3 size{1, 1, 1};  // turned about the vertical axis only

    Prism solid() const override;
    void describe(Fields& fields) override;
};

class SphereCollider : public Collider {
public:
    float radius = 0.5f;

    Prism solid() const override;
    void describe(Fields& fields) override;
};

class CapsuleCollider : public Collider {
public:
    float radius = 0.5f;
    float height = 2;  // round ends included

    Prism solid() const override;
    void describe(Fields& fields) override;
};

}  // namespace Runtime
