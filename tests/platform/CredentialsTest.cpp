#include "../common/PlayTest.h"
#include "platform/AndroidPlatform.h"
#include "platform/AuthUtils.h"
#include "platform/OtherPlatforms.h"
#include "runtime/base/Files.h"
#include "runtime/system/Preferences.h"
#include "services/GameRegister.h"

using namespace Korvath::Depend;
namespace Preferences = Runtime::Preferences;

namespace {

class Credentials : public PlayTest {
protected:
    Credentials() { Korvath::GameRegister::platformDependent = &platform; }
    ~Credentials() override { Korvath::GameRegister::platformDependent = nullptr; }

    AndroidPlatform& platform = *Korvath::GameRegister::Get<AndroidPlatform>();
};

TEST_F(Credentials, AreMadeOnceForTheDevice) {
    EXPECT_EQ(platform.PreValidateCredentials(), 2) << "no server is known yet";
    const auto made = platform.GetCredentials();
    EXPECT_EQ(made.platformId, 10);
    EXPECT_EQ(made.login, Runtime::Files::readText(data / "device-id"));
    EXPECT_EQ(made.authKey.size(), 16u);
    EXPECT_EQ(Preferences::whole("auth.platform.id"), 10);
    EXPECT_EQ(AndroidPlatform().GetCredentials().authKey, made.authKey);
    EXPECT_EQ(made.ToString().find(made.authKey), std::string::npos);
    Preferences::set("auth.platform.id", 0);
    EXPECT_FALSE(platform.LoadCredentials());
}

TEST_F(Credentials, OfADeviceWithoutIdKeepTheirLogin) {
    std::filesystem::create_directories(data / "device-id");  // can't be read
    const auto made = platform.GetCredentials();
    EXPECT_TRUE(made.login.starts_with("2::"));
    EXPECT_EQ(made.login.size(), 35u);
    platform.RenewCredentials();
    EXPECT_EQ(platform.GetLogin(), made.login);
    platform.SaveCredentials(PlatformCredentials{11, "player@example.com", "token"});
    platform.RenewCredentials();
    EXPECT_TRUE(platform.GetLogin().starts_with("2::"));
    EXPECT_NE(platform.GetLogin(), made.login);
}

TEST_F(Credentials, OfAnAccountComeWithASignIn) {
    std::string who;
    const auto signIn = [&] {
        platform.InitAsyncSignIn([&](const PlatformCredentials& found) { who += found.login + " "; });
        probe->run(0.2f);
    };
    probe->setSdkAnswer("account.signIn", "cancelled");
    signIn();
    probe->setSdkAnswer("account.signIn", "failed");
    signIn();
    EXPECT_EQ(who, "");
    probe->setSdkAnswer("account.signIn",
                        Runtime::Value::Map{{"email", "player@example.com"}, {"idToken", "token-of-the-account"}});
    signIn();
    probe->setSdkAnswer("account.signIn", "cancelled");
    signIn();
    EXPECT_EQ(who, "player@example.com player@example.com ") << "the second time without a dialog";
    platform.SaveCredentials(PlatformCredentials{11, "player@example.com", "token"});
    signIn();
    EXPECT_EQ(who.size(), 38u);
    EXPECT_EQ(lines("token-of-the-account"), 0);
}

TEST_F(Credentials, OnOtherPlatformsFollowTheirOwnRules) {
    IosPlatform ios;
    const std::string key = Utils::AuthUtils::decode(ios.GetAuthKey());
    EXPECT_TRUE(key.starts_with("gameCenterId:" + ios.GetLogin() + "\ntimestamp:")) << key;
    const DesktopPlatform desktop;
    EXPECT_TRUE(desktop.GenerateLogin().starts_with("DESKTOP-"));
}

TEST_F(Credentials, OfTheOtherPhonesComeFromTheirGameCentre) {
    IosPlatform ios;
    std::string who;
    for (const char* answer : {"failed", "1234", "G:", "G:1234"}) {
        probe->setSdkAnswer("gameCentre.signIn", answer);
        ios.InitAsyncSignIn([&](const PlatformCredentials& found) {
            who += found.login;
            EXPECT_EQ(found.platformId, 14);
            ios.SaveCredentials(found);
        });
        probe->run(0.2f);
    }
    EXPECT_EQ(who, "G:1234") << "the only id that is one";
    ios.InitAsyncSignIn([&](const auto&) { who += " again"; });
    probe->run(0.2f);
    EXPECT_EQ(who, "G:1234");
}

TEST(AuthKeys, ReadBackAndNothingElse) {
    using namespace Korvath::Depend::Utils::AuthUtils;
    for (const std::string text : {"", "a", "sixteen letters!", "längerer Text mit mehr als einem Block"})
        EXPECT_EQ(decode(encode(text)), text);
    EXPECT_THROW(decode(Runtime::toBase64(Runtime::Bytes{2})), Runtime::ArgumentError);
    EXPECT_THROW(decode(Runtime::toBase64(Runtime::Bytes{1, 0, 0, 0, 0, 9, 9})), Runtime::FormatError);
    EXPECT_THROW(decode("AQ=="), Runtime::FormatError);
}

}  // namespace
