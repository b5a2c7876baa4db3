/*
 * Lists in a single table how the server's handshake maps to the game's settings and to the record
 * that stores them. eachServerSetting calls the visitor once for each row with the setting, two
 * member pointers and a unit, and the visitor decides which way the values go. A unit's taken
 * turns a received value into the setting, and its sent turns the setting back. A new row
 * therefore reaches the visitors without a change to them.
 */
#pragma once

#include "features/Tables.h"
#include "protocol/Handshake.h"
#include "runtime/base/Numbers.h"
#include "services/GameSettings.h"

namespace Korvath {

// How a setting counts in the handshake.
struct SameUnit {
    // Passes the value through by reference, so larger types aren't copied. The result is valid
    // only as long as the argument.
    template <class T>
    constexpr const T& taken(const T& sent) const {
        return sent;
    }
    template <class T>
    constexpr const T& sent(const T& setting) const {
        return setting;
    }
};
// Small numbers are seconds.
struct Millis {
    // Below 180 a value is multiplied by 1000, so 30 becomes 30000 and 179 becomes 179000, while
    // 180 stays 180. The product is made in 64 bits to keep it from overflowing before saturated
    // narrows it.
    constexpr int32_t taken(int32_t sent) const { return sent < 180 ? Runtime::saturated(int64_t{1000} * sent) : sent; }
    // No division back: 30 was taken as 30000, goes out as 30000, and taken again stays 30000
    // because it is above the limit.
    constexpr int32_t sent(int32_t setting) const { return setting; }
};
struct LongerUnit {
    int32_t seconds;
    // With an hour as the unit, 24 becomes 86400. 600000 hours make 2160000000, more than an
    // int32_t holds, which is why the product is 64 bits wide.
    constexpr int32_t taken(int32_t sent) const { return Runtime::saturated(int64_t{seconds} * sent); }
    // Whole units only: 5400 seconds go out as 1 hour, which is taken back as 3600. The unit's
    // seconds must not be 0.
    constexpr int32_t sent(int32_t setting) const { return setting / seconds; }
};

// What the server says about the settings, one row for each: the setting, the member that keeps it in the table file
// (null when nothing does), the member of the handshake that brings it, and its unit there.
//
// Two settings aren't taken as they come and stand where they are copied: OneGameExp and the net income coefficient.
template <class Visit>
void eachServerSetting(Visit&& visit) {
    using S = Settings::GameSettings;
    using R = Dao::GameSettingsDataRecord;
    using H = Generated::Korvath::Messages::Server::HandshakeNotification;

    constexpr SameUnit same;
    constexpr Millis millis;
    constexpr LongerUnit hours{3600}, days{86400};
    // Typed nulls, as a bare nullptr has no member type and couldn't be applied to a record. A
    // visitor has to test for null before it uses the member.
    constexpr bool R::*notStored = nullptr;
    constexpr int32_t R::*notStoredNumber = nullptr;

    // Types differ from row to row, so the visitor has to be generic, such as a lambda with auto
    // parameters.
    visit(S::MainHttpEnableBinary, &R::enableBinary, &H::enableBinary, same);
    visit(S::MainHttpConnectTimeout, &R::httpConnectTimeout, &H::httpConnectTimeout, millis);
    visit(S::MainHttpTimeout, &R::httpTimeout, &H::httpTimeout, millis);
    visit(S::BonusCoinsOfferLimit, &R::bonusCoinsOfferLimit, &H::maxVictoryCoinsAllowingBonus, same);
    visit(S::ForeignHeroEquipDropChancePercent, &R::foreignHeroEquipDropChance, &H::foreignHeroEquipDropChance, same);
    visit(S::MaxRepeatAbilitySpinForCreditsPerChoice, &R::maxRepeatAbilitySpinForCreditsPerChoice,
          &H::maxRepeatAbilitySpinForCreditsPerChoice, same);
    visit(S::MaxRepeatAbilitySpinForAdsPerChoice, &R::maxRepeatAbilitySpinForAdsPerChoice,
          &H::maxRepeatAbilitySpinForAdsPerChoice, same);
    visit(S::MaxRepeatAbilitySpinForPremiumPerChoice, &R::maxRepeatAbilitySpinForPremiumPerChoice,
          &H::maxRepeatAbilitySpinForPremiumPerChoice, same);
    // The setting counts seconds and the handshake hours: 12 is taken as 43200.
    visit(S::AutoShowPremiumSubsPopupPeriodSeconds, &R::autoShowPremiumSubsPopupPeriodSeconds,
          &H::premiumPopupCooldownHours, hours);
    visit(S::AutoShowFirstPaymentRewardPopupPeriodSeconds, &R::autoShowFirstPaymentRewardPopupPeriodSeconds,
          &H::firstPaymentRewardPopupCooldownHours, hours);
    visit(S::AutoShowBattlePassPopupPeriodSeconds, &R::autoShowBattlePassPopupPeriodSeconds,
          &H::battlePassPopupCooldownHours, hours);
    visit(S::SocialTrackAllStatistic, &R::fbTrackAllStatistic, &H::fbTrackAllStatistic, same);
    visit(S::SocialTrackRevenue, &R::fbTrackRevenue, &H::fbTrackRevenue, same);
    visit(S::AnalyticsTrackAllStatistic, &R::firebaseTrackAllStatistic, &H::firebaseTrackAllStatistic, same);
    visit(S::AnalyticsTrackRevenue, &R::firebaseTrackRevenue, &H::firebaseTrackRevenue, same);
    visit(S::SocialExtraTrackingFlags, &R::fbExtraTrackingFlags, &H::fbExtraTrackingFlags, same);
    visit(S::AttributionExtraTrackingFlags, &R::appsFlyerExtraTrackingFlags, &H::appsFlyerExtraTrackingFlags, same);
    visit(S::AnalyticsExtraTrackingFlags, &R::firebaseExtraTrackingFlags, &H::firebaseExtraTrackingFlags, same);
    visit(S::FastBattleEnabled, &R::fastBattleEnabled, &H::fastBattleEnabled, same);
    visit(S::OfferButtonInMapMenu, notStored, &H::offerButtonInMapMenu, same);
    visit(S::UncompressedThresholdInBytes, &R::uncompressedThresholdInBytes, &H::uncompressedThresholdInBytes, same);
    // This interval and the ping timeout below are kept unscaled, unlike the HTTP timeouts: 30
    // stays 30.
    visit(S::NetworkMonitorInterval, &R::networkMonitorInterval, &H::networkMonitorInterval, same);
    visit(S::ServerPingEnabled, &R::serverPingEnabled, &H::serverPingEnabled, same);
    visit(S::ServerPingTimeout, &R::serverPingTimeout, &H::serverPingTimeout, same);
    visit(S::HighlightTrialPrice, &R::highlightTrialPrice, &H::highlightTrialPrice, same);
    visit(S::IsInterstitialEnabled, &R::interstitialEnabled, &H::interstitialEnabled, same);
    visit(S::InterstitialLevelStart, &R::interstitialLevelStart, &H::interstitialLevelStart, same);
    visit(S::InterstitialStagesCoeff, &R::interstitialStagesCoeff, &H::interstitialStagesCoeff, same);
    visit(S::RateAppButtonLevelStart, &R::rateAppButtonLevelStart, &H::rateAppButtonLevelStart, same);
    visit(S::MinProfileLevelToSpawnTrainerNPC, &R::trainerNPCMinLevel, &H::trainerNPCMinLevel, same);
    visit(S::WhenToSpawnTrainerNPC, &R::whenToSpawnTrainerNPC, &H::whenToSpawnTrainerNPC, same);
    visit(S::ConnectionReportUrl, &R::connectionReportUrl, &H::connectionReportUrl, same);
    visit(S::ChapterLootBoosted, notStored, &H::chapterLootBoosted, same);
    // Arrives in days, so 2 becomes 172800 seconds.
    visit(S::TimeOfDayFirstShowPremiumInSec, notStoredNumber, &H::dayFirstShowPremium, days);
    visit(S::NewOffersList, notStored, &H::newOffersList, same);
    visit(S::GameStartBoosted, notStored, &H::gameStartBoosted, same);
}

// Experience that counts for something.
inline void takeOneGameExp(int32_t value) {
    // Zero and negative values leave the earlier setting in force.
    if (value > 0) Settings::GameSettings::OneGameExp = value;
}

}  // namespace Korvath
