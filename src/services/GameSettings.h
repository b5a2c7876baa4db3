#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "protocol/HandshakeNames.h"
#include "protocol/Values.h"
#include "runtime/base/Decimal.h"

namespace Korvath::Settings {

struct MainServer;

// The game's global values: built-in defaults, replaced by what the server sent, now or in an earlier session.
class GameSettings {
public:
    static constexpr uint8_t majorVersion = 1;
    static constexpr uint8_t minorVersion = 0;
    static constexpr uint8_t buildNumber = 14;
    static constexpr const char* PRODUCT_NAME = "Brennvale";
    static constexpr const char* PACKAGE_NAME = "game.brennvale.android";
    static inline const std::string PROTOCOL_VERSION =
        "1." + std::to_string(majorVersion) + "." + std::to_string(minorVersion) + "." + std::to_string(buildNumber);
    // The version as players read it.
    static std::string VisualVersion();

    static const MainServer& SERVER_MAIN();
    static const std::string& MainServerUrl();
    // The platform token of the developers' own account, from the build settings.
    static std::string KorvDevAuthKey();

    // Every value that a session may change is back at its default.
    static void reset();

    static inline bool isCinematicMode = false;
    static inline bool SHOW_MAIN_MENU_FPS = false;
    static inline bool SHOW_GAME_SCENE_FPS = false;
    static inline bool GUI_TUTORIAL = true;
    static inline int MAX_FIXED_DPI = 440;
    static inline int GUI_SCREEN_WIDTH = 1080;
    static inline int GUI_SCREEN_HEIGHT = 1920;

    // The connection. Its times are milliseconds, those of the network monitor seconds.
    static inline std::string MAIN_CONNECTION_TYPE = "http";
    static constexpr int USUAL_CONNECT_TIMEOUT = 10000, USUAL_TIMEOUT = 20000, USUAL_PING_TIMEOUT = 10;
    static inline int MainHttpConnectTimeout = USUAL_CONNECT_TIMEOUT;
    static inline int MainHttpTimeout = USUAL_TIMEOUT;
    static inline int MainHttpThresholdLag = 500;
    static inline int MainHttpLagCheckPeriod = 200;
    static inline bool MainHttpEnableBinary = false;
    // Payloads of at least this size travel compressed; none do when it is 0 or less.
    static inline int UncompressedThresholdInBytes = -1;
    // Where transport errors are reported; nowhere when empty.
    static inline std::string ConnectionReportUrl;
    static constexpr int PING_PERIOD = 15;
    static inline int NetworkMonitorInterval = 15;
    static inline bool ServerPingEnabled = false;
    static inline int ServerPingTimeout = USUAL_PING_TIMEOUT;
    // A handshake may leave a time-out at 0, and a silent server would hold everybody for a minute.
    static constexpr int timeOut(int setting, int usual) { return setting > 0 ? setting : usual; }
    static inline std::string login;
    static inline Shared<Generated::Korvath::Messages::Server::HandshakeNotification> LastSessionHandshake;

    // Rules of the game.
    static inline int MAX_ENERGY = 20;
    static inline int OneGameExp = 100;
    static inline int InitialHeroId = 1;
    static inline int BonusCoinsOfferLimit = 1500;
    static inline int MaxRepeatAbilitySpinForCreditsPerChoice = 3;
    static inline int MaxRepeatAbilitySpinForAdsPerChoice = 3;
    static inline int MaxRepeatAbilitySpinForPremiumPerChoice = 2;
    static inline int MinProfileLevelToSpawnTrainerNPC = 5;
    // 0: when a stage is loaded; 1: after the angel's ability was chosen.
    static inline int WhenToSpawnTrainerNPC = 1;
    static inline bool ImmuneAfterWinning = true;
    static inline int ForeignHeroEquipDropChancePercent = 0;
    static inline bool ChapterLootBoosted = false;
    static inline bool GameStartBoosted = true;
    static inline bool FastBattleEnabled = true;

    // Offers and prices.
    static inline bool EarlySubscriptionOffer = false;
    static inline bool OfferButtonInMapMenu = false;
    static inline bool NewOffersList = false;
    static inline bool HighlightTrialPrice = false;
    static inline bool ShowPrivacyAndPremiumOnStart = false;
    static inline bool IsEpicChestBunchEqualTenEpicChests = false;
    static inline int AutoShowPremiumSubsPopupPeriodSeconds = 0;
    static inline int AutoShowFirstPaymentRewardPopupPeriodSeconds = 0;
    static inline int AutoShowBattlePassPopupPeriodSeconds = 0;
    static inline int TimeOfDayFirstShowPremiumInSec = 0;
    static inline int FixedPriceForCalculateDiscount = 2;
    static inline int DiscountMultiplierLessOrEqualFixedPrice = 3;
    static inline int DiscountMultiplierMoreFixedPrice = 4;
    static inline int MaxDiscountPriceForShowOldPrice = 60;
    static inline Runtime::Decimal NetIncomeCoeff = *Runtime::Decimal::parse("0.65");
    static std::string NetIncomeCoeffAsString();
    // Only a number above 0 is taken.
    static void SetNetIncomeCoeffAsString(std::string_view text);

    // Advertising and the store's review page.
    static inline bool IsInterstitialEnabled = false;
    static inline int InterstitialLevelStart = 3;
    static inline float InterstitialStagesCoeff = 0.2f;
    static inline int RateAppButtonLevelStart = 5;
    static inline bool IsRateAppByRewardAvailable = true;

    // Analytics.
    static inline bool SocialTrackAllStatistic = true;
    static inline bool SocialTrackRevenue = true;
    static inline bool AnalyticsTrackAllStatistic = true;
    static inline bool AnalyticsTrackRevenue = true;
    static inline int SocialExtraTrackingFlags = 0x0FFFFFFF;
    static inline int AttributionExtraTrackingFlags = 0x00FFFFFF;
    static inline int AnalyticsExtraTrackingFlags = 0x00FFFFFF;
    static bool ShouldTrackToSocial(int flag) { return (flag & SocialExtraTrackingFlags) != 0; }
    static bool ShouldTrackToAttribution(int flag) { return (flag & AttributionExtraTrackingFlags) != 0; }
    static bool ShouldTrackToAnalytics(int flag) { return (flag & AnalyticsExtraTrackingFlags) != 0; }
    // The zone of test dates that name none.
    static inline std::string AB_UTC_OFFSET = "+0300";
};

}  // namespace Korvath::Settings
