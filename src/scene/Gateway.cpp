/*
 * Switches a door between shut and open, and raises Entered when a hero touches it. Opening lifts
 * the obstacle, swaps the closed door for the glow and makes the exit collider report its touches
 * afresh.
 */
#include "scene/Gateway.h"

#include "runtime/base/Factory.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Lifecycle.h"
#include "runtime/scene/SceneObject.h"
#include "scene/HeroBehaviour.h"

namespace Korvath::GUI::Scene {

void Gateway::describe(Runtime::Fields& fields) {
    fields.optional("closedDoor", closedDoor);
    fields.optional("doorGlow", doorGlow);
}

void Gateway::onCreated() {
    exitCollider = object().get<Runtime::BoxCollider>();
    obstacle = object().below<Runtime::Obstacle>(true);
}

Runtime::BoxCollider* Gateway::ExitCollider() {
    // A caller may come before onCreated has run, when the collider hasn't been looked up yet.
    ensureCreated(*this);
    return exitCollider.get();
}

void Gateway::SetOpened(bool value) {
    ensureCreated(*this);
    opened = value;
    if (obstacle) obstacle->setEnabled(!opened);
    if (closedDoor) closedDoor->setActive(!opened);
    if (doorGlow) doorGlow->setActive(opened);
    // Closing needs no fresh touch, so only an opened door goes on to restart its collider.
    if (!opened || !exitCollider) return;
    exitCollider->setEnabled(false);  // who stands in it already enters now
    exitCollider->setEnabled(true);
}

void Gateway::onTouch(Runtime::SceneObject& other) {
    if (other.get<::Client::Engine::HeroBehaviour>()) Entered.raise();
}

}  // namespace Korvath::GUI::Scene

template struct Runtime::Registered<Korvath::GUI::Scene::Gateway>;
