/*
 * Makes live objects from a stretch of a blueprint. build first creates the objects with their
 * components, then has CopiedFields go through the fields that each component describes and assign
 * the planned values and links. Both sides must name the fields in the same order, since the plan
 * is a flat list read from front to back. Links are kept as indexes into the blueprint's objects
 * and become pointers here, to objects of this copy or of the copies around it.
 */
#include "runtime/scene/Blueprint.h"

#include "runtime/base/Error.h"
#include "runtime/scene/Scene.h"

namespace Runtime {

namespace {

// Sets the fields of a new component from what was read, in the order in which both are described.
class CopiedFields final : public Fields {
public:
    CopiedFields(const Blueprint& blueprint, const std::vector<SceneObject*>& objects, int first,
                 std::shared_ptr<const Surroundings> outer)
        : blueprint(blueprint), objects(objects), first(first), outer(std::move(outer)) {}

    void fill(Component& component, const std::vector<Blueprint::Field>& fields) {
        next = fields.data();
        end = next + fields.size();
        component.describe(*this);
    }

private:
    void visit(std::string_view name, ValueMember& member) override {
        const Blueprint::Field& field = take(name);
        // A field that was not given, or could not be read, keeps what the component's maker set.
        if (field.value) member.assign(field.value.get());
    }
    void visit(std::string_view name, LinkMember& member, bool) override {
        const Blueprint::Field& field = take(name);
        if (!field.given) return;
        member.resize(field.links.size());
        for (size_t i = 0; i < field.links.size(); ++i) member.assign(i, targetOf(field.links[i]));
    }
    void visit(std::string_view name, RecordMember& member) override {
        const Blueprint::Field& field = take(name);
        // Planning adds no inner fields for a record that isn't given, so describing it here would
        // take the fields that follow.
        if (!field.given) return;
        member.resize(field.records);
        for (size_t i = 0; i < field.records; ++i) member.describe(i, *this);
    }

    // Hands out the next planned field. The end is tested first, because next may not be read
    // there.
    const Blueprint::Field& take(std::string_view name) {
        if (next == end || next->name != name)
            throw InvalidOperationError("The field \"" + std::string(name) +
                                        "\" is described only at times. Describe the same fields at each call.");
        return *next++;
    }

    Target targetOf(const Blueprint::Link& link) {
        Target target{.object = objectAt(link.object), .call = link.call};
        if (target.object && link.component >= 0) {
            const auto components = target.object->components();  // of an outer object some may be gone
            const auto index = static_cast<size_t>(link.component);
            target.component = index < components.size() ? components[index] : nullptr;
        }
        // A template whose links stay inside it is shared by all copies. One that leads out needs
        // a piece of its own, bound to the objects of this copy.
        target.source = link.source && link.source->leadsOut ? ownPiece(*link.source) : link.source;
        return target;
    }

    // Indexes count through the whole blueprint. In a copy that begins at 3, index 4 is its second
    // object, while index 1 is looked up in the surroundings, from the nearest outward. A missing
    // link has -1 and ends as null.
    SceneObject* objectAt(int index) const {
        const auto place = [&](int from) { return static_cast<size_t>(index - from); };
        if (index >= first && place(first) < objects.size()) return objects[place(first)];
        for (const Surroundings* around = outer.get(); around; around = around->outer.get())
            if (index >= around->first && place(around->first) < around->objects.size())
                return around->objects[place(around->first)].get();
        return nullptr;
    }

    const Template* ownPiece(const Template& piece) {
        // Built at the first need and shared by the pieces of this copy. It takes the whole list
        // of objects, so build must have made them all before.
        if (!around)
            around = std::make_shared<Surroundings>(Surroundings{first, {objects.begin(), objects.end()}, outer});
        return blueprint.pieces.emplace_back(std::make_unique<Template>(blueprint, piece.object(), around)).get();
    }

    const Blueprint& blueprint;
    const std::vector<SceneObject*>& objects;
    int first;
    std::shared_ptr<const Surroundings> outer;
    std::shared_ptr<const Surroundings> around;  // this copy, for its pieces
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
    // Components are added in the order of the parts, because build matches the two by position.
    for (const Blueprint::Part& part : plan.parts) {
        auto component = part.maker();
        if (!part.enabled) component->setEnabled(false);
        object.add(std::move(component));
    }
    return object;
}

}  // namespace

std::vector<SceneObject*> Blueprint::build(int first, int end, SceneObject* parent,
                                           std::shared_ptr<const Surroundings> outer) const {
    std::vector<SceneObject*> made;
    // With the room reserved, push_back doesn't allocate, so an object that make returns is sure
    // to be in the list that the catch below goes through.
    made.reserve(static_cast<size_t>(end - first));
    const auto planOf = [&](size_t index) -> const Object& { return objects[static_cast<size_t>(first) + index]; };
    try {
        while (made.size() < static_cast<size_t>(end - first)) {
            const Object& plan = planOf(made.size());
            // A parent stands before its children, so it is already made. When building from 3, an
            // object with parent 3 goes below made[0], and one with parent 2 goes below the given
            // parent.
            made.push_back(&make(plan, plan.parent < first ? parent : made[static_cast<size_t>(plan.parent - first)]));
        }
        // Fields wait until every object exists, as a link may lead to a later one.
        CopiedFields fields(*this, made, first, std::move(outer));
        for (size_t i = 0; i < made.size(); ++i) {
            const auto components = made[i]->components();
            for (size_t k = 0; k < components.size(); ++k)
                if (!planOf(i).parts[k].fields.empty()) fields.fill(*components[k], planOf(i).parts[k].fields);
        }
    } catch (...) {
        // Fields can throw halfway, as take does, and the caller would have no list by which to
        // remove the objects.
        for (SceneObject* object : made) object->destroy();
        throw;
    }
    return made;
}

}  // namespace Runtime
