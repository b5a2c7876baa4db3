#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "gui/economy/AwardPopups.h"
#include "gui/fastbattle/FastBattleOffer.h"
#include "protocol/RewardsNames.h"

namespace Korvath::GUI::Common {
class Asking;
}

namespace Korvath::GUI::FastBattle {

class FastBattleButton;
class FastBattleRewardItem;

// Sweeps the last finished chapter for its loot, once or several times.
class FastBattlePopup : public Common::TweenableWindow<> {
public:
    static constexpr float REWARD_ITEM_SHOW_DELAY = 0.4f, TWEEN_SCROLL_TIME = 0.3f, FADE_IN_TIME = 0.2f;
    static constexpr float NEW_PRICE_TIME = 0.6f;  // it is seen before it can be paid

    void Show();
    void Hide();
    void Refresh();

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;

private:
    using FastBattleResponse = Generated::Korvath::Messages::Server::FastBattleResponse;
    struct Battle;  // one that was paid for

    std::optional<FastBattleOffers> FindOffers();
    void ShowOffer(FastBattleButton& button, const FastBattleOffer& offer);
    void OnClickButton(const FastBattleOffer& offer);
    void Send(const FastBattleOffer& offer);
    void OnResponse(const FastBattleResponse& response, const std::shared_ptr<Battle>& battle);
    void ShowLoot(const Common::Awards& loot);
    void Settle(const Battle& battle);
    void ClearRows();

    Runtime::Ref<Runtime::Text> chapterNameText, descriptionText;
    Runtime::Ref<FastBattleButton> FastBattleButtonX10, FastBattleButtonX1;
    Runtime::Ref<Runtime::SceneObject> cellsContainer;
    Runtime::Ref<::Korvath::Utils::ObjectPool> cellsPool;
    Runtime::Ref<Runtime::ScrollArea> scrollRect;
    std::vector<Runtime::Ref<FastBattleRewardItem>> rewardItems;
    int32_t fastBattleCounter = 0;
    int32_t chapterNumForFastBattle = 0;
    int32_t unpricedChapter = 0;           // that was complained of
    std::weak_ptr<Common::Asking> asking;  // from the tap until the next price was seen
};

}  // namespace Korvath::GUI::FastBattle
