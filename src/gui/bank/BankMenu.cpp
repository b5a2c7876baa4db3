/*
 * Runs the shop tab: it fills the shelves, takes purchases from tap to award, and scrolls to a
 * section on request. Init marks the shelves stale and fills them at once if seen, otherwise
 * onFrame does so when they come into view. A purchase goes from BuyByPriceKind through Pay or
 * Watch to Receive, then to ShowAward or OnReceiveProductFail. The flag canReceiveProduct is the
 * lock: Pay closes it, and the paths that end a purchase, a refresh or enabling the tab open it
 * again.
 */
#include "gui/bank/BankMenu.h"

#include <algorithm>

#include "common/Wait.h"
#include "data/Products.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/OfferWall.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/BankMessage.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/ProductReceivingService.h"
#include "features/run/UserProgressController.h"
#include "gui/Shortcuts.h"
#include "gui/bank/ChestSection.h"
#include "gui/bank/OfferSection.h"
#include "gui/bank/OffersPopup.h"
#include "gui/bank/OpenChestWindow.h"
#include "gui/bank/PremiumSubscriptionBehaviour.h"
#include "gui/bank/SimpleBankMenu.h"
#include "gui/bank/SpecialOfferSection.h"
#include "gui/bank/Store.h"
#include "gui/economy/AwardPopups.h"
#include "gui/menu/BottomMenu.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/TopMenu.h"
#include "network/NetworkMonitor.h"
#include "platform/Placement.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Shop.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"
#include "windows/LoadingPopup.h"
#include "windows/MessageBox.h"
#include "windows/NestedScrollRect.h"

