/*
 * Carries a purchase in the game's own currencies from the balance check to the callback, and
 * upgrades talents and equipment through the server. The named purchases settle a price kind and a
 * payment key, then meet in Buy, which gives what is already paid for, renews the profile first or
 * goes straight to Pay. LostPayments is the state they share: Pay adds a purchase whose answer got
 * lost, and Buy asks there before it charges again. Upgrades take another path: a check-in sync, a
 * request, then a handler that brings the profile in line with the answer, persists it and calls
 * back.
 */
#include "features/economy/SpendMoneyController.h"

#include "common/MobileLogger.h"
#include "data/Items.h"
#include "data/Products.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/controllers/Ask.h"
#include "features/controllers/CheckInController.h"
#include "features/controllers/ProfileRenewal.h"
#include "features/controllers/Refusals.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/BankMessage.h"
#include "features/economy/LostPayments.h"
#include "features/economy/PaymentKeys.h"
#include "protocol/Equipment.h"
#include "protocol/ErrorEnumX.h"
#include "protocol/Shop.h"

namespace Korvath::Network::Controllers {

using namespace GUI::Bank;
using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Messages::Client::UpgradeEquipRequest;
using Generated::Korvath::Messages::Client::UpgradeTalentRequest;
using Network::Transport::Generated::ErrorEnumX::IsNetworkError;
using Runtime::format;
namespace BankMessage = GUI::BankMessage;

namespace {

bool IsVideo(WithdrawKindEnum kind) {
    return kind == WithdrawKindEnum::ADVERTISING || kind == WithdrawKindEnum::ADS_PER_DAY;
}

// All else that is sold here lies in the profile afterwards.
bool LastsAMoment(const Product& product) {
    return product->paymentType == Resources::Payments::PaymentType::ABILITY_SPIN;
}

}  // namespace

SpendMoneyController::SpendMoneyController()
    : resourceManager(Get<Resources::ResourceManager>()),
      productReceivingService(Get<ProductReceivingService>()),
      lostPayments(Get<LostPayments>()),
      checkInController(Get<CheckInController>()) {}

// On false the popup has been shown and onFail has been called, so a caller must simply stop and
// not report the lack again. A balance equal to the price is enough.
bool SpendMoneyController::Affords(WithdrawKindEnum kind, int32_t price, ErrorEnum lack,
                                   const FailCallback& onFail) const {
    if (GetMoneyFromProfile(*profile, kind) >= price) return true;
    BankMessage::ShowNotEnoughPopup(kind);
    onFail(lack);
    return false;
}

void SpendMoneyController::BuyAbilitySpinByCredits(BuyCallback onSuccess, FailCallback onFail) {
    // A spin that was paid for earlier skips the balance check, because its price may already be
    // gone from the credits. Without this a player with too few credits left couldn't collect it.
    if (lostPayments->IsPaid(ABILITY_SPIN_PAYMENT_NAME) ||
        Affords(WithdrawKindEnum::CREDITS, GetAbilitySpinCostInCredits(), ErrorEnum::NOT_ENOUGH_CREDITS, onFail))
        Buy(WithdrawKindEnum::CREDITS, ABILITY_SPIN_PAYMENT_NAME, onSuccess, onFail, true, false);
}

void SpendMoneyController::BuyAbilitySpinByToken(BuyCallback onSuccess, FailCallback onFail) {
    if (Affords(WithdrawKindEnum::ABILITY_TOKEN, GetAbilitySpinCostInTokens(), ErrorEnum::NOT_ENOUGH_ABILITY_TOKEN,
                onFail))
        Buy(WithdrawKindEnum::ABILITY_TOKEN, ABILITY_SPIN_PAYMENT_NAME, onSuccess, onFail, true, false);
}

void SpendMoneyController::BuyAbilitySpinByAds(BuyCallback onSuccess, FailCallback onFail, bool showNetworkError,
                                               bool sentFromBackground) {
    // No Affords here: a video takes nothing from a balance in the profile.
    Buy(WithdrawKindEnum::ADS_PER_DAY, ABILITY_SPIN_PAYMENT_NAME, onSuccess, onFail, showNetworkError,
        sentFromBackground);
}

void SpendMoneyController::BuyNpcAbilityByAds(BuyCallback onSuccess, FailCallback onFail, bool showNetworkError,
                                              bool sentFromBackground) {
    Buy(WithdrawKindEnum::ADS_PER_DAY, NPC_ABILITY_PAYMENT_NAME, onSuccess, onFail, showNetworkError,
        sentFromBackground);
}

void SpendMoneyController::BuyNpcAbilityByCredits(BuyCallback onSuccess, FailCallback onFail) {
    if (lostPayments->IsPaid(NPC_ABILITY_PAYMENT_NAME) ||
        Affords(WithdrawKindEnum::CREDITS, GetNpcAbilityCostInCredits(), ErrorEnum::NOT_ENOUGH_CREDITS, onFail))
        Buy(WithdrawKindEnum::CREDITS, NPC_ABILITY_PAYMENT_NAME, onSuccess, onFail, true, false);
}

void SpendMoneyController::BuyOneLifeByCredits(int32_t revivalAttemptNumber, BuyCallback onSuccess,
                                               FailCallback onFail) {
    // The attempt number sets the price and also goes into the payment key, so each attempt is
    // looked up as a payment resource of its own.
    if (Affords(WithdrawKindEnum::CREDITS, GetOneLifeCost(revivalAttemptNumber), ErrorEnum::NOT_ENOUGH_CREDITS, onFail))
        Buy(WithdrawKindEnum::CREDITS, format(LIFE_BY_CREDITS_PAYMENT_KEY_TEMPLATE, revivalAttemptNumber), onSuccess,
            onFail, true, false);
}

void SpendMoneyController::BuyOneLifeByAds(BuyCallback onSuccess, FailCallback onFail) {
    Buy(WithdrawKindEnum::ADVERTISING, LIFE_BY_ADS_PAYMENT_NAME, onSuccess, onFail, true, false);
}

void SpendMoneyController::BuyTenCreditsByAds(BuyCallback onSuccess, FailCallback onFail) {
    Buy(WithdrawKindEnum::ADVERTISING, CREDITS_BY_ADS_PAYMENT_NAME, onSuccess, onFail, true, false);
}

void SpendMoneyController::BuyBattlePassTierByCredits(int32_t tiersCount, BuyCallback onSuccess, FailCallback onFail) {
    if (Affords(WithdrawKindEnum::CREDITS, GetBattlePassTierCost(tiersCount), ErrorEnum::NOT_ENOUGH_CREDITS, onFail))
        Buy(WithdrawKindEnum::CREDITS, format(BATTLE_PASS_TIER_PAYMENT_KEY_TEMPLATE, tiersCount), onSuccess, onFail,
            true, false);
}

// The order of the checks matters: reachability first, then videos, then what is already paid for,
// and only then a new payment. Both callbacks are moved into the Purchase, so after that point
// every end must go through it.
void SpendMoneyController::Buy(WithdrawKindEnum priceKind, std::string_view paymentResourceName, BuyCallback onSuccess,
                               FailCallback onFail, bool showNetworkError, bool sentFromBackground) {
    if (showNetworkError && !BankMessage::CheckServerReachable()) {
        onFail(ErrorEnum::NET_CONNECT_ERROR);
        return;
    }
    const Purchase purchase{resourceManager->GetPaymentResource(paymentResourceName), priceKind, std::move(onSuccess),
                            std::move(onFail), sentFromBackground};
    // Pay doesn't add videos to the lost payments, so there is nothing to look up or to renew for
    // them.
    if (IsVideo(priceKind)) return Pay(purchase);
    // A spin leaves nothing in the profile, so one that is already paid for has to be given here.
    // A lasting product goes on instead, since an earlier payment for it shows in the profile and
    // this is a new wish.
    if (const bool paid = lostPayments->TakePaid(paymentResourceName); paid && LastsAMoment(purchase.product))
        return purchase.Give();
    if (!lostPayments->AreOpen()) return Pay(purchase);
    // While payments are open, it isn't known whether the server has carried them out. The renewal
    // comes first so that the same product isn't charged twice. If it turns out to be paid, it is
    // given; if the renewal failed, the doubt remains and the purchase ends with a network error
    // instead of a second payment.
    const auto payUnlessPaid = [=, this](bool renewed) {
        if (lostPayments->TakePaid(purchase.product->paymentKey)) return purchase.Give();
        renewed ? Pay(purchase) : purchase.Fail(ErrorEnum::NET_CONNECT_ERROR);
    };
    Get<ProfileRenewal>()->Start(payUnlessPaid, sentFromBackground);
}

// Only the answer may be lost: whoever has paid gets it then.
void SpendMoneyController::Pay(const Purchase& purchase) {
    // Only a network error leaves it open whether the server took the price. Any other error is a
    // clear refusal and is passed on at once, as is each error of a video.
    const auto onError = [=, this](ErrorEnum error) {
        if (!IsNetworkError(error) || IsVideo(purchase.priceKind)) return purchase.Fail(error);
        // The entry must be there before the renewal starts, because the callback below asks for
        // it by its payment key.
        lostPayments->Add(purchase.product, purchase.priceKind);
        // Whether the renewal worked isn't asked: TakePaid alone decides. If it says no, the
        // caller gets the first network error, not one from the renewal.
        Get<ProfileRenewal>()->Start([=, this](bool) {
            lostPayments->TakePaid(purchase.product->paymentKey) ? purchase.Give() : purchase.Fail(error);
        });
    };
    productReceivingService->ReceiveProduct(purchase.product, purchase.priceKind, purchase.onSuccess, onError, {},
                                            purchase.sentFromBackground);
}

// The real answer was lost, so onSuccess gets a freshly made response with nothing filled in.
// Callbacks must take what they need from the product or the profile, not from the response.
void SpendMoneyController::Purchase::Give() const {
    onSuccess(makeShared<ProductReceivingService::PurchaseResponse>(), product);
}

void SpendMoneyController::Purchase::Fail(ErrorEnum error) const {
    BankMessage::ShowError(error);
    onFail(error);
}

// The callback learns only yes or no. The reason for a refusal on the device has been shown by
// Affords, and the error code of the exchange is dropped here.
void SpendMoneyController::BuyCoins(int32_t needToBuy, Runtime::Action<bool> buyCoinsCallback) {
    const int32_t price = productReceivingService->GetCoinExchangePrice(needToBuy);
    if (!Affords(WithdrawKindEnum::CREDITS, price, ErrorEnum::NOT_ENOUGH_CREDITS, {})) return buyCoinsCallback(false);
    productReceivingService->CoinExchange(
        needToBuy, [=](const auto&) { buyCoinsCallback(true); }, [=](ErrorEnum) { buyCoinsCallback(false); });
}

// Price and level aren't checked on the device; the server decides both. When the sync or the
// request fails, the callback gets -1 in place of a talent.
void SpendMoneyController::BuyTalent(TalentCallback buyTalentCallback) {
    const auto fail = [buyTalentCallback](ErrorEnum error) { buyTalentCallback(error, -1); };
    checkInController->SyncIfNeedAndThen(
        [=, this] {
            Ask<UpgradeTalentResponse>(
                makeShared<UpgradeTalentRequest>(),
                [=, this](const auto& response) { HandleBuyTalent(*response, buyTalentCallback); }, fail,
                Pairing::ById);
        },
        fail, false, false);
}

void SpendMoneyController::HandleBuyTalent(const UpgradeTalentResponse& response, const TalentCallback& callback) {
    // A refusal may come without any state, and its zeros then mean nothing. Writing them would
    // wipe a balance of 500 coins, for example. A refusal that says 120 coins is written, and so
    // is a success with 0 coins, because that can be the true rest.
    const bool bare = !response.IsOk() && response.coins == 0 && response.talentUpgradeCount == 0;
    if (!bare || !SaysNothing(response.talents)) {
        for (const auto& talent : response.talents)
            if (talent.has_value()) profile->SetTalent(talent->talent, talent->level);
        profile->SetTalentUpgrade(response.talentUpgradeCount);
        profile->SetCoins(response.coins);
        Get<Dao::UserProfileDao>()->Persist();
    }
    callback(response.ErrEnum(), response.resultTalent);
}

// The resource found under the item's present level holds the cost of the next step, and none
// there means the item is at its top. Scrolls are checked before coins, so a player who lacks both
// is told of the scrolls. Having exactly the needed amount passes.
SpendMoneyController::ErrorEnum SpendMoneyController::WhyNotUpgradable(const EquipmentRef& itemRef) const {
    const auto item = profile->GetItemByRef(itemRef).item;
    if (!item) return ErrorEnum::THERE_IS_NO_ITEM;
    const auto* next = resourceManager->GetEquipmentLevelResource(item->level);
    if (!next) return ErrorEnum::MAX_UPGRADE_REACHED;
    const auto scroll = static_cast<::Korvath::Common::CurrencyType>(
        resourceManager->GetCurrencyResource(item->currency).resourceToUpgrade);
    if (profile->GetScrollsCount(scroll) < next->scrolls) return ErrorEnum::NOT_ENOUGH_SCROLLS;
    return profile->GetCoins() < next->coins ? ErrorEnum::NOT_ENOUGH_COINS : ErrorEnum::OK;
}

void SpendMoneyController::BuyItemUpgrade(const EquipmentRef& itemRef, UpgradeCallback upgradeItemCallback) {
    if (const ErrorEnum reason = WhyNotUpgradable(itemRef); reason != ErrorEnum::OK)
        return upgradeItemCallback(reason, false);
    // The sync may replace or change the profile's items, so a copy is kept to compare with. A
    // pointer to the item itself could show the change on both sides or point to an item no longer
    // in the profile.
    const auto wanted = profile->GetItemByRef(itemRef).item->Clone();
    checkInController->SyncIfNeedAndThen(
        [=, this] {
            // The item is looked up anew after the sync. Unless it equals the copy, nothing is
            // sent, since the cost was checked for the old state. The callback then gets true
            // because the sync may have changed the profile.
            const auto item = profile->GetItemByRef(itemRef).item;
            if (item && item->Equals(*wanted)) return SendUpgrade(itemRef, upgradeItemCallback);
            Quorvane::Logging::MobileLogger::logError(
                "internal error: item to upgrade disappeared after sync, cannot upgrade", true);
            upgradeItemCallback(ErrorEnum::THERE_IS_NO_ITEM, true);
        },
        [=](ErrorEnum error) { upgradeItemCallback(error, false); }, true, false);
}

void SpendMoneyController::SendUpgrade(const EquipmentRef& itemRef, const UpgradeCallback& callback) {
    const auto request = makeShared<UpgradeEquipRequest>();
    request->item = itemRef.Clone();
    // A failed request leaves the profile untouched here, hence false; an answer of either kind
    // ends with true.
    Ask<UpgradeEquipResponse>(
        request, [=, this](const auto& response) { HandleUpgradeItemResponse(*response, itemRef, callback); },
        [callback](ErrorEnum error) { callback(error, false); }, Pairing::ById);
}

void SpendMoneyController::HandleUpgradeItemResponse(const UpgradeEquipResponse& response, const EquipmentRef& itemRef,
                                                     const UpgradeCallback& callback) {
    // On success the server's coins and scrolls replace the local ones, so no price is subtracted
    // here. The level is raised by one on the device, and the parameters are recalculated after
    // that because they must include it.
    if (response.IsOk()) {
        profile->SetCoins(response.coins);
        profile->SetScrolls(response.scrolls);
        // A check-in may have replaced all items meanwhile.
        if (const auto item = profile->GetItemByRef(itemRef).item) ++item->level;
        profile->RecalculateParameters();
    } else if (response.coins != 0 || !SaysNothing(response.scrolls, response.heroes, response.backpack)) {
        profile->SetCoins(response.coins);
        if (!(response.scrolls == nullptr)) profile->SetScrolls(response.scrolls);
        TakeItems(*profile, response.heroes, response.backpack);
    }
    Get<Dao::UserProfileDao>()->Persist();
    callback(response.ErrEnum(), true);
}

// Takes the price and sets the level in the profile without asking the server. A level without a
// resource changes nothing; a price of 200 is added as -200.
void SpendMoneyController::SpendMoneyOnTalent(int32_t level) {
    const auto* talentLevel = resourceManager->GetTalentLevelResource(level);
    if (!talentLevel) return;
    profile->AddCoins(-talentLevel->price);
    profile->SetTalentUpgrade(talentLevel->level);
}

}  // namespace Korvath::Network::Controllers
