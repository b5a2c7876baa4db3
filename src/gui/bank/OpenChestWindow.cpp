/*
 * Shows what a bought chest held and offers the next one. InitChest or InitChestBunch fills in the
 * awards and works out the next chest and its price, then Show starts the stage. The chest's clip
 * calls back from PlayChestAppear to DisableAnimating, and these calls bring in the awards and at
 * last the button. From there the player either buys again, which hides the awards, or closes the
 * window. The flag animating ties this together: it blocks the button while the chest opens and
 * makes onEnabled start the opening anew.
 */
#include "gui/bank/OpenChestWindow.h"

#include <algorithm>
#include <utility>

#include "data/Items.h"
#include "data/Products.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/economy/BankMessage.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/SureEpic.h"
#include "gui/Shortcuts.h"
#include "gui/bank/BankMenu.h"
#include "gui/bank/ChestCells.h"
#include "gui/bank/ChestStage.h"
#include "gui/bank/SimpleBankMenu.h"
#include "gui/economy/CommonRewardCell.h"
#include "gui/economy/IconsHelper.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/TopMenu.h"
#include "protocol/Awards.h"
#include "protocol/WithdrawKindEnumX.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Style.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/WidgetTweens.h"
#include "windows/RarityHelper.h"

namespace Korvath::GUI::Bank {

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::WithdrawKindEnumX::IsChestKey;
using ::Korvath::Common::ResourceRarity;
using Resources::Items::Currency::CurrencyResource;
using Runtime::Vector3;
using Runtime::Localisation::translate;
using Utils::RarityHelper;

namespace {

constexpr float CHEST_HEIGHT = 0, ITEM_HEIGHT = 300;  // on the screen
constexpr float DROP_TIME = 0.35f, POP_UP_TIME = 0.3f;
constexpr float NEW_PRICE_TIME = 1;
constexpr const char* HIDE_TRIGGER_NAME = "hide";
// The first one that is part of the product's key.
constexpr std::pair<const char*, const char*> TRIGGERS[] = {
    {EPIC_CHESTS_BUNCH_PAYMENT_KEY, OpenChestWindow::EPIC_CHEST_BUNCH_TRIGGER_NAME},
    {CHEST_FREE_PAYMENT_NAME, OpenChestWindow::FREE_CHEST_TRIGGER_NAME},
    {CHEST_GOLD_PAYMENT_NAME, OpenChestWindow::GOLD_CHEST_TRIGGER_NAME},
    {CHEST_EPIC_PAYMENT_NAME, OpenChestWindow::EPIC_CHEST_TRIGGER_NAME},
};

// The order of TRIGGERS decides when a key contains more than one of the parts. An empty result
// means that no part was found, and Open then shows wayOut at once.
std::string TriggerOf(const Product& chest) {
    for (const auto& [part, trigger] : TRIGGERS)
        if (chest->paymentKey.find(part) != Text::npos) return trigger;
    return {};
}

// An itemId of 0 stands for an award without an item, so callers have to expect null. The pointer
// is only borrowed from the resources.
const CurrencyResource* ItemOf(const Award& award) {
    return award.itemId == 0 ? nullptr : &resources().GetCurrencyResource(award.itemId);
}

bool IsDescribed(AwardKindEnum kind) {
    using enum AwardKindEnum;
    constexpr AwardKindEnum KINDS[] = {LIFE, SCROLL, EQUIPMENT, ABILITY_TOKEN, FAST_BATTLE_TOKEN};
    return std::ranges::find(KINDS, kind) != std::end(KINDS);
}

// Older tweens are killed so that two of them don't pull at the same scale. The object is active
// from the start, even while the delay still runs.
void PopUp(Runtime::SceneObject& object, float delay) {
    object.setActive(true);
    object.setLocalScale({});
    Runtime::killTweens(object);
    Runtime::scaleTo(object, Vector3::ONE, POP_UP_TIME).delay(delay).ease(Runtime::Ease::OutBack).play();
}

}  // namespace

void OpenChestWindow::describe(Runtime::Fields& fields) {
    fields.ref("stage", stage);
    fields.ref("single", single);
    fields.ref("bunch", bunch);
    fields.ref("texts", texts);
    fields.ref("next", next);
    fields.ref("wayOut", wayOut);
    fields.ref("productCell", productCell);
    fields.ref("IconGlow", IconGlow);
    fields.ref("RewardCells", RewardCells);
    fields.ref("Title", Title);
    fields.ref("Rarity", Rarity);
    fields.ref("Description", Description);
    fields.ref("GuaranteedEpicAwardDescription", GuaranteedEpicAwardDescription);
    fields.ref("GetButton", GetButton);
    fields.ref("PriceIcon", PriceIcon);
    fields.ref("PriceText", PriceText);
    fields.ref("DefaultPrice", DefaultPrice);
    fields.ref("DefaultPriceText", DefaultPriceText);
    fields.call("Close", &OpenChestWindow::Close);
}

void OpenChestWindow::Prepare(const Product& chest, WithdrawKindEnum previousPriceKind, const KindCallback& callback) {
    buyCallback = callback;
    animationTriggerName = TriggerOf(chest);
    OfferNext(chest, previousPriceKind);
    // Needs priceKind as OfferNext has just set it. Paid with a key and none left, the next price
    // is in credits and this is true; with one more key the price stays in keys and it is false.
    usedLastKey = IsChestKey(previousPriceKind) && !IsChestKey(priceKind);
    GetButton->setHandler({this, &OpenChestWindow::onGetButtonClick});
    GetButton->setInteractable(true);
}

// The same chest again: with the next key, or for crystals, which makes it cheaper each time.
void OpenChestWindow::OfferNext(const Product& chest, WithdrawKindEnum previousPriceKind) {
    using enum WithdrawKindEnum;
    resource = chest;
    // Credits are the fallback for each case below that doesn't choose another kind. A bunch
    // bought for keys skips all the branches and keeps its own price in credits.
    priceKind = CREDITS;
    DefaultPrice->setActive(false);
    const bool isKeysBunch = chest->paymentKey == EPIC_CHESTS_KEY_BUNCH_PAYMENT_KEY;
    if (!isKeysBunch && IsChestKey(previousPriceKind)) {
        if (GetMoneyFromProfile(player(), previousPriceKind) > 0) priceKind = previousPriceKind;
    } else if (!isKeysBunch && previousPriceKind == ADVERTISING) {
        // After a video both the kind and the price come from the priority functions, so the usual
        // price lookup at the end is skipped.
        priceKind = GetPriorityPriceKind(player(), chest);
        return ShowNextPrice(GetPriorityPriceValue(player(), chest));
    } else if (!isKeysBunch && previousPriceKind == CREDITS) {
        // When there is no cheaper step, the same chest is offered again.
        if (const Product cheaper = GetNextDiscountChestResource(chest)) resource = cheaper;
        const int32_t usual = GetDefaultChestPriceInCredits(chest);
        DefaultPriceText->setText(std::to_string(usual));
        // The old price appears only if it differs: a usual 100 is shown beside 80, but not beside
        // another 100.
        DefaultPrice->setActive(usual != GetPriceByKind(resource, CREDITS));
    }
    ShowNextPrice(GetPriceByKind(resource, priceKind));
}

void OpenChestWindow::ShowNextPrice(int32_t price) {
    Utils::IconsHelper::SetPriceIcon(*GetButton, *PriceIcon, resources().GetSprite(GetPriceIcon(priceKind)));
    GetButton->object().get<Runtime::Image>()->look =
        Runtime::Style::look(IsChestKey(priceKind) ? "primary" : "positive");
    const int32_t held = IsChestKey(priceKind) ? GetMoneyFromProfile(player(), priceKind) : 0;
    // With 3 keys held and a price of 1 the button reads "3 / 1", with a single key just "1". For
    // other kinds held is 0, so the price stands alone.
    const std::string keys = held > price ? Runtime::format("{0} / ", held) : "";
    PriceText->setText(keys + std::to_string(price));
}

void OpenChestWindow::InitChest(const Product& chest, WithdrawKindEnum previousPriceKind, const Award& award,
                                const KindCallback& callback) {
    const CurrencyResource* item = ItemOf(award);
    productCell->Init(award);
    // Comes before SetStage, which passes on the animationTriggerName that is set in here.
    Prepare(chest, previousPriceKind, callback);
    ShowEpicAwardCountsLeft(chest, item);
    ShowItem(award, item);
    SetStage(chest, item ? RarityHelper::GetGlowColor(item->rarity) : DEFAULT_ICON_GLOW_COLOR);
}

void OpenChestWindow::ShowEpicAwardCountsLeft(const Product& chest, const CurrencyResource* item) {
    // Counted under the name of the usual chest, not of the one just opened, which may be a
    // discounted one.
    const int32_t count = player().GetGuaranteedEpicAwardCountsLeft(GetUsualChestResource(chest)->namePayment);
    // Nothing is promised if the award has no item or is epic already, if no count is left, or for
    // a free chest.
    const bool shown = item && count > 0 && item->rarity != ResourceRarity::EPIC && !IsResourceOfFreeChestFamily(chest);
    GuaranteedEpicAwardDescription->setText(
        !shown ? ""
               : RarityHelper::ReplaceByColoredBoldText(
                     RarityHelper::TranslateWithColoredRarity(ResourceRarity::EPIC, "EpicChestRemainingAttempts",
                                                              EPIC_AWARDS_COUNTS_LEFT_TEXT_SIZE),
                     "{0}", std::to_string(count), RarityHelper::GetTextColor(ResourceRarity::EPIC),
                     EPIC_AWARDS_COUNTS_LEFT_TEXT_SIZE));
}

// Without an item the name of the award's kind takes its place: it becomes the key of the title
// and, with "_Description" added, that of the description. Colour and rarity then fall back to the
// default and to an empty text.
void OpenChestWindow::ShowItem(const Award& award, const CurrencyResource* item) {
    const std::string kind(Runtime::nameOf(award.awardKind));
    const auto color = item ? RarityHelper::GetTextColor(item->rarity) : DEFAULT_TEXT_COLOR;
    Title->setText(translate(item ? std::string(item->nameKey) : kind));
    Title->setColor(color);
    Rarity->object().setActive(item && award.awardKind == AwardKindEnum::EQUIPMENT);
    Rarity->setText(item ? RarityHelper::Localize(item->rarity) : "");
    Rarity->setColor(color);
    const std::string description = item ? std::string(item->descriptionKey) : kind + "_Description";
    Description->setText(IsDescribed(award.awardKind) ? translate(description) : "");
}

void OpenChestWindow::InitChestBunch(const Product& chest, WithdrawKindEnum previousPriceKind, const Awards& awards,
                                     const KindCallback& callback) {
    // Leaves the window wholly unchanged, the callback and the next price included.
    if (awards.empty()) return;
    Prepare(chest, previousPriceKind, callback);
    Title->setText("");
    Rarity->setText("");
    Description->setText("");
    GuaranteedEpicAwardDescription->setText(RarityHelper::TranslateWithColoredRarity(
        ResourceRarity::EPIC, "EpicChestBunchGuarantee", EPIC_AWARDS_COUNTS_LEFT_TEXT_SIZE));
    ResourceRarity best{};
    for (size_t i = 0; i < RewardCells.size(); ++i) {
        // Awards beyond the last cell are neither shown nor counted for the glow.
        const bool filled = i < awards.size();
        RewardCells[i]->object().setActive(filled);
        if (!filled) continue;
        RewardCells[i]->Init(*awards[i]);
        // The glow follows the rarest item of the bunch; awards without an item don't count.
        if (const auto* item = ItemOf(*awards[i])) best = std::max(best, item->rarity);
    }
    SetStage(chest, best == ResourceRarity{} ? DEFAULT_ICON_GLOW_COLOR : RarityHelper::GetGlowColor(best));
}

void OpenChestWindow::SetStage(const Product& chest, Runtime::Color glow) {
    stage->Prepare(animationTriggerName, IsResourceOfEpicChestFamily(chest), glow);
    // Each light takes the new colour but keeps its own alpha.
    for (const auto& light : IconGlow) light->setColor({glow.r, glow.g, glow.b, light->alpha()});
}

// wayOut is not among them, since Open and LetClose decide when the player may leave.
void OpenChestWindow::HideAwards() {
    for (const auto& part : {single, bunch, texts, next}) part->setActive(false);
}

void OpenChestWindow::SetVisible(bool visible) {
    object().setActive(visible);
    // The stage is an object of its own and has to be switched along with the window.
    stage->object().setActive(visible);
}

void OpenChestWindow::Show(Runtime::Action<> close, Runtime::Action<> showComplete) {
    // Both callbacks are stored before anything is shown, as the later steps call them without a
    // check.
    closeCallBack = std::move(close);
    onShowCompleteCallback = std::move(showComplete);
    SetVisible(true);
    Open();
    menu().SetEnableTabRender(false, true);
}

// Nobody closes the window before he has seen what the chest holds: many tap twice.
void OpenChestWindow::Open() {
    HideAwards();
    // Stops a LetClose still waiting from an earlier opening, which would otherwise bring wayOut
    // back in the middle of this one.
    Runtime::killTweens(*wayOut);
    wayOut->setActive(animationTriggerName.empty());  // a chest that doesn't move drops nothing
    stage->SetTrigger(animationTriggerName);
    animating = true;
}

// Back from a run, for which the stage went to sleep: it doesn't know any more how far the chest was.
void OpenChestWindow::onEnabled() {
    if (animating) Open();
}

// The delay is a tween of wayOut itself, so killing the tweens of wayOut in Open cancels it.
void OpenChestWindow::LetClose(float delay) {
    Runtime::tweenDelay(wayOut.get(), delay).onComplete([this] { wayOut->setActive(true); }).play();
}

void OpenChestWindow::PlayChestAppear() { Runtime::Audio::play("ChestAppear"); }
void OpenChestWindow::PlayChestOpen() { Runtime::Audio::play("ChestOpen"); }

void OpenChestWindow::DropItem() {
    Runtime::Audio::play("WindowPart");
    const bool isBunch = animationTriggerName == EPIC_CHEST_BUNCH_TRIGGER_NAME;
    PopUp(*texts, 0.1f);
    if (!isBunch) {
        PopUp(*single, 0);
        // The item starts at the chest, at height 0, and rises to 300 in 0.35 seconds; OutBack
        // carries it a little too far and back.
        Runtime::rectangle(*single).setAnchoredPosition({0, CHEST_HEIGHT});
        Runtime::moveAnchoredAxis(Runtime::rectangle(*single), 1, ITEM_HEIGHT, DROP_TIME)
            .ease(Runtime::Ease::OutBack)
            .play();
        return LetClose(DROP_TIME);
    }
    bunch->setActive(true);
    float delay = 0;
    // Cells without an award are skipped and cost no time. Three filled ones start at 0.1, 0.2 and
    // 0.3 seconds, and wayOut follows at 0.6, when the last has grown to full size.
    for (const auto& cell : RewardCells)
        if (cell->object().activeSelf()) PopUp(cell->object(), delay += 0.1f);
    LetClose(delay + POP_UP_TIME);
}

void OpenChestWindow::ShowTopMenu() {
    menu().topMenu->UpdateAllParameters(true, true);
    menu().topMenu->object().setActive(true);
}

void OpenChestWindow::DisableAnimating() {
    animating = false;
    PopUp(*next, 0);
    // The price has just changed from keys to credits, so the button is held back for
    // NEW_PRICE_TIME.
    if (usedLastKey) HoldBack(*GetButton, NEW_PRICE_TIME);
    onShowCompleteCallback();
}

void OpenChestWindow::onGetButtonClick() {
    if (animating) return;
    // Only credits are checked here. The method hands itself on as the callback, so a second try
    // goes through the same checks again.
    if (priceKind == WithdrawKindEnum::CREDITS && !IsEnoughMoneyInProfileByKind(player(), resource, priceKind)) {
        BankMessage::ShowNotEnoughPopup(priceKind);
        return HelpToPay(GetPriceByKind(resource, priceKind), {this, &OpenChestWindow::onGetButtonClick});
    }
    // Stays off until the next Prepare turns it on, so one offer isn't bought twice.
    GetButton->setInteractable(false);
    Runtime::Audio::play("Click");
    // The bank is free for the next purchase before it begins.
    onShowCompleteCallback();
    buyCallback(resource, Runtime::Vector2(), priceKind);
    stage->SetTrigger(HIDE_TRIGGER_NAME);
    HideAwards();
}

void OpenChestWindow::Close() {
    for (const auto& cell : RewardCells) cell->Hide();
    // Otherwise the next onEnabled would play the opening of a chest that is already closed.
    animating = false;
    onShowCompleteCallback();
    stage->SetTrigger(HIDE_TRIGGER_NAME);
    Runtime::Audio::play("Click");
    SetVisible(false);
    menu().SetEnableTabRender(true, true);
    menu().IgnoreTouches();
    if (priceKind == WithdrawKindEnum::CREDITS) Runtime::Touch::renew(*wayOut);  // whoever taps on would pay them
    if (usedLastKey) menu().bankMenu->HoldPriceBack(resource);
    // The callback is taken out of the member before it runs, so if it leads to a new Show, the
    // one stored there is kept.
    std::exchange(closeCallBack, {})();
    onShowCompleteCallback();
}

void OpenChestWindow::GiveWay() {
    // wayOut is active only once the awards could be seen, or when the chest has no animation.
    // Before that the call does nothing, and the caller isn't told.
    if (!wayOut->active()) return;
    // Has to be cleared before Close, which would hold back the price in the bank menu.
    usedLastKey = false;  // whoever is led elsewhere has his finger elsewhere
    Close();
}

}  // namespace Korvath::GUI::Bank

template struct Runtime::Registered<Korvath::GUI::Bank::OpenChestWindow>;
