/*
 * Reads what products cost and compares it with what the profile holds. Prices come from the
 * product's price string, by the name of each kind; money comes from GetMoneyFromProfile, which
 * also counts tries for videos when it is given the product. GetPriceByPriority picks the one
 * price to offer, videos first, and the functions about the priority price and
 * IsEnoughMoneyInProfile build on its choice. Nothing is changed or cached here, so each call sees
 * the profile as it is.
 */
#include "features/economy/Prices.h"

#include <algorithm>
#include <utility>

#include "data/DesignText.h"
#include "data/Price.h"
#include "data/Products.h"
#include "data/UserProfile.h"
#include "features/advertising/Videos.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "protocol/WithdrawKindEnumX.h"
#include "runtime/base/Console.h"

namespace Korvath::GUI::Bank {

using enum WithdrawKindEnum;

namespace {

using Resources::Payments::PaymentResource;
using Prices = Runtime::OrderedMap<std::string, std::string>;

// None of a text that can't be read: whoever tries to buy the product is told.
Prices pricesOf(const Product& product) {
    try {
        // The string is parsed anew at each call. CheckPrice calls the same parser without this
        // catch, because there the error should reach the caller.
        return PaymentResource::ExtractPriceString(product->priceString);
    } catch (const Runtime::Error& error) {
        Runtime::Console::error("{0}: {1}", product->paymentKey, error.what());
        return {};
    }
}

}  // namespace

// 0 stands for no product, an unreadable price string, a kind that the product hasn't got and an
// amount that isn't a whole number. HasPriceByKind tells a missing kind from a price of zero.
int32_t GetPriceByKind(const Product& product, WithdrawKindEnum kind) {
    if (!product) return 0;
    const auto prices = pricesOf(product);
    const std::string* amount = prices.get(std::string(Runtime::nameOf(kind)));
    if (!amount) return 0;
    // A video is one payment, whatever amount the text gives. It matches the 1 that
    // GetMoneyFromProfile returns when a video is available.
    return kind == ADVERTISING ? 1 : Runtime::parseWhole<int32_t>(*amount).value_or(0);
}

bool HasPriceByKind(const Product& product, WithdrawKindEnum kind) {
    return pricesOf(product).contains(std::string(Runtime::nameOf(kind)));
}

// Throws when a part of the price can't be read. Every part is checked, not just the one that the
// player pays with.
void CheckPrice(const Product& product, WithdrawKindEnum payment) {
    // A product with IsPayment that is received for FREE passes without its price string being
    // read.
    if (product->IsPayment() && payment == FREE) return;
    const std::string place = "the price of " + product->paymentKey;
    for (const auto& [kind, amount] : PaymentResource::ExtractPriceString(product->priceString)) {
        // Called for its check alone; the value isn't needed.
        Resources::readName<WithdrawKindEnum>(kind, place);
        if (Resources::readWhole(amount, place) < 0) Resources::throwUnreadable(place, "an amount", amount);
    }
}

Slot<PriceByPriority> GetPriceByPriority(const UserProfile& profile, const Product& product) {
    product->GetSortedPricesByPriority();  // a price that can't be sorted fails whatever is available
    if (IsAdsAttemptAvailable(profile, product)) return PriceByPriority::Advertising;
    // Chosen even when today's tries are used up. Whether one is left shows only in
    // IsEnoughMoneyInProfile, which counts them.
    if (product->priceString.find("ADS_PER_DAY") != Text::npos && Advertising::AreVideosOffered())
        return PriceByPriority::AdsPerDay;
    return GetPriceByPriorityAvoidAds(profile, product);
}

Slot<PriceByPriority> GetPriceByPriorityAvoidAds(const UserProfile& profile, const Product& product) {
    const auto& prices = product->GetSortedPricesByPriority();
    // The first price in sorted order of whose kind the player has at least one. The full amount
    // isn't compared: with 3 keys and a price of 10 the keys are still chosen. Both kinds of video
    // drop out because GetMoneyFromProfile without a product gives 0 for them.
    const auto held = std::ranges::find_if(
        prices, [&](const PriceByPriority& price) { return GetMoneyFromProfile(profile, price.PriceKind) >= 1; });
    if (held != prices.end()) return *held;
    const auto credits = std::ranges::find(prices, CREDITS, &PriceByPriority::PriceKind);
    // With nothing in hand the credit price is shown; the result is empty if the product has none.
    return credits == prices.end() ? Slot<PriceByPriority>() : *credits;
}

// Only for products for which GetPriceByPriority finds a price; the same goes for the two
// functions below.
int32_t GetPriorityPriceValue(const UserProfile& profile, const Product& product) {
    return GetPriceByPriority(profile, product)->Value;
}

WithdrawKindEnum GetPriorityPriceKind(const UserProfile& profile, const Product& product) {
    return GetPriceByPriority(profile, product)->PriceKind;
}

bool IsEnoughMoneyInProfile(const UserProfile& profile, const Product& product) {
    const auto price = GetPriceByPriority(profile, product);
    // The product is passed along so that tries for videos count as money.
    return GetMoneyFromProfile(profile, price->PriceKind, product) >= price->Value;
}

int32_t GetMoneyFromProfile(const UserProfile& profile, WithdrawKindEnum kind) {
    switch (kind) {
        case CREDITS:
            return profile.GetCredits();
        case COINS:
            return profile.GetCoins();
        case ENERGY:
            return profile.GetEnergy();
        case GOLD_CHEST_KEY:
        case EPIC_CHEST_KEY:
        case ABILITY_TOKEN:
        case FAST_BATTLE_TOKEN:
            return profile.GetBonusCount(Generated::Korvath::Common::WithdrawKindEnumX::AsBonusType(kind));
        // Kinds that the profile doesn't hold as money, videos among them, count as 0.
        default:
            return 0;
    }
}

int32_t GetMoneyFromProfile(const UserProfile& profile, WithdrawKindEnum kind, const Product& product) {
    if (kind == ADS_PER_DAY) return GetBuyByAdAttempts(product, profile.GetAdvertisingCountPurchases());
    if (kind == ADVERTISING) return IsAdsAttemptAvailable(profile, product) ? 1 : 0;
    return GetMoneyFromProfile(profile, kind);
}

// A kind that the product hasn't got costs 0 here, so ask HasPriceByKind first where that matters.
// Tries for videos aren't counted.
bool IsEnoughMoneyInProfileByKind(const UserProfile& profile, const Product& product, WithdrawKindEnum kind) {
    return GetMoneyFromProfile(profile, kind) >= GetPriceByKind(product, kind);
}

bool isEnoughAbilityTokens(const UserProfile& profile) {
    return GetMoneyFromProfile(profile, ABILITY_TOKEN) >= GetAbilitySpinCostInTokens();
}

// Names only the first part that falls short, in the order of the price: for 100 coins and 5
// energy with neither at hand it is COINS. NONE means that all parts can be paid.
WithdrawKindEnum GetMissingMoneyTypeInProfile(const UserProfile& profile, const Model::Price::Price& price) {
    const auto& parts = price.Components();
    const auto missing = std::ranges::find_if(
        parts, [&](const auto& part) { return GetMoneyFromProfile(profile, part.priceKind) < part.amount; });
    return missing == parts.end() ? NONE : missing->priceKind;
}

int32_t GetOneLifeCost(int32_t revivalAttemptNumber) {
    return GetPriceByKind(getPaymentResourceByTemplate(LIFE_BY_CREDITS_PAYMENT_KEY_TEMPLATE, revivalAttemptNumber),
                          CREDITS);
}

int32_t GetBattlePassTierCost(int32_t tiersCount) {
    return GetPriceByKind(getPaymentResourceByTemplate(BATTLE_PASS_TIER_PAYMENT_KEY_TEMPLATE, tiersCount), CREDITS);
}

int32_t GetAbilitySpinCostInCredits() { return GetPriceByKind(FindProduct(ABILITY_SPIN_PAYMENT_NAME), CREDITS); }
int32_t GetAbilitySpinCostInTokens() { return GetPriceByKind(FindProduct(ABILITY_SPIN_PAYMENT_NAME), ABILITY_TOKEN); }
int32_t GetNpcAbilityCostInCredits() { return GetPriceByKind(FindProduct(NPC_ABILITY_PAYMENT_NAME), CREDITS); }

int32_t GetDefaultChestPriceInCredits(const Product& chest) {
    // The single epic chest is what remains when no family below matches. The bunch has a test of
    // its own because its default is the price of the bunch, not of one chest.
    std::string_view key = CHEST_EPIC_PAYMENT_KEY;
    if (IsResourceOfFreeChestFamily(chest))
        key = CHEST_FREE_PAYMENT_KEY;
    else if (IsResourceOfEpicChestBunchFamily(chest))
        key = GetDefaultEpicChestBunchPaymentName();
    else if (IsResourceOfGoldChestFamily(chest))
        key = CHEST_GOLD_PAYMENT_KEY;
    return GetPriceByKind(FindProduct(key), CREDITS);
}

std::string GetPriceIcon(WithdrawKindEnum priceKind) {
    constexpr std::pair<WithdrawKindEnum, const char*> ICONS[] = {
        {CREDITS, CRYSTAL_ICON_NAME},          {COINS, COIN_ICON_NAME},
        {GOLD_CHEST_KEY, GOLD_CHEST_KEY_NAME}, {EPIC_CHEST_KEY, EPIC_CHEST_KEY_NAME},
        {ADVERTISING, ADVERTISING_ICON_NAME},  {ADS_PER_DAY, ADVERTISING_ICON_NAME},
    };
    for (const auto& [kind, icon] : ICONS)
        if (kind == priceKind) return icon;
    // Kinds without a row have no icon, and callers get an empty name.
    return {};
}

}  // namespace Korvath::GUI::Bank
