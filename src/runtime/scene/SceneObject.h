#pragma once

#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Members.h"

namespace Runtime {

enum class Keep { Local, World };

// A named place in the scene with components and children. The scene owns objects, objects own components.
// Plain pointers that these calls give are for the moment; keep a Ref.
class SceneObject final : public Tracked {
public:
    const std::string& name() const { return label.name; }
    void setName(std::string name) { label.name = std::move(name); }
    const std::string& tag() const { return label.tag; }
    void setTag(std::string tag) { label.tag = std::move(tag); }
    int layer() const { return label.layer; }  // for drawing and physics
    void setLayer(int layer) { label.layer = layer; }

    bool activeSelf() const { return on; }
    bool active() const { return live; }  // its own flag and all ancestors'
    void setActive(bool active);          // takes effect inside the call, life-cycle calls included

    SceneObject* parent() const { return above; }
    void setParent(SceneObject* parent, Keep keep = Keep::World);  // null = root of the scene; appended last
    Members<SceneObject> children() const { return under; }
    int childIndex() const;                           // among its parent's children or the roots
    void setChildIndex(int index);                    // held to the last
    SceneObject* child(std::string_view name) const;  // direct, first match
    bool isBelow(const SceneObject& ancestor) const;  // true for the object itself

    template <class T>
    T& add() {
        auto component = std::make_unique<T>();
        T& added = *component;
        add(std::move(component));
        return added;
    }
    Component& add(std::unique_ptr<Component> component);
    Members<Component> components() const { return parts; }

    // T is a component class, a base of one or an interface. A final class is found fastest.
    template <class T>
    T* get() const {
        for (Component* component : parts)
            if (T* found = as<T>(component)) return found;
        return nullptr;
    }
    // This object and those below it, depth first in child order. Inactive children are passed over unless asked
    // for; the state of this object itself and of its parents doesn't matter.
    template <class T>
    T* below(bool inactiveToo = false) const {
        if (T* found = get<T>()) return found;
        for (const SceneObject* next : under)
            if (inactiveToo || next->on)
                if (T* found = next->template below<T>(inactiveToo)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> allBelow(bool inactiveToo = false) const {
        std::vector<T*> found;
        collect(found, inactiveToo);
        return found;
    }

    Vector3 localPosition() const { return local.position; }
    Rotation localRotation() const { return local.rotation; }
    Vector3 localAngles() const { return local.rotation.angles(); }
    Vector3 localScale() const { return local.scale; }
    void setLocalPosition(Vector3 position);
    void setLocalRotation(Rotation rotation);
    void setLocalAngles(Vector3 angles) { setLocalRotation(Rotation::euler(angles)); }
    void setLocalScale(Vector3 scale);
    Vector3 position() const;  // world values follow the parents at once
    Rotation rotation() const;
    Vector3 angles() const { return rotation().angles(); }
    Vector3 worldScale() const;
    void setPosition(Vector3 position);
    void setRotation(Rotation rotation);
    void setAngles(Vector3 angles) { setRotation(Rotation::euler(angles)); }
    Vector3 forward() const { return rotation() * Vector3::FORWARD; }
    void setForward(Vector3 direction);  // a zero direction changes nothing
    const Matrix4& toWorld() const;
    Vector3 toLocal(Vector3 worldPoint) const;

    // Disabled and destroyed calls run inside the call; then this object and all below it is missing for every Ref
    // and look-up. Memory is freed at the end of the frame, so a component may destroy itself.
    void destroy();
    void destroy(Component& component);

    // The object's root, with all below it, stays when a scene is replaced.
    void surviveLoads();
    bool survivesLoads() const;

private:
    friend class Lifecycle;
    class Pass {  // only the scene makes objects
        friend class Lifecycle;
        Pass() = default;
    };

public:
    SceneObject(Pass, std::string name) { label.name = std::move(name); }

private:
    struct Label {
        std::string name;
        std::string tag;
        int layer = 0;
    };
    struct Place {
        Vector3 position;
        Rotation rotation;
        Vector3 scale = Vector3::ONE;
    };

    template <class T>
    static T* as(Component* component) {
        if constexpr (std::is_final_v<T>)
            return &typeid(*component) == &typeid(T) ? static_cast<T*>(component) : nullptr;
        else
            return dynamic_cast<T*>(component);
    }
    template <class T>
    void collect(std::vector<T*>& found, bool inactiveToo) const {
        for (Component* component : parts)
            if (T* match = as<T>(component)) found.push_back(match);
        for (const SceneObject* next : under)
            if (inactiveToo || next->on) next->collect(found, inactiveToo);
    }
    void moved();
    void placeInWorld() const;

    Label label;
    bool on = true;         // its own flag
    bool live = false;      // and all ancestors'
    bool asleep = false;    // being built
    bool ending = false;    // being destroyed …
    bool doomed = false;    // … with all below it, wherever that goes meanwhile
    bool survives = false;  // counts for roots
    SceneObject* above = nullptr;
    Members<SceneObject> under;
    Members<Component> parts;
    std::vector<std::unique_ptr<Component>> owned;  // destroyed ones until the frame's end, too
    std::list<SceneObject>::iterator listed;

    Place local;
    mutable bool stale = true;  // the world values below; whenever they are, those of all children are too
    mutable Rotation worldRotation;
    mutable Matrix4 world;
};

// Runs a pending onCreated now, for a component that is asked to work before it was ever active.
void ensureCreated(Component& component);

}  // namespace Runtime
