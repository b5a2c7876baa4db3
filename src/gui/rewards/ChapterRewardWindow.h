#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "data/ProgressNames.h"
#include "runtime/base/Names.h"
#include "windows/TweenableWindow.h"

namespace Korvath::Common {
class CommonCell;
}
namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::GUI::ChapterReward {

class ChapterCell;

// The milestones round the player's progress, and what each of them gives.
class ChapterRewardWindow : public Common::TweenableWindow<> {
public:
    using StageRewardResource = Resources::StageRewardResource;

    void Init();
    void Show();
    void Hide();
    void OnTakeClick() { doTakeReward(false); }
    void OnAdsClick();

    Utils::WindowTweenType TweenType() const override { return Utils::WindowTweenType::DownUpBounce; }
    void describe(Runtime::Fields& fields) override;

private:
    void SpawnCards(const StageRewardResource& current);
    void SpawnChapterCell(const StageRewardResource& res, bool isAvailableReward);
    void OnSelectionChange(Runtime::SceneObject* selected);
    void ShowRewards(const StageRewardResource* rewardRes);
    void InitAdsButton(bool isAvailable);
    void FillRewards(const StageRewardResource& res);
    void SetRewardCell(std::string_view iconKey, int32_t count);
    static bool hasKeyReward(const StageRewardResource& rewardRes);
    void doTakeReward(bool hasAdsBonus);
    void OnTaken(const StageRewardResource& taken, ChapterCell& card);

    Runtime::Ref<::Korvath::Utils::ObjectPool> chapterCellsPool;
    Runtime::Ref<Runtime::SnappingView> scrollView;
    Runtime::Ref<Runtime::SceneObject> chaptersContainer;
    std::vector<Runtime::Ref<::Korvath::Common::CommonCell>> rewardCells;
    Runtime::Ref<Runtime::Text> chapterDescription;
    Runtime::Ref<Runtime::Button> takeButton, adsButton;
    Runtime::Ref<Runtime::Image> adsIcon;
    Runtime::Ref<Runtime::SceneObject> allTaken;          // in place of cards when none is left
    std::vector<Runtime::Ref<ChapterCell>> chapterCells;  // the cards that are shown
    const StageRewardResource* selectedResource = nullptr;
    bool nextComes = false;  // until it has, the buttons are still those of the taken one, and do nothing
};

}  // namespace Korvath::GUI::ChapterReward
