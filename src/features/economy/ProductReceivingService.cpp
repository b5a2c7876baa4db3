/*
 * Sends purchases and award repeats to the server and applies the answers to the player's profile.
 * A purchase runs from ReceiveProduct through Ask to OnPurchaseResponse, which withdraws the
 * price, lets InitProfile add the awards and store the profile, and then calls the buyer back.
 * Coin exchange takes a similar path with its own failure handling. The Withdraw overloads,
 * UseAttempt and AddAward change the profile in memory without storing it; InitProfile and the
 * SubtractPrice methods end with Persist. Pending requests hold a plain pointer to this service,
 * so it has to outlive them.
 */
#include "features/economy/ProductReceivingService.h"

#include <algorithm>
#include <cmath>

#include "common/ArrayUtils.h"
#include "common/Compatibility.h"
#include "common/MobileLogger.h"
#include "data/Price.h"
#include "data/Products.h"
#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "features/advertising/AdvertisingBehaviour.h"
#include "features/advertising/Videos.h"
#include "features/controllers/Ask.h"
#include "features/controllers/CheckInController.h"
#include "features/controllers/ProfileRenewal.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/BankMessage.h"
#include "features/economy/Energy.h"
#include "features/economy/EnergyAccount.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "features/run/UserProgressController.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/ErrorEnumX.h"
#include "protocol/Rewards.h"
#include "protocol/Shop.h"
#include "protocol/WithdrawKindEnumX.h"
#include "runtime/base/Console.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Time.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace Korvath::GUI::Bank {

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::WithdrawKindEnumX::AsBonusType;
using Generated::Korvath::Model::EquipmentItem;
using ::Korvath::Common::BonusType;
using ::Korvath::Common::CurrencyType;
using Network::Controllers::Ask;
using Network::Transport::Generated::ErrorEnumX::IsAlreadyOwnedError;
using Quorvane::Common::Compatibility::name;
using Quorvane::Logging::MobileLogger;
using Runtime::format;
namespace Events = ::Korvath::Utils::StatisticEventsUtils;
using Runtime::Console::info;

namespace {

// 0 when the table doesn't tell.
int32_t coinsPerCredit(const Product& exchange) {
    if (!exchange) return 0;
    const auto parts = Runtime::split(exchange->paymentParams, ':');
    // The rate is the second field of the parameters: "1:200" gives 200. A missing field or one
    // that isn't a whole number gives 0, which callers take as an unknown rate.
    return parts.size() < 2 ? 0 : Runtime::parseWhole<int32_t>(Runtime::trim(parts[1])).value_or(0);
}

void ReportWatchedVideo(int32_t total) {
    // Where videos are spared, none of the three events is sent, even though the purchase was paid
    // as a video.
    if (Advertising::AreVideosSpared()) return;
    auto* advertising = GameRegister::Get<AppMenu>()->advertising();
    Events::SendAdWatchedEvent(advertising ? advertising->GetRewardPlacement() : "");
    Events::SendAdWatchedTotalCountEvent(total);
    Events::SendAdWatchedMultiplesOfTimeEvent(total);
}

}  // namespace

// Both pointers are borrowed from the register, so the profile and its DAO must be available there
// before this service is built.
ProductReceivingService::ProductReceivingService()
    : profile(GameRegister::Get<UserProfile>()), userProfileDao(GameRegister::Get<Dao::UserProfileDao>()) {}

std::string ProductReceivingService::GetClientLocalTime() {
    return Runtime::Time::localNow().text("yyyy-MM-dd HH:mm:ss");
}

Shared<ProductReceivingService::PurchaseRequest> ProductReceivingService::NewRequest(std::string paymentKey,
                                                                                     WithdrawKindEnum priceKind) const {
    // The hero and the local time are read when the request is made, so a later change of hero
    // doesn't alter a purchase that is under way.
    auto request = makeShared<PurchaseRequest>();
    request->purchaseKey = std::move(paymentKey);
    request->withdrawKind = priceKind;
    request->currentHeroId = profile->GetCurrentHeroId();
    request->clientLocalTime = GetClientLocalTime();
    return request;
}

