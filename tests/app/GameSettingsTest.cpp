/*
 * Pins down the defaults of the settings and how they take values from outside. GameSettings is
 * shared by the whole program, so the fixture resets it after each test and the next one sees the
 * defaults again. Unit conversion at the ends of the int range and the production server's data
 * are checked along with them.
 */
#include "services/GameSettings.h"

#include <gtest/gtest.h>

#include "common/NetworkUtils.h"
#include "features/SettingsTable.h"
#include "services/MainServer.h"

namespace {

using Korvath::Settings::GameSettings;

class Settings : public testing::Test {
protected:
    void TearDown() override { GameSettings::reset(); }
};

TEST_F(Settings, TellTheVersion) {
    EXPECT_EQ(GameSettings::VisualVersion(), "1.0.14");
    EXPECT_EQ(Quorvane::Common::NetworkUtils::versionFromString(GameSettings::PROTOCOL_VERSION), 0x0101000E);
}

TEST_F(Settings, TakeOnlyAPositiveCoefficient) {
    EXPECT_EQ(GameSettings::NetIncomeCoeffAsString(), "0.65");
    // Zero, negative, unreadable and empty values leave the old coefficient as it was.
    for (const char* refused : {"0", "-1", "abc", ""}) {
        GameSettings::SetNetIncomeCoeffAsString(refused);
        EXPECT_EQ(GameSettings::NetIncomeCoeffAsString(), "0.65") << refused;
    }
    // Blanks around the number and an exponent are accepted; it comes back in plain form.
    GameSettings::SetNetIncomeCoeffAsString(" 1.5e-1 ");
    EXPECT_EQ(GameSettings::NetIncomeCoeffAsString(), "0.15");
}

TEST_F(Settings, TrackByMask) {
    // Holds for the default masks: the lowest bit is set for social, the high ones tested here
    // aren't.
    EXPECT_TRUE(GameSettings::ShouldTrackToSocial(1));
    EXPECT_FALSE(GameSettings::ShouldTrackToSocial(0x10000000));
    EXPECT_FALSE(GameSettings::ShouldTrackToAttribution(0x01000000));
}

TEST_F(Settings, KeepExtremeNumbersOfTheServerInBounds) {
    EXPECT_EQ(Korvath::Millis().taken(20), 20'000);
    // Multiplied, this and the next one would leave the int range, so each result stops at the end
    // it would have passed.
    EXPECT_EQ(Korvath::Millis().taken(INT32_MIN), INT32_MIN);
    EXPECT_EQ(Korvath::LongerUnit{86400}.taken(INT32_MAX), INT32_MAX);
}

TEST_F(Settings, ReturnToTheirDefaults) {
    // Each value differs from its default, or the checks after the reset would prove nothing.
    GameSettings::MainHttpTimeout = 5;
    GameSettings::GameStartBoosted = false;
    GameSettings::ConnectionReportUrl = "x";
    GameSettings::reset();
    EXPECT_EQ(GameSettings::MainHttpTimeout, 20000);
    EXPECT_TRUE(GameSettings::GameStartBoosted);
    EXPECT_EQ(GameSettings::ConnectionReportUrl, "");
}

TEST_F(Settings, NameTheProductionServer) {
    const auto server = Korvath::Settings::MainServerData::AndroidProduction();
    EXPECT_TRUE(server.Url.ends_with("/brennet/android/main/1.0/")) << server.Url;
    EXPECT_TRUE(server.StatsUrl.ends_with("/brennet/android/stats/1.0/"));
    EXPECT_FALSE(server.IsTest());
}

}  // namespace
