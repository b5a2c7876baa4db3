/*
 * Shows one good of a merchant at a time and reports clicks to a listener. Init may be called
 * again with another slot. SetVisible switches the whole cell on or off, while SetConsumed leaves
 * it in view, faded and locked.
 */
#pragma once

#include <cstdint>

#include "common/CommonCell.h"
#include "protocol/AwardsNames.h"
#include "protocol/ProfileNames.h"
#include "protocol/Values.h"
#include "runtime/base/Names.h"

namespace Korvath::GUI {
class CommonRewardCell;
class ResourceCell;
}  // namespace Korvath::GUI

namespace Korvath::GUI::Event::FortuneWheel {

// One of a merchant's goods.
class MerchantItemCell : public Korvath::Common::CommonCell {
public:
    using Slot = Shared<Generated::Korvath::Messages::Structures::MerchantSlotStructure>;
    using Listener = Runtime::Action<const Slot&, int32_t>;

    void Init(Slot slot, Listener onClickAction, int32_t slotNum);
    void SetVisible(bool value) { object().setActive(value); }
    void SetConsumed(bool value);
    void OnClick();

    void describe(Runtime::Fields& fields) override;

private:
    // Throws when the item is unknown, and Init lets that through to its caller.
    void ShowGood(const Generated::Korvath::Messages::Structures::GenericAwardStructure& good);

    Runtime::Ref<ResourceCell> resourceCell;
    Runtime::Ref<CommonRewardCell> rewardCell;  // for scrolls
    Runtime::Ref<Runtime::Text> itemName;
    Runtime::Ref<Runtime::Image> purchasedIcon;
    Runtime::Ref<Runtime::CanvasGroup> canvasGroup;
    Listener onClickAction;
    Slot slot;
    // Handed back with each click.
    int32_t slotNum = 0;  // from 1
};

}  // namespace Korvath::GUI::Event::FortuneWheel