// The product is copied into the answer's callback and stays alive until then. A price that fails
// the check ends in onFail before this method returns, so callers must be ready for an immediate
// callback.
void ProductReceivingService::ReceiveProduct(const Product& product, WithdrawKindEnum priceKind, BuyCallback onSuccess,
                                             FailCallback onFail, std::string paymentKey, bool sentFromBackground) {
    try {
        CheckPrice(product, priceKind);
    } catch (const Runtime::Error& error) {
        return OnResponseFailed(ErrorEnum::PURCHASE_ERROR, error.what(), onFail);
    }
    // A replacement key changes only what the server is asked for. The price to withdraw is still
    // worked out from the product itself.
    const auto request = NewRequest(paymentKey.empty() ? std::string(product->paymentKey) : paymentKey, priceKind);
    request->sentFromBackground = sentFromBackground;
    info("=0= try receiveProduct: {0}, priceKind: {1}", request->purchaseKey, name(priceKind));
    // There are two ways to fail: an answer that arrives but isn't OK is handled in
    // OnPurchaseResponse, while an error reported by Ask comes to the second callback, without a
    // message text.
    Ask<PurchaseResponse>(
        request,
        [=, this](const auto& response) { OnPurchaseResponse(response, product, priceKind, onSuccess, onFail); },
        [onFail](ErrorEnum error) { OnResponseFailed(error, {}, onFail); });
}

void ProductReceivingService::OnPurchaseResponse(const Shared<PurchaseResponse>& response, const Product& product,
                                                 WithdrawKindEnum priceKind, const BuyCallback& onSuccess,
                                                 const FailCallback& onFail) {
    if (!response->IsOk()) return OnResponseFailed(response->ErrEnum(), response->errMessage, onFail);
    info("=0= OnPurchaseResponse, SUCCESS, resource: {0}, priceKind: {1}", product->ToString(), name(priceKind));
    // The price goes first, so that counters sent by the server are set after the local change and
    // the single Persist inside InitProfile stores both. A plain video takes nothing from the
    // profile, but ADS_PER_DAY does pass through here, because Withdraw uses up one of its tries.
    if (priceKind != WithdrawKindEnum::ADVERTISING) Withdraw(product, GetPriceByKind(product, priceKind), priceKind);
    InitProfile(response->awards, response->adsAndOffersStructure, response->guaranteedEpicAwardStatus,
                priceKind == WithdrawKindEnum::CREDITS, false);
    GameRegister::Get<Model::ServerTimeSynchronization>()->Init(response->serverTime);
    // The buyer is called once the profile and the server time are up to date, so the callback can
    // read new balances.
    onSuccess(response, product);
    if (priceKind == WithdrawKindEnum::ADVERTISING || priceKind == WithdrawKindEnum::ADS_PER_DAY)
        ReportWatchedVideo(response->totalAdsViewsCount);
}

// The message text goes to the log only; onFail gets just the error code.
void ProductReceivingService::OnResponseFailed(ErrorEnum error, std::string_view errorMessage,
                                               const FailCallback& onFail) {
    std::string message = "=0= OnPurchaseResponse error: " + name(error);
    if (!errorMessage.empty()) message += ", " + std::string(errorMessage);
    MobileLogger::logError(message, true);
    // An "already owned" error suggests that the local profile lags behind the server, so a
    // renewal is started. onFail is called without regard to its result.
    if (IsAlreadyOwnedError(error)) GameRegister::Get<Network::Controllers::ProfileRenewal>()->Start();
    onFail(error);
}

Product ProductReceivingService::CoinExchangeResource() const {
    // Entry 1 serves as the source of the rate. The exchange itself is ordered with the same
    // template, filled with the number of credits to spend.
    return getPaymentResourceByTemplate(COIN_EXCHANGE_PAYMENT_KEY_TEMPLATE, 1);
}

int32_t ProductReceivingService::GetCoinExchangePrice(int32_t needToBuy) const {
    const int32_t rate = coinsPerCredit(CoinExchangeResource());
    // Rounds up so that the coins suffice: 250 coins at 100 per credit are 2.5, so the price is 3.
    // A result of 0 can mean an unknown rate and must not be taken for a free exchange.
    return rate < 1 ? 0 : Runtime::toInt(std::ceil(static_cast<float>(needToBuy) / static_cast<float>(rate)));
}

