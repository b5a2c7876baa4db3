/*
 * Wakes the main camera, gives its projected shadow a sun and switches the scene's main light on.
 */
#include "game/run/LightManager.h"

#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Light.h"
#include "runtime/scene/Scene.h"
#include "scene/visuals/ProjectedShadow.h"

namespace Korvath::Scene {

namespace {

// Null if no object has the tag or the object has no Light; the callers check.
Runtime::Light* TaggedLight(std::string_view tag) {
    const auto* object = Runtime::Scene::findTagged(tag);
    return object ? object->get<Runtime::Light>() : nullptr;
}

}  // namespace

void LightManager::InitSceneLight() {
    if (auto* camera = Runtime::Camera::main()) {
        camera->object().setActive(true);
        if (auto* shadow = camera->object().get<ProjectedShadow>()) {
            Runtime::Light* sun = TaggedLight("ShadowMainLight");
            if (sun) sun->setEnabled(true);
            // The scene's own shadow light comes first. The main menu's light steps in when there
            // is none, and isn't switched on here.
            if (!sun) sun = mainMenuLight.get();
            if (sun) shadow->SunLight = sun;
            // Without either light the shadow is off and SunLight keeps its former value.
            shadow->setEnabled(sun);
            shadow->TakeSizeOfPreset();
            shadow->Init();
        }
    }
    EnableMainLight();
}

void LightManager::SetMainMenuLight(Runtime::Light* light) { mainMenuLight = light; }

void LightManager::SetMainLight(bool enabled) {
    if (auto* light = TaggedLight("MainLight")) light->setEnabled(enabled);
}

}  // namespace Korvath::Scene
