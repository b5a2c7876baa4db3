/*
 * Runs the START_UP table from top to bottom when the component is enabled, and begins the session
 * once the GDPR service calls DoStart. The steps capture nothing and get the manager as their
 * argument, so what one of them looks up for later ones, such as tickEngine, is kept in the
 * manager's fields. A step that throws ends the start-up and quits the game. From then on the
 * component mainly passes the back key on, while the services it has wired together live in the
 * GameRegister.
 */
#include "app/ApplicationManager.h"

#include "app/GdprService.h"
#include "app/PostInitializeService.h"
#include "app/SessionStart.h"
#include "app/Tests.h"
#include "app/TickEngine.h"
#include "common/MobileLogger.h"
#include "common/ObjectPool.h"
#include "common/SpritesStore.h"
#include "data/DataProvider.h"
#include "data/ResourceManager.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/DailyAdCountersService.h"
#include "features/economy/FastBattleService.h"
#include "features/economy/RestoreEnergyService.h"
#include "features/rewards/RenewalService.h"
#include "features/run/EnterSceneController.h"
#include "features/run/SavePointService.h"
#include "features/run/UserProgressController.h"
#include "game/config/JsonConfigResolver.h"
#include "game/run/AdventureAbilitiesController.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/GameContext.h"
#include "game/run/LightManager.h"
#include "game/run/SceneLoader.h"
#include "gui/battle/EventsController.h"
#include "gui/battle/SceneMenu.h"
#include "gui/economy/AwardPopups.h"
#include "gui/menu/CoinsPurchaseBox.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "gui/menu/SettingsMenu.h"
#include "gui/offers/BuyItemPopup.h"
#include "network/DiskNotice.h"
#include "platform/AttributionBehaviour.h"
#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Threads.h"
#include "runtime/drawing/Light.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"
#include "runtime/system/App.h"
#include "runtime/system/Input.h"
#include "runtime/system/Sdk.h"
#include "runtime/widgets/Joystick.h"
#include "scene/GameMaster.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "services/UserSettings.h"
#include "windows/AppMenu.h"
#include "windows/DisplayWindowManager.h"
#include "windows/ExitApplicationUtils.h"
#include "windows/Intro.h"
#include "windows/LoadingPopup.h"
#include "windows/LoadingScreen.h"
#include "windows/MessageBox.h"
#include "windows/MessageBoxBehaviour.h"
#include "windows/PopupMessage.h"

