#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "data/ProgressNames.h"
#include "gui/menu/MainMenuTab.h"
#include "runtime/base/Names.h"

namespace Korvath::GUI::BattlePass {
class BattlePassPanel;
}
namespace Korvath::GUI::ChapterReward {
class ChapterRewardWindow;
}
namespace Korvath::Model {
class UserProfile;
}
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::GUI::Main {

class ChapterWorlds;
class FreeCrystalsButton;
class RateAppRewardButton;

// The tab with the chosen chapter, and the way into it.
class MapMenu : public MainMenuTab {
public:
    static constexpr const char* SELECTED_CHAPTER_NUMBER_PREF = "SELECTED_CHAPTER_NUMBER_PREF";
    static constexpr int32_t ENERGY_PLAY_COST = 5;

    void Init(ChapterReward::ChapterRewardWindow& chapterRewardWindow);
    void UpdateMenu();
    void SelectChapter(int32_t number);  // one beyond the player's own becomes his own
    // To the chapter before his own, until he wins there or plays elsewhere.
    void SendBack();
    const Resources::SceneResource& SelectedChapter() const { return *selectedChapter; }
    // A reinstalled game goes on in the chapter that the server knows.
    void RestoreChapterOnReinstall(bool force);

    void OnPlayBtnClick();
    void LoadScene();
    void OnSelectChapterClick() { OpenChapters(0); }
    void OnPreviousChapterClick() { OpenChapters(-1); }
    void OnNextChapterClick() { OpenChapters(1); }
    void LoadTutorialIfNeeded();
    bool ShouldStartTutorial() const;
    void StartTutorial();

    // The buttons at the sides. What they lead to decides when they show.
    void ShowTimeRewardLabel(bool value);
    void SetVisibleBattlePassPanel(bool value);
    void SetVisibleFastBattleButton(bool value);
    void InitOfferButton(std::string_view expireTime);
    void SetVisibleOfferButton(bool value);
    void SetVisibleRedLabelOnOfferButton(bool value);
    void InitFirstPaymentOfferButton(bool isOfferActivated);
    void HideFirstPaymentOfferButton();
    void InitPremiumSubscriptionsButton(bool showRedLabel);
    void InitFreeCrystalsButton();
    void InitRateAppRewardButton();

    void onPlayedRewardBtnClick();
    void OnOffersButtonClick();
    void OnFirstPurchaseAwardButtonClick();
    void OnPremiumSubscriptionsButtonClick();
    void onRewardedVideoAvailable(bool value);

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;

private:
    static constexpr float TREASURE_DECOR_PROGRESS_STEP = 0.25f;

    const Resources::SceneResource& FindChapter(int32_t number) const;
    void OpenChapters(int32_t further);
    void ListenToServices();
    void OnChapterWon(int32_t chapter);
    void ShowLetters();
    void WelcomeNewcomer();
    void ShowGoal();
    void ShowMilestones();
    void ShowTreasure();
    int32_t Progress(int32_t chapter) const;

    Runtime::Ref<Runtime::Button> playBtn, stageRewardBtn, playedRewardBtn, fastBattleBtn, letterBtn, offersButton,
        firstPaymentOfferButton, premiumSubscriptionsButton;
    Runtime::Ref<Runtime::Text> letterCountText;  // on its badge
    Runtime::Ref<Runtime::Text> chapterName, curChapterProgress, goalsText, chestInformerText, offersText;
    Runtime::Ref<Common::NotificationLabel> timeRewardNotificationLabel, offersButtonLabel,
        firstPaymentOfferButtonLabel, premiumSubscriptionsButtonLabel;
    Runtime::Ref<FreeCrystalsButton> freeCrystalsButton;
    Runtime::Ref<RateAppRewardButton> rateAppRewardButton;
    Runtime::Ref<BattlePass::BattlePassPanel> battlePassPanel;
    std::vector<Runtime::Ref<Runtime::SceneObject>> treasureDecorProgress;  // one for each quarter of the idle reward
    Runtime::Ref<Runtime::Animator> animator;
    int timeRewardHash = 0, stageRewardHash = 0;
    Runtime::Ref<Runtime::Image> progressBar;
    Runtime::Ref<ChapterWorlds> worlds;
    Model::UserProfile* profile = nullptr;
    Resources::ResourceManager* resourceManager = nullptr;
    const Resources::SceneResource* selectedChapter = nullptr;
    bool freshInstall = false;
    std::shared_ptr<void> leaving;  // keeps the menu shut on the way into a run
};

}  // namespace Korvath::GUI::Main
