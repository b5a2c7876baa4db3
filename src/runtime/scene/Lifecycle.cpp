/*
 * Keeps the scene's objects and components in one shared state and decides when their callbacks
 * run. Changes go through refresh() and settle(), which compare the wanted state with the current
 * one and send callbacks for the difference. Newly running components wait in `starting`, move to
 * `joining` when started and end up in `listed`, which the frame phases walk by age. Destroying
 * marks and unlinks, while the memory stays until freeDestroyed(), so loops outside that phase can
 * hold raw pointers across callbacks.
 */
#include "runtime/scene/Lifecycle.h"

#include <algorithm>
#include <utility>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/scene/Routine.h"
#include "runtime/scene/World.h"

namespace Runtime {

namespace {

constexpr int MAX_START_ROUNDS = 100;

struct State {
    std::list<SceneObject> objects;
    std::list<SceneObject> destroyed;
    std::vector<SceneObject*> bereft;  // lost a component
    Members<SceneObject> roots;

    std::vector<Component*> starting;
    std::vector<Component*> listed;   // get frame calls, by age
    std::vector<Component*> joining;  // from the next phase on
    bool leaving = false;             // somebody in `listed` doesn't run any more, or has nothing to do there
};

State& state() {
    static auto& state = *new State;  // components may be static members of the game and outlive everything
    return state;
}

// Several at once come from copies and loaded scenes.
using Objects = std::span<SceneObject* const>;

}  // namespace

Component::Component() {
    static uint32_t count = 0;
    age = count++;
}

void Component::raiseNoObject() {
    throw NullReferenceError("A component has no object while its constructor runs. Use onCreated.");
}

void Component::setEnabled(bool enabled) {
    on = enabled;
    if (owner) Lifecycle::settle(*this);
}

// Whoever gets here has no call of his own, and is left out from now on. So an override must not call these.
void Component::onFrame() {
    hasFrame = false;
    state().leaving |= !hasLateFrame;
}

void Component::onLateFrame() {
    hasLateFrame = false;
    state().leaving |= !hasFrame;
}

bool Component::activeAndEnabled() const { return on && owner && owner->active(); }

void ensureCreated(Component& component) { Lifecycle::create(component); }

std::list<SceneObject>& Lifecycle::objects() { return state().objects; }

Members<SceneObject>& Lifecycle::roots() { return state().roots; }

Members<SceneObject>& Lifecycle::siblings(const SceneObject& object) {
    return object.above ? object.above->under : state().roots;
}

SceneObject* Lifecycle::next(const SceneObject& object) {
    const auto after = std::next(object.listed);
    return after == state().objects.end() ? nullptr : &*after;
}

SceneObject& Lifecycle::make(std::string name, SceneObject* parent, bool asleep) {
    SceneObject& object = state().objects.emplace_back(SceneObject::Pass(), std::move(name));
    object.listed = std::prev(state().objects.end());
    object.asleep = asleep;
    object.above = parent;
    object.live = !asleep && (!parent || parent->live);
    siblings(object).append(&object);
    return object;
}

void Lifecycle::wake(Objects objects) {
    for (SceneObject* object : objects) object->asleep = false;
    refresh(objects);
}

void Lifecycle::attach(SceneObject& object, std::unique_ptr<Component> component) {
    Component& added = *component;
    added.owner = &object;
    object.owned.push_back(std::move(component));
    object.parts.append(&added);
    if (!object.live) return;
    create(added);
    settle(added);
}

void Lifecycle::wakeOrSleep(SceneObject& object, std::vector<Component*>& touched) {
    const bool live = object.on && !object.asleep && !object.doomed && (!object.above || object.above->live);
    // A child needs a live parent to be live, so an unchanged object ends the descent. A child
    // whose own flag changed has to be passed to refresh() itself.
    if (live == object.live) return;
    object.live = live;
    touched.insert(touched.end(), object.parts.begin(), object.parts.end());
    for (SceneObject* child : object.under) wakeOrSleep(*child, touched);
}

// Liveness is worked out for all the given trees before the first callback runs. Callbacks may
// change it again, which is why the loops read the flags afresh for each component.
void Lifecycle::refresh(Objects objects) {
    std::vector<Component*> touched;
    for (SceneObject* object : objects) wakeOrSleep(*object, touched);
    bool endsRoutines = false;
    for (Component* component : touched)
        if (component->owner->live)
            create(*component);
        else
            endsRoutines |= component->routines;
    if (endsRoutines) endHostlessRoutines();
    for (Component* component : touched) settle(*component);
}

void Lifecycle::refresh(SceneObject& object) {
    SceneObject* const one = &object;
    refresh({&one, 1});
}

void Lifecycle::create(Component& component) {
    if (component.created || component.doomed || component.missing()) return;
    // Set before the call, so that ensureCreated() from inside onCreated can't run it a second
    // time.
    component.created = true;
    guarded([&] { component.onCreated(); });
}

void Lifecycle::settle(Component& component) {
    const bool run = component.on && component.created && component.owner->live && !component.doomed;
    if (run == component.running || component.missing()) return;
    // Stored before the callback: if onEnabled switches the component off again, the nested
    // settle() sees true and sends onDisabled.
    component.running = run;
    if (!run) {
        state().leaving = true;
        guarded([&] { component.onDisabled(); });
        return;
    }
    // A component switched off and on again between two phases is still marked as listed and keeps
    // its place, so it isn't queued twice. `awaited` does the same for one that hasn't started
    // yet.
    if (component.started && !component.listed) {
        component.listed = true;
        state().joining.push_back(&component);
    } else if (!component.started && !component.awaited) {
        component.awaited = true;
        state().starting.push_back(&component);
    }
    guarded([&] { component.onEnabled(); });
}

void Lifecycle::startPending() {
    std::vector<Component*>& starting = state().starting;
    for (int round = 0; !starting.empty(); ++round) {
        if (round == MAX_START_ROUNDS) {
            Console::error("Start calls keep on making new components. The rest of them waits for the next frame.");
            return;
        }
        // The whole batch is taken out first, so components made by onStarted land in an empty
        // `starting` and get the next round. Rounds 0 to 99 run; whatever is queued after them
        // stays for the next call.
        for (Component* component : std::exchange(starting, {})) {
            component->awaited = false;
            if (!component->running) continue;
            component->started = true;
            component->listed = true;
            state().joining.push_back(component);
            guarded([&] { component->onStarted(); });
        }
    }
}

void Lifecycle::updateListed() {
    std::vector<Component*>& listed = state().listed;
    std::vector<Component*>& joining = state().joining;
    const auto leaves = [](Component* component) {
        if (!component->hasFrame && !component->hasLateFrame)
            return true;  // stays marked as listed: it never comes back
        if (component->running) return false;
        component->listed = false;
        return true;
    };
    if (std::exchange(state().leaving, false)) {
        std::erase_if(listed, leaves);
        std::erase_if(joining, leaves);
    }
    if (joining.empty()) return;
    const auto older = [](const Component* a, const Component* b) { return a->age < b->age; };
    std::sort(joining.begin(), joining.end(), older);
    // Both parts are sorted by age, so a merge is enough: listed ages 2, 5, 9 and joining 7, 3
    // become 2, 3, 5, 7, 9.
    const auto middle = static_cast<std::ptrdiff_t>(listed.size());
    listed.insert(listed.end(), joining.begin(), joining.end());
    std::inplace_merge(listed.begin(), listed.begin() + middle, listed.end(), older);
    joining.clear();
}

void Lifecycle::callFrames() {
    updateListed();
    // Callbacks don't disturb this loop: settle() changes `joining` and `leaving`, and `listed`
    // waits for updateListed(). A component switched off by an earlier callback is skipped by the
    // check on `running`.
    for (Component* component : state().listed)
        if (component->running && component->hasFrame) guarded([&] { component->onFrame(); });
}

void Lifecycle::callLateFrames() {
    updateListed();
    for (Component* component : state().listed)
        if (component->running && component->hasLateFrame) guarded([&] { component->onLateFrame(); });
}

void Lifecycle::sendAppPaused(bool paused) {
    std::vector<Component*> running;
    for (const SceneObject& object : state().objects)
        std::copy_if(object.parts.begin(), object.parts.end(), std::back_inserter(running),
                     [](const Component* component) { return component->running; });
    for (Component* component : running)
        if (component->running) guarded([&] { component->onAppPaused(paused); });
}

void Lifecycle::doom(SceneObject& object, std::vector<SceneObject*>& tree) {
    object.doomed = true;
    tree.push_back(&object);
    for (SceneObject* child : object.under) doom(*child, tree);
}

// The tree gets onDisabled, then onDestroyed, and is unlinked last, so callbacks still find
// parents and children in place. A nested destroy() of the same object returns at `ending`; one of
// a descendant does its part at once, and `ended` and missing() keep it from being handled twice.
void Lifecycle::destroy(SceneObject& object) {
    if (object.ending || object.missing()) return;
    object.ending = true;
    std::vector<SceneObject*> tree;
    doom(object, tree);
    refresh(object);
    for (const SceneObject* dying : tree)  // when this is called while they are being switched off
        for (Component* component : dying->components()) settle(*component);

    bool endsRoutines = false;
    // Callbacks can hang new children under dying objects. With 3 objects told and one child added
    // meanwhile, the tree grows to 4 and the loop goes on at index 3, until a pass adds nothing.
    for (size_t told = 0; told < tree.size();) {
        for (; told < tree.size(); ++told)
            for (Component* component : tree[told]->components()) {
                endsRoutines |= component->routines;
                if (component->created && !std::exchange(component->ended, true))
                    guarded([&] { component->onDestroyed(); });
            }
        for (size_t i = 0; i < told; ++i)  // who joined in the last moment
            for (SceneObject* child : tree[i]->children())
                if (!child->doomed) doom(*child, tree);
    }
    for (SceneObject* dying : tree) bury(*dying);
    if (endsRoutines) endHostlessRoutines();
}

void Lifecycle::bury(SceneObject& object) {
    if (object.missing()) return;
    object.becomeMissing();
    // The tree lists parents before children, so a child of a buried parent stays in that parent's
    // list, and the top is taken out of a list still in use.
    if (!object.above || !object.above->missing()) siblings(object).remove(&object);
    for (Component* component : object.parts) component->becomeMissing();
    // Splicing moves the list node, not the object, so pointers to it and its `listed` iterator
    // stay valid.
    state().destroyed.splice(state().destroyed.end(), state().objects, object.listed);
}

void Lifecycle::destroy(Component& component) {
    if (component.missing() || std::exchange(component.doomed, true)) return;
    settle(component);
    // onDisabled may have destroyed the whole object and this component with it; the same goes for
    // onDestroyed below.
    if (component.missing()) return;
    if (component.created && !std::exchange(component.ended, true)) guarded([&] { component.onDestroyed(); });
    if (component.missing()) return;
    component.owner->parts.remove(&component);
    component.becomeMissing();
    if (component.routines) endHostlessRoutines();
    state().bereft.push_back(component.owner);
}

void Lifecycle::destroyAll(bool survivorsToo) {
    for (SceneObject* root : Members<SceneObject>(state().roots))
        if (survivorsToo || !root->survives) destroy(*root);
}

void Lifecycle::freeDestroyed() {
    auto& [objects, destroyed, bereft, roots, starting, listed, joining, leaving] = state();
    while (!destroyed.empty() || !bereft.empty()) {
        updateListed();
        std::erase_if(starting, [](const Component* component) { return component->missing(); });

        std::vector<std::unique_ptr<Component>> components;  // destructors may destroy something else
        // An owner that lost two components stands here twice, and its second turn finds nothing
        // left to move. This comes before the objects are freed, since an owner may be among them.
        for (SceneObject* object : std::exchange(bereft, {})) {
            const auto first = std::stable_partition(object->owned.begin(), object->owned.end(),
                                                     [](const auto& component) { return !component->missing(); });
            std::move(first, object->owned.end(), std::back_inserter(components));
            object->owned.erase(first, object->owned.end());
        }
        // Both locals die at the end of the turn. What their destructors destroy goes into
        // `destroyed` or `bereft`, and the loop takes another turn.
        std::list<SceneObject> freed;
        freed.swap(destroyed);
    }
}

static const OnPhase starts(Phase::Starts, Lifecycle::startPending);
static const OnPhase frames(Phase::Frame, Lifecycle::callFrames);
static const OnPhase lateFrames(Phase::LateFrame, Lifecycle::callLateFrames);
static const OnPhase freeing(Phase::Freeing, Lifecycle::freeDestroyed);

}  // namespace Runtime
