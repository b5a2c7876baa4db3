/*
 * Lends out copies of a template and parks them again, inactive and below the pool's own object.
 * Take reuses a parked copy or makes a new one, notes its place through FireOnTake and lists it as
 * active. ReturnObject reverses this: it unlists the copy, parks it, then lets FireOnReturn tell
 * listeners and restore the place. The parked flag and the loans count on the copy tell whether it
 * is out and for which loan, and Borrowed relies on both.
 */
#include "common/ObjectPool.h"

#include <algorithm>
#include <utility>

#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Utils {

namespace Console = Runtime::Console;
using Runtime::Keep;
using Runtime::SceneObject;

void ObjectPool::describe(Runtime::Fields& fields) {
    fields.value("template", source);
    fields.value("precreatedInstances", precreatedInstances);
}

void ObjectPool::onStarted() {
    if (source)
        CreateObjects(precreatedInstances);
    else
        Console::error("Pool " + object().name() + " has no template!");
}

void ObjectPool::CreateObjects(int count) {
    for (int i = 0; i < count; ++i) PlaceToPool(CreateObject());
}

// Needs a template; Take and onStarted check for one before they get here.
PooledObject& ObjectPool::CreateObject(SceneObject* parent) {
    auto& copy = Runtime::copy(*source, {parent}).add<PooledObject>();
    copy.pool = this;
    return copy;
}

void ObjectPool::PlaceToPool(PooledObject& copy) {
    copy.object().setParent(&object(), Keep::Local);
    copy.object().setActive(false);
    // A copy returned twice is listed once, or two takers could be given the same object.
    if (std::exchange(copy.parked, true)) return;
    inactiveInstances.emplace_back(copy);
}

// Takes from the end, so the copy parked last goes out first. References whose object was
// destroyed meanwhile are dropped on the way.
PooledObject* ObjectPool::takeParked() {
    while (!inactiveInstances.empty()) {
        PooledObject* last = inactiveInstances.back().get();
        inactiveInstances.pop_back();
        if (last) return last;
    }
    return nullptr;
}

SceneObject* ObjectPool::GetObject(bool activate) { return Take(nullptr, activate); }

SceneObject* ObjectPool::GetObjectBelow(SceneObject& parent) { return Take(&parent, true); }

SceneObject* ObjectPool::Take(SceneObject* parent, bool activate) {
    if (!source) {
        Console::error("Pool " + object().name() + " has no template!");
        return nullptr;
    }
    PooledObject* parked = takeParked();
    PooledObject& copy = parked ? *parked : CreateObject(parent);
    SceneObject& taken = copy.object();
    // Notes the place before the new parent is set. Activation comes last, when the copy is
    // already in position and listed.
    copy.FireOnTake();
    taken.setParent(parent, Keep::Local);
    activeInstances.emplace_back(taken);
    taken.setActive(activate);
    return &taken;
}

void ObjectPool::ReturnObject(SceneObject* toReturn) {
    if (!toReturn) return;
    auto* copy = toReturn->get<PooledObject>();
    if (!copy || copy->pool != this) {
        Console::warning(toReturn->name() + " was returned to a pool it wasn't spawned from! Destroying.");
        toReturn->destroy();
        return;
    }
    // Most come back soon after they were taken.
    const auto taken = std::find(activeInstances.rbegin(), activeInstances.rend(), toReturn);
    // The base of a reverse iterator is one element further on. With A, B, C and B returned,
    // base() of the match is C, and stepping on once first makes it B.
    if (taken != activeInstances.rend()) activeInstances.erase(std::next(taken).base());
    // Parks before listeners are told, so one of them may take this very copy again; FireOnReturn
    // notices that by the cleared flag.
    PlaceToPool(*copy);
    copy->FireOnReturn();
}

void ObjectPool::ReturnAll() {
    // Whoever is told of a return may take and return copies.
    for (const auto& taken : std::exchange(activeInstances, {})) {
        if (taken)
            ReturnObject(taken.get());
        else
            Console::warning("Returning null object to the pool of " + Runtime::templateName(*source) + "!");
    }
}

void PooledObject::Return() {
    if (pool)
        pool->ReturnObject(&object());
    else
        object().destroy();
}

void PooledObject::ReturnAfter(float delay) { returnTime = Runtime::Time::gameTime() + delay; }

void PooledObject::onFrame() {
    // NEVER is not a number, and comparing with it is false, so a copy without a deadline stays
    // out.
    if (Runtime::Time::gameTime() > returnTime) Return();
}

void PooledObject::FireOnTake() {
    parked = false;
    ++loans;
    origPosition = object().position();
    origRotation = object().localRotation();
    origScale = object().localScale();
}

void PooledObject::FireOnReturn() {
    // Clears the deadline, or it would cut short the next loan.
    returnTime = NEVER;
    // The signal is emptied before it is raised, so a listener connected by a new taker during the
    // call is kept for the next return.
    if (!OnReturn.empty()) std::exchange(OnReturn, {}).raiseGuarded(object());
    if (!parked) return;  // somebody took it again at once
    object().setLocalScale(origScale);
    object().setPosition(origPosition);
    object().setLocalRotation(origRotation);
}

Borrowed::Borrowed(SceneObject* taken) : copy(taken ? taken->get<PooledObject>() : nullptr) {
    if (copy) loan = copy->loans;
}

// If the loan noted was 3 and the copy has since been returned and taken again, loans is 4 and
// this gives null.
SceneObject* Borrowed::get() const { return copy && !copy->parked && copy->loans == loan ? &copy->object() : nullptr; }

// Forgets the copy in either case, so a second call does nothing.
void Borrowed::Return() {
    if (get()) copy->Return();
    copy = nullptr;
}

}  // namespace Korvath::Utils

template struct Runtime::Registered<Korvath::Utils::ObjectPool>;
template struct Runtime::Registered<Korvath::Utils::PooledObject>;
