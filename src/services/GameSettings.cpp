/*
 * Takes a snapshot of the changeable settings at start-up and writes it back on reset. One list of
 * references serves both directions, so a setting is restored only if it stands in that list. The
 * rest turns versions, server and income factor into the forms that callers read or set.
 */
#include "services/GameSettings.h"

#include <tuple>

#include "runtime/base/Console.h"
#include "runtime/base/Text.h"
#include "runtime/system/App.h"
#include "services/MainServer.h"

namespace Korvath::Settings {

namespace {

// What the server, a test group or the start-up changes.
auto changing() {
    using S = GameSettings;
    return std::tie(S::isCinematicMode, S::MainHttpConnectTimeout, S::MainHttpTimeout, S::MainHttpEnableBinary,
                    S::UncompressedThresholdInBytes, S::ConnectionReportUrl, S::NetworkMonitorInterval,
                    S::ServerPingEnabled, S::ServerPingTimeout, S::login, S::LastSessionHandshake, S::OneGameExp,
                    S::InitialHeroId, S::BonusCoinsOfferLimit, S::MaxRepeatAbilitySpinForCreditsPerChoice,
                    S::MaxRepeatAbilitySpinForAdsPerChoice, S::MaxRepeatAbilitySpinForPremiumPerChoice,
                    S::MinProfileLevelToSpawnTrainerNPC, S::WhenToSpawnTrainerNPC, S::ForeignHeroEquipDropChancePercent,
                    S::ChapterLootBoosted, S::GameStartBoosted, S::FastBattleEnabled, S::EarlySubscriptionOffer,
                    S::OfferButtonInMapMenu, S::NewOffersList, S::HighlightTrialPrice, S::ShowPrivacyAndPremiumOnStart,
                    S::AutoShowPremiumSubsPopupPeriodSeconds, S::AutoShowFirstPaymentRewardPopupPeriodSeconds,
                    S::AutoShowBattlePassPopupPeriodSeconds, S::TimeOfDayFirstShowPremiumInSec, S::NetIncomeCoeff,
                    S::IsInterstitialEnabled, S::InterstitialLevelStart, S::InterstitialStagesCoeff,
                    S::RateAppButtonLevelStart, S::SocialTrackAllStatistic, S::SocialTrackRevenue,
                    S::AnalyticsTrackAllStatistic, S::AnalyticsTrackRevenue, S::SocialExtraTrackingFlags,
                    S::AttributionExtraTrackingFlags, S::AnalyticsExtraTrackingFlags);
}

template <class... T>
std::tuple<T...> copied(const std::tuple<T&...>& values) {
    // The conversion copies each value out of its reference. Keeping the tuple of references
    // instead would make the reset assign every setting to itself.
    return values;
}

// The settings are inline variables of the header included above, so they are initialized before
// this copy is taken.
const auto defaults = copied(changing());

}  // namespace

void GameSettings::reset() {
    // Assigning to a tuple of references writes through to the settings themselves.
    changing() = defaults;
    MainServerData::reset();
}

std::string GameSettings::VisualVersion() {
    return Runtime::format("{0}.{1}.{2:00}", majorVersion, minorVersion, buildNumber);
}

const MainServer& GameSettings::SERVER_MAIN() { return MainServerData::LoadedMainServer(); }
// Refers into the cached server, so the reference holds only until the next reset.
const std::string& GameSettings::MainServerUrl() { return SERVER_MAIN().Url; }
std::string GameSettings::KorvDevAuthKey() { return Runtime::Application::setting("KORVATH_DEV_AUTH_KEY"); }

std::string GameSettings::NetIncomeCoeffAsString() { return NetIncomeCoeff.text(); }

void GameSettings::SetNetIncomeCoeffAsString(std::string_view text) {
    const auto parsed = Runtime::Decimal::parse(Runtime::trim(text));
    // Text that isn't a number, "0" and "-1" all leave the former factor in place.
    if (parsed && *parsed > Runtime::Decimal(0)) NetIncomeCoeff = *parsed;
}

}  // namespace Korvath::Settings
