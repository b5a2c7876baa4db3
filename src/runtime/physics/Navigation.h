#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Runtime {

class SceneObject;

// The walkable ground of a stage: a mesh made of the shapes below one object, kept a little off their borders.
namespace Navigation {

constexpr float BORDER = 0.3f;

void build(SceneObject& surface);  // ready within the call
void clear();

struct Path {
    bool complete = false;
    std::vector<Vector3> corners;  // the start first
};
Path path(Vector3 from, Vector3 to);

// A straight walk that stops at the mesh's border.
struct Cast {
    bool blocked = false;
    Vector3 end;
    Vector3 normal;
    float distance = 0;
};
Cast cast(Vector3 from, Vector3 to);

std::optional<Vector3> nearest(Vector3 point, float within);

}  // namespace Navigation

// A box that closes a way while it is enabled. The mesh is renewed before anyone walks or asks again.
class Obstacle : public Component {
public:
    Vector3 center;
    Vector3 size{1, 1, 1};

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;
};

void walkAll(float delta);  // one frame of all walkers

// Walks its object over the mesh and never turns it. With `avoidance` it keeps off other walkers: who comes stops at
// those who stand, or goes round them. A disabled walker leaves the object alone and takes its new place when it is
// enabled again.
class Walker : public Component {
public:
    float speed = 3.5f;
    float radius = 0.3f;
    bool avoidance = true;

    bool onMesh() const;
    Vector3 velocity() const { return current; }  // zero when stopped or arrived

    void move(Vector3 offset);  // at once, sliding along borders
    void setDestination(Vector3 point);
    void resetPath();
    void stop() { stopped = true; }
    void release() { stopped = false; }

    Navigation::Path pathTo(Vector3 point) const;

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;

private:
    friend void walkAll(float delta);

    // Where a place lies on the mesh. Looking it up is dear, and most of them are still where they were.
    struct Footing {
        Vector3 place, point;
        uint32_t polygon = 0;
        uint32_t mesh = 0;
    };

    void settle();
    void walk(float delta);
    float yields(const Walker& other) const;
    Vector3 apart(const std::vector<Ref<Walker>>& others) const;
    void steady();

    std::optional<Vector3> destination;
    Footing ground, goal;
    std::vector<uint32_t> corridor;  // the polygons ahead
    uint32_t corridorMesh = 0;
    Vector3 current;
    bool stopped = false;
    Vector3 stoodAt;      // where the last frame left it
    Vector3 began;        // where this one found it
    Vector3 lastStep;     // in full
    float share = 1;      // of its steps that it makes
    int64_t movedAt = 0;  // the frame in which it last went or was put somewhere
};

}  // namespace Runtime