namespace Korvath {

using Quorvane::Logging::MobileLogger;

// After the last scene object is gone; the log file last, since all the others may write to it.
static const Runtime::OnClear endOfRun([] {
    GameRegister::reset();
    Settings::GameSettings::reset();
    Utils::DebugUtils::reset();
    MobileLogger::close();
});

namespace {

namespace Application = Runtime::Application;
namespace Console = Runtime::Console;
using Network::Controllers::EnterSceneController;
using Network::Controllers::UserProgressController;
using Settings::GameSettings;
using Settings::UserSettings;
using Utils::DebugUtils;

// activated() is reported only to an SDK that is initialised: at once if it already is, otherwise
// from the callback of initialise(). The callback holds a reference to the SDK object itself, so
// it doesn't depend on this function still running.
void StartSocialSdk() {
    auto& social = Runtime::SocialSdk::current();
    if (social.initialised())
        social.activated();
    else
        social.initialise([&social] { social.activated(); });
}

// The keys come from the application's settings, not from the source. The fields have to stand in
// the order in which their struct declares them, as C++ demands of designated initialisers.
void InitPublisherSdk() {
    Runtime::PublisherSdk::current().start({
        .appId = Application::setting("KORVATH_PUBLISHER_APP_ID"),
        .clientSecret = Application::setting("KORVATH_PUBLISHER_CLIENT_SECRET"),
        .trackerKey = Application::setting("KORVATH_PUBLISHER_TRACKER_KEY"),
        .forwardMetrics = true,
        .debug = UserSettings::IsPublisherSdkDebug(),
    });
}

// What the back key does when there is no dialog to close. Nobody is asked whether he wants to quit while something is
// on its way, a run behind the loading screen or the results of one: the question would stand over it.
void LeaveStageOrGame() {
    const auto& app = *GameRegister::Get<GUI::AppMenu>();
    const auto* gameMaster = GameRegister::Get<Game::GameContext>()->gameMaster;
    // There may be no game master at all, or one left in the Inactive state; both mean that no run
    // is going on. Otherwise the key belongs to the scene menu.
    if (gameMaster && gameMaster->status() != Game::GameStatus::Inactive)
        app.sceneMenu()->OnExit();
    else if (!app.mainMenu->loadingScreen->IsShowed() && !app.sceneMenu()->AreResultsDue())
        GUI::Utils::ExitApplicationUtils::OnExit();
}

}  // namespace

// Later steps rely on earlier ones: see docs/start-up.md before you move one.
const ApplicationManager::Step ApplicationManager::START_UP[] = {
    {"services",
     [](ApplicationManager&) {
         // Stands first because the later steps fetch their services from the register. The
         // exception is caught in onEnabled, which names this step in the log.
         if (!GameRegister::Self()) throw Runtime::KeyNotFoundError("The first scene has no active GameRegister.");
     }},
    {"run in background", [](ApplicationManager&) { Application::setRunInBackground(true); }},
    {"login", [](ApplicationManager&) { GameSettings::login = UserSettings::GetPlatformID(); }},
    {"bug reports", [](ApplicationManager&) { DebugUtils::Initialize(Application::inEditor()); }},
    {"design data", [](ApplicationManager&) { DataProvider::Instance()->LoadDataFromFiles(); }},
    {"resources", [](ApplicationManager& app) { app.InitResourceManager(); }},
    {"definitions", [](ApplicationManager& app) { app.InitConfigs(); }},
    {"stored settings", [](ApplicationManager&) { SessionStart::RestoreGameSettings(); }},
    {"hooks",
     [](ApplicationManager& app) { app.postInitializeService = GameRegister::Get<Services::PostInitializeService>(); }},
    {"ticks", [](ApplicationManager& app) { app.tickEngine = GameRegister::Get<Common::TickEngine>(); }},
    {"player's tables", [](ApplicationManager&) { SessionStart::InitDao(); }},
    {"credentials", [](ApplicationManager&) { SessionStart::InitPlatform(); }},
    {"test groups", [](ApplicationManager&) { SessionStart::InitAB(); }},
    {"dialogs", [](ApplicationManager& app) { app.InitDialogs(); }},
    {"scene loader",
     [](ApplicationManager& app) {
         // The loader enters scenes through a bound method of the registered controller. It is set
         // before Init, so the loader is complete by the time it gets its loading screen.
         auto& loader = *GameRegister::Get<Scene::SceneLoader>();
         loader.enterScene = {GameRegister::Get<EnterSceneController>(), &EnterSceneController::EnterToScene};
         loader.Init(app.loadingScreen.get());
     }},
    {"attribution by the maker", [](ApplicationManager&) { Services::CrmAttribution::initialize(); }},
    {"publisher services", [](ApplicationManager&) { InitPublisherSdk(); }},
    {"splash", [](ApplicationManager&) { GameRegister::Get<GUI::Intro::Intro>()->Show(); }},
    {"shared screens",
     [](ApplicationManager& app) {
         // Hands the screens wired to this component on to AppMenu, where code that doesn't know
         // the manager can find them. LeaveStageOrGame is such code: it reads mainMenu and
         // sceneMenu() from there, so this step comes before the one for the back key.
         auto& shared = *GameRegister::Get<GUI::AppMenu>();
         shared.mainMenu = app.mainMenu;
         shared.Share(app.mainMenu->sceneMenu, app.mainMenu->rewardingPopup, app.mainMenu->advertising);
         shared.joystick = app.joystick;
         shared.lvlUpPopup = app.lvlUpPopup;
         shared.buyItemPopup = app.buyItemPopup;
         shared.coinsPurchaseBox = app.coinsPurchaseBox;
     }},
    {"back key",
     [](ApplicationManager&) {
         // The end of the back key's path: onFrame calls OnExit of the window manager, and this
         // handler takes over when there is nothing to close.
         GameRegister::Get<GUI::Common::DisplayWindowManager>()->OnNothingToClose.add(LeaveStageOrGame);
     }},
    {"ticked services",
     [](ApplicationManager& app) {
         // Needs the "ticks" step, since tickEngine is null before it. One more service, the disk
         // notice, is added only in DoStart.
         app.tickEngine->Add(GameRegister::Get<Services::DailyAdCountersService>());
         app.tickEngine->Add(GameRegister::Get<GUI::Popup::PopupMessage>());
         app.tickEngine->Add(GameRegister::Get<Services::RestoreEnergyService>());
         app.tickEngine->Add(GameRegister::Get<Services::RenewalService>());
     }},
    {"connection", [](ApplicationManager& app) { SessionStart::Connect(app, *app.tickEngine); }},
    {"growth and characters of a run",
     [](ApplicationManager& app) {
         auto& screens = *app.mainMenu->sceneMenu;
         auto& abilities = *GameRegister::Get<Game::Player::AdventureAbilitiesController>();
         // A pointer to the controller's own history, not a copy, so the abilities see what is
         // added to it later. It is set before Init, and the controller has to outlive its use.
         abilities.stagesHistory = &GameRegister::Get<UserProgressController>()->CurrentChapterStagesHistory;
         abilities.Init();
         GameRegister::Get<Game::Player::AdventureLevelUpController>()->Init();
         GameRegister::Get<Game::Player::EventsController>()->Init(screens);
         GameRegister::Get<Services::SavePointService>();  // hears of runs from now on
     }},
    {"menu light",
     [](ApplicationManager& app) {
         // The light is the one field described as optional, so what is passed here may be null.
         GameRegister::Get<Scene::LightManager>()->SetMainMenuLight(app.menuCharacterLight.get());
     }},
    {"server controllers", [](ApplicationManager&) { SessionStart::StartControllers(); }},
    {"cinematic mode", [](ApplicationManager&) { GameSettings::isCinematicMode = false; }},
    {"settings", [](ApplicationManager& app) { app.mainMenu->settingsMenu->Init(); }},
    {"profile's followers", [](ApplicationManager& app) { app.InitProfileFollowers(); }},
};

// The names are the keys by which the scene's data fills these fields, so renaming one here means
// renaming it there too.
void ApplicationManager::describe(Runtime::Fields& fields) {
    fields.ref("spritesStore", spritesStore);
    fields.ref("msgBox", msgBox);
    fields.ref("loadingPopup", loadingPopup);
    fields.ref("messages", messages);
    fields.ref("intro", intro);
    fields.ref("loadingScreen", loadingScreen);
    fields.optional("menuCharacterLight", menuCharacterLight);
    fields.ref("damageContainersPool", damageContainersPool);
    fields.ref("mainMenu", mainMenu);
    fields.ref("joystick", joystick);
    fields.ref("lvlUpPopup", lvlUpPopup);
    fields.ref("buyItemPopup", buyItemPopup);
    fields.ref("coinsPurchaseBox", coinsPurchaseBox);
}

void ApplicationManager::onCreated() { StartSocialSdk(); }

// Runs the steps in the order of the table and stops at the first one that throws a
// std::exception; other kinds of exception are not caught here. If "resources" fails, for example,
// the later steps don't run and tickEngine is still null.
void ApplicationManager::onEnabled() {
    for (const auto& [name, run] : START_UP) {
        try {
            run(*this);
        } catch (const std::exception& error) {
            Console::exception(error);
            MobileLogger::logError(std::string("The game can't start: its step \"") + name + "\" failed.", true);
            Application::quit(1);
            // Asking the application to quit doesn't leave this function. The component therefore
            // switches itself off, so that it doesn't work on with fields that were never set, and
            // returns before the next step.
            setEnabled(false);
            return;
        }
    }
}

// Relies on the "design data" step, whose tables it hands to the resource manager together with
// the sprites. The manager is initialised first, since the profile's DAO is given a function that
// asks it for default weapons. That function keeps the pointer, so the manager has to be there
// whenever it is called.
void ApplicationManager::InitResourceManager() {
    auto* resources = GameRegister::Get<Resources::ResourceManager>();
    resources->Initialize(*DataProvider::Instance(), spritesStore->Sprites);
    GameRegister::Get<Services::FastBattle::FastBattleService>()->OnAppInit();
    GameRegister::Get<Dao::UserProfileDao>()->Init(
        {1, 2}, [resources](int32_t heroId) { return resources->CreateDefaultWeapon(heroId); });
}

void ApplicationManager::InitConfigs() { Game::Config::JsonConfigResolver::ProcessAll(); }

// Connects the dialog services with their objects in the scene. It has to come before the "splash"
// step, which shows the intro. The message box and the intro are passed by reference, so both must
// be set in the scene; the other two are passed as pointers.
void ApplicationManager::InitDialogs() {
    GameRegister::Get<GUI::Popup::MessageBox>()->Init(*msgBox);
    GameRegister::Get<GUI::Popup::LoadingPopup>()->Init(loadingPopup.get());
    GameRegister::Get<GUI::Popup::PopupMessage>()->Init(messages.get());
    GameRegister::Get<GUI::Intro::Intro>()->Init(*intro);
}

// The one step that deals with its own errors: a failure is logged and reported as a bug, but the
// game still starts. It uses postInitializeService, which the "hooks" step has looked up.
void ApplicationManager::InitProfileFollowers() {
    try {
        postInitializeService->OnProfileInitialized(*damageContainersPool);
    } catch (const std::exception& error) {
        MobileLogger::logError("POST-INITIALIZE ERROR", error, true);
        DebugUtils::reportBug(error, false);
    }
}

// The session doesn't begin here but when the service calls DoStart, so IsInitialized() stays
// false until then.
void ApplicationManager::onStarted() {
    GameRegister::Get<Services::GdprService>()->ShowPopupIfNeed({this, &ApplicationManager::DoStart});
}

// Begins the session: checks in, loads the menu scene, shows the menu over it and starts watching
// the disk. What has to wait for a filled menu is posted at the end.
void ApplicationManager::DoStart() {
    initialized = true;
    SessionStart::InitialCheckin();
    Runtime::Scene::load("MainMenu");
    mainMenu->Show(true, true);
    auto& saved = *GameRegister::Get<Services::SavePointService>();
    // Decided once and carried by value into the posted call, so both uses agree: either the
    // tutorial may be loaded now, or the saved run is resumed later, not both.
    const bool isRunUnfinished = !saved.IsEmpty();
    if (!isRunUnfinished) mainMenu->mapMenu->LoadTutorialIfNeeded();
    auto* disk = GameRegister::Get<Network::DiskNotice>();
    tickEngine->Add(disk);
    disk->Suspect();
    if (Tests::Enabled()) Tests(*this).Run();
    GameRegister::Get<GUI::Popup::LoadingPopup>()->Hide();
    // The menu needs a frame to fill itself. Until then it would be seen half empty.
    Runtime::post([&saved, isRunUnfinished] {
        // Runs after DoStart has returned. That is fine for saved, which refers to the registered
        // service and not to a local object. The intro is hidden first, so a resumed run doesn't
        // start behind it.
        GameRegister::Get<GUI::Intro::Intro>()->Hide();
        if (isRunUnfinished) saved.ResumeFromSavePoint();
    });
}

void ApplicationManager::onFrame() {
    if (Runtime::Input::back()) GameRegister::Get<GUI::Common::DisplayWindowManager>()->OnExit();
}

// Acts only on the way into the pause, and only with the publisher SDK's debug setting on. The
// answer arrives through a callback and goes to the console as an error, whatever it says.
void ApplicationManager::onAppPaused(bool paused) {
    if (!paused || !UserSettings::IsPublisherSdkDebug()) return;
    Runtime::PublisherSdk::current().check([](const std::string& answer) { Console::error(answer); });
}

}  // namespace Korvath

// Makes the component known by its type, so that a scene can contain it. It stands outside Korvath
// because the template belongs to Runtime.
template struct Runtime::Registered<Korvath::ApplicationManager>;
