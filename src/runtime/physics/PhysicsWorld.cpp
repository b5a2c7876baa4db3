/*
 * Moves bodies through the stage and tells components which shapes touch, strike or part. In the
 * Movers phase moveBodies carries each moving body forward in small steps and settles what it hits
 * at once; in the Contacts phase findContacts compares the shapes that have moved and announces
 * partings, then new meetings. Both begin with refresh, which takes over the shapes' present
 * places, and both share the sorted list of touching pairs, so a hit announced during a step isn't
 * announced again. Handlers may destroy or disable things at each announcement, so shapes are
 * looked up again by age and bodies held by Ref. Rays read the colliders directly.
 */
#include "runtime/physics/PhysicsWorld.h"

#include <algorithm>
#include <cmath>

#include "runtime/base/Time.h"
#include "runtime/physics/Floor.h"
#include "runtime/physics/SolidContact.h"
#include "runtime/scene/Layers.h"
#include "runtime/scene/Lifecycle.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

constexpr int MOST_PIECES = 64;
constexpr float FARTHEST = 1e4f;  // an endless ray reaches as far
constexpr int MOST_HITS = 16;     // of a body in one step
constexpr float MOMENT = 1e-3f;   // of a frame: what is met within it is met together
constexpr float STEEP = 0.5f;     // upward part of a surface's direction on which nothing lies
constexpr float LEAP = 3;         // nothing flies as far in one frame: whoever is that far away was put there

const OnPhase movers(Phase::Movers, [] { PhysicsWorld::instance().moveBodies(Time::delta()); });
const OnPhase contacts(Phase::Contacts, [] { PhysicsWorld::instance().findContacts(); });

// Bounds that merely share a face don't overlap, since each comparison is strict.
bool overlap(const Bounds& a, const Bounds& b) {
    const Vector3 apart = a.center - b.center, reach = (a.size + b.size) * 0.5f;
    return std::abs(apart.x) < reach.x && std::abs(apart.z) < reach.z && std::abs(apart.y) < reach.y;
}

// Short enough that a shape can't jump over what stands in its way.
int piecesOf(Vector3 way, const Prism& solid) {
    // A piece is no longer than the radius, or the smaller half extent of a shape without one. A
    // radius of 0.3 on a way of 1 gives ceil(3.33) = 4 pieces. The 0.02 keeps a flat shape from
    // dividing by zero, and the cap comes before the cast because a huge float doesn't fit an int.
    const float reach = solid.radius > 0 ? solid.radius : std::min(solid.half.x, solid.half.y);
    const float pieces = std::ceil(way.length() / std::max(reach, 0.02f));
    return std::clamp(static_cast<int>(std::min(pieces, static_cast<float>(MOST_PIECES))), 1, MOST_PIECES);
}

struct Meeting {
    float when;  // the share of their ways that lay behind them
    SolidContact contact;
};

// Where two solids that stand at the ends of their ways first touched.
std::optional<Meeting> meet(const Prism& a, Vector3 wayA, const Prism& b, Vector3 wayB, bool exactly = true) {
    // Both solids are given where they end, so they are moved back along their ways: 1 leaves them
    // at the end, 0 puts them at the start, 0.5 halfway.
    const auto at = [&](float when) { return contact(a.moved(wayA * (when - 1)), b.moved(wayB * (when - 1))); };
    const int pieces = std::max(piecesOf(wayA, a), piecesOf(wayB, b));
    const float piece = 1 / static_cast<float>(pieces);
    for (int i = 1; i <= pieces; ++i) {
        // The last piece is set to exactly 1, so that rounding can't leave the end of the way
        // untested.
        float late = i == pieces ? 1 : static_cast<float>(i) * piece;
        auto met = at(late);
        if (!met) continue;
        if (!exactly) return Meeting{late, *met};
        // Solids that already touched at the start have no first moment to search for; the halving
        // below needs a start at which they are apart.
        if (i == 1)
            if (const auto before = at(0)) return Meeting{0, *met};
        // Halves the gap between a moment when they were apart and one when they touched, keeping
        // the contact of the earliest touch found. A whole way as one piece takes ten halvings to
        // get from 1 to below 0.001.
        for (float early = late - piece; late - early > MOMENT;) {
            const float middle = (early + late) / 2;
            if (const auto earlier = at(middle)) {
                met = earlier;
                late = middle;
            } else {
                early = middle;
            }
        }
        return Meeting{late, *met};
    }
    return std::nullopt;
}

