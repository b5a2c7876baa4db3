/*
 * Bundles handles to the objects, pools and spawn points of a scene, along with two start flags.
 * It has no methods, so whoever fills it sets the members directly. The pool and settings types
 * are only forward declared, so code that calls into them has to include their headers itself.
 */
#pragma once

#include <string>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"

namespace Korvath::Utils {
class IObjectPoolContainer;
class ObjectPoolContainer;
template <class K>
class IObjectPoolContainerEx;
}  // namespace Korvath::Utils

namespace Korvath::Game::Config::Chapter {
class CinematicModeSettings;
}

namespace Korvath::Scene {

struct ChapterStartParams {
    // Both flags start false, so a default value asks for neither.
    bool startFromTutorial = false;
    bool resumeFromSavePoint = false;
};

// The objects of the running battle scene, filled anew for each run and stage.
class SceneObjects {
public:
    Runtime::Ref<Runtime::SceneObject> playerObject;
    Runtime::Ref<Runtime::SceneObject> rootSceneObject;
    Runtime::Ref<Runtime::SceneObject> levelRoot;
    Runtime::Ref<Runtime::BoxCollider> walkArea;
    // Two pools are held through Ref; the two below are plain pointers that start null and don't
    // keep their target alive.
    Runtime::Ref<::Korvath::Utils::ObjectPoolContainer> vfxPoolContainer;
    Runtime::Ref<::Korvath::Utils::ObjectPoolContainer> objectPoolContainer;
    ::Korvath::Utils::IObjectPoolContainer* creaturesPoolContainer = nullptr;
    ::Korvath::Utils::IObjectPoolContainerEx<std::string>* meshesPoolContainer = nullptr;
    Runtime::Ref<Game::Config::Chapter::CinematicModeSettings> cinematicModeSettings;
    std::vector<Runtime::Ref<Runtime::SceneObject>> spawnPoints;
};

}  // namespace Korvath::Scene