namespace Korvath::GUI::Bank {

using Advertising::Placement;
using Generated::Korvath::Common::AwardKindEnum;
using Resources::Payments::PaymentType;
using Runtime::Vector2;
using Runtime::Localisation::translate;

namespace {

AppMenu& screens() { return *GameRegister::Get<AppMenu>(); }
Popup::LoadingPopup& loadingPopup() { return *GameRegister::Get<Popup::LoadingPopup>(); }

// The bunch that the settings don't choose.
bool IsOtherEpicBunch(const Product& chest) {
    // Names the bunch to drop: with the setting on, the one under EPIC_CHESTS_BUNCH_PAYMENT_KEY
    // goes and the key bunch stays; with it off, the reverse.
    return chest->paymentKey == (Settings::GameSettings::IsEpicChestBunchEqualTenEpicChests
                                     ? EPIC_CHESTS_BUNCH_PAYMENT_KEY
                                     : EPIC_CHESTS_KEY_BUNCH_PAYMENT_KEY);
}

Products Chests() {
    Products chests = ActiveProducts(PaymentType::CHEST);
    std::erase_if(chests, IsOtherEpicBunch);
    return chests;
}

// Chests are absent from the list because ShowAward gives them a window of their own.
bool IsShownInPopup(PaymentType type) {
    using enum PaymentType;
    constexpr PaymentType TYPES[] = {CREDITS, COINS, BUNDLE, SPECIAL_OFFER, EQUIP_REROLL_RUNE};
    return std::ranges::find(TYPES, type) != std::end(TYPES);
}

}  // namespace

void BankMenu::describe(Runtime::Fields& fields) {
    MainMenuTab::describe(fields);
    fields.ref("content", content);
    fields.ref("StarterOfferSection", StarterOfferSection);
    fields.ref("SpecialOfferSection", SpecialOfferSection);
    fields.ref("ChestSection", ChestSection);
    fields.ref("CrystalsSection", CrystalsSection);
    fields.ref("CoinsSection", CoinsSection);
    fields.ref("RunesSection", RunesSection);
    fields.ref("scrollRect", scrollRect);
    fields.ref("PremiumSubscriptionItem", PremiumSubscriptionItem);
    fields.ref("OfferwallItem", OfferwallItem);
    fields.call("OnOfferwallClick", &BankMenu::OnOfferwallClick);
}

void BankMenu::onStarted() {
    // Keeps the item in step when availability changes between two fills; Fill also asks for the
    // current state.
    screens().advertising()->GetOfferWall().onOfferwallAvailableAction = {
        this, [this](bool available) { OfferwallItem->setActive(available); }};
    Init();
}

void BankMenu::onEnabled() {
    canReceiveProduct = true;
    start(*this, Tick());
}

Runtime::Routine BankMenu::Tick() {
    while (true) {
        // Waits first, so the first update comes a second after the tab is enabled.
        co_await Runtime::seconds(ONE_SECOND_INTERVAL);
        ChestSection->UpdateEverySecond();
    }
}

void BankMenu::onFrame() {
    refreshIntervalCounter -= Runtime::Time::delta();
    if (refreshIntervalCounter <= 0) {
        // Starts again from the full interval and drops any overshoot: a counter at -0.02 becomes
        // 60, not 59.98.
        refreshIntervalCounter = REFRESH_INTERVAL;
        Refresh();
    }
    // Shelves marked while out of view are filled here, on the first frame that finds the content
    // active.
    if (stale && IsSeen()) Fill();
}

bool BankMenu::IsSeen() const { return content->active(); }

void BankMenu::Init() {
    menu().bottomMenu->UpdateBankBtnNotificationCounter();
    // Marked even when the fill follows at once, so that an unseen tab remembers it is out of
    // date.
    stale = true;
    if (IsSeen()) Fill();
    auto& reduced = *menu().simpleBankMenu;
    if (reduced.object().activeSelf()) reduced.Init();
}

void BankMenu::Refresh() {
    RefreshAttempts(player());  // a new day may have begun
    Init();
    // Each refresh lifts the purchase lock too, not just the end of a purchase.
    canReceiveProduct = true;
}

void BankMenu::Fill() {
    // Cleared before the work, so that a mark set while filling survives and brings another fill
    // on a later frame.
    stale = false;
    const CellCallback buy(this, &BankMenu::OnCellClick);
    const KindCallback buyByKind(this, &BankMenu::BuyByPriceKind);

    // Stays hidden when no offer is active, and also whenever the NewOffersList setting is on.
    SpecialOfferSection->SetVisible(SpecialOfferSection->HasActiveOffers() && !Settings::GameSettings::NewOffersList);
    SpecialOfferSection->UpdateTimers();
    SpecialOfferSection->Refresh();
    PremiumSubscriptionItem->Init();
    StarterOfferSection->SetVisible(bool(starterOfferResource));
    if (starterOfferResource)
        StarterOfferSection->Arrange([&] { StarterOfferSection->InitByResource(starterOfferResource, buy); });
    const bool hasChests = GameRegister::Get<Network::Controllers::UserProgressController>()->HasEquipmentUnlocked();
    ChestSection->SetVisible(hasChests);
    // A hidden chest section isn't filled; the next fill checks again whether equipment has been
    // unlocked.
    if (hasChests) ChestSection->Arrange([&] { ChestSection->Init(Chests(), buy, buyByKind); });
    CrystalsSection->Arrange([&] { CrystalsSection->Init(ActiveProducts(PaymentType::CREDITS), buy); });
    CoinsSection->Arrange([&] { CoinsSection->Init(ActiveProducts(PaymentType::COINS), buyByKind); });
    RunesSection->Arrange([&] { RunesSection->Init(ActiveProducts(PaymentType::EQUIP_REROLL_RUNE), buyByKind); });
    OfferwallItem->setActive(screens().advertising()->GetOfferWall().IsOfferwallAvailable());
}

void BankMenu::OnCellClick(const Product& product, Vector2 cellPosition) {
    BuyByPriceKind(product, cellPosition, WithdrawKindEnum::NONE);
}

// The order of the checks decides how a product is paid: real money first, then a video for
// chests, coins or special offers, and last the currency in the profile. Each branch returns, so a
// later one can rely on the earlier ones not having applied.
void BankMenu::BuyByPriceKind(const Product& product, Vector2 cellPosition, WithdrawKindEnum priceKind) {
    using enum WithdrawKindEnum;
    if (!GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable()) {
        BankMessage::ShowNetworkNotReachablePopup();
        return SellAgain();
    }
    // The tap may have turned a button off, so even a tap dropped because of the lock asks for a
    // refill.
    if (!canReceiveProduct) return SellAgain();
    ChestSection->RefreshAdsInfo();
    // Pay is only handed over here, as the callback of the money payment, and then carries FREE as
    // its price kind.
    if (product->IsPayment()) return PayWithMoney(product, {this, [=, this] { Pay(product, cellPosition, FREE); }});
    // NONE, which a plain cell tap sends, is enough for a chest video. A caller that names CREDITS
    // passes this by and pays from the profile.
    if (IsResourceOfChestFamily(product) && IsAdsAttemptAvailable(player(), product) &&
        (priceKind == ADVERTISING || priceKind == NONE))
        return Watch(Placement::REWARD_CHEST, [=, this] { ReceiveByVideo(product, cellPosition, ADVERTISING); });
    // Stricter than for chests: only an explicit ADS_PER_DAY leads to a video, so NONE falls
    // through to the currency.
    if (IsResourceOfCoinFamily(product) && player().GetBuyByAdCoinsAttempts() > 0 && priceKind == ADS_PER_DAY)
        return Watch(Placement::COINS, [=, this] { ReceiveByVideo(product, cellPosition, ADS_PER_DAY); });
    // The price kind isn't asked here: a special offer that isn't sold for money goes to a video.
    if (IsResourceOfSpecialOfferFamily(product))
        return Watch(Placement::OFFER, [=, this] { ReceiveByVideo(product, cellPosition, ADVERTISING); });

    Runtime::Console::info("=0= buy {0}: {1}", product->paymentKey, product->priceString);
    // Resolved only now, because the video checks above need to tell NONE from a chosen kind.
    if (priceKind == NONE) priceKind = GetPriorityPriceKind(player(), product);
    if (IsEnoughMoneyInProfileByKind(player(), product, priceKind)) return Pay(product, cellPosition, priceKind);
    BankMessage::ShowNotEnoughPopup(priceKind);
    ScrollToCrystals();
    SellAgain();
}

// Whatever went grey with the tap.
void BankMenu::SellAgain() { stale = true; }

// The reward step runs only as the callback of a shown video; with none available the player gets
// an error popup and nothing is requested.
void BankMenu::Watch(const Placement& placement, const std::function<void()>& watched) {
    auto& videos = *screens().advertising();
    if (videos.IsRewardedVideoAvailable(true))
        videos.ShowRewardedVideo(placement, {this, watched}, {}, true);
    else
        BankMessage::ShowErrorPopup("AdsNotAvailable", true);
}

void BankMenu::Pay(const Product& product, Vector2 cellPosition, WithdrawKindEnum priceKind) {
    // Locked before the request goes out, so that taps made while waiting for the answer stop at
    // the check in BuyByPriceKind.
    canReceiveProduct = false;
    Receive(product, priceKind,
            [=, this](const Awards& awards) { ShowAward(product, awards, cellPosition, priceKind); });
}

// The request carries the video's price kind, but the award is shown with NONE. A chest window
// that passes NONE back to BuyByPriceKind thus has the price chosen afresh, by video or by
// currency.
void BankMenu::ReceiveByVideo(const Product& product, Vector2 cellPosition, WithdrawKindEnum priceKind) {
    Receive(product, priceKind,
            [=, this](const Awards& awards) { ShowAward(product, awards, cellPosition, WithdrawKindEnum::NONE); });
}

void BankMenu::Receive(const Product& product, WithdrawKindEnum priceKind,
                       const std::function<void(const Awards&)>& onReceived) {
    // Both outcomes have to hide this popup again: ShowAward does so after success,
    // OnReceiveProductFail after an error.
    loadingPopup().Show();
    GameRegister::Get<ProductReceivingService>()->ReceiveProduct(
        product, priceKind,
        {this,
         [this, onReceived](const auto& response, const Product& received) {
             // Offers are removed before onReceived, since that ends in Init, and a fill from
             // there must no longer find the bought offer.
             if (IsResourceOfSpecialOfferFamily(received)) RemoveOffer(received->paymentKey);
             RemoveStarterOfferAfterBuy(received);
             onReceived(response->awards);
         }},
        {this, [this, product](ErrorEnum error) {
             // An offer already used up is removed here as after a purchase, and the player is
             // told ALREADY_PURCHASED. Other errors are reported as they came, and the offer
             // stays.
             if (error != ErrorEnum::OFFER_ALREADY_CONSUMED) return OnReceiveProductFail(error);
             RemoveOffer(product->paymentKey);
             OnReceiveProductFail(ErrorEnum::ALREADY_PURCHASED);
         }});
}

void BankMenu::OnReceiveProductFail(ErrorEnum error) {
    // Undoes what Pay and Receive set up: opens the lock, hides the loading popup and has the
    // shelves refilled, all before the error is shown.
    canReceiveProduct = true;
    loadingPopup().Hide();
    SellAgain();
    BankMessage::ShowError(error);
}

// An offer can stand in both the popup and the shelf, so it is taken out of both.
void BankMenu::RemoveOffer(std::string_view paymentKey) {
    auto& popup = *menu().offersPopup;
    popup.RemoveOffer(paymentKey);
    popup.Hide();
    SpecialOfferSection->RemoveOffer(paymentKey);
}

void BankMenu::ShowAward(const Product& product, const Awards& awards, Vector2, WithdrawKindEnum priceKind,
                         Runtime::Action<> closeCallback) {
    loadingPopup().Hide();
    const bool isSeen = menu().IsShowed();
    // A chest keeps the lock closed until PresentChest settles it; everything else opens it at
    // once. An empty award list takes the other branch, which is why PresentChest may read the
    // first award.
    if (isSeen && product->paymentType == PaymentType::CHEST && !awards.empty()) {
        // Touches are ignored for the same 0.4 seconds as the wait, so nothing else is tapped
        // before the chest appears.
        menu().IgnoreTouches(BUTTON_TWEEN_TIME);
        ::Korvath::Utils::Wait::ForSeconds(
            BUTTON_TWEEN_TIME, {this, [=, this] { PresentChest(product, awards, priceKind, closeCallback); }});
    } else {
        canReceiveProduct = true;
        if (isSeen && IsShownInPopup(product->paymentType)) {
            screens().rewardingPopup()->Show(awards, "PurchaseTitle", true, closeCallback, true);
            ::Korvath::Utils::StatisticEventsUtils::TrySendEarnVirtualCurrencyEvent(awards);
        }
    }
    // Runs in every case, even when no award is shown, because the purchase may have changed the
    // profile.
    Init();
}

void BankMenu::PresentChest(const Product& chest, const Awards& awards, WithdrawKindEnum priceKind,
                            const Runtime::Action<>& closeCallback) {
    // Checked again because the wait lies between this and the check in ShowAward.
    if (!menu().IsShowed()) {  // a run has begun meanwhile
        canReceiveProduct = true;
        return;
    }
    // This would be true for an empty list as well, but the caller lets only filled ones through.
    const bool onlyKeys = std::ranges::all_of(
        awards, [](const auto& award) { return award->awardKind == AwardKindEnum::EPIC_CHEST_KEY; });
    if (onlyKeys && IsDefaultEpicChestBunchResource(chest)) {
        canReceiveProduct = true;
        return ChestSection->OpenEpicChestByKey(awards);
    }
    const KindCallback buyNext(this, &BankMenu::BuyByPriceKind);
    auto& window = *menu().openChestWindow;
    // A bunch gets the whole award list, a single chest only the first award.
    const bool isBunch = IsResourceOfEpicChestBunchFamily(chest);
    if (isBunch)
        window.InitChestBunch(chest, priceKind, awards, buyNext);
    else
        window.InitChest(chest, priceKind, *awards.front(), buyNext);
    // The lock opens in the second callback, so it is up to the window when buying can go on.
    window.Show(closeCallback, {this, [this] { canReceiveProduct = true; }});
    if (!isBunch) menu().topMenu->Init();
}

void BankMenu::HoldPriceBack(const Product& chest) { ChestSection->HoldPriceBack(chest); }

void BankMenu::InitStarterOfferResource(const Shared<OfferStructure>& offer) {
    if (!offer) return;
    const Product product = FindProduct(offer->paymentKey);
    // A missing offer or an unknown key leaves both the last starter offer and the shelves alone.
    if (!product) return;
    starterOfferResource = product;
    // Written into the product that starterOfferResource also points to, and before Refresh, so
    // that the fill shows the offer's own contents.
    product->paymentParams = offer->paymentParams;
    Refresh();
}

void BankMenu::InitSpecialOfferSection(const Offers::SpecialOffers& offers) {
    SpecialOfferSection->Init(offers, {this, &BankMenu::OnCellClick});
    Init();
}

void BankMenu::RemoveStarterOfferAfterBuy(const Product& product) {
    // Compared by key rather than by pointer, so another object for the same product also counts.
    if (product && starterOfferResource && starterOfferResource->paymentKey == product->paymentKey)
        starterOfferResource = nullptr;
}

int32_t BankMenu::GetFreeSpecialOffersCount() const { return SpecialOfferSection->GetFreeOffersCount(); }

bool BankMenu::OffersScrolls(::Korvath::Common::CurrencyType scroll) const {
    return !Settings::GameSettings::NewOffersList && SpecialOfferSection->HasScrolls(scroll);
}

// For the scroll view 1 is the top and 0 the bottom; the sums in Scroll rest on this.
void BankMenu::ScrollToTop() { scrollRect->setVertical(1); }
void BankMenu::ScrollToOffers() { ScrollTo(*SpecialOfferSection, true); }
void BankMenu::ScrollToCrystals() { ScrollTo(*CrystalsSection); }
void BankMenu::ScrollToCoins() { ScrollTo(*CoinsSection); }
void BankMenu::ScrollToRunes() { ScrollTo(*RunesSection); }

void BankMenu::ScrollTo(BaseBankSection& section, bool toItsHead) {
    // The routine is started only while the tab's object is active; otherwise the request is
    // dropped, not kept for later.
    if (object().active()) start(*this, Scroll(Runtime::Ref<BaseBankSection>(section), toItsHead));
}

// The tab may still glide into view. The shelves take their places at the end of the frame that fills them.
Runtime::Routine BankMenu::Scroll(Runtime::Ref<BaseBankSection> section, bool toItsHead) {
    for (int frame = 0; frame < 3; ++frame) co_await Runtime::nextFrame();
    const auto& place = Runtime::rectangle(*section);
    while (stale || !IsSeen() || place.parent()->height() == 0) co_await Runtime::nextFrame();
    co_await Runtime::nextFrame();
    // A section that is switched off, such as the offers when there are none, leaves the scroll
    // position alone.
    if (!section->object().activeSelf()) co_return;
    // Read only after the waits, when it can no longer be the zero that the loop above waits out;
    // the second formula divides by it.
    const float height = place.parent()->height();
    // The first formula puts the section's upper edge at the top of the view: with content 1500
    // high, a view of 500 and an edge at -300 it gives 1 - 300 / 1000 = 0.7. The second takes off
    // the section's height and divides by the whole content: position -600 and height 300 give
    // (1500 - 600 - 300) / 1500 = 0.4.
    if (toItsHead)
        scrollRect->setVertical(1 + place.offsetMax().y / (height - scrollRect->view().height()));
    else
        scrollRect->setVertical((height + place.anchoredPosition().y - place.height()) / height);
}

void BankMenu::OnOfferwallClick() {
    screens().advertising()->GetOfferWall().ShowOfferwall(
        Advertising::OfferWall::DEFAULT_OFFER_WALL,
        [] {
            auto& messages = *GameRegister::Get<Popup::MessageBox>();
            messages.Show(translate("TaskCompleted"), translate("GetRewardInInbox"));
            messages.DisableCloseByBackground();
        },
        {}, true);
}

void BankMenu::UpdatePremiumSubscriptionItem() { PremiumSubscriptionItem->Init(); }

}  // namespace Korvath::GUI::Bank

template struct Runtime::Registered<Korvath::GUI::Bank::BankMenu>;
