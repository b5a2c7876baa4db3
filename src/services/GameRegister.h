#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "runtime/base/Error.h"
#include "runtime/scene/Component.h"

namespace Korvath::Depend {
class AbstractPlatformDependent;
}

namespace Korvath {

// The game's long-lived services, by their exact type. Each is made when somebody first asks for it and lives for the
// whole run. As a component it builds the fixed first services and hosts routines that must outlive a scene.
class GameRegister : public Runtime::Component {
public:
    template <class T>
    static T* Get() {
        return static_cast<T*>(get(typeid(T), construct<T>));
    }

    // The service if it exists already; never makes one.
    template <class T>
    static T* Find() {
        return static_cast<T*>(find(typeid(T)));
    }

    // For a component of the scene, which the registry doesn't own.
    template <class T>
    static void Set(T* instance) {
        set(typeid(T), std::shared_ptr<void>(std::shared_ptr<void>(), instance));
    }
    template <class T>
    static void Set(std::shared_ptr<T> instance) {
        set(typeid(T), std::move(instance));
    }

    // For a service that takes more than its constructor. `make` gives a shared or unique pointer, maybe an empty one.
    template <class T, class Make>
    static void AddFactory(Make make) {
        addFactory(typeid(T), [make]() -> Service { return std::shared_ptr<T>(make()); });
    }

    // The registry's own component; null before the first scene.
    static GameRegister* Self();

    // Makes those that every run starts with, when the registry's component begins.
    static inline void (*buildServices)() = nullptr;
    static inline Depend::AbstractPlatformDependent* platformDependent = nullptr;

    // The end of a run: frees the services, the last made first. Factories stay.
    static void reset();

    void onCreated() override;
    void onStarted() override;

private:
    using Service = std::shared_ptr<void>;
    using Factory = std::function<Service()>;

    template <class T>
    static Service construct() {
        if constexpr (std::is_default_constructible_v<T>) {
            return own(new T(), [](void* service) { delete static_cast<T*>(service); });
        } else {
            throw Runtime::InvalidOperationError("it can't be made without arguments and has no factory");
        }
    }

    static Service own(void* service, void (*free)(void*));
    static void* get(const std::type_info& type, Service (*construct)());
    static void* find(const std::type_info& type);
    static void set(const std::type_info& type, Service instance);
    static void addFactory(const std::type_info& type, Factory factory);
};

}  // namespace Korvath
