/*
 * Keeps an object's position in the tree and in the world. Only the local place is set; the world
 * matrix and rotation are derived from it and the parents when somebody asks, and moved() marks
 * them stale. Setters for world values convert to local ones through the parent. Activation,
 * attaching and destruction go to Lifecycle, which also supplies the sibling lists.
 */
#include "runtime/scene/SceneObject.h"

#include <algorithm>

#include "runtime/base/Error.h"
#include "runtime/scene/Lifecycle.h"

namespace Runtime {

namespace {

// What scale below `parent` gives `world`. Under a parent flattened to nothing any will do.
Vector3 scaleBelow(Vector3 parent, Vector3 world, Vector3 otherwise) {
    Vector3 scale;
    // World 6 below parent 2 gives 3; an axis where the parent is 0 takes `otherwise` instead of
    // dividing by zero.
    for (int axis = 0; axis < 3; ++axis) scale[axis] = parent[axis] == 0 ? otherwise[axis] : world[axis] / parent[axis];
    return scale;
}

}  // namespace

void SceneObject::setActive(bool active) {
    if (on == active) return;
    on = active;
    Lifecycle::refresh(*this);
}

void SceneObject::setParent(SceneObject* parent, Keep keep) {
    if (parent == above) return;
    // Both checks throw before anything has changed. isBelow is true for the object itself, so it
    // can't become its own parent either.
    if (parent && parent->missing()) raiseMissing(typeid(SceneObject));
    if (parent && parent->isBelow(*this))
        throw ArgumentError("\"" + name() + "\" can't move below itself, to \"" + parent->name() + "\".");
    if (missing()) return;

    // Read while `above` is still the old parent, because world values are computed through it.
    const Place inWorld = keep == Keep::World ? Place{position(), rotation(), worldScale()} : Place();
    // The old root's answer is copied here, so a child taken out of a surviving tree to become a
    // root survives too.
    survives = survivesLoads();
    std::vector<SceneObject*>& siblings = Lifecycle::siblings(*this).own();
    // base() points one behind a reverse iterator's element, hence the step: for b in a, b, c,
    // base() alone would erase c. The object must be in the list.
    siblings.erase(std::next(std::find(siblings.rbegin(), siblings.rend(), this)).base());  // it's mostly the last
    above = parent;
    // Asked for again now that `above` has changed: this is the list to join, the one before was
    // the list to leave.
    Lifecycle::siblings(*this).append(this);
    ++Lifecycle::moves;
    moved();
    if (keep == Keep::World) {
        // Set without a moved() of its own, as the object is already stale and the two setters
        // below read only the parent.
        local.scale = above ? scaleBelow(above->worldScale(), inWorld.scale, local.scale) : inWorld.scale;
        setRotation(inWorld.rotation);
        setPosition(inWorld.position);
    }
    for (Component* component : components()) component->onParentChanged(keep);
    Lifecycle::refresh(*this);
}

int SceneObject::childIndex() const { return Lifecycle::siblings(*this).indexOf(this); }

void SceneObject::setChildIndex(int index) {
    Members<SceneObject>& siblings = Lifecycle::siblings(*this);
    // Removed first, so the index counts in the finished order: a in a, b, c with index 2 gives b,
    // c, a.
    siblings.remove(this);
    siblings.insert(this, static_cast<size_t>(std::max(index, 0)));
}

SceneObject* SceneObject::child(std::string_view name) const {
    const auto found = std::find_if(under.begin(), under.end(), [&](const auto* next) { return next->name() == name; });
    return found == under.end() ? nullptr : *found;
}

bool SceneObject::isBelow(const SceneObject& ancestor) const {
    const SceneObject* object = this;
    while (object && object != &ancestor) object = object->above;
    return object;
}

Component& SceneObject::add(std::unique_ptr<Component> component) {
    Component& added = *component;
    Lifecycle::attach(*this, std::move(component));
    return added;
}

void SceneObject::destroy() { Lifecycle::destroy(*this); }

void SceneObject::destroy(Component& component) { Lifecycle::destroy(component); }

void SceneObject::surviveLoads() {
    SceneObject* root = this;
    while (root->above) root = root->above;
    // Set on the root, since survivesLoads climbs there for its answer.
    root->survives = true;
}

bool SceneObject::survivesLoads() const { return above ? above->survivesLoads() : survives; }

void SceneObject::setLocalPosition(Vector3 position) {
    local.position = position;
    moved();
}

void SceneObject::setLocalRotation(Rotation rotation) {
    local.rotation = rotation;
    moved();
}

void SceneObject::setLocalScale(Vector3 scale) {
    local.scale = scale;
    moved();
}

void SceneObject::moved() {
    // A stale object has only stale children, so the walk can end here; moving an object
    // repeatedly between reads costs one walk.
    if (stale) return;
    stale = true;
    for (SceneObject* child : under) child->moved();
}

void SceneObject::placeInWorld() const {
    world = Matrix4::place(local.position, local.rotation, local.scale);
    worldRotation = local.rotation;
    if (above) {
        // toWorld brings the parent up to date first, and so on up to the root. So no fresh object
        // has a stale parent, which moved() relies on.
        world = above->toWorld() * world;
        worldRotation = above->rotation() * local.rotation;
    }
    stale = false;
}

const Matrix4& SceneObject::toWorld() const {
    if (stale) placeInWorld();
    return world;
}

Vector3 SceneObject::toLocal(Vector3 worldPoint) const { return toWorld().inverse().point(worldPoint); }

Vector3 SceneObject::position() const {
    const auto& column = toWorld().m[3];
    return {column[0], column[1], column[2]};
}

Rotation SceneObject::rotation() const {
    if (stale) placeInWorld();
    return worldRotation;
}

Vector3 SceneObject::worldScale() const {
    if (!above) return local.scale;
    // Sends each axis through the matrix, turns it back and reads its own component: unrotated
    // scales 3 and 2 take RIGHT to (6, 0, 0), so x is 6. Parts off the axis are dropped.
    const Rotation back = rotation().inverse();
    return {(back * toWorld().direction(Vector3::RIGHT)).x, (back * toWorld().direction(Vector3::UP)).y,
            (back * toWorld().direction(Vector3::FORWARD)).z};
}

void SceneObject::setPosition(Vector3 position) { setLocalPosition(above ? above->toLocal(position) : position); }

void SceneObject::setRotation(Rotation rotation) {
    // World is parent times local, so the parent's inverse goes in front: 90 degrees below a
    // parent at 30 about the same axis gives 60.
    setLocalRotation(above ? above->rotation().inverse() * rotation : rotation);
}

void SceneObject::setForward(Vector3 direction) { setRotation(Rotation::look(direction, rotation())); }

}  // namespace Runtime
