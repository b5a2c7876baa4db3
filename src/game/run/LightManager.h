#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Ref.h"

namespace Korvath::Scene {

// Switches a scene's sun and its projected shadow on.
class LightManager {
public:
    void InitSceneLight();
    void EnableMainLight() { SetMainLight(true); }
    void DisableMainLight() { SetMainLight(false); }
    void SetMainMenuLight(Runtime::Light* light);

    Runtime::Ref<Runtime::Light> mainMenuLight;

private:
    static void SetMainLight(bool enabled);
};

}  // namespace Korvath::Scene