// Nothing goes through these, wherever it is sent.
bool standsFast(const SceneObject& object) {
    const std::string_view layer = Layers::nameOf(object.layer());
    return layer == "walls" || layer == "borders";
}

bool takesPart(const Ref<Collider>& shape) { return shape && shape->activeAndEnabled(); }

// Tells the enabled components on one shape's object of the other's. They may add, destroy and deactivate whatever they
// like; when one of the two shapes goes, the rest of them hears nothing.
template <class Call>
void tell(const Ref<Collider>& shape, const Ref<Collider>& other, Call call) {
    if (!takesPart(shape)) return;
    for (Component* component : shape->object().components()) {
        if (!takesPart(shape) || !takesPart(other)) return;
        if (!component->missing() && component->activeAndEnabled()) guarded([&] { call(*component, other->object()); });
    }
}

}  // namespace

PhysicsWorld& PhysicsWorld::instance() {
    static PhysicsWorld world;
    return world;
}

PhysicsWorld::Pair PhysicsWorld::pairOf(const Collider& a, const Collider& b) {
    // The smaller age goes into the upper half, so the order of the two shapes doesn't matter:
    // ages 7 and 3 give 3 << 32 | 7 either way. Code that takes a pair apart relies on this
    // layout.
    return static_cast<Pair>(std::min(a.age(), b.age())) << 32 | std::max(a.age(), b.age());
}

// The index is whatever the caller needs to find the shape again: findMeetings passes its position
// in the list, moveBodies its age.
PhysicsWorld::Footprint PhysicsWorld::footprint(const Shape& shape, const Bounds& bounds, size_t index) {
    const Vector3 low = bounds.min(), high = bounds.max();
    return {low.x, high.x, low.z, high.z, shape.layer, shape.touches, static_cast<uint32_t>(index), shape.moved};
}

// A binary search, so shapes must stay sorted by age. The pointer holds only until a shape is
// added or removed, which any handler may cause; an age that has gone gives null.
PhysicsWorld::Shape* PhysicsWorld::find(uint32_t age) {
    const auto found = std::lower_bound(shapes.begin(), shapes.end(), age,
                                        [](const Shape& shape, uint32_t wanted) { return shape.age < wanted; });
    return found == shapes.end() || found->age != age ? nullptr : &*found;
}

bool PhysicsWorld::touched(Pair pair) const { return std::binary_search(touching.begin(), touching.end(), pair); }

void PhysicsWorld::add(Collider& collider) {
    const auto place = std::lower_bound(shapes.begin(), shapes.end(), collider.age(),
                                        [](const Shape& shape, uint32_t age) { return shape.age < age; });
    Shape shape;
    shape.collider = &collider;
    shape.age = collider.age();
    shapes.insert(place, shape);
    bodiesChanged = true;
}

// Drops the shape's pairs as well, without an onLeave, so both ages of a touching pair can always
// be found. A body's own list may keep the age until the next linking, which is why its readers
// skip ages that find doesn't know.
void PhysicsWorld::remove(Collider& collider) {
    if (const Shape* shape = find(collider.age())) shapes.erase(shapes.begin() + (shape - shapes.data()));
    std::erase_if(touching, [age = collider.age()](Pair pair) { return pair >> 32 == age || (pair & ~0u) == age; });
}

void PhysicsWorld::add(Body& body) {
    bodies.push_back(&body);
    bodiesChanged = true;
}

void PhysicsWorld::remove(Body& body) {
    std::erase(bodies, &body);
    bodiesChanged = true;
}

// A body moves the shapes on its own object and on those below it.
void PhysicsWorld::linkBodies() {
    // The exchange stands first so that the flag is cleared even when the links are renewed
    // because of Lifecycle::moves.
    if (!std::exchange(bodiesChanged, false) && movesSeen == Lifecycle::moves) return;
    movesSeen = Lifecycle::moves;
    carriers.clear();
    for (Body* body : bodies) {
        body->shapes.clear();
        carriers.emplace_back(&body->object(), body);
    }
    std::sort(carriers.begin(), carriers.end());
    for (Shape& shape : shapes) {
        shape.body = nullptr;
        // Climbs from the shape's own object toward the root and stops at the first body, so the
        // nearest one carries the shape.
        for (const SceneObject* object = &shape.collider->object(); object && !shape.body; object = object->parent()) {
            // A null body sorts before any other, so lower_bound lands on the first entry for this
            // object, if there is one.
            const std::pair<const SceneObject*, Body*> first(object, nullptr);
            const auto carrier = std::lower_bound(carriers.begin(), carriers.end(), first);
            if (carrier != carriers.end() && carrier->first == object) shape.body = carrier->second;
        }
        if (shape.body) shape.body->shapes.push_back(shape.age);
    }
}

