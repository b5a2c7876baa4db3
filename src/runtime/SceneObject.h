#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/Component.h"
#include "runtime/Vectors.h"

namespace Runtime {

enum class Keep { Local, World };

// A named place in the scene with components and children. The scene owns objects, objects own components.
// Plain pointers that these calls give are for the moment; keep a Ref.
class SceneObject final : public Tracked {
public:
    const std::string& name() const;
    void setName(std::string name);
    const std::string& tag() const;
    void setTag(std::string tag);
    int layer() const;  // for drawing and physics
    void setLayer(int layer);

    bool activeSelf() const;
    bool active() const;          // its own flag and all ancestors'
    void setActive(bool active);  // takes effect inside the call, life-cycle calls included

    SceneObject* parent() const;
    void setParent(SceneObject* parent, Keep keep = Keep::World);  // null = root of the scene; appended last
    const std::vector<SceneObject*>& children() const;
    int childIndex() const;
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
    const std::vector<std::unique_ptr<Component>>& components() const;

    // T is a component class, a base of one or an interface.
    template <class T>
    T* get() const {
        for (const auto& component : components())
            if (!component->missing())
                if (T* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    // This object and those below it, depth first in child order. Inactive children are passed over unless asked
    // for; the state of this object itself and of its parents doesn't matter.
    template <class T>
    T* below(bool inactiveToo = false) const {
        if (T* found = get<T>()) return found;
        for (const SceneObject* next : children())
            if (inactiveToo || next->activeSelf())
                if (T* found = next->template below<T>(inactiveToo)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> allBelow(bool inactiveToo = false) const {
        std::vector<T*> found;
        collect(found, inactiveToo);
        return found;
    }

    Vector3 localPosition() const;
    Rotation localRotation() const;
    Vector3 localAngles() const;
    Vector3 localScale() const;
    void setLocalPosition(Vector3 position);
    void setLocalRotation(Rotation rotation);
    void setLocalAngles(Vector3 angles);
    void setLocalScale(Vector3 scale);
    Vector3 position() const;  // world values follow the parents at once
    Rotation rotation() const;
    Vector3 angles() const;
    Vector3 worldScale() const;
    void setPosition(Vector3 position);
    void setRotation(Rotation rotation);
    void setAngles(Vector3 angles);
    Vector3 forward() const;
    void setForward(Vector3 direction);
    const Matrix4& toWorld() const;
    Vector3 toLocal(Vector3 worldPoint) const;

    // Disabled and destroyed calls run inside the call; then this object and all below it is missing for every Ref
    // and look-up. Memory is freed at the end of the frame, so a component may destroy itself.
    void destroy();
    void destroy(Component& component);

    // The object's root, with all below it, stays when a scene is replaced.
    void surviveLoads();

private:
    friend class World;
    friend class Component;
    struct Inside;

    explicit SceneObject(std::string name);
    ~SceneObject() override;
    friend struct std::default_delete<SceneObject>;

    template <class T>
    void collect(std::vector<T*>& found, bool inactiveToo) const {
        for (const auto& component : components())
            if (!component->missing())
                if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
        for (const SceneObject* next : children())
            if (inactiveToo || next->activeSelf()) next->collect(found, inactiveToo);
    }

    std::unique_ptr<Inside> inside;
};

// Runs a pending onCreated now, for a component that is asked to work before it was ever active.
void ensureCreated(Component& component);

}  // namespace Runtime
