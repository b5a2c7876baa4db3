#include "gui/battle/ReturnFromRun.h"

#include "common/MobileLogger.h"
#include "common/Wait.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/Interstitial.h"
#include "features/run/UserProgressController.h"
#include "game/run/SceneLoader.h"
#include "gui/Shortcuts.h"
#include "gui/menu/ChapterSelectionWindow.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "gui/menu/NewChapterUnblockedWindow.h"
#include "gui/menu/RateApplicationService.h"
#include "gui/menu/TopMenu.h"
#include "gui/offers/PremiumSubscriptionsPopup.h"
#include "platform/StatisticEventsUtils.h"
#include "runtime/base/Console.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/LoadingScreen.h"
#include "windows/MessageBox.h"

namespace Korvath::GUI::Scene::ReturnFromRun {

using Advertising::Interstitial;
using Korvath::Scene::SceneLoader;
using Resources::SceneResource;
using Runtime::Localisation::translate;
namespace Preferences = Runtime::Preferences;
using Earned = VictoryMenu::EarnedThings;

namespace {

constexpr int32_t FIRST_WITH_ONE_BEFORE = 2;
constexpr size_t ENOUGH_RUNS = 3;  // who has played the chapter that often knows what he does

// The last chapter when the player was told that it is the last one: a later version may go on.
constexpr const char* END_SHOWN_PREF = "END_SHOWN_PREF";

// What an interstitial depends on, as it was before the menu's scene replaced the run.
struct Course {
    int32_t stageProgress, stages;
    bool wasTutorial;
};

// Calls one of the two, the second one where none is due.
void ShowInterstitial(const Course& run, const Runtime::Action<>& onShown, const Runtime::Action<>& onNone) {
    auto* advertising = GameRegister::Get<AppMenu>()->advertising();
    if (run.wasTutorial || !advertising) return onNone();
    advertising->GetInterstitial().ShowInterstitialIfNecessary(Interstitial::DEFAULT_INTERSTITIAL, run.stageProgress,
                                                               run.stages, onShown, onNone, true);
}

void LoadMenu(Runtime::Action<> then) {
    GameRegister::Get<SceneLoader>()->LoadScene(SceneLoader::MAIN_MENU, [then](bool success) {
        if (!success) return Quorvane::Logging::MobileLogger::logError("Failed to load main menu!", true);
        menu().IgnoreTouches();  // the next run's button lies where the results were tapped
        then();
    });
}

void OfferSubscription() { menu().premiumSubscriptionsPopup->ShowAfterTutorialIfNecessary(); }

// Its window carries what follows.
bool ShowNewUnlockedChapter(const SceneResource* unlocked, const Runtime::Action<>& onClose) {
    if (!unlocked) return false;
    menu().newChapterUnblockedWindow->Show(static_cast<int16_t>(unlocked->id), onClose);
    menu().mapMenu->SelectChapter(unlocked->chapterNumber);  // again: an older profile may have come since the results
    menu().mapMenu->UpdateMenu();
    return true;
}

// Behind the last chapter there is only a card. It opens once; coins fly in front of it.
bool ShowEnd(const Runtime::Action<>& meanwhile) {
    const SceneResource& chapter = menu().mapMenu->SelectedChapter();
    const int32_t number = chapter.chapterNumber;
    const bool isWon = number == player().GetCurrentChapter() && player().GetChapterProgress() >= chapter.stages;
    if (!isWon || resources().GetChapterSceneByNumber(number + 1) || Preferences::whole(END_SHOWN_PREF) >= number)
        return false;
    Preferences::set(END_SHOWN_PREF, number);
    Preferences::save();
    menu().chapterSelectionWindow->Show(1);
    meanwhile();
    return true;
}

// What was earned isn't shown yet: it flies to its counter when nothing stands in front.
void ShowMenu(const SceneResource* unlocked, const Earned& earned) {
    Korvath::Utils::StatisticEventsUtils::TrySendEarnVirtualCurrencyEvent(earned.credits, earned.coins, earned.scrolls);
    menu().Show(earned.coins < 1, earned.credits < 1);
    menu().topMenu->ShowBeforeFlight(earned.coins, earned.credits);
    GameRegister::Get<Helpers::GuiInstructorController>()->OnProfileUpdated();
    Korvath::Utils::Wait::ForFrames(5, {&menu(), [] { menu().GoToScreen(Common::MainMenuScreenIndex::MAP, true); }});

    const Runtime::Action<> offer = earned.wasTutorial ? Runtime::Action<>(OfferSubscription) : nullptr;
    const Runtime::Action<> flight = menu().topMenu->GetTweensFromCenter(earned.credits > 0, earned.coins > 0, offer);
    const Runtime::Action<> rest = flight ? flight : offer;
    const auto showWhatComes = [=] { return ShowNewUnlockedChapter(unlocked, flight) || ShowEnd(rest); };
    const auto afterInterstitial = [=] {
        if (!showWhatComes()) rest();
    };
    const auto withoutOne = [=] {
        if (showWhatComes()) return;
        if (!GameRegister::Get<Services::RateApplicationService>()->RateIfNeed(flight)) rest();
    };
    const Course run{earned.stageProgress, earned.stages, earned.wasTutorial};
    // Behind the loading screen nobody would see how the next window opens and where the coins come from.
    Korvath::Utils::Wait::While([] { return menu().loadingScreen->IsShowed(); },
                                {&menu(), [=] { ShowInterstitial(run, afterInterstitial, withoutOne); }});
}

}  // namespace

bool SuggestPrevChapter() {
    const auto& profile = player();
    const Model::SceneData& run = *profile.GetSceneData();
    const SceneResource& scene = resources().GetSceneById(run.sceneId);
    return profile.GetCurrentChapter() >= FIRST_WITH_ONE_BEFORE && scene.chapterNumber == profile.GetCurrentChapter() &&
           run.stageProgress < scene.stages / 2 &&
           GameRegister::Get<Network::Controllers::UserProgressController>()->CurrentChapterStagesHistory.size() <
               ENOUGH_RUNS;
}

void FromResults(const SceneResource* unlocked, const Earned& earned) {
    const auto go = [unlocked, earned](bool toPreviousChapter) {
        if (toPreviousChapter) menu().mapMenu->SendBack();
        LoadMenu([unlocked, earned] { ShowMenu(unlocked, earned); });
    };
    if (!SuggestPrevChapter()) return go(false);
    constexpr bool ONLY_AN_ANSWER_CLOSES_IT = true;
    GameRegister::Get<Popup::MessageBox>()->ShowOkCancel(
        translate("SuggestPrevChapterHeader"), translate("SuggestPrevChapter"), go, {}, {}, ONLY_AN_ANSWER_CLOSES_IT);
}

void Quit(Runtime::Action<> beforeMainMenu) {
    const auto& run = *player().GetSceneData();
    const int32_t stages = resources().GetSceneById(run.sceneId).stages;
    LoadMenu([beforeMainMenu, course = Course{run.stageProgress, stages, run.isTutorialRun}] {
        beforeMainMenu();
        menu().Show(true, true);
        if (course.wasTutorial) return OfferSubscription();
        ShowInterstitial(course, [] { Runtime::Console::info(" +-+-+ ShowInterstitial onSucces"); }, {});
    });
}

void LoadInterstitial() {
    auto* advertising = GameRegister::Get<AppMenu>()->advertising();
    if (!advertising) return;
    auto& interstitial = advertising->GetInterstitial();
    if (!interstitial.IsInterstitialReady()) interstitial.LoadInterstitial();
}

}  // namespace Korvath::GUI::Scene::ReturnFromRun
