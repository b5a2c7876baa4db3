#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"

namespace Korvath::Controls::Scan {

// The one marker above whoever the hero's leap will hit.
class TargetMarker {
public:
    static constexpr const char* MarkerTemplate = "Prefabs/BattleUi/JumpSelection";

    void ShowMarker(Runtime::SceneObject& target);
    void HideMarker();

private:
    Runtime::Ref<Runtime::SceneObject> marker;  // made again when its scene is gone
};

}  // namespace Korvath::Controls::Scan