void PhysicsWorld::place(Shape& shape) {
    const Prism now = shape.collider->solid();
    const int layer = shape.collider->object().layer();
    // Compared before the old values are overwritten. The flag is gathered with |= because refresh
    // may run more than once before findContacts clears it; a plain assignment would forget the
    // earlier move. A change of layer counts as a move, since it can change what the shape
    // touches.
    shape.moved |= shape.fresh || !(now == shape.solid) || shape.layer != Layers::bit(layer);
    shape.solid = now;
    shape.layer = Layers::bit(layer);
    shape.touches = Layers::touchedBy(layer);
    // A shape without a body has no way at all: wherever it goes, it counts as put there. One with
    // a body at speed 60 and a delta of 0.02 may be 3 + 1.2 = 4.2 away before its way is dropped.
    const float leap = shape.body ? LEAP + shape.body->velocity.length() * Time::delta() : 0;
    if (shape.fresh || distance(shape.last, now.center) > leap) shape.last = now.center;
    shape.bounds = now.bounds();
    // The bounds cover both ends of the way, or a fast shape would be passed over before its way
    // is looked at.
    if (!(shape.last == now.center)) shape.bounds = shape.bounds.including(now.moved(shape.last - now.center).bounds());
}

void PhysicsWorld::refresh() {
    linkBodies();
    for (Shape& shape : shapes) place(shape);
}

void PhysicsWorld::moveBodies(float delta) {
    if (delta <= 0 || bodies.empty()) return;
    refresh();
    // A list of its own, held by Ref, because handlers called during the moves may add, remove or
    // disable bodies.
    std::vector<Ref<Body>> moving;
    for (Body* body : bodies)
        if (!body->kinematic && !rests(*body)) moving.emplace_back(body);
    if (moving.empty()) return;
    barriers.clear();
    // Gathers what the shapes of freely moving bodies can touch, so that shapes on other layers
    // are left out once instead of for each step.
    uint32_t inTheWay = 0;
    for (const Shape& shape : shapes)
        if (shape.body && !shape.body->kinematic) inTheWay |= shape.touches;
    // Noted by age, as positions in the list shift when a handler adds or removes a shape.
    // Barriers stay where refresh saw them: a body that moves later in this call meets an earlier
    // one at its old place.
    for (size_t i = 0; i < shapes.size(); ++i)
        if (shapes[i].layer & inTheWay) barriers.push_back(footprint(shapes[i], shapes[i].bounds, shapes[i].age));
    for (const Ref<Body>& body : moving)
        if (body && body->activeAndEnabled()) moveBody(*body, delta);
}

void PhysicsWorld::moveBody(Body& body, float delta) {
    // The small deduction keeps rounding from costing an extra step: a quotient of 2.00005 gives 2
    // steps, not 3.
    int steps = std::max(static_cast<int>(std::ceil(delta / Time::FIXED_STEP - 1e-4f)), 1);
    // A fast body gets more steps, so that one step doesn't carry it past what its shapes could
    // have hit.
    for (const uint32_t age : body.shapes)
        if (const Shape* shape = find(age)) steps = std::max(steps, piecesOf(body.velocity * delta, shape->solid));
    const float step = delta / static_cast<float>(steps);

    const Ref<Body> alive(body);
    for (int i = 0; i < steps; ++i) {
        // Gravity changes the speed before the move, so the step already falls with it. Landing
        // has to be earned anew in each step, by a bounce or by the floor.
        body.velocity.y -= body.gravity * step;
        body.landed = false;
        const Vector3 way = body.velocity * step;
        body.object().setPosition(body.object().position() + way);
        meetAll(body, way);
        if (!alive || !body.activeAndEnabled() || body.kinematic) return;
        if (body.gravity != 0 && !body.landed) land(body);
        if (body.resting()) return;
    }
}

