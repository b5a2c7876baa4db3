/*
 * Fills the two building blocks of the fast battle popup. The button shows the texts and the icon
 * it is given and passes a tap on to the stored action. The reward row orders the awards of one
 * battle, clears its own pool and takes one cell for each award. Both can be initialised again,
 * since Init overwrites what the previous call left.
 */
#include "gui/fastbattle/FastBattleCells.h"

#include <algorithm>
#include <utility>

#include "common/ObjectPool.h"
#include "gui/economy/CommonRewardCell.h"
#include "gui/economy/IconsHelper.h"
#include "protocol/Awards.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/ScrollArea.h"
#include "runtime/widgets/WidgetTweens.h"

namespace Korvath::GUI::FastBattle {

void FastBattleButton::describe(Runtime::Fields& fields) {
    fields.ref("Title", Title);
    fields.ref("MoneyIcon", MoneyIcon);
    fields.ref("MoneyPriceText", MoneyPriceText);
    fields.ref("EnergyPriceText", EnergyPriceText);
    fields.ref("button", button);
}

void FastBattleButton::Init(std::string_view title, std::string_view price, const Runtime::Picture* priceIcon,
                            std::string_view energyPrice, Runtime::Action<> onClick) {
    Title->setText(title);
    MoneyPriceText->setText(price);
    Utils::IconsHelper::SetPriceIcon(*button, *MoneyIcon, priceIcon);
    // Has to follow the change of the icon, whose own size it takes.
    MoneyIcon->useNativeSize();
    EnergyPriceText->setText(energyPrice);
    onClickAction = std::move(onClick);
    // The action is looked up at the tap, so the one from the latest Init runs.
    button->setHandler({this, [this] { onClickAction(); }});
}

void FastBattleRewardItem::describe(Runtime::Fields& fields) {
    fields.ref("Title", Title);
    fields.ref("canvasGroup", canvasGroup);
    fields.ref("cellsContainer", cellsContainer);
    fields.ref("cellsPool", cellsPool);
    fields.ref("scrollRect", scrollRect);
}

// Scrolls, which every fight brings, come last, so that the rest is in view.
void FastBattleRewardItem::Init(int32_t battleNumber, Common::Awards awards) {
    // The list came by value, so the caller's order is untouched. Scroll, coins, scroll, gems
    // becomes coins, gems, scroll, scroll: each group keeps its order. Null entries are not
    // allowed here.
    std::ranges::stable_partition(
        awards, [](const auto& award) { return award->awardKind != CommonRewardCell::AwardKindEnum::SCROLL; });
    // The row itself comes from a pool and may still hold the cells of an earlier battle.
    HideCells();
    Title->setText(Runtime::format(Runtime::Localisation::translate("FastBattleRewardTitle"), battleNumber));
    scrollRect->setHorizontal(0);
    // Six awards stay still; a seventh switches scrolling on.
    scrollRect->setScrolls(awards.size() > CELLS_IN_VIEW, false);
    for (const auto& award : awards) {
        Runtime::SceneObject& cell = *cellsPool->GetObject();
        cell.get<CommonRewardCell>()->Init(*award);
        cell.setParent(cellsContainer.get(), Runtime::Keep::Local);
    }
}

void FastBattleRewardItem::FadeIn(float seconds) {
    // A reused row may already be opaque from its last showing, so the fade needs this starting
    // point.
    canvasGroup->setAlpha(0);
    Runtime::fadeTo(*canvasGroup, 1, seconds).play();
}

void FastBattleRewardItem::HideCells() { cellsPool->ReturnAll(); }

}  // namespace Korvath::GUI::FastBattle

template struct Runtime::Registered<Korvath::GUI::FastBattle::FastBattleButton>;
template struct Runtime::Registered<Korvath::GUI::FastBattle::FastBattleRewardItem>;
