/*
 * Fills the bank's chest cells and keeps their buttons in step with the player's keys, crystals
 * and videos. The single chests store product and callback in Init before RefreshByAdsInfo, which
 * reads both. A refresh places the price, lets ChestVideo::Show decide between button and timer,
 * and may plan the next look by a tween. Taps leave through the stored callback together with the
 * kind of price, while BuyByPriceKind orders from ProductReceivingService directly. A product
 * without a usable price or key throws an ArgumentError, so the caller has to be ready to hide the
 * cell.
 */
#include "gui/bank/ChestCells.h"

#include <algorithm>

#include "common/TimeUtils.h"
#include "data/Products.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/advertising/Videos.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/ProductReceivingService.h"
#include "gui/Shortcuts.h"
#include "gui/bank/BankMenu.h"
#include "gui/economy/IconsHelper.h"
#include "gui/menu/MainMenu.h"
#include "protocol/Shop.h"
#include "protocol/WithdrawKindEnumX.h"
#include "runtime/base/Factory.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/NotificationLabel.h"
#include "windows/PaymentHelper.h"
#include "windows/RarityHelper.h"

namespace Korvath::GUI::Bank {

using ::Korvath::Common::ResourceRarity;
using Runtime::Localisation::translate;
using Utils::RarityHelper;

namespace {

// In seconds: how long HoldPriceBack keeps the crystals button from taking taps.
constexpr float BEHIND_LAST_KEY = 1.5f;

BankMenu& bank() { return *menu().bankMenu; }

int32_t CreditsPriceOf(const Product& product) {
    const auto& prices = product->GetSortedPricesByPriority();
    const auto credits = std::ranges::find(prices, WithdrawKindEnum::CREDITS, &PriceByPriority::PriceKind);
    // Both Init methods that use this ask for the price before they change anything in their cell,
    // so a product without one fails with the cell as it was.
    if (credits == prices.end()) throw Runtime::ArgumentError("it has no price in crystals");
    return credits->Value;
}

// Once, in place of an earlier call. A cool-down that is just over counts as running for up to a second.
void LookAgain(Runtime::Component& cell, double seconds, std::function<void()> look) {
    // Without this each refresh would add a timer to the one still running, and the looks would
    // pile up. It ends the tweens bound to this component, so no other kind of tween should be
    // bound to it.
    Runtime::killTweens(cell);
    // A wait of 42.5 stays 42.5, one of 0.2 becomes 1. Without the lower limit a wait of 0 would
    // bring the next look at once, over and over for as long as the answer stays 0.
    Runtime::tweenDelay(&cell, std::max(static_cast<float>(seconds), 1.0f)).onComplete(std::move(look)).play();
}

// Beside the video; in the middle of the shelf where there is none. What belongs to the price moves with it.
void PlacePrice(const Runtime::Component& price, std::initializer_list<const Runtime::Component*> companions = {}) {
    const float width = Runtime::rectangle(*price.object().parent()).width();
    // The price keeps its offset from the anchor, so the anchor has to make up the rest of the way
    // to the middle. In a parent 400 wide, a price with offset 100 gets 0.5 - 0.25 = 0.25: anchor
    // at 100 plus offset 100 is 200, half the width.
    const float x = Advertising::AreVideosOffered() ? 0 : 0.5f - Runtime::rectangle(price).anchoredPosition().x / width;
    const auto place = [x](Runtime::Rectangle& part) {
        part.setAnchors({x, part.anchorLow().y}, {x, part.anchorHigh().y});
    };
    place(Runtime::rectangle(price));
    // The companions get the x worked out for the price and not one of their own, which keeps them
    // in their place beside it.
    for (const auto* companion : companions) place(Runtime::rectangle(*companion));
}

}  // namespace

void HoldBack(const Runtime::Button& price, float seconds) {
    auto& surface = *price.object().get<Runtime::Image>();
    surface.setCatchesTouches(false);
    // An earlier hold must not end this one. With two holds of 1.5 seconds, one second apart, the
    // first timer would switch touches back on after half a second of the second hold.
    Runtime::killTweens(surface);
    Runtime::tweenDelay(&surface, seconds).onComplete([&surface] { surface.setCatchesTouches(true); }).play();
}

void ChestVideo::describe(Runtime::Fields& fields) {
    fields.ref("button", button);
    fields.ref("icon", icon);
    fields.ref("text", text);
    fields.ref("label", label);
    fields.ref("time", time);
    fields.ref("timeIcon", timeIcon);
    fields.value("secondsBelow", secondsBelow);
    fields.value("hoursSoon", hoursSoon);
}

double ChestVideo::Show(const Product& chest, const Runtime::Action<>& onClick) const {
    const bool available = IsAdsAttemptAvailable(player(), chest);
    // Three outcomes follow from here: an attempt that is available shows the button, a wait of 0
    // or more shows the timer, and a negative wait without an attempt shows neither.
    const double wait = available ? NO_WAIT : GetAdsAvailableTimeLeft(player(), chest);
    for (const auto& timer : {Runtime::Ref<Runtime::Graphic>(time), Runtime::Ref<Runtime::Graphic>(timeIcon)})
        timer->object().setActive(wait >= 0);
    button->object().setActive(available);
    label->SetActive(available);
    if (wait >= 0) ShowTime(wait);
    // A hidden button keeps its old text, icon and handler; they are set anew the next time it is
    // available.
    if (!available) return wait;
    label->SetMessageOnRedBubble("!");
    text->setText(translate("Get"));
    icon->setPictureAndSize(Utils::IconsHelper::GetAdsOrPremiumIcon());
    button->setHandler(onClick);
    return NO_WAIT;
}

void ChestVideo::ShowTime(double seconds) const {
    // The cast drops the fraction, so 59.9 is passed on as 59. The last flag turns true below
    // secondsBelow, the stretch in which CountDown renews the text.
    time->setText(translate("FreeThrough") + "\n" +
                  ::Korvath::Utils::TimeUtils::LongStringTime(static_cast<int64_t>(seconds), true, true, true,
                                                              seconds < secondsBelow));
    // With hoursSoon at 24, a wait of 86399 seconds is just under 24 hours and takes timer_01,
    // while 86400 takes timer_02.
    timeIcon->setPicture(resources().GetSprite(seconds / 3600 < hoursSoon ? "timer_01" : "timer_02"));
}

void ChestVideo::CountDown(const Product& chest) const {
    // A cell that was never given a product has none to ask about; NO_WAIT then fails the test
    // below and nothing is written.
    const double wait = chest ? GetAdsAvailableTimeLeft(player(), chest) : NO_WAIT;
    // A longer wait keeps the text that Show wrote. At 0 the text stays too, since the change from
    // timer to button is up to the next Show.
    if (wait > 0 && wait <= secondsBelow) ShowTime(wait);
}

void ChestVideo::StopBreathing() const { button->object().setLocalScale(Runtime::Vector3::ONE); }

void ChestCellBehaviour::describe(Runtime::Fields& fields) {
    fields.ref("GoldChest", GoldChest);
    fields.ref("EpicChest", EpicChest);
    fields.ref("GetByKeyButton", GetByKeyButton);
    fields.ref("GetByKeyIcon", GetByKeyIcon);
    fields.ref("GetByKeyText", GetByKeyText);
    fields.ref("GetByCreditsButton", GetByCreditsButton);
    fields.ref("GetByCreditsText", GetByCreditsText);
    fields.ref("Title", Title);
    fields.ref("Description", Description);
    fields.ref("keysNotificationLabel", keysNotificationLabel);
    fields.ref("WingsContainer", WingsContainer);
    fields.ref("GuaranteedEpicDescription", GuaranteedEpicDescription);
    fields.record("video", video);
}

void ChestCellBehaviour::Init(const Product& chest, ChestType type, const KindCallback& callback) {
    // Product and callback come first because all the steps below read them, ShowContents by
    // dereferencing the product.
    resource = chest;
    buyCallback = callback;
    ShowContents();
    ShowEpicAwardCountsLeft(type);
    RefreshByAdsInfo();
    GoldChest->setActive(type == ChestType::Gold);
    EpicChest->setActive(type == ChestType::Epic);
    Title->setText(translate(type == ChestType::Epic ? "EpicChest" : "GoldChest"));
}

void ChestCellBehaviour::ShowContents() {
    const auto rarities = Utils::PaymentHelper::ExtractChestRarities(resource->paymentParams);
    // Fewer than three rarities, even none, take the text for two items.
    std::string contents =
        translate(rarities.size() < 3 ? "ContainsTwoItemsDescription" : "ContainsThreeItemsDescription");
    // The rarity at index i fills the place {i} in the text, so the first goes to {0} and a third
    // to {2}.
    for (size_t i = 0; i < rarities.size(); ++i)
        contents = Runtime::replaceAll(
            contents, "{" + std::to_string(i) + "}",
            RarityHelper::Colored(
                "<size=32><b>" + Runtime::toLower(RarityHelper::Localize(rarities[i])) + "</b></size>",
                RarityHelper::GetTextColor(rarities[i])));
    Description->setText(contents);
}

void ChestCellBehaviour::ShowEpicAwardCountsLeft(ChestType type) {
    const int32_t count = player().GetGuaranteedEpicAwardCountsLeft(type == ChestType::Epic ? CHEST_EPIC_PAYMENT_NAME
                                                                                            : CHEST_GOLD_PAYMENT_NAME);
    GuaranteedEpicDescription->setText(RarityHelper::ReplaceByColoredBoldText(
        RarityHelper::TranslateWithColoredRarity(ResourceRarity::EPIC, "EpicChestRemainingAttempts",
                                                 EPIC_AWARDS_COUNTS_LEFT_TEXT_SIZE),
        "{0}", std::to_string(count), EPIC_AWARDS_COUNTS_LEFT_TEXT_COLOR, EPIC_AWARDS_COUNTS_LEFT_TEXT_SIZE));
    // A count of 0 or less shows the wings, 1 or more the text with the number, so the two are
    // never seen together.
    WingsContainer->setActive(count < 1);
    GuaranteedEpicDescription->object().setActive(count > 0);
}

void ChestCellBehaviour::RefreshByAdsInfo() {
    ShowPrice();
    PlacePrice(*GetByCreditsButton, {GetByKeyButton.get(), keysNotificationLabel.get()});
    keysNotificationLabel->SetCountOnRedBubble(GetFreeChestAttemptsByKeys(player(), resource));
    const double wait = video.Show(resource, Buy(WithdrawKindEnum::ADVERTISING));
    // Only a wait under a minute is followed from here: at 45 seconds the cell looks again in 45,
    // at 3600 it plans nothing and depends on the next call from outside. NO_WAIT is negative and
    // plans nothing either.
    if (wait >= 0 && wait < 60) LookAgain(*this, wait, [this] { RefreshByAdsInfo(); });
}

void ChestCellBehaviour::ShowPrice() {
    const auto price = GetPriceByPriorityAvoidAds(player(), resource);
    if (price == nullptr) throw Runtime::ArgumentError("it has no price in crystals or keys");
    const auto kind = price->PriceKind;
    const bool byKey = Generated::Korvath::Common::WithdrawKindEnumX::IsChestKey(kind);
    // Any other kind of price leaves both buttons as they were.
    if (!byKey && kind != WithdrawKindEnum::CREDITS) return;
    // One button is on and the other off, and both are set each time, because the spending of the
    // last key turns a key price into one in crystals.
    GetByKeyButton->object().setActive(byKey);
    GetByCreditsButton->object().setActive(!byKey);
    if (byKey) {
        // What the player has, then what the chest costs: with 3 keys and a price of 1 it reads "3
        // / 1".
        GetByKeyText->setText(Runtime::format("{0} / {1}", GetMoneyFromProfile(player(), kind), price->Value));
        GetByKeyIcon->setPicture(resources().GetSprite(GetPriceIcon(kind)));
    } else {
        GetByCreditsText->setText(std::to_string(price->Value));
    }
    (byKey ? GetByKeyButton : GetByCreditsButton)->setHandler(Buy(kind));
}

Runtime::Action<> ChestCellBehaviour::Buy(WithdrawKindEnum priceKind) {
    // Only the kind of price is fixed in the handler. Product and callback are read from the cell
    // at the moment of the tap.
    return {this, [this, priceKind] { buyCallback(resource, Runtime::Vector2(), priceKind); }};
}

void ChestCellBehaviour::HoldPriceBack() const { HoldBack(*GetByCreditsButton, BEHIND_LAST_KEY); }

void ChestCellBehaviour::BuyByPriceKind(WithdrawKindEnum priceKind, const Runtime::Action<>& onFail) {
    // This goes past buyCallback: the award is shown by the bank itself, and onFail is copied into
    // the handler so that it doesn't depend on the caller's reference when the answer comes.
    GameRegister::Get<ProductReceivingService>()->ReceiveProduct(
        resource, priceKind,
        [priceKind](const auto& response, const Product& chest) {
            bank().ShowAward(chest, response->awards, {}, priceKind);
        },
        [onFail](auto) { onFail(); });
}

void FreeChestCellBehaviour::describe(Runtime::Fields& fields) {
    fields.ref("title", title);
    fields.ref("buyButton", buyButton);
    fields.ref("buyButtonIcon", buyButtonIcon);
    fields.ref("buyButtonText", buyButtonText);
    fields.record("video", video);
}

void FreeChestCellBehaviour::Init(const Product& chest, const KindCallback& callback) {
    // First of all because it can throw: the cell then takes over neither the product nor the
    // callback.
    const int32_t price = CreditsPriceOf(chest);
    resource = chest;
    buyCallback = callback;
    title->setText(translate("FreeChest"));
    RefreshByAdsInfo();
    buyButtonIcon->setPicture(
        resources().GetSprite(Utils::PaymentHelper::GetPaymentIconKey(Resources::Payments::PaymentType::CREDITS)));
    buyButtonText->setText(std::to_string(price));
    buyButton->setHandler({this, [this] { buyCallback(resource, Runtime::Vector2(), WithdrawKindEnum::CREDITS); }});
}

void FreeChestCellBehaviour::RefreshByAdsInfo() {
    // Until an Init has got past the price there is no product, and a refresh has nothing to show.
    if (!resource) return;
    PlacePrice(*buyButton);
    const auto watch = [this] {
        // The callback may change the screen, so the button's scale is put back to one before it
        // runs.
        video.StopBreathing();
        buyCallback(resource, Runtime::Vector2(), WithdrawKindEnum::ADVERTISING);
    };
    const double wait = video.Show(resource, {this, watch});
    // Unlike the gold and epic chests, this one follows a wait of any length, and when it is over
    // the whole bank is refreshed, not just this cell.
    if (wait >= 0) LookAgain(*this, wait, [] { bank().Refresh(); });
}

void ChestsBunchCellBehaviour::describe(Runtime::Fields& fields) {
    BaseCellBehaviour::describe(fields);
    fields.ref("title", title);
    fields.ref("description", description);
    fields.ref("descriptionEpic", descriptionEpic);
    fields.ref("price", price);
    fields.ref("prevPrice", prevPrice);
}

void ChestsBunchCellBehaviour::Init(const Product& chest, const CellCallback& callback) {
    const std::string_view key = chest->paymentKey;
    // The count is what follows the last dot: a key ending in ".10" gives 10. Without a dot rfind
    // returns npos, npos + 1 wraps round to 0, and the whole key is read as the number.
    const auto count = Runtime::parseWhole<int32_t>(key.substr(key.rfind('.') + 1));
    if (!count) throw Runtime::ArgumentError("its key ends in no number");
    // The single epic chest is needed for the comparison, so the bunch also fails if that one has
    // no price in crystals. Everything that is checked here comes before BaseCellBehaviour::Init
    // touches the cell.
    const int32_t cost = CreditsPriceOf(chest), single = CreditsPriceOf(FindProduct(CHEST_EPIC_PAYMENT_KEY));
    BaseCellBehaviour::Init(chest, callback);
    price->setText(std::to_string(cost));
    // What the chests would cost one by one: 10 at 300 each show 3000 beside the bunch's own
    // price. The product is worked out in 64 bits so that a large count can't overflow.
    prevPrice->setText(std::to_string(int64_t{*count} * single));
    title->setText(Runtime::format("{0} x{1}", translate("EpicChest"), *count));
    description->setText(Runtime::format(translate("ChestsBunchDescription"), *count));
    descriptionEpic->setText(RarityHelper::TranslateWithColoredRarity(
        ResourceRarity::EPIC, "EpicChestBunchGuarantee", ChestCellBehaviour::EPIC_AWARDS_COUNTS_LEFT_TEXT_SIZE));
}

}  // namespace Korvath::GUI::Bank

template struct Runtime::Registered<Korvath::GUI::Bank::ChestCellBehaviour>;
template struct Runtime::Registered<Korvath::GUI::Bank::FreeChestCellBehaviour>;
template struct Runtime::Registered<Korvath::GUI::Bank::ChestsBunchCellBehaviour>;
