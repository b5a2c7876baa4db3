/*
 * Turns a template into living objects. A Template either points to a blueprint held elsewhere,
 * which must outlive it, or reads its own from the written value when first needed.
 */
#include "runtime/scene/Template.h"

#include "runtime/scene/Blueprint.h"
#include "runtime/scene/BlueprintReader.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/Scene.h"

namespace Runtime {

Template::Template(std::string path, Value written) : path(std::move(path)), content(std::move(written)) {}
Template::Template(const Blueprint& blueprint, int object, std::shared_ptr<const Surroundings> around)
    : first(object), file(&blueprint), around(std::move(around)) {}
// Defined here because the unique_ptr needs the complete Blueprint to delete it.
Template::~Template() = default;

const Blueprint& Template::blueprint() const {
    if (file) return *file;
    if (!own) own = readTemplate(path, content);
    return *own;
}

const std::string& templateName(const Template& source) {
    return source.blueprint().objects[static_cast<size_t>(source.object())].name;
}

SceneObject& copy(const Template& source, CopyPlace where) {
    const Blueprint& blueprint = source.blueprint();
    const int first = source.object();
    // One behind the last object to copy: first 2 and end 5 copy 2, 3 and 4.
    const int end = blueprint.objects[static_cast<size_t>(first)].end;
    const auto made = blueprint.build(first, end, where.parent, source.surroundings());
    SceneObject& copied = *made.front();
    // World values, even below a parent, and set before waking so that components start in their
    // final place.
    if (where.position) {
        copied.setPosition(*where.position);
        copied.setRotation(Rotation());
    }
    Scene::wake(made);
    return copied;
}

}  // namespace Runtime
