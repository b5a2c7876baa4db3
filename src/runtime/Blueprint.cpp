/*
 * Builds live scene objects from a range of a blueprint's plans. A first pass creates the objects
 * with their components, a second fills in the fields, since links may point to objects that come
 * later in the range. Fields are matched by position: each component describes itself to
 * CopiedFields, which steps through the recorded list alongside.
 */
#include "runtime/Blueprint.h"

#include "runtime/Error.h"
#include "runtime/Scene.h"

namespace Runtime {

namespace {

// Sets the fields of a new component from what was read, in the order in which both are described.
class CopiedFields final : public Fields {
public:
    CopiedFields(const std::vector<SceneObject*>& objects, int first) : objects(objects), first(first) {}

    void fill(Component& component, const std::vector<Blueprint::Field>& fields) {
        next = fields.data();
        end = next + fields.size();
        component.describe(*this);
    }

private:
    void visit(std::string_view name, ValueMember& member) override {
        const Blueprint::Field& field = take(name);
        // Without a recorded value the member keeps what the constructor gave it.
        if (field.value) member.assign(field.value.get());
    }
    void visit(std::string_view name, LinkMember& member, bool) override {
        const Blueprint::Field& field = take(name);
        if (!field.given) return;
        // A link list that is given but empty clears the member; one that isn't given leaves it
        // alone.
        member.resize(field.links.size());
        for (size_t i = 0; i < field.links.size(); ++i) member.assign(i, targetOf(field.links[i]));
    }
    void visit(std::string_view name, RecordMember& member) override {
        const Blueprint::Field& field = take(name);
        if (!field.given) return;
        member.resize(field.records);
        // Nested fields come from the same flat list, record after record: two records with fields
        // a and b follow their own entry as a, b, a, b.
        for (size_t i = 0; i < field.records; ++i) member.describe(i, *this);
    }

    // Checks the name at each step, so that a component whose describe varies raises an error
    // instead of taking its neighbour's value.
    const Blueprint::Field& take(std::string_view name) {
        if (next == end || next->name != name)
            throw InvalidOperationError("The field \"" + std::string(name) +
                                        "\" is described only at times. Describe the same fields at each call.");
        return *next++;
    }

    Target targetOf(const Blueprint::Link& link) const {
        Target target{.source = link.source, .call = link.call};
        const size_t index = static_cast<size_t>(link.object - first);
        // Links are numbered across the whole blueprint. With first 5 and three objects built,
        // link 6 becomes index 1, while 4 and 9 lie outside and give a target without an object.
        if (link.object < first || index >= objects.size()) return target;
        target.object = objects[index];
        if (link.component >= 0) target.component = target.object->components()[static_cast<size_t>(link.component)];
        return target;
    }

    const std::vector<SceneObject*>& objects;
    int first;
    const Blueprint::Field* next = nullptr;
    const Blueprint::Field* end = nullptr;
};

SceneObject& make(const Blueprint::Object& plan, SceneObject* parent) {
    SceneObject& object = Scene::createAsleep(plan.name, parent);
    object.setTag(plan.tag);
    object.setLayer(plan.layer);
    if (!plan.active) object.setActive(false);
    if (plan.survives) object.surviveLoads();
    object.setLocalPosition(plan.position);
    object.setLocalRotation(plan.rotation);
    object.setLocalScale(plan.scale);
    for (const Blueprint::Part& part : plan.parts) {
        auto component = (*part.maker)();
        // Set before the component is attached, so the object never holds it enabled.
        if (!part.enabled) component->setEnabled(false);
        object.add(std::move(component));
    }
    return object;
}

}  // namespace

std::vector<SceneObject*> Blueprint::build(int first, int end, SceneObject* parent) const {
    std::vector<SceneObject*> made;
    made.reserve(static_cast<size_t>(end - first));
    const auto planOf = [&](size_t index) -> const Object& { return objects[static_cast<size_t>(first) + index]; };
    try {
        while (made.size() < static_cast<size_t>(end - first)) {
            const Object& plan = planOf(made.size());
            // A parent must come before its children in the plans. With first 5, parent 7 is
            // made[2]; a parent below 5 is outside the range and is replaced by the caller's.
            made.push_back(&make(plan, plan.parent < first ? parent : made[static_cast<size_t>(plan.parent - first)]));
        }
        CopiedFields fields(made, first);
        for (size_t i = 0; i < made.size(); ++i) {
            const auto components = made[i]->components();
            // Components and parts share an index because make adds them in the order of the plan.
            for (size_t k = 0; k < components.size(); ++k)
                if (!planOf(i).parts[k].fields.empty()) fields.fill(*components[k], planOf(i).parts[k].fields);
        }
    } catch (...) {
        // A failure takes down the objects collected so far before the error goes on to the
        // caller.
        for (SceneObject* object : made) object->destroy();
        throw;
    }
    return made;
}

}  // namespace Runtime
