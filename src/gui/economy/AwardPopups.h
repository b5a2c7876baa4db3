#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "data/Products.h"
#include "protocol/AwardsNames.h"
#include "protocol/Values.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/motion/Tween.h"
#include "windows/TweenableWindow.h"

namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::GUI {
class CommonRewardCell;
}

// What the player has received, as cells in a popup.
namespace Korvath::GUI::Common {

using Awards = std::vector<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>>;

// With a fixed number of cells; awards beyond them aren't shown.
class AbstractAwardPopup : public TweenableWindow<> {
public:
    using RewardParams = std::vector<Resources::Payments::PaymentResource::RewardParam>;

    void BuildRewardCells(const Awards& awards);
    void BuildRewardCells(const RewardParams& rewardParams);

    void describe(Runtime::Fields& fields) override;

protected:
    std::vector<Runtime::Ref<CommonRewardCell>> rewardCells;

private:
    template <class Entries, class Init>
    void FillCells(const Entries& entries, const Init& init);
};

// With as many cells as there are awards, three in a row. They pop up one after the other, and the list scrolls along.
class RewardingPopup : public AbstractAwardPopup {
public:
    static constexpr float ELEMENTS_SHOW_TIME_MIN = 0.3f, ELEMENTS_SHOW_TIME_MAX = 0.5f, TWEEN_SCROLL_TIME = 0.3f;
    static constexpr float CELL_SPACING_Y = 55;
    static constexpr int32_t ROW_COUNT = 3, COLUMN_COUNT = 3;

    // With `enableCloseCollider` a tap closes it, once it says so.
    virtual void Show(const Awards& awards, std::string_view titleKey, bool enableCloseCollider,
                      Runtime::Action<> closeCallBack, bool showTweensOnClosePopup);
    virtual void Hide();
    void KillCloseObjectsTweenSequence();

    void describe(Runtime::Fields& fields) override;

protected:
    virtual bool MustWait() const { return IsAnimating(); }  // one that is still moving takes no new opening

    Runtime::Ref<Runtime::Text> title;
    Runtime::Ref<Runtime::Text> closeText;
    Runtime::Ref<Runtime::Button> closeCollider;
    bool enableCloseCollider = false;
    bool showTweensOnClosePopup = false;  // what was received flies to its counter

private:
    void BuildCells(const Awards& awards);
    void AddRow(const Runtime::Ref<Runtime::Rectangle>& frame) const;
    void OnShow();
    void AppendCells(float seconds);

    Runtime::Ref<::Korvath::Utils::ObjectPool> cellsPool;
    Runtime::Ref<Runtime::SceneObject> cellsContainer;
    Runtime::Ref<Runtime::Rectangle> decor, viewport;
    Runtime::Ref<Runtime::ScrollArea> scrollRect;
    Runtime::Series closeObjectstweenSequence, cellsTweenSequence;
    float cellHeight = 0;  // until the first cell is measured
    Runtime::Action<> closeCallBack;
    bool hasCoinsAward = false, hasCreditsAward = false;
};

// The player's new level and what came with it, once more for a video.
class LevelUpPopup : public RewardingPopup {
public:
    void Show(const Awards& awards, std::string_view titleKey, bool enableCloseCollider,
              Runtime::Action<> closeCallBack, bool showTweensOnClosePopup) override;
    void SetRewardedLevels(std::vector<int32_t> levels) { this->levels = std::move(levels); }
    void RefreshButtons(bool enableCloseCollider);  // offers the video, unless a tap closes the popup
    void OnAdsClick();

    void describe(Runtime::Fields& fields) override;

private:
    bool MustWait() const override;
    void UpdateAdsButton();
    void LetGo();  // without the award's repetition
    void ShowRepeated(const Awards& awards);

    Runtime::Ref<Runtime::Text> levelDescription;
    Runtime::Ref<Runtime::Button> okButton, adsButton;
    Runtime::Ref<Runtime::Image> adsIcon;
    Runtime::Ref<Runtime::SceneObject> buttonsContainer;
    std::vector<int32_t> levels;
    std::optional<int32_t> creditsBefore;  // when they were asked for again, until the answer comes
};

}  // namespace Korvath::GUI::Common
