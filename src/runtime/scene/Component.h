#pragma once

#include "runtime/base/Ref.h"

namespace Runtime {

class Fields;
class SceneObject;
enum class Keep;

// Behaviour attached to a scene object. The constructor must not reach outside the component: the object's fields
// are set afterwards, and services may not exist yet.
class Component : public Tracked {
public:
    using ByName = Component();

    Component();

    SceneObject& object() const {
        if (!owner) raiseNoObject();
        return *owner;
    }
    bool attached() const { return owner; }  // false for one that only stands for its type while files are read

    bool enabled() const { return on; }
    void setEnabled(bool enabled);
    bool activeAndEnabled() const;

    // What scene and template files may set and name; see Fields.
    virtual void describe(Fields&) {}

    virtual void onCreated() {}            // once, when the object is first active; runs for a disabled component too
    virtual void onEnabled() {}            // each time "active and enabled" becomes true …
    virtual void onDisabled() {}           // … and false, inside the call that does it
    virtual void onStarted() {}            // once, before the first frame call, never inside the call that made it
    virtual void onFrame();                // each frame while active and enabled, also when the game is paused
    virtual void onLateFrame();            // after all routines and tweens of the frame
    virtual void onDestroyed() {}          // once, only if onCreated ran
    virtual void onAppPaused(bool) {}      // sent to the background, and back
    virtual void onParentChanged(Keep) {}  // inside setParent, active or not, when the object's own values are set
    virtual void onEffectEnded() {}        // a particle effect on the same object is over
    virtual void onTouch(SceneObject&) {}  // a trigger contact begins …
    virtual void onLeave(SceneObject&) {}  // … and ends by moving apart
    virtual void onStrike(SceneObject&, const struct Strike&) {}  // two solid shapes meet

private:
    friend class SceneObject;
    friend class Lifecycle;
    friend class RoutineRunner;

    [[noreturn]] static void raiseNoObject();

    SceneObject* owner = nullptr;
    uint32_t age;              // place in the order of creation
    bool on = true;            // its own flag
    bool created = false;      // onCreated was called
    bool running = false;      // active and enabled, as far as its calls go
    bool awaited = false;      // onStarted is pending
    bool started = false;      // onStarted was called
    bool listed = false;       // gets frame calls while it runs
    bool hasFrame = true;      // its class has an onFrame of its own …
    bool hasLateFrame = true;  // … and an onLateFrame; known from the first call on
    bool doomed = false;       // being destroyed by itself
    bool ended = false;        // onDestroyed was called
    bool routines = false;     // hosts some, or some are its members
};

}  // namespace Runtime
