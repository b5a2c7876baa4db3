/*
 * Moves the main camera along z after the hero, late in each frame. The first frame that finds a
 * player centres on him at once. After that, a jump longer than teleportDistance centres again and
 * a shorter way is followed smoothly.
 */
#include "scene/controls/PlayerCamera.h"

#include <algorithm>

#include "game/run/GameContext.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Camera.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "services/GameRegister.h"

namespace Korvath::Controls {

using Runtime::Vector3;

void PlayerCamera::describe(Runtime::Fields& fields) {
    fields.value("offset", offset);
    fields.value("smoothing", smoothing);
    fields.value("teleportDistance", teleportDistance);
}

void PlayerCamera::onCreated() {
    gameContext = GameRegister::Get<Game::GameContext>();
    // Squared once here, to compare without a root; a later change of teleportDistance has no
    // effect.
    sqrTeleportDistance = teleportDistance * teleportDistance;
}

void PlayerCamera::onLateFrame() {
    if (!player) return InitPlayer();
    if (!player->active() || !Runtime::Camera::main()) return;
    if (GetSqrPlayerPosDelta() > sqrTeleportDistance)
        InstantCenter();
    else
        Follow();
    lastPlayerPos = player->position();
}

void PlayerCamera::InitPlayer() {
    player = gameContext->playerObject;
    if (!player) return;
    lastPlayerPos = player->position();
    InstantCenter();
}

float PlayerCamera::GetSqrPlayerPosDelta() const {
    // Zero stands for no place known yet, which must not count as a jump.
    if (lastPlayerPos.isZero()) return 0;
    return (player->position() - lastPlayerPos).lengthSquared();
}

Vector3 PlayerCamera::GetTargetPosition(const Runtime::SceneObject& camera) const {
    const Vector3 place = camera.position();
    return {place.x, place.y, player->position().z + offset.z};
}

void PlayerCamera::InstantCenter() {
    const Runtime::Camera* main = Runtime::Camera::main();
    if (main) main->object().setPosition(GetTargetPosition(main->object()));
}

void PlayerCamera::ShowFrom(float heroDepth) {
    player = gameContext->playerObject;
    // With his present place noted as the last, the next frame doesn't take his way there for a
    // jump.
    if (player) lastPlayerPos = player->position();
    const Vector3 place = object().position();
    object().setPosition({place.x, place.y, heroDepth + offset.z});
}

void PlayerCamera::Follow() {
    Runtime::SceneObject& camera = Runtime::Camera::main()->object();
    // At a smoothing of 4, a frame of 0.02 seconds covers 0.08 of the remaining way. The clamp
    // keeps a long frame from overshooting.
    const float part = std::clamp(smoothing * Runtime::Time::delta(), 0.0f, 1.0f);
    camera.setPosition(mix(camera.position(), GetTargetPosition(camera), part));
}

}  // namespace Korvath::Controls

template struct Runtime::Registered<Korvath::Controls::PlayerCamera>;
