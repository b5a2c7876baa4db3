#pragma once

#include <cstdint>
#include <functional>

#include "data/DropSlotParams.h"
#include "data/ProbabilisticValue.h"
#include "features/controllers/AbstractController.h"

namespace Korvath::Model {
struct SceneData;
}
namespace Korvath::Resources {
class ResourceManager;
}
namespace Korvath::Resources::Loot {
class DropLayout;
}

namespace Korvath::Network::Controllers {

class UserProgressController;

// Begins a run: its data, its hero, and what it will drop. All of it is decided here, without the server.
class EnterSceneController : public AbstractController {
public:
    EnterSceneController();

    void EnterToScene(int32_t id, bool resumeFromSavePoint, const std::function<void(bool)>& callback);

private:
    void OnSceneStarted();

    int16_t sceneId = 0;
};

}  // namespace Korvath::Network::Controllers
