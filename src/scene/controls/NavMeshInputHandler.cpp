/*
 * Passes the wishes of the input controls to the hero's navigation. A direction goes through the
 * detour first, while a point on the ground is turned into a straight direction from where the
 * hero stands.
 */
#include "scene/controls/NavMeshInputHandler.h"

#include "battle/Hero.h"
#include "runtime/scene/SceneObject.h"
#include "scene/HeroBehaviour.h"
#include "scene/Navigation.h"

namespace Client::Controls {

NavMeshInputHandler::NavMeshInputHandler(Engine::AgentBehaviour& behaviour) {
    const auto& heroBhvr = dynamic_cast<Engine::HeroBehaviour&>(behaviour);
    navigation = heroBhvr.object().get<::Korvath::Game::Movement::AbstractNavigation>();
    playerTransform = heroBhvr.object();
    heroAgent = heroBhvr.GetHero();
}

bool NavMeshInputHandler::listens() const { return active && heroAgent && heroAgent->active && navigation; }

void NavMeshInputHandler::OnMove(float x, float z) {
    if (!listens()) return;
    const Runtime::Vector3 place = playerTransform->position();
    currentDirection = {x - place.x, 0, z - place.z};
    // The limit is squared: within 0.2 units he stops, as so short a way gives no steady
    // direction.
    if (currentDirection.lengthSquared() < SqrApproachDistance) return OnStop();
    currentDirection = currentDirection.normalized();
    navigation->SetDirection(currentDirection);
}

void NavMeshInputHandler::OnMove(Runtime::Vector3 direction) {
    if (!listens()) {
        detour = {};
        return;
    }
    currentDirection = direction.withY(0);
    navigation->SetDirection(detour.Steer(playerTransform->position(), currentDirection));
}

void NavMeshInputHandler::OnStop() {
    // Cleared even when nobody listens, so that the next push doesn't go on with an old detour.
    detour = {};
    if (listens()) navigation->StopDirectedMovement();
}

}  // namespace Client::Controls
