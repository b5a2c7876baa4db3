/*
 * Fills in the shared platform base for two platforms: how each is named, which id it reports and
 * how it gets its credentials. Steps that have no work here, such as PostInitialize and
 * RequestUserReview, are empty, so callers can make them without asking which platform is running.
 * On the desktop the credentials are put together from the id, the generated login and the device
 * key.
 */
#pragma once

#include "network/AbstractPlatformDependent.h"

// The platforms beside the one that this build chooses.
namespace Korvath::Depend {

class IosPlatform : public AbstractPlatformDependent {
public:
    static constexpr const char *IPHONE_OS = "iPhone OS", *IOS = "iOS", *IOS_VERSION_SUITABLE_FOR_IDFA = "14.5";

    std::string ToString() const override { return "IOS"; }
    PlatformCredentials InitCredentials() override;
    void InitAsyncSignIn(ChangeCredentialsCallback changeCredentialsCallback) override;
    void PostInitialize() override {}
    std::string GetAppUrl() const override;
    PlatformCredentials GenerateCredentials() override;
    int16_t GetTruePlatformId() const override { return IOS_PLATFORM_ID; }
    void RequestUserReview() override {}
    // That platform's questions about messages and tracking are never asked.
    void NotificationRegister() {}
    void ShowIDFA() {}
    void FireIdfaUserDecisionEvent() {}
    // Fixed at true: no question is put, so no answer can change it.
    bool IsIdfaStatusNotDetermined() const { return true; }

    static std::string GenerateAuthKey(const std::string& gameCenterId);
    // "G:1234": a letter, a colon and more.
    static bool IsValidPlayerId(std::string_view id) { return id.size() >= 3 && id.find(':') == 1; }

private:
    static void OnAuthenticated(bool success, const std::string& playerId, const ChangeCredentialsCallback& callback);
};

class DesktopPlatform : public AbstractPlatformDependent {
public:
    static constexpr const char* DESKTOP_PREFIX = "DESKTOP-";

    std::string ToString() const override { return "DESKTOP"; }
    void PostInitialize() override {}
    std::string GetAppUrl() const override;
    PlatformCredentials GenerateCredentials() override {
        return {GetTruePlatformId(), GenerateLogin(), DeviceAuthKey()};
    }
    std::string GenerateLogin() const override;
    // Reports the mobile id, so code that compares ids, and the credentials above, treat a desktop
    // as a mobile device.
    int16_t GetTruePlatformId() const override { return MOBILE_PLATFORM_ID; }
    void RequestUserReview() override {}
};

}  // namespace Korvath::Depend
