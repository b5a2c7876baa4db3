/*
 * Plays the coming and going of a character that neither walks nor fights, by animator triggers
 * and sounds at its object.
 */
#include "scene/animation/NeutralAnimationController.h"

#include "runtime/base/Factory.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/Fields.h"
#include "runtime/sound/Audio.h"

namespace Client::Animation {

void NeutralAnimationController::describe(Runtime::Fields& fields) {
    fields.value("spawnSound", spawnSound);
    fields.value("disappearSound", disappearSound);
}

// It sets itself up with its own object, before onStarted plays the spawn sound.
void NeutralAnimationController::onCreated() { Init(object()); }

void NeutralAnimationController::onStarted() { Runtime::Audio::playAt(spawnSound, object()); }

void NeutralAnimationController::Spawned() {
    if (animator) animator->setTrigger("Spawned");
}

// Starts animation and sound only; the object itself stays in the scene.
void NeutralAnimationController::Dispose() {
    if (animator) animator->setTrigger("Death");
    Runtime::Audio::playAt(disappearSound, object());
}

}  // namespace Client::Animation

template struct Runtime::Registered<Client::Animation::NeutralAnimationController>;
