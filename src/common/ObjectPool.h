#pragma once

#include <cstdint>
#include <limits>
#include <vector>

#include "runtime/base/Signal.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/SceneObject.h"

namespace Korvath::Utils {

class PooledObject;

// Copies of one template that are parked here instead of being destroyed. It grows by one copy whenever all are out.
class ObjectPool : public Runtime::Component {
public:
    const Runtime::Template* source = nullptr;
    int precreatedInstances = 0;

    // The copy that came back last, detached to the scene's root; null without a template.
    Runtime::SceneObject* GetObject(bool activate = true);
    // The same below a parent, in the template's place there. Nothing of it runs before the parent is active.
    Runtime::SceneObject* GetObjectBelow(Runtime::SceneObject& parent);
    // A copy of another pool is destroyed, a missing one passed over.
    void ReturnObject(Runtime::SceneObject* toReturn);
    void ReturnAll();
    void CreateObjects(int count);

    void describe(Runtime::Fields& fields) override;
    void onStarted() override;

private:
    Runtime::SceneObject* Take(Runtime::SceneObject* parent, bool activate);
    PooledObject& CreateObject(Runtime::SceneObject* parent = nullptr);
    void PlaceToPool(PooledObject& copy);
    PooledObject* takeParked();

    std::vector<Runtime::Ref<PooledObject>> inactiveInstances;
    std::vector<Runtime::Ref<Runtime::SceneObject>> activeInstances;  // in the order in which they were taken
};

// The mark of a pool's copy. It comes back with the place it had when it was taken.
class PooledObject : public Runtime::Component {
public:
    Runtime::Ref<ObjectPool> pool;
    // Raised once, when the copy comes back; whoever takes the copy again connects again.
    Runtime::Signal<Runtime::SceneObject&> OnReturn;

    void Return();
    // In the first frame in which that much game time has passed.
    void ReturnAfter(float delay);

    void onFrame() override;

private:
    friend class Borrowed;
    friend class ObjectPool;
    static constexpr float NEVER = std::numeric_limits<float>::quiet_NaN();

    void FireOnTake();
    void FireOnReturn();

    bool parked = false;
    uint32_t loans = 0;  // how often it was taken
    float returnTime = NEVER;
    Runtime::Vector3 origPosition;
    Runtime::Rotation origRotation;
    Runtime::Vector3 origScale;
};

// A copy taken from a pool, for whoever gives it back later. Once it returned by another way it is forgotten, and may
// serve somebody else.
class Borrowed {
public:
    Borrowed() = default;
    explicit Borrowed(Runtime::SceneObject* taken);

    Runtime::SceneObject* get() const;
    explicit operator bool() const { return get(); }
    void Return();

private:
    Runtime::Ref<PooledObject> copy;
    uint32_t loan = 0;
};

}  // namespace Korvath::Utils
