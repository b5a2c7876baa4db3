/*
 * Lets the hero meet a character once: a touch is remembered, and the meeting begins on a frame
 * when nothing stands in its way. onEnabled resets the state, onTouch sets a flag, and onFrame
 * counts the delay down and then tries Interact until it succeeds. OnSpawned lays a second
 * collider over the exit, so that reaching the door is a touch too.
 */
#include "game/run/EventInteraction.h"

#include "game/run/GameContext.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Sdk.h"
#include "scene/GameMaster.h"
#include "scene/animation/NeutralAnimationController.h"
#include "services/GameRegister.h"
#include "windows/UIManager.h"

namespace Korvath::Game::Scene::Interactions {

using ::Client::Animation::NeutralAnimationController;

// Lost, left or given up: an offer would stay open until the next run.
static bool IsStageOver() {
    const auto* master = GameRegister::Get<GameContext>()->gameMaster;
    // Relies on the order of GameStatus: Win itself still allows a meeting, whatever comes after
    // it doesn't. No master counts as over.
    return !master || master->status() > GameStatus::Win;
}

void EventInteraction::describe(Runtime::Fields& fields) {
    fields.value("activationDelay", activationDelay);
    fields.ref("defaultCollider", defaultCollider);
    fields.ref("earlyExitCollider", earlyExitCollider);
    fields.value("zPositionOffset", zPositionOffset);
    fields.value("adsVideoServiceRequired", adsVideoServiceRequired);
}

void EventInteraction::onEnabled() {
    if (adsVideoServiceRequired && !Runtime::AdsSdk::current().rewardedReady()) return object().setActive(false);
    // With a delay the collider stays shut until onFrame opens it. The exit's collider isn't held
    // back, so isTouched may be set before that.
    defaultCollider->setEnabled(activationDelay <= 0);
    isTouched = isInteracted = false;
    timeToActivation = activationDelay;
}

// Whoever reaches the exit before the character is ready waits there for it.
void EventInteraction::onFrame() {
    if (timeToActivation > 0) {
        timeToActivation -= Runtime::Time::delta();
        // With a delay of 0.5 and frames of 0.2, two frames end here; the third opens the collider
        // and can start the meeting at once.
        if (timeToActivation > 0) return;
        defaultCollider->setEnabled(true);
    }
    if (isTouched) Interact();
}

void EventInteraction::OnSpawned(Runtime::BoxCollider& exit) {
    // Adds to the present position, so a second call would shift it again. The collider's center
    // below is measured from the shifted place.
    object().setLocalPosition(object().localPosition() + Runtime::Vector3{0, 0, zPositionOffset});
    const Runtime::Bounds door = exit.bounds();
    earlyExitCollider->center = object().rotation() * (door.center - object().position());
    earlyExitCollider->size = door.size + Runtime::Vector3::ONE;
}

void EventInteraction::onTouch(Runtime::SceneObject& other) {
    if (GameRegister::Get<GameContext>()->playerObject == &other) isTouched = true;
}

// Two may wait at one exit. The second has its turn when the first is done.
void EventInteraction::Interact() {
    // Turned away by a menu, the touch stays set and the next frame tries again.
    if (isInteracted || IsStageOver() || GameRegister::Get<GUI::Common::UIManager>()->IsGamePausingMenuActive()) return;
    if (auto* animation = object().get<NeutralAnimationController>()) animation->Spawned();
    // Set before the handler runs, so that IsDue is already false inside it.
    isInteracted = true;
    OnInteraction();
}

void EventInteraction::Dispose() {
    if (auto* animation = object().get<NeutralAnimationController>()) animation->Dispose();
}

}  // namespace Korvath::Game::Scene::Interactions