void ProductReceivingService::CoinExchange(int32_t needToBuy, CoinsCallback onCoinExchangeSucces, FailCallback onFail) {
    const Product exchange = CoinExchangeResource();
    // Has to come before the price is computed: with no rate the price would be 0, and the request
    // would carry a key for 0 credits.
    if (coinsPerCredit(exchange) < 1)
        return OnCoinExchangeFailed(ErrorEnum::PURCHASE_ERROR, "no coins per credit are known", onFail);
    const int32_t price = GetCoinExchangePrice(needToBuy);
    info("=0= try CoinExchange: {0}, coinExchangePrice: {1}", needToBuy, price);
    // The key states the amount, so a price of 3 asks for the entry numbered 3. The same price is
    // kept for the answer, which makes the withdrawal match what was ordered. An error reported by
    // Ask goes straight to onFail, without passing through OnCoinExchangeFailed.
    Ask<PurchaseResponse>(
        NewRequest(format(COIN_EXCHANGE_PAYMENT_KEY_TEMPLATE, price), WithdrawKindEnum::CREDITS),
        [=, this](const auto& response) { OnCoinExchangeResponse(response, price, onCoinExchangeSucces, onFail); },
        onFail);
}

void ProductReceivingService::OnCoinExchangeResponse(const Shared<PurchaseResponse>& response, int32_t price,
                                                     const CoinsCallback& onSuccess, const FailCallback& onFail) {
    if (!response->IsOk()) return OnCoinExchangeFailed(response->ErrEnum(), response->errMessage, onFail);
    info("=0= OnCoinExchangeResponse, SUCCESS, this.coinExchangePrice: {0}", price);
    // The amount comes from price; entry 1 only supplies the key for the log and the spending
    // event, whatever the size of the exchange.
    Withdraw(CoinExchangeResource(), price, WithdrawKindEnum::CREDITS);
    InitProfile(response->awards, nullptr, response->guaranteedEpicAwardStatus, true, false);
    GameRegister::Get<Model::ServerTimeSynchronization>()->Init(response->serverTime);
    onSuccess(response);
}

// Unlike OnResponseFailed, this one shows the error to the player itself and starts no profile
// renewal.
void ProductReceivingService::OnCoinExchangeFailed(ErrorEnum error, std::string_view errorMessage,
                                                   const FailCallback& onFail) {
    BankMessage::ShowError(error, {}, [&](const std::string& shown) {
        Runtime::Console::error("=0= OnCoinExchangeResponse error: {0}, {1}", shown, errorMessage);
    });
    onFail(error);
}

void ProductReceivingService::RepeatLastChapterRunAwardByAdsRequest(BuyCallback onSuccess, FailCallback onFail) {
    // If the server can't be reached or no attempts are left, the method ends without calling
    // either callback, so a caller must not wait for one.
    if (!BankMessage::CheckServerReachable()) return;
    if (profile->GetRepeatChapterAwardAttempts() < 1)
        return Runtime::Console::error("Attempt to get the level reward for an advertisement with no attempts left");
    ReceiveProduct(FindProduct(REPEAT_CHAPTER_AWARD_ADS_PAYMENT_NAME), WithdrawKindEnum::ADVERTISING,
                   std::move(onSuccess), std::move(onFail));
}

// No attempts are counted for this way of paying. As above, an unreachable server ends it with no
// callback.
void ProductReceivingService::RepeatLastChapterRunAwardByCreditsRequest(BuyCallback onSuccess, FailCallback onFail) {
    if (!BankMessage::CheckServerReachable()) return;
    ReceiveProduct(FindProduct(REPEAT_CHAPTER_AWARD_CREDITS_PAYMENT_NAME), WithdrawKindEnum::CREDITS,
                   std::move(onSuccess), std::move(onFail));
}