// In the order in which the body came to them.
void PhysicsWorld::meetAll(Body& body, Vector3 way) {
    const Ref<Body> alive(body);
    // A pair that was let through is forgotten once the two have parted, so the next meeting
    // bounces again.
    std::erase_if(body.piercing, [this](Pair pair) { return !touched(pair); });
    // One hit is settled at a time and the search starts over, because a bounce shifts and turns
    // the body. The limit ends the search for a body wedged between surfaces that keep sending it
    // back.
    for (int i = 0; i < MOST_HITS; ++i) {
        const std::optional<Hit> hit = firstHit(body, way);
        if (!hit) return;
        if (hit->other->trigger)
            begin(pairOf(*hit->own, *hit->other), *hit);
        else
            bounce(body, *hit);
        if (!alive || !body.activeAndEnabled() || body.kinematic) return;
    }
}

std::optional<PhysicsWorld::Hit> PhysicsWorld::firstHit(const Body& body, Vector3 way) {
    std::optional<Hit> first;
    for (const uint32_t age : body.shapes) {
        const Shape* shape = find(age);
        if (!shape || shape->collider->trigger) continue;
        // Asks the collider itself, since the stored solid is from the last refresh and the body
        // has moved since.
        const Prism solid = shape->collider->solid();
        const Footprint mine = footprint(*shape, solid.bounds(), 0);
        for (const Footprint& barrier : barriers) {
            if (!mine.meets(barrier)) continue;
            const Shape* other = find(barrier.shape);
            if (!other || other->body == &body) continue;
            const auto met = contact(solid, other->solid);
            if (!met) continue;
            const Pair pair = pairOf(*shape->collider, *other->collider);
            // A trigger is done once its touch has been announced. A solid is done when the body
            // is already leaving it: the normal points toward the body, so with normal (0, 0, 1) a
            // velocity of -5 along z still counts and one of +5 doesn't.
            const bool done = other->collider->trigger ? touched(pair)
                                                       : dot(body.velocity, met->normal) >= 0 ||
                                                             std::find(body.piercing.begin(), body.piercing.end(),
                                                                       pair) != body.piercing.end();
            if (done) continue;
            // There is always a meeting here, because the last moment meet tries is the place
            // where contact has just found them touching. The time serves only to pick the
            // earliest; the contact kept is the one at the end of the step.
            const float when = meet(solid, way, other->solid, {})->when;
            if (!first || when < first->when) first = {shape->collider, other->collider, *met, when};
        }
    }
    return first;
}

void PhysicsWorld::bounce(Body& body, const Hit& hit) {
    const Ref<Body> alive(body);
    // The push goes a little beyond the depth, so that the body stands clear of the surface when
    // the search starts over.
    const Vector3 normal = hit.contact.normal, clear = normal * (hit.contact.depth + CLEARANCE);
    body.object().setPosition(body.object().position() + clear);
    if (body.gravity <= 0 || normal.y <= 0) {
        body.velocity = reflect(body.velocity, normal);
    } else {  // what falls doesn't spring up again: it lands, or slides down where it is steep
        // Takes away only the speed into the surface: (2, -5, 0) on level ground becomes (2, 0,
        // 0), and the test below then stops it. With an upward part of 0.4 it keeps sliding,
        // unless it is slower than what gravity adds in one fixed step.
        body.velocity -= normal * dot(body.velocity, normal);
        if (normal.y > STEEP || body.velocity.length() < body.gravity * Time::FIXED_STEP) {
            body.velocity = Vector3::ZERO;
            body.landed = true;
            body.support = hit.other->age();
        }
    }
    const Pair pair = pairOf(*hit.own, *hit.other);
    if (touched(pair)) return;
    // Read before the handlers run, as they may destroy the other object.
    const bool fast = standsFast(hit.other->object());
    begin(pair, hit);
    // The bounce left no speed into the surface, so if there is some now, a handler has set it.
    // The body is then let through and its push undone, except at walls and borders.
    if (!alive || !takesPart(hit.own) || fast || dot(body.velocity, normal) >= 0) return;
    body.piercing.push_back(pair);  // a handler has sent it on its way
    body.object().setPosition(body.object().position() - clear);
}

void PhysicsWorld::begin(Pair pair, const Hit& hit) {
    // Entered in sorted place before anyone is told, so that neither the next search nor
    // findContacts takes the pair for a new one.
    touching.insert(std::lower_bound(touching.begin(), touching.end(), pair), pair);
    begin(hit.own, hit.other, {hit.contact.point, hit.contact.normal});
}

