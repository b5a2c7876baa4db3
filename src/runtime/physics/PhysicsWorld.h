#pragma once

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "runtime/physics/Body.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Physics.h"
#include "runtime/physics/SolidContact.h"
#include "runtime/scene/Layers.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {

// All enabled shapes and bodies, and which of them touch.
class PhysicsWorld {
public:
    static PhysicsWorld& instance();

    void add(Collider& collider);
    void remove(Collider& collider);
    void add(Body& body);
    void remove(Body& body);

    void moveBodies(float delta);
    void findContacts();
    template <class Call>
    void eachShape(uint32_t layers, Call call) const {
        for (const Shape& shape : shapes)
            if (Layers::bit(shape.collider->object().layer()) & layers) call(*shape.collider);
    }

private:
    using Pair = uint64_t;  // the older shape's age above the younger one's

    struct Shape {
        Collider* collider = nullptr;
        uint32_t age = 0;
        Body* body = nullptr;
        Prism solid;
        Vector3 last;        // where the centre was when contacts were last found
        Bounds bounds;       // of the way since then
        uint32_t layer = 0;  // its bit
        uint32_t touches = 0;
        bool moved = true;
        bool fresh = true;  // enabled since contacts were last found
    };

    // Where a shape is on the ground, in few bytes: it is compared with very many others.
    struct Footprint {
        float lowX, highX, lowZ, highZ;
        uint32_t layer, touches;
        uint32_t shape;  // its place among the shapes; in `barriers` its age
        bool moved;

        bool meets(const Footprint& other) const {
            return highX > other.lowX && lowX < other.highX && highZ > other.lowZ && lowZ < other.highZ &&
                   (touches & other.layer);
        }
    };

    // What a body ran into on its way.
    struct Hit {
        Ref<Collider> own, other;
        SolidContact contact;
        float when;
    };

    // Shapes that meet, of which at least one has moved.
    struct Meetings {
        std::vector<Pair> pairs;                       // sorted
        std::vector<std::pair<Pair, Hit>> beginnings;  // by the time at which they met
    };
    using Endings = std::vector<std::pair<Ref<Collider>, Ref<Collider>>>;

    static Footprint footprint(const Shape& shape, const Bounds& bounds, size_t index);
    static Pair pairOf(const Collider& a, const Collider& b);
    Shape* find(uint32_t age);
    bool touched(Pair pair) const;
    void place(Shape& shape);
    void refresh();
    void linkBodies();
    void moveBody(Body& body, float delta);
    bool rests(const Body& body);
    std::optional<Hit> firstHit(const Body& body, Vector3 way);
    void meetAll(Body& body, Vector3 way);
    void bounce(Body& body, const Hit& hit);
    void land(Body& body);
    Meetings findMeetings();
    void compare(const Shape& a, const Shape& b, Meetings& found) const;
    Endings renewTouching(const std::vector<Pair>& met);
    void begin(Pair pair, const Hit& hit);
    static void begin(const Ref<Collider>& first, const Ref<Collider>& second, Strike strike);
    static void end(const Ref<Collider>& first, const Ref<Collider>& second);

    std::vector<Shape> shapes;  // by age
    std::vector<Body*> bodies;
    std::vector<Pair> touching;       // sorted
    std::vector<Footprint> barriers;  // what moving bodies can run into
    std::vector<Footprint> footprints;
    std::vector<std::pair<const SceneObject*, Body*>> carriers;  // sorted
    bool bodiesChanged = false;
    uint32_t movesSeen = 0;  // of objects to other parents
};

}  // namespace Runtime
