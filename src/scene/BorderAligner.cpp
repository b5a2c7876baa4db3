/*
 * Shifts two border objects along z by the difference in length between the full ground and an
 * arena's walk surface. The constructor records where both borders began, and Align works from
 * these values rather than from the current positions, so repeated calls don't add up.
 */
#include "scene/BorderAligner.h"

#include <string>

#include "game/run/SceneObjectContainer.h"
#include "runtime/base/Console.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/SceneObject.h"

namespace Korvath::GUI::Scene {

namespace {

void PlaceAt(Runtime::SceneObject& object, float z) {
    const Runtime::Vector3 now = object.position();
    object.setPosition({now.x, now.y, z});
}

}  // namespace

BorderAligner::BorderAligner(const Korvath::Scene::SceneObjectContainer& container)
    : bottomCollider(container.bottomCollider), bottomBackground(container.bottomBackground) {
    // The checks go on after a failure, so every missing object gets its own warning.
    const auto require = [this](bool there, const char* name) {
        if (there) return;
        enabled = false;
        Runtime::Console::warning(std::string("BorderAligner is disabled: ") + name + " is missing");
    };
    require(bool(bottomCollider), "bottomCollider");
    require(bool(bottomBackground), "bottomBackground");
    require(bool(container.fullGround), "fullGround");
    if (!enabled) return;
    initialColliderZ = bottomCollider->position().z;
    initialBackgroundZ = bottomBackground->position().z;
    fullGroundLength = container.fullGround->bounds().size.z;
}

void BorderAligner::Align(const Runtime::BoxCollider& walkSurface) {
    if (!enabled) return;
    // With a ground 40 long and a surface 30 long this is 10, so a border that began at z -20 goes
    // to -10.
    const float shorter = fullGroundLength - walkSurface.bounds().size.z;
    PlaceAt(*bottomCollider, shorter + initialColliderZ);
    PlaceAt(*bottomBackground, shorter + initialBackgroundZ);
}

}  // namespace Korvath::GUI::Scene