void ProductReceivingService::RepeatLevelUpAwardRequest(const std::vector<int32_t>& levels,
                                                        RepeatCallback onSuccesRepeatAward, FailCallback onFail) {
    const auto request = makeShared<Generated::Korvath::Messages::Client::RepeatLevelUpAwardRequest>();
    request->levels = levels;
    info("=0= try RepeatLevelUpAwardRequest, levels: " + Quorvane::Collections::ArrayUtils::toString(levels));
    Ask<RepeatAwardResponse>(
        request,
        [=, this](const auto& response) {
            if (!response->IsOk()) return OnResponseFailed(response->ErrEnum(), response->errMessage, onFail);
            info("=0= OnRepeatAwardResponse, SUCCESS");
            // The repeat has no price, so nothing is withdrawn. The two nulls leave the counters
            // and epic statuses as they are.
            InitProfile(response->awards, nullptr, nullptr, false, false);
            onSuccesRepeatAward(response);
        },
        [=, this, credits = profile->GetCredits()](ErrorEnum error) {
            OnResponseFailed(error, {}, onFail);
            // The credits to compare with were captured when the request was sent, not when it
            // failed. If they were 100 then and the renewed profile holds 150, the awards count as
            // received; if it still holds 100, nothing more happens. By then onFail has already
            // run, so a caller can get both callbacks for one request.
            const auto look = [=, this](bool) {
                if (profile->GetCredits() > credits) onSuccesRepeatAward(makeShared<RepeatAwardResponse>());
            };
            GameRegister::Get<Network::Controllers::ProfileRenewal>()->Start(look, false);
        });
}

void ProductReceivingService::InitProfile(const List<Shared<Award>>& awards, const Shared<AdsAndOffers>& adsAndOffers,
                                          const List<Slot<EpicStatus>>& guaranteedEpicAwardStatus, bool updateCredits,
                                          bool sendEarnVirtualCurrencyEventByExp) {
    Award* experience = nullptr;  // the first one shows the sum of all
    int32_t sum = 0;
    for (const auto& award : awards) {
        // Empty entries are skipped. Experience is held back and summed, while other kinds are
        // added to the profile one by one.
        if (!award) continue;
        if (award->awardKind != AwardKindEnum::EXPERIENCE) {
            AddAward(*award);
            continue;
        }
        if (!experience) experience = award.get();
        sum += award->count;
    }
    if (experience) {
        // This changes the award inside the answer, which the success callback sees later.
        // Experience of 30 and 20 leaves 50 in the first award and 20 in the second, so a second
        // pass over the same list would count 70.
        experience->count = sum;
        // Called once with the sum, so that several experience awards make a single change of
        // level progress.
        GameRegister::Get<Network::Controllers::UserProgressController>()->InitExpAndLevel(
            sum, sendEarnVirtualCurrencyEventByExp, true, true);
    }
    if (adsAndOffers) profile->SetAdsAndOffers(adsAndOffers);
    if (!(guaranteedEpicAwardStatus == nullptr)) profile->SetGuaranteedEpicAwardStatus(guaranteedEpicAwardStatus);
    // One write covers the awards, the statuses and a price withdrawn just before. It comes ahead
    // of the signal, so listeners run after the profile has been stored.
    userProfileDao->Persist();
    // updateCredits is only passed on to the listeners; credits among the awards are added
    // whatever its value.
    GameRegister::Get<Network::Controllers::CheckInController>()->OnProfileSynced.raise(false, updateCredits);
}

void ProductReceivingService::AddAward(const Award& award) {
    using enum AwardKindEnum;
    info(award.ToString());
    // The cast is unchecked and runs for each kind, but the result is used only for scrolls and
    // equipment.
    const auto currency = static_cast<CurrencyType>(award.itemId);
    switch (award.awardKind) {
        case CREDITS:
            return profile->AddCredits(award.count);
        case COINS:
            return profile->AddCoins(award.count);
        case ENERGY:
            // The energy account is told of the change as well as the profile; leaving out either
            // call would update just one of them.
            GameRegister::Get<EnergyAccount>()->OnServerChange(award.count);
            return profile->AddEnergy(award.count);
        case LIFE:
        case GOLD_CHEST_KEY:
        case EPIC_CHEST_KEY:
        case ABILITY_TOKEN:
        case FAST_BATTLE_TOKEN:
        case EQUIP_REROLL_RUNE:
            // The kinds are matched by name, so the award and bonus enums must spell these entries
            // alike. A name without a counterpart is dropped silently.
            if (const auto bonus = Runtime::parseEnum<BonusType>(Runtime::nameOf(award.awardKind)))
                profile->AddBonus(*bonus, award.count);
            return;
        case SCROLL:
            return profile->AddScroll(currency, award.count);
        case EQUIPMENT: {
            auto item = makeShared<EquipmentItem>();
            item->currency = currency;
            item->props = award.props;
            // For equipment the count is the level, not a number of pieces: a count of 5 adds one
            // item of level 5.
            item->level = static_cast<int16_t>(award.count);
            return profile->AddBackpack(item);
        }
        default:
            // Experience ends up here too, so calling AddAward directly with it changes nothing;
            // InitProfile has to handle it.
            return;
    }
}

