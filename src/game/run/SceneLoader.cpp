/*
 * Loads a scene over several frames, enters it, starts its game and tells the caller how that
 * went. All LoadScene overloads meet in the one that starts AsyncLoader, and failures end in
 * Answer(false). The routine and enterScene's answer share isLoading and enteredScene. The loading
 * screen stays up after a successful entry until the OnSceneLoaded component in the new scene
 * hides it.
 */
#include "game/run/SceneLoader.h"

#include <utility>

#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/run/AbstractGameRunner.h"
#include "game/run/LightManager.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Scene.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Pointer.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/LoadingScreen.h"

namespace Korvath::Scene {

namespace {

constexpr float LOADED = 0.9f;  // how far the engine's own progress goes

// Playlists: the menu's and the arena's never play at once.
constexpr const char* MENU_MUSIC = "MainThemeController";
constexpr const char* ARENA_MUSIC = "AmbientController";

// Cinematic mode changes only the file; id and playlist stay those of the same scene.
const std::string& SceneFile(const Resources::SceneResource& scene) {
    return Settings::GameSettings::isCinematicMode ? scene.cinematicSceneName : scene.sceneName;
}

}  // namespace

// All three services must be registered before the loader is made.
SceneLoader::SceneLoader()
    : resourceManager(GameRegister::Get<Resources::ResourceManager>()),
      profile(GameRegister::Get<Model::UserProfile>()),
      lightManager(GameRegister::Get<LightManager>()) {}

void SceneLoader::Init(GUI::LoadingScreen* screen) { loadingScreen = screen; }

void SceneLoader::LoadScene(int16_t id, Callback done, ChapterStartParams chapterParams) {
    try {
        // done is passed as a copy, so the catch below still has it and Fail can answer the
        // caller.
        LoadScene(resourceManager->GetSceneById(id), done, chapterParams);
    } catch (const std::exception& error) {
        callback = std::move(done);
        Fail(error);
    }
}

void SceneLoader::LoadScene(std::string_view name, Callback done, ChapterStartParams chapterParams) {
    try {
        LoadScene(resourceManager->GetSceneByName(name), done, chapterParams);
    } catch (const std::exception& error) {
        callback = std::move(done);
        Fail(error);
    }
}

void SceneLoader::LoadScene(const Resources::SceneResource& scene, Callback done, ChapterStartParams chapterParams) {
    callback = std::move(done);
    isLoading = true;
    const auto& run = profile->GetSceneData();
    // Read before the new scene is entered, while the profile still has the old run. No run means
    // the player comes from the menu.
    previousSceneId = run ? run->sceneId : MAIN_MENU;
    if (loadingScreen) loadingScreen->Show();
    Runtime::stop(loaderRoutine);
    // The routine keeps the address of the scene over many frames, so the resource must live until
    // the load ends. chapterParams goes in by value for the same reason.
    loaderRoutine = Runtime::start(*GameRegister::Self(), AsyncLoader(this, &scene, chapterParams));
}

Runtime::Routine SceneLoader::AsyncLoader(SceneLoader* loader, const Resources::SceneResource* scene,
                                          ChapterStartParams chapterParams) {
    std::optional<Runtime::Scene::Loading> loading;
    try {
        loading = Runtime::Scene::load(SceneFile(*scene));
    } catch (const std::exception& error) {
        loader->Fail(error);
        co_return;
    }
    while (!loading->done()) {
        // Scales the engine's range to a full bar: 0.45 / 0.9 shows as 0.5.
        if (loader->loadingScreen) loader->loadingScreen->Progress(loading->progress() / LOADED);
        co_await Runtime::nextFrame();
    }
    try {
        loader->EnterAndStart(*scene, chapterParams);
    } catch (const std::exception& error) {
        loader->Fail(error);
        co_return;
    }
    // OnEnterSceneResult has already answered the caller with false.
    if (!loader->enteredScene) co_return;
    if (!loader->isLoading) loader->OnSceneLoaded(*scene);
    co_await Runtime::nextFrame();
    loader->Answer(true);
}

void SceneLoader::EnterAndStart(const Resources::SceneResource& scene, const ChapterStartParams& chapterParams) {
    // An earlier load may have left it true. enterScene has to call back before it returns, since
    // the flag is read right after.
    enteredScene = false;
    enterScene(scene.id, chapterParams.resumeFromSavePoint, [this](bool result) { OnEnterSceneResult(result); });
    if (!enteredScene) return;
    // A scene without a runner still counts as entered; it just starts no game.
    if (auto* runner = Runtime::Scene::one<Game::Local::AbstractGameRunner>()) {
        runner->StartGame(chapterParams);
        OnGameStarted.raise(chapterParams.resumeFromSavePoint);
    }
}

void SceneLoader::OnEnterSceneResult(bool result) {
    lightManager->InitSceneLight();
    if (result) {
        isLoading = false;
        enteredScene = true;
        return;
    }
    if (loadingScreen) loadingScreen->Hide();
    Answer(false);
}

void SceneLoader::OnSceneLoaded(const Resources::SceneResource& scene) {
    const bool menu = scene.id == MAIN_MENU;
    // Only the menu asks for some movement before a touch becomes a drag.
    Runtime::Touch::setDragThreshold(menu ? 15 : 0);
    Runtime::Audio::stopPlaylist(menu ? ARENA_MUSIC : MENU_MUSIC);
    if (menu)
        Runtime::Audio::startPlaylist(MENU_MUSIC, "MainTheme");
    else
        Runtime::Audio::startPlaylist(ARENA_MUSIC, scene.ambientPlaylist);
}

// Whoever asked for the scene hears that it failed, and nobody stays behind the loading screen.
void SceneLoader::Fail(const std::exception& error) {
    Runtime::Console::exception(error);
    ::Korvath::Utils::DebugUtils::reportBug(error, false);
    if (loadingScreen) loadingScreen->Hide();
    Answer(false);
}

void SceneLoader::Answer(bool result) {
    // The member is emptied before the call, so the callback hears only one answer and may itself
    // start another load with a new callback.
    if (const Callback call = std::exchange(callback, {})) call(result);
}

void SceneLoader::Hide() {
    if (loadingScreen) loadingScreen->Hide();
    isLoading = false;
}

void OnSceneLoaded::onCreated() { sceneLoader = GameRegister::Get<SceneLoader>(); }

// Hides the screen once loading is over and 15 frames have been skipped: a scene that is ready
// from the start shows on its 16th frame. If loading goes on, the countdown from 180 reaches 0 on
// the 181st frame and the screen goes anyway.
void OnSceneLoaded::onFrame() {
    if (sceneLoader->IsLoading() || skipFirstFrames < 1) {
        if (skipFirstFrames == 0) HideLoadScreen();
    } else if (skipped >= 15) {
        skipFirstFrames = 0;
        HideLoadScreen();
    }
    // After hiding, the counter drops from 0 to -1, so even if the component were enabled again it
    // would not hide the screen twice.
    --skipFirstFrames;
    ++skipped;
}

void OnSceneLoaded::HideLoadScreen() {
    sceneLoader->Hide();
    setEnabled(false);
    // Raised last, so listeners find the screen hidden and IsLoading false.
    sceneLoader->OnLoadFinished.raise();
}

}  // namespace Korvath::Scene

template struct Runtime::Registered<Korvath::Scene::OnSceneLoaded>;