// The lowest point of all the body's shapes, triggers included, decides; a body without shapes
// uses its position. One that has sunk 0.2 below the floor is lifted by 0.2. A support of 0 stands
// for the floor, which never goes away.
void PhysicsWorld::land(Body& body) {
    float low = INFINITY;
    for (const uint32_t age : body.shapes)
        if (const Shape* shape = find(age)) low = std::min(low, shape->collider->bounds().min().y);
    if (low == INFINITY) low = body.object().position().y;
    body.landed = low <= FLOOR;
    if (!body.landed) return;
    body.support = 0;
    body.velocity = Vector3::ZERO;
    body.object().setPosition(body.object().position() + Vector3::UP * (FLOOR - low));
}

// Until what carries it goes away.
bool PhysicsWorld::rests(const Body& body) {
    if (!body.resting() || body.gravity == 0 || body.support == 0) return body.resting();
    // Relies on the moved flags, so refresh must come first. A support that has been removed or
    // has moved sets the body falling again.
    const Shape* under = find(body.support);
    return under && !under->moved;
}

void PhysicsWorld::findContacts() {
    refresh();
    const Meetings met = findMeetings();
    // Must come before the flags are cleared, since it decides by them which pairs stood still.
    // All lists are finished and the state is reset before the first handler is called, because
    // handlers may change the shapes.
    const Endings endings = renewTouching(met.pairs);
    for (Shape& shape : shapes) {
        shape.last = shape.solid.center;
        shape.fresh = shape.moved = false;
    }
    for (const auto& [a, b] : endings) end(a, b);
    for (const auto& [pair, hit] : met.beginnings) begin(hit.own, hit.other, {hit.contact.point, hit.contact.normal});
}

PhysicsWorld::Meetings PhysicsWorld::findMeetings() {
    footprints.clear();
    for (size_t i = 0; i < shapes.size(); ++i) footprints.push_back(footprint(shapes[i], shapes[i].bounds, i));
    std::sort(footprints.begin(), footprints.end(),
              [](const Footprint& a, const Footprint& b) { return a.lowX < b.lowX; });
    Meetings found;
    for (size_t i = 0; i < footprints.size(); ++i) {
        const Footprint left = footprints[i];
        // Sorted by their low x, the footprints after the first one that begins beyond this one's
        // end can't reach it either. Of the spans 0 to 2, 1 to 3 and 5 to 6, the first is compared
        // with the second and stops at the third.
        for (size_t j = i + 1; j < footprints.size() && footprints[j].lowX < left.highX; ++j) {
            const Footprint& right = footprints[j];
            // Two shapes that stood still are left to renewTouching. The smaller position is the
            // older shape, so the first of a pair matches the upper half of its key.
            if (left.meets(right) && (left.moved || right.moved))
                compare(shapes[std::min(left.shape, right.shape)], shapes[std::max(left.shape, right.shape)], found);
        }
    }
    std::sort(found.pairs.begin(), found.pairs.end());
    // Handlers hear of meetings in the order they happened; the pair settles ties, so that the
    // order doesn't depend on the sorting.
    std::sort(found.beginnings.begin(), found.beginnings.end(), [](const auto& a, const auto& b) {
        return std::pair(a.second.when, a.first) < std::pair(b.second.when, b.first);
    });
    return found;
}

void PhysicsWorld::compare(const Shape& a, const Shape& b, Meetings& found) const {
    if (!overlap(a.bounds, b.bounds) || (a.body && a.body == b.body)) return;
    const Pair pair = pairOf(*a.collider, *b.collider);
    const bool known = touched(pair);
    // The exact moment matters only for a new pair, which is sorted by it; a known one just has to
    // touch.
    const auto met = meet(a.solid, a.solid.center - a.last, b.solid, b.solid.center - b.last, !known);
    if (!met) return;
    found.pairs.push_back(pair);
    if (!known) found.beginnings.push_back({pair, {a.collider, b.collider, met->contact, met->when}});
}

