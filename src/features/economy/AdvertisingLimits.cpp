/*
 * Works out what a player may still get for watching videos, by two separate rules. Daily counters
 * hold a note of day and uses for a payment name, set against the product's ADS_PER_DAY value; due
 * times hold a product back until the server's clock has passed them. RefreshAttempts copies daily
 * results into the profile, where GetCoinPacksForVideos reads them, so it has to run again after
 * counters or limits change. Chests also count the keys a player holds.
 */
#include "features/economy/AdvertisingLimits.h"

#include <algorithm>

#include "data/Products.h"
#include "data/ResourceManager.h"
#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "features/advertising/Videos.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "protocol/WithdrawKindEnumX.h"
#include "runtime/base/Time.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Bank {

using enum WithdrawKindEnum;

namespace {

// A note that can't be read counts as none.
int32_t usedOn(const std::string& day, std::string_view note) {
    const auto parts = Runtime::split(note, ',');
    // A note from another day counts as no use, which renews the limit without anything being
    // reset: yesterday's note of 3 uses gives 0 today.
    if (parts.size() < 2 || parts[0] != day) return 0;
    return Runtime::parseWhole<int32_t>(Runtime::trim(parts[1])).value_or(0);
}

bool IsForVideos(const Product& product) {
    return GetPriceByKind(product, ADVERTISING) != 0 && Advertising::AreVideosOffered();
}

}  // namespace

// The day is the device's local one. Notes are matched against this text as a whole, so another
// pattern would make the stored notes count as none.
std::string getCurrentDateStamp() { return Runtime::Time::localNow().text("yyyy-MM-dd"); }

// With a limit of 5 and 2 uses noted today, 3 are left. The result isn't held at zero: if the
// limit then drops to 1, it is -1.
int32_t GetBuyByAdAttempts(const Product& product, const DailyCounters& counters, const std::string& today) {
    const int32_t limit = GetPriceByKind(product, ADS_PER_DAY);
    const Text* note = product ? counters.get(product->namePayment) : nullptr;
    return note ? limit - usedOn(today, *note) : limit;
}

// The note keeps the uses, not the remainder: a limit of 5 with 3 remaining stores 2, so a limit
// raised to 6 that day leaves 4. The product must not be null.
void SetBuyByAdRemainingAttempts(int32_t value, const Product& product, DailyCounters& counters,
                                 const std::string& today) {
    counters[product->namePayment] = Runtime::format("{0},{1}", today, GetPriceByKind(product, ADS_PER_DAY) - value);
}

int32_t GetBuyByAdCoinsAttempts(const DailyCounters& counters) {
    return GetBuyByAdAttempts(FindProduct(COINS_GROWING_1), counters);
}
int32_t GetBuyByAdEnergyAttempts(const DailyCounters& counters) {
    return GetBuyByAdAttempts(FindProduct(ENERGY_BY_ADS_PAYMENT_NAME), counters);
}
int32_t GetBuyByAdWheelAttempts(const DailyCounters& counters) {
    return GetBuyByAdAttempts(FindProduct(std::string(WHEEL_BY_ADS_PAYMENT_NAME) + "1"), counters);
}
int32_t GetRepeatChapterAwardAttempts(const DailyCounters& counters) {
    return GetBuyByAdAttempts(FindProduct(REPEAT_CHAPTER_AWARD_PAYMENT_NAME), counters);
}

void RefreshAttempts(UserProfile& profile) {
    const DailyCounters& counters = profile.GetAdvertisingCountPurchases();
    profile.SetBuyByAdEnergyAttempts(GetBuyByAdEnergyAttempts(counters));
    profile.SetBuyByAdCoinsAttempts(GetBuyByAdCoinsAttempts(counters));
    profile.SetRepeatChapterAwardAttempts(GetRepeatChapterAwardAttempts(counters));
}

void UpdateAdsPerDayCountRestrictions(const Map<std::string, int32_t>& limits) {
    // The products are changed in place, so later limit queries see the new value. Those whose
    // payment name isn't in the map keep theirs.
    for (const auto& [key, product] : GameRegister::Get<Resources::ResourceManager>()->GetPaymentResources())
        if (const int32_t* limit = limits.get(product->namePayment)) product->UpdatePriceByKind(ADS_PER_DAY, *limit);
}

int32_t GetCoinPacksForVideos(const UserProfile& profile) {
    return Advertising::AreVideosOffered() ? profile.GetBuyByAdCoinsAttempts() : 0;
}

bool IsAdsAttemptAvailable(const UserProfile& profile, const Product& product) {
    if (!IsForVideos(product)) return false;
    // A missing entry means ready at once, but the time left is then 0 and would fail the second
    // test, so it is asked for first. A due time of 100 frees the product at 101, not at 100.
    return !profile.GetAdvertisingPurchases().contains(product->namePayment) ||
           GetAdsAvailableTimeLeft(profile, product) < 0;
}

// Gives -1 for a product without videos, 0 for one with no due time, and otherwise the time left,
// which turns negative once it is past. A negative result alone therefore doesn't prove that the
// product is available.
double GetAdsAvailableTimeLeft(const UserProfile& profile, const Product& product) {
    if (!IsForVideos(product)) return -1;
    const int32_t* due = profile.GetAdvertisingPurchases().get(product->namePayment);
    if (!due) return 0;
    const int64_t now = GameRegister::Get<Model::ServerTimeSynchronization>()->GetCurrentServerTime();
    return static_cast<double>(*due - now);
}

bool IsRevivalAdsAvailable(const UserProfile& profile) {
    return IsAdsAttemptAvailable(profile, FindProduct(LIFE_BY_ADS_PAYMENT_NAME));
}
bool IsCreditsByAdsAvailable(const UserProfile& profile) {
    return IsAdsAttemptAvailable(profile, FindProduct(CREDITS_BY_ADS_PAYMENT_NAME));
}

int32_t GetFreeChestAttemptsByKeys(const UserProfile& profile, const Product& chest) {
    const auto& prices = chest->GetSortedPricesByPriority();
    // Only the first chest key in priority order counts; what the player holds of a later kind
    // isn't added.
    const auto key = std::ranges::find_if(prices, Generated::Korvath::Common::WithdrawKindEnumX::IsChestKey,
                                          &PriceByPriority::PriceKind);
    return key == prices.end() ? 0 : GetMoneyFromProfile(profile, key->PriceKind);
}

int32_t GetTotalFreeChestAttempts(const UserProfile& profile, const Product& chest) {
    // A video adds one attempt at most, while keys add their full number: a ready video and 3 keys
    // give 4.
    return (IsAdsAttemptAvailable(profile, chest) ? 1 : 0) + GetFreeChestAttemptsByKeys(profile, chest);
}

// A chest whose price can't be read counts as none.
int32_t GetChestsFreeAttemptsSum(const UserProfile& profile) {
    int32_t sum = 0;
    for (const char* key : {CHEST_GOLD_PAYMENT_KEY, CHEST_EPIC_PAYMENT_KEY}) {
        // The try stands inside the loop, so that a failure on one chest leaves the other's
        // attempts in the sum.
        try {
            sum += GetTotalFreeChestAttempts(profile, FindProduct(key));
        } catch (const Runtime::Error&) {
        }
    }
    return sum;
}

}  // namespace Korvath::GUI::Bank
