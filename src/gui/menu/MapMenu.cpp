#include "gui/menu/MapMenu.h"

#include <algorithm>
#include <utility>

#include "common/MobileLogger.h"
#include "common/Wait.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/EnergyController.h"
#include "features/economy/TutorialController.h"
#include "features/rewards/StageRewardController.h"
#include "game/run/SceneLoader.h"
#include "gui/framework/AppMenu.h"
#include "gui/menu/ChapterSelectionWindow.h"
#include "gui/menu/ChapterWorlds.h"
#include "gui/menu/EnergyPurchaseBox.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/TopMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/sound/Audio.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "services/DebugUtils.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::GUI::Main {

using Network::Controllers::EnergyController;
using Quorvane::Logging::MobileLogger;
using Runtime::format;
using Runtime::Localisation::translate;
using Settings::GameSettings;
namespace Preferences = Runtime::Preferences;

static const Runtime::Registered<Runtime::Component(), MapMenu> registered;

static MainMenu& menu() { return *GameRegister::Get<AppMenu>()->mainMenu; }

void MapMenu::describe(Runtime::Fields& fields) {
    MainMenuTab::describe(fields);
    fields.ref("playBtn", playBtn);
    fields.ref("chapterName", chapterName);
    fields.ref("curChapterProgress", curChapterProgress);
    fields.ref("goalsText", goalsText);
    fields.ref("progressBar", progressBar);
    fields.ref("worlds", worlds);
    fields.call("OnSelectChapterClick", &MapMenu::OnSelectChapterClick);
}

void MapMenu::Init() {
    profile = GameRegister::Get<Model::UserProfile>();
    resourceManager = GameRegister::Get<Resources::ResourceManager>();
    const int32_t saved = Preferences::whole(SELECTED_CHAPTER_NUMBER_PREF);
    freshInstall = saved == 0;
    SelectChapter(saved == 0 ? profile->GetCurrentChapter() : std::min(saved, profile->GetCurrentChapter()));
    playBtn->addHandler({this, &MapMenu::OnPlayBtnClick});
    UpdateMenu();
}

void MapMenu::SelectChapter(int32_t number) {
    const auto* chapter = resourceManager->GetChapterSceneByNumber(number);
    for (int32_t last = number; !chapter && last > 1;) chapter = resourceManager->GetChapterSceneByNumber(--last);
    if (!chapter) throw Runtime::KeyNotFoundError("The game has no chapters.");
    if (chapter->chapterNumber != number)
        MobileLogger::logError(format("There is no chapter {0}", number), true);
    else if (number > profile->GetCurrentChapter()) {
        profile->SetCurrentChapter(number);
        profile->SetChapterProgress(0);
    }
    selectedChapter = chapter;
    Preferences::set(SELECTED_CHAPTER_NUMBER_PREF, chapter->chapterNumber);
    Preferences::save();
}

void MapMenu::UpdateMenu() {
    ShowGoal();
    if (profile->GetCurrentChapter() < selectedChapter->chapterNumber) SelectChapter(profile->GetCurrentChapter());
    const int32_t number = selectedChapter->chapterNumber;
    worlds->Show(number);
    chapterName->setText(format("{0}. {1}", number, translate("ChapterName" + std::to_string(number))));
    const int32_t progress = Progress(number);
    curChapterProgress->setText(Runtime::replaceAll(translate("ChapterProgress"), "{count}",
                                                    format("{0}/{1}", progress, selectedChapter->stages)));
    progressBar->setFill(static_cast<float>(progress) / static_cast<float>(std::max(selectedChapter->stages, 1)));
}

// A finished chapter is full.
int32_t MapMenu::Progress(int32_t chapter) const {
    if (chapter == profile->GetCurrentChapter()) return profile->GetChapterProgress();
    return chapter > profile->GetCurrentChapter() ? 0 : selectedChapter->stages;
}

void MapMenu::ShowGoal() {
    const auto* next = GameRegister::Get<Network::Controllers::StageRewardController>()->GetNextReward();
    goalsText->object().parent()->setActive(next);
    if (next) goalsText->setText(format("{0} {1}-{2}", translate("Reach"), next->chapter, next->stage));
}

void MapMenu::RestoreChapterOnReinstall(bool force) {
    const bool fresh = std::exchange(freshInstall, false);
    if (!force && !fresh) return;
    const auto log = [](const std::string& text) {
        MobileLogger::logWarning("MapMenu.RestoreChapterOnReinstall: " + text, true);
    };
    log(format("freshInstall={0}, force={1}", fresh, force));
    const int32_t was = selectedChapter->chapterNumber, now = profile->GetCurrentChapter();
    if (!profile->GetSceneData()->AtMainMenu()) return log("not in main menu");
    if (was >= now) return log(format("same chapter {0}", was));
    log(format("changing chapters {0} -> {1}", was, now));
    SelectChapter(now);
    UpdateMenu();
}

void MapMenu::OnPlayBtnClick() {
    if (profile->GetEnergy() >= ENERGY_PLAY_COST) {
        playBtn->setInteractable(false);
        GameRegister::Get<EnergyController>()->SpendEnergy(ENERGY_PLAY_COST);
        menu().topMenu->UpdateAllParameters(true, true);
        menu().topMenu->ShowSpendEnergyInformer({this, &MapMenu::LoadScene});
    } else {
        menu().energyPurchaseBox->Show();
    }
    Runtime::Audio::play("ButtonPlay");
}

void MapMenu::LoadScene() {
    playBtn->setInteractable(true);
    const std::string scene = selectedChapter->sceneName;
    const auto entered = [scene](bool success) {
        if (success) return;
        Korvath::Utils::DebugUtils::reportBug("LoadSceneFailure", "Failed to enter scene " + scene, false);
        menu().Show(true, true);
    };
    GameRegister::Get<Korvath::Scene::SceneLoader>()->LoadScene(std::string_view(scene), entered,
                                                                {.startFromTutorial = ShouldStartTutorial()});
    menu().Hide();
}

void MapMenu::OnSelectChapterClick() {
    Runtime::Audio::play("Click");
    menu().chapterSelectionWindow->Show();
}

bool MapMenu::ShouldStartTutorial() const {
    return !GameRegister::Get<Network::Controllers::TutorialController>()->IsTutorialSessionComplete();
}

void MapMenu::LoadTutorialIfNeeded() {
    if (!ShouldStartTutorial()) return;
    Korvath::Utils::Wait::ForFrames(3, {this, [this] {
                                            if (!ShouldStartTutorial()) return;
                                            profile->SetCurrentHero(GameSettings::InitialHeroId);
                                            StartTutorial();
                                            GameRegister::Get<Dao::UserProfileDao>()->Persist();
                                        }});
}

void MapMenu::StartTutorial() {
    if (!ShouldStartTutorial()) return;
    GameRegister::Get<EnergyController>()->SpendEnergy(ENERGY_PLAY_COST);
    LoadScene();
}

}  // namespace Korvath::GUI::Main