// Gives what touched and has parted. Shapes that stand still go on touching unasked.
PhysicsWorld::Endings PhysicsWorld::renewTouching(const std::vector<Pair>& met) {
    Endings endings;
    std::vector<Pair> now = met;
    for (const Pair pair : touching) {
        const Shape* a = find(static_cast<uint32_t>(pair >> 32));
        const Shape* b = find(static_cast<uint32_t>(pair));
        // Pairs that stood still can't be among those met, which need a moved shape, so none is
        // entered twice.
        if (!a->moved && !b->moved)
            now.push_back(pair);
        else if (!std::binary_search(met.begin(), met.end(), pair))
            endings.emplace_back(a->collider, b->collider);
    }
    std::sort(now.begin(), now.end());
    touching = std::move(now);
    return endings;
}

// The strike's normal points toward the first shape.
void PhysicsWorld::begin(const Ref<Collider>& first, const Ref<Collider>& second, Strike strike) {
    if (!first || !second) return;
    // Decided before the first handler runs, so both sides get the same kind of call even if one
    // of them changes a trigger.
    const bool felt = first->trigger || second->trigger;
    const auto announce = [felt](const Ref<Collider>& shape, const Ref<Collider>& other, const Strike& seen) {
        tell(shape, other, [&](Component& component, SceneObject& object) {
            if (felt)
                component.onTouch(object);
            else
                component.onStrike(object, seen);
        });
    };
    announce(first, second, strike);
    announce(second, first, {strike.point, -strike.normal});
}

// Only pairs with a trigger hear of a parting; two solids separate silently.
void PhysicsWorld::end(const Ref<Collider>& first, const Ref<Collider>& second) {
    if (!first || !second || (!first->trigger && !second->trigger)) return;
    const auto part = [](Component& component, SceneObject& object) { component.onLeave(object); };
    tell(first, second, part);
    tell(second, first, part);
}

namespace Physics {

uint32_t usualLayers() {
    uint32_t layers = 0;
    // A layer name that isn't known adds nothing to the mask.
    for (const auto name : {"monster", "walls", "borders"})
        if (const auto layer = Layers::named(name)) layers |= Layers::bit(*layer);
    return layers;
}

// From above each shape lies in a circle, which most rays miss.
struct Sight::Target {
    float x, z, reach;
    Prism solid;
    SceneObject* object;
};

// Copies the solids as they are now, straight from the colliders, so no refresh is needed and
// later moves aren't seen. The objects are held by plain pointer: they must outlive the rays sent.
Sight::Sight(uint32_t layers) {
    PhysicsWorld::instance().eachShape(layers, [this](const Collider& shape) {
        const Prism solid = shape.solid();
        targets.push_back({solid.center.x, solid.center.z, solid.half.length() + solid.radius, solid, &shape.object()});
    });
}

// Defined here because the vector can destroy its targets only where their type is complete.
Sight::~Sight() = default;

std::optional<RayHit> Sight::ray(Vector3 from, Vector3 direction, float length) const {
    length = std::min(length, FARTHEST);
    const Vector3 heading = direction.normalized();
    std::optional<RayHit> nearest;
    for (const Target& target : targets) {
        const float x = target.x - from.x, z = target.z - from.z;
        // Skips targets too far to the side or behind, seen from above. Heading along z, a target
        // at x 5 with a reach of 1 is 5 off the line and is skipped. A sloping ray has a shorter
        // heading from above, which makes both values smaller, so the test only gets more lenient;
        // straight down it skips nothing.
        if (std::abs(x * heading.z - z * heading.x) > target.reach || x * heading.x + z * heading.z < -target.reach)
            continue;
        // Each hit shortens the ray for the targets that follow, so whatever is found later is
        // nearer.
        const auto hit = enter(target.solid, from, heading, nearest ? nearest->distance : length);
        if (hit) nearest = {target.object, from + heading * hit->distance, hit->normal, hit->distance};
    }
    return nearest;
}

// Gathers all shapes anew for each call; for many rays at one moment, keep one Sight.
std::optional<RayHit> ray(Vector3 from, Vector3 direction, float length, uint32_t layers) {
    return Sight(layers).ray(from, direction, length);
}

// Tests this one shape whatever its layer and whether or not it is enabled, and passes the length
// on without the usual limit.
std::optional<RayHit> ray(Vector3 from, Vector3 direction, float length, const Collider& only) {
    const Vector3 heading = direction.normalized();
    const auto hit = enter(only.solid(), from, heading, length);
    if (!hit) return std::nullopt;
    return RayHit{only.object(), from + heading * hit->distance, hit->normal, hit->distance};
}

}  // namespace Physics
}  // namespace Runtime
