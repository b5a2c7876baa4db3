/*
 * Spawns single map pieces under a parent, relying on a randomizer for the choice of piece, a pool
 * keyed by string and a container that helps turn relative positions into scene positions.
 */
#pragma once

#include <string>

#include "runtime/base/Names.h"

namespace Korvath::Game::Config::Chapter {
struct MeshInfo;
}
namespace Korvath::Game::Local {
class GameRandomizer;
}
namespace Korvath::Scene {
class SceneObjectContainer;
}
namespace Korvath::Utils {
template <class K>
class IObjectPoolContainerEx;
}

namespace Korvath::Game::Scene {

// Lays the map pieces of a level.
class MeshMaker {
public:
    using SceneObject = Runtime::SceneObject;
    using MeshPool = ::Korvath::Utils::IObjectPoolContainerEx<std::string>;

    MeshMaker(const Korvath::Scene::SceneObjectContainer& sceneObjectContainer, Local::GameRandomizer& gameRandomizer,
              MeshPool& objectPoolContainer)
        : gameRandomizer(gameRandomizer),
          objectPoolContainer(objectPoolContainer),
          sceneObjectContainer(sceneObjectContainer) {}

    void SpawnMesh(const Config::Chapter::MeshInfo& e, SceneObject& parent) const;

private:
    // The maker owns none of these three, so they must outlive it. SpawnMesh can be const because
    // it changes only what they refer to.
    Local::GameRandomizer& gameRandomizer;
    MeshPool& objectPoolContainer;
    const Korvath::Scene::SceneObjectContainer& sceneObjectContainer;
};

}  // namespace Korvath::Game::Scene
