/*
 * Finds objects in the played scene and hands creation, waking and destruction on to Lifecycle.
 * The look-ups walk Lifecycle's objects through firstActive and nextActive, which pass over
 * inactive ones. Nothing is cached, so each look-up is a walk that sees the state of the moment.
 */
#include "runtime/scene/Scene.h"

#include "runtime/scene/Lifecycle.h"

namespace Runtime::Scene {

namespace {

// Gives `object` itself if it is active. Null goes in and comes out, so callers can pass the end
// of the list.
SceneObject* activeFrom(SceneObject* object) {
    while (object && !object->active()) object = Lifecycle::next(*object);
    return object;
}

// Null when the walk ends without a match.
template <class Test>
SceneObject* firstThat(Test test) {
    SceneObject* object = firstActive();
    while (object && !test(*object)) object = nextActive(*object);
    return object;
}

}  // namespace

SceneObject& create(std::string name) { return Lifecycle::make(std::move(name), nullptr, false); }

SceneObject& createAsleep(std::string name, SceneObject* parent) {
    return Lifecycle::make(std::move(name), parent, true);
}

void wake(const std::vector<SceneObject*>& objects) { Lifecycle::wake(objects); }

SceneObject* firstActive() {
    return Lifecycle::objects().empty() ? nullptr : activeFrom(&Lifecycle::objects().front());
}

SceneObject* nextActive(const SceneObject& object) { return activeFrom(Lifecycle::next(object)); }

SceneObject* find(std::string_view name) {
    return firstThat([&](const SceneObject& object) { return object.name() == name; });
}

SceneObject* findTagged(std::string_view tag) {
    return firstThat([&](const SceneObject& object) { return object.tag() == tag; });
}

std::vector<SceneObject*> allTagged(std::string_view tag) {
    std::vector<SceneObject*> found;
    for (SceneObject* object = firstActive(); object; object = nextActive(*object))
        if (object->tag() == tag) found.push_back(object);
    return found;
}

Members<SceneObject> roots() { return Lifecycle::roots(); }

void destroyAll() { Lifecycle::destroyAll(false); }

Component& persistentHost() {
    // The Ref is empty before the first call and again once the host is destroyed; the next call
    // then makes a new one.
    static Ref<Component> host;
    if (!host) {
        SceneObject& object = create("Persistent");
        object.surviveLoads();
        host = object.add<Component>();
    }
    return *host;
}

}  // namespace Runtime::Scene
