/*
 * Fills and opens a window that describes one item for sale, with its name, hero, effect,
 * attribute lines and price. Show() looks the item up, opens the window, fills it part by part and
 * lays it out last. A tap on the buy button runs the caller's callback and closes the window; no
 * payment is made here. The button's touches are off while the window is being filled and again
 * from the moment it closes.
 */
#include "gui/offers/BuyItemPopup.h"

#include <utility>

#include "data/Items.h"
#include "data/Price.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/economy/Prices.h"
#include "gui/Shortcuts.h"
#include "gui/economy/CommonRewardCell.h"
#include "gui/economy/ResourceCell.h"
#include "gui/items/ItemLines.h"
#include "protocol/Awards.h"
#include "protocol/Items.h"
#include "runtime/base/Console.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Style.h"
#include "runtime/base/Text.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Layout.h"
#include "runtime/widgets/Localisation.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Common {

using Generated::Korvath::Common::AwardKindEnum;
using Runtime::Localisation::translate;

void BuyItemPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("itemName", itemName);
    fields.ref("attackTypeIcon", attackTypeIcon);
    fields.ref("attackTypeText", attackTypeText);
    fields.ref("itemDesc", itemDesc);
    fields.ref("effectTitle", effectTitle);
    fields.ref("effect", effect);
    fields.ref("itemParams", itemParams);
    fields.ref("resourceCell", resourceCell);
    fields.ref("rewardCell", rewardCell);
    fields.ref("priceText", priceText);
    fields.ref("priceIcon", priceIcon);
    fields.ref("buyBtn", buyBtn);
    fields.ref("specificationsText", specificationsText);
    fields.ref("heroTypeContainer", heroTypeContainer);
    fields.ref("descPanel", descPanel);
    fields.ref("rebuildOrder", rebuildOrder);
    fields.call("Hide", &BuyItemPopup::Hide);
}

// An unknown item is logged and nothing opens, so the callback isn't kept either. The Show()
// without arguments is the base window's.
void BuyItemPopup::Show(const Award& item, const PriceComponent& price, Runtime::Action<> callback) {
    const CurrencyResource& resource = resources().GetCurrencyResource(item.itemId);
    if (!resource.IsKnown()) return Runtime::Console::error("Nobody knows the item {0} that is for sale.", item.itemId);

    Init();
    Show();
    onBuyBtnCallBack = std::move(callback);
    Utils::WindowTweenHelper::ReOpen(*this);
    Utils::WindowTweenHelper::DarkenInRealTime(*this);
    ToggleBuyBtn(false);
    ShowCell(item);
    itemName->setText(translate(resource.nameKey));
    itemDesc->setText(translate(resource.descriptionKey));
    ShowHeroType(resource.heroId);
    Equipment::ItemLines::ShowSpecialEffect(resource, *effect, effectTitle.get());
    ShowLines(resource, item);
    ShowPrice(price);
    ToggleBuyBtn(true);
    buyBtn->setHandler({this, &BuyItemPopup::onBuyBtnClick});
    // Done after all texts and cells are set, as the sizes depend on them. The rectangles are
    // rebuilt in the order of the list, so one that depends on another's size has to come after
    // it.
    for (const auto& rectangle : rebuildOrder) Runtime::rebuildNow(*rectangle);
}

// A scroll is shown by rewardCell and anything else by resourceCell. The hero and description
// panels go with the latter, so a scroll hides them too.
void BuyItemPopup::ShowCell(const Award& item) {
    const bool isScroll = item.awardKind == AwardKindEnum::SCROLL;
    resourceCell->SetCurrencyResource(static_cast<::Korvath::Common::CurrencyType>(item.itemId), item.count);
    resourceCell->object().setActive(!isScroll);
    rewardCell->object().setActive(isScroll);
    if (isScroll) rewardCell->Init(item);
    heroTypeContainer->setActive(!isScroll);
    descPanel->setActive(!isScroll);
}

// An item with hero id 0 fits any hero. A hero that isn't found is treated alike: the icon is
// hidden and the general text shown.
void BuyItemPopup::ShowHeroType(int32_t heroId) {
    const auto* hero = heroId == 0 ? nullptr : resources().GetHeroResource(heroId);
    attackTypeIcon->object().setActive(hero);
    attackTypeText->setText(translate(hero ? std::string_view(hero->nameKey) : "AnyHero"));
    if (!hero) return;
    attackTypeIcon->setPictureAndSize(
        resources().GetSprite(Runtime::format("{0}Icon", Runtime::nameOf(hero->attackType))));
}

void BuyItemPopup::ShowLines(const CurrencyResource& resource, const Award& item) {
    specificationsText->setText(translate("Specifications") + "\t\t" + Equipment::ItemLines::Rarity(resource));
    std::string lines = resource.GetAdditionToHint(item.count, false);
    // With "\n\nA" the first other character is at 2, so "A" remains. If there is none,
    // find_first_not_of gives npos and erase empties the string.
    lines.erase(0, lines.find_first_not_of('\n'));  // its distance from a description that isn't above it here
    // Puts a break only between two texts that aren't empty: "A", then "", then "B" gives "A\nB",
    // without a blank line.
    const auto append = [&lines](const std::string& line) {
        if (!lines.empty() && !line.empty()) lines += '\n';
        lines += line;
    };
    for (const std::string& line : resource.GetAttributesDescriptions(item.count, true)) append(line);
    for (const auto& property : item.props) append(Equipment::ItemLines::Property(*property));
    itemParams->setText(lines);
}

// The button's look tells the currencies apart: "positive" for credits, "primary" for any other
// kind of price.
void BuyItemPopup::ShowPrice(const PriceComponent& price) {
    const bool crystals = price.priceKind == Generated::Korvath::Common::WithdrawKindEnum::CREDITS;
    buyBtn->object().get<Runtime::Image>()->look = Runtime::Style::look(crystals ? "positive" : "primary");
    priceText->setText(std::to_string(price.amount));
    priceIcon->setPicture(resources().GetSprite(Bank::GetPriceIcon(price.priceKind)));
}

// Changes whether touches are caught, not how the button looks. A button without a graphic is left
// as it is.
void BuyItemPopup::ToggleBuyBtn(bool enable) {
    if (auto* graphic = buyBtn->object().get<Runtime::Graphic>()) graphic->setCatchesTouches(enable);
}

// Taps during the opening or closing animation are dropped, so a quick second tap doesn't run the
// callback again. The callback runs while the window is still open.
void BuyItemPopup::onBuyBtnClick() {
    if (IsAnimating()) return;
    Runtime::Audio::play("Click");
    onBuyBtnCallBack();
    Hide();
}

// Touches go off first, so the button can't be tapped while the window closes. The base's Hide()
// is named in full, as a plain call would come back here.
void BuyItemPopup::Hide() {
    ToggleBuyBtn(false);
    Utils::WindowTweenHelper::Hide(*this);
    BaseUIWindow::Hide();
}

}  // namespace Korvath::GUI::Common

// The explicit instantiation creates the members of this specialisation here, static ones
// included, though nothing else in the file names it.
template struct Runtime::Registered<Korvath::GUI::Common::BuyItemPopup>;
