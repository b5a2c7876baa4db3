#pragma once

#include <string>

#include "features/economy/Prices.h"

// How often a product can be had for a video: some have so many tries a day, others rest after each.
namespace Korvath::GUI::Bank {

// What the profile keeps of the tries: by payment name, the day and how many were used on it.
using DailyCounters = Map<std::string, Text>;

std::string getCurrentDateStamp();  // the day ends at the player's midnight

// The tries that are left.
int32_t GetBuyByAdAttempts(const Product& product, const DailyCounters& counters,
                           const std::string& today = getCurrentDateStamp());
void SetBuyByAdRemainingAttempts(int32_t value, const Product& product, DailyCounters& counters,
                                 const std::string& today = getCurrentDateStamp());
int32_t GetBuyByAdCoinsAttempts(const DailyCounters& counters);
int32_t GetBuyByAdEnergyAttempts(const DailyCounters& counters);
int32_t GetBuyByAdWheelAttempts(const DailyCounters& counters);
int32_t GetRepeatChapterAwardAttempts(const DailyCounters& counters);
int32_t GetCoinPacksForVideos(const UserProfile& profile);  // that the shop still offers today
// The profile's own numbers of tries follow its counters.
void RefreshAttempts(UserProfile& profile);
// The server's limits by payment name.
void UpdateAdsPerDayCountRestrictions(const Map<std::string, int32_t>& limits);

bool IsAdsAttemptAvailable(const UserProfile& profile, const Product& product);
// Seconds; -1 for a product that no video buys, or where none are shown.
double GetAdsAvailableTimeLeft(const UserProfile& profile, const Product& product);
bool IsRevivalAdsAvailable(const UserProfile& profile);
bool IsCreditsByAdsAvailable(const UserProfile& profile);

// How many chests can be opened without paying: the bank's badge.
int32_t GetFreeChestAttemptsByKeys(const UserProfile& profile, const Product& chest);
int32_t GetTotalFreeChestAttempts(const UserProfile& profile, const Product& chest);
int32_t GetChestsFreeAttemptsSum(const UserProfile& profile);

}  // namespace Korvath::GUI::Bank