void ProductReceivingService::SubtractPrice(const Product& product, WithdrawKindEnum priceKind) {
    // For a plain video nothing is withdrawn, and the profile isn't stored either.
    if (priceKind != WithdrawKindEnum::ADVERTISING)
        SubtractPrice(product, GetPriceByKind(product, priceKind), priceKind);
}

void ProductReceivingService::SubtractPrice(const Product& product, int32_t priceValue, WithdrawKindEnum priceKind) {
    Withdraw(product, priceValue, priceKind);
    userProfileDao->Persist();
}

// Expects a positive value, which it negates itself. The balance isn't checked here, so that has
// to happen before. The caller must store the profile.
void ProductReceivingService::Withdraw(const Product& product, int32_t value, WithdrawKindEnum kind) {
    using enum WithdrawKindEnum;
    info("=0= SubtractPrice: {0}, {1}:{2}", product->ToString(), name(kind), value);
    switch (kind) {
        case CREDITS:
            profile->AddCredits(-value);
            return Events::SendSpendVirtualCurrencyEvent(product->paymentKey, "CREDITS", value);
        case GOLD_CHEST_KEY:
        case EPIC_CHEST_KEY:
        case ABILITY_TOKEN:
        case FAST_BATTLE_TOKEN:
            return profile->AddBonus(AsBonusType(kind), -value);
        case ADS_PER_DAY:
            // The value is ignored for this kind: one try is used up, whatever number was passed.
            return UseAttempt(product);
        default:
            return;
    }
}

void ProductReceivingService::UseAttempt(const Product& product) {
    auto& counters = profile->GetAdvertisingCountPurchases();
    // Needs at least one try left, since the count is lowered without a check for zero.
    const int32_t left = GetBuyByAdAttempts(product, counters) - 1;
    SetBuyByAdRemainingAttempts(left, product, counters);
    // These two products also have a counter of their own in the profile. Going from 3 tries to 2
    // must set both places, or screens and checks that read the separate counter would still see
    // 3.
    if (IsEnergyByAdsResource(product)) profile->SetBuyByAdEnergyAttempts(left);
    if (IsRepeatChapterAwardResource(product)) profile->SetRepeatChapterAwardAttempts(left);
}

void ProductReceivingService::SubtractPrice(const Model::Price::Price& price) {
    info("=0= SubtractPrice: " + price.ToString());
    // All parts are withdrawn before the one Persist, so this method doesn't store a price that is
    // only partly paid.
    for (const auto& component : price.Components()) Withdraw(component);
    userProfileDao->Persist();
}

void ProductReceivingService::SubtractPriceComponent(const Model::Price::PriceComponent& priceComponent) {
    Withdraw(priceComponent);
    userProfileDao->Persist();
}

// Covers coins, energy and reroll runes, which the overload for products leaves untouched, and
// sends no spending event for credits. A part of an unlisted kind, such as a daily try, changes
// nothing.
void ProductReceivingService::Withdraw(const Model::Price::PriceComponent& component) {
    using enum WithdrawKindEnum;
    info("=0= SubtractPriceComponent");
    switch (component.priceKind) {
        case CREDITS:
            return profile->AddCredits(-component.amount);
        case COINS:
            return profile->AddCoins(-component.amount);
        case ENERGY:
            // The signs differ on purpose: the account takes a change, so spending 5 is -5, while
            // TakeEnergy takes the amount to remove, 5.
            GameRegister::Get<EnergyAccount>()->OnServerChange(-component.amount);
            return TakeEnergy(*profile, component.amount);
        case GOLD_CHEST_KEY:
        case EPIC_CHEST_KEY:
        case ABILITY_TOKEN:
        case FAST_BATTLE_TOKEN:
        case EQUIP_REROLL_RUNE:
            return profile->AddBonus(AsBonusType(component.priceKind), -component.amount);
        default:
            return;
    }
}

}  // namespace Korvath::GUI::Bank
