#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "data/ProgressNames.h"
#include "game/run/SceneObjects.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Routine.h"

namespace Korvath::GUI {
class LoadingScreen;
}
namespace Korvath::Model {
class UserProfile;
}
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Scene {

class LightManager;

// The one road from scene to scene: into a chapter and back to the menu.
class SceneLoader {
public:
    static constexpr int16_t MAIN_MENU = 1;
    using Callback = std::function<void(bool)>;

    SceneLoader();

    void Init(GUI::LoadingScreen* screen);

    // Enters the scene of this id, with whether a saved run goes on, and answers whether that went well. The start sets
    // it, since it lies above.
    Runtime::Action<int32_t, bool, const Callback&> enterScene;

    // The callback hears once whether the scene was entered. A later load drops an earlier one with its callback.
    void LoadScene(int16_t id, Callback done = {}, ChapterStartParams chapterParams = {});
    void LoadScene(std::string_view name, Callback done = {}, ChapterStartParams chapterParams = {});
    void LoadScene(const Resources::SceneResource& scene, Callback done = {}, ChapterStartParams chapterParams = {});

    void Hide();  // the loading screen
    bool IsLoading() const { return isLoading; }
    void SetPreviousScene(int16_t id) { previousSceneId = id; }
    int16_t GetPreviousScene() const { return previousSceneId; }

    Runtime::Signal<bool> OnGameStarted;  // with whether a saved run goes on
    Runtime::Signal<> OnLoadFinished;     // the loading screen is gone

private:
    static Runtime::Routine AsyncLoader(SceneLoader* loader, const Resources::SceneResource* scene,
                                        ChapterStartParams chapterParams);
    void EnterAndStart(const Resources::SceneResource& scene, const ChapterStartParams& chapterParams);
    void OnEnterSceneResult(bool result);
    void OnSceneLoaded(const Resources::SceneResource& scene);
    void Fail(const std::exception& error);
    void Answer(bool result);

    Runtime::Ref<GUI::LoadingScreen> loadingScreen;
    Resources::ResourceManager* resourceManager;
    Model::UserProfile* profile;
    LightManager* lightManager;
    int16_t previousSceneId = MAIN_MENU;
    bool isLoading = false;
    bool enteredScene = false;
    Runtime::RoutineHandle loaderRoutine;
    Callback callback;
};

// Stands in every scene and takes the loading screen away: when the scene has settled, or when it takes too long.
class OnSceneLoaded : public Runtime::Component {
public:
    void onCreated() override;
    void onFrame() override;

private:
    void HideLoadScreen();

    int skipFirstFrames = 180;
    int skipped = 0;
    SceneLoader* sceneLoader = nullptr;
};

}  // namespace Korvath::Scene
