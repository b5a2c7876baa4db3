#pragma once

#include <list>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "runtime/scene/SceneObject.h"

namespace Runtime {

// Who exists, who is awake and who gets which call. Game code uses SceneObject and Scene; this is their inside.
class Lifecycle {
public:
    static SceneObject& make(std::string name, SceneObject* parent, bool asleep);
    static void wake(std::span<SceneObject* const> objects);
    static void attach(SceneObject& object, std::unique_ptr<Component> component);

    // Brings the objects and all below them in line with their flags: every onCreated, then every onEnabled or
    // onDisabled.
    static void refresh(std::span<SceneObject* const> objects);
    static void refresh(SceneObject& object);
    static void settle(Component& component);
    static void create(Component& component);

    static void destroy(SceneObject& object);
    static void destroy(Component& component);
    static void destroyAll(bool survivorsToo);
    static void freeDestroyed();

    static void startPending();
    static void callFrames();
    static void callLateFrames();
    static void sendAppPaused(bool paused);

    static std::list<SceneObject>& objects();  // in order of creation
    static Members<SceneObject>& roots();
    static Members<SceneObject>& siblings(const SceneObject& object);
    static SceneObject* next(const SceneObject& object);
    static inline uint32_t moves = 0;  // how often an object went to another parent

private:
    static void wakeOrSleep(SceneObject& object, std::vector<Component*>& touched);
    static void doom(SceneObject& object, std::vector<SceneObject*>& tree);
    static void bury(SceneObject& object);
    static void updateListed();
};

}  // namespace Runtime
