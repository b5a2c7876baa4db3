/*
 * Stores shared parts under unique names and finds them by name, by type or by both. Lookups hand
 * out plain pointers that the container's shared pointers keep alive, and null means that nothing
 * suitable was found.
 */
#pragma once

#include <memory>
#include <string>

#include "runtime/base/Console.h"
#include "runtime/base/Ordered.h"

namespace Korvath::Model {

// Named parts of a whole, in the order in which they came.
template <class T>
class Components {
public:
    virtual ~Components() = default;

    // The first part under a name wins: a second one is dropped with a warning, and the stored
    // part stays.
    virtual void Add(const std::string& name, std::shared_ptr<T> comp) {
        if (components.get(name))
            Runtime::Console::warning("Component with the name " + name + " already exists!");
        else
            components[name] = std::move(comp);
    }
    T* Get(const std::string& name) const {
        const auto* found = components.get(name);
        return found ? found->get() : nullptr;
    }
    // The first one that is a C.
    template <class C>
    C* Get() const {
        // Goes through the parts in order, so a search by type takes longer the more there are.
        for (const auto& [name, component] : components)
            if (auto* wanted = dynamic_cast<C*>(component.get())) return wanted;
        return nullptr;
    }
    template <class C>
    C* Get(const std::string& name) const {
        // Null for an unknown name and for a part of another type alike, since casting null gives
        // null.
        return dynamic_cast<C*>(Get(name));
    }
    const Runtime::OrderedMap<std::string, std::shared_ptr<T>>& GetAll() const { return components; }

protected:
    Runtime::OrderedMap<std::string, std::shared_ptr<T>> components;
};

}  // namespace Korvath::Model
