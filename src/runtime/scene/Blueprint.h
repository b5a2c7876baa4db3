#pragma once

#include <memory>
#include <string>
#include <vector>

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Template.h"

namespace Runtime {

// What copies are made from: the objects of a scene or template file in file order, with every field read and every
// link resolved, so that a copy only assigns.
struct Blueprint {
    struct Link {
        int object = -1;  // missing
        int component = -1;
        const Template* source = nullptr;
        std::string call{};
    };
    // One field of a component, in the order in which it is described.
    struct Field {
        std::string_view name;
        bool given = false;
        std::shared_ptr<const void> value{};
        std::vector<Link> links{};
        size_t records = 0;
    };
    struct Part {
        Factory<Component()>::Maker maker = nullptr;
        bool enabled = true;
        std::vector<Field> fields;  // empty when the file gives none
    };
    struct Object {
        std::string name = "Object";
        std::string tag;
        int layer = 0;
        bool active = true;
        bool survives = false;
        Vector3 position;
        Rotation rotation;
        Vector3 scale = Vector3::ONE;
        int parent = -1;  // none
        int end = 0;      // behind the last object below this one
        std::vector<Part> parts;
    };

    std::vector<Object> objects;
    // Objects that fields of the same file name as templates; copies add their own for those that lead out.
    mutable std::vector<std::unique_ptr<Template>> pieces;

    // Makes the objects from `first` to before `end`, the upper ones below `parent`. They sleep until Scene::wake.
    std::vector<SceneObject*> build(int first, int end, SceneObject* parent,
                                    std::shared_ptr<const Surroundings> outer = nullptr) const;
};

}  // namespace Runtime
