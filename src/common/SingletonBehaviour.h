#pragma once

#include "runtime/base/TypeName.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Scene.h"

namespace Korvath::Utils {

// A component with one instance, made on first use on an object of its own that survives scene loads.
template <class T>
class SingletonBehaviour : public Runtime::Component {
public:
    static T& Instance() {
        Instantiate();
        return *instance;
    }
    static void Instantiate() {
        if (instance) return;
        Runtime::SceneObject& host = Runtime::Scene::create(Runtime::simpleTypeName<T>());
        host.surviveLoads();
        instance = &host.add<T>();
    }

    // A second one, out of a scene file, goes at once.
    void onCreated() override {
        if (instance)
            object().destroy();
        else
            OnAwake();
    }

protected:
    virtual void OnAwake() {}

private:
    static inline Runtime::Ref<T> instance;
};

}  // namespace Korvath::Utils
