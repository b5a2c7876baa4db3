/*
 * Fills in what the shared platform code leaves open for Android. Two kinds of credentials come
 * from here: generated ones for a player without an account, and those of a Google account.
 */
#pragma once

#include "network/AbstractPlatformDependent.h"
#include "runtime/base/Names.h"
#include "runtime/system/Sdk.h"

namespace Korvath::Depend {

class AndroidPlatform : public AbstractPlatformDependent {
public:
    std::string ToString() const override { return "ANDROID"; }
    void InitAsyncSignIn(ChangeCredentialsCallback changeCredentialsCallback) override;
    void PostInitialize() override;
    std::string GetAppUrl() const override;
    // Carries MOBILE_PLATFORM_ID and not the id from GetTruePlatformId, which marks the login as
    // made on the device and not taken from an account.
    PlatformCredentials GenerateCredentials() override {
        return {MOBILE_PLATFORM_ID, GenerateLogin(), DeviceAuthKey()};
    }
    int16_t GetTruePlatformId() const override { return ANDROID_PLATFORM_ID; }
    void RequestUserReview() override;

private:
    using Account = Runtime::AccountSdk::Answer;

    // The e-mail address serves as login and the ID token as its key.
    static PlatformCredentials AsCredentials(const Account& account) {
        return {ANDROID_PLATFORM_ID, account.email, account.idToken};
    }
    void StartGoogleSignIn(ChangeCredentialsCallback callback);
    void OnAuthenticationFinished(const Account& account, const ChangeCredentialsCallback& callback);
    static Runtime::Routine InitPushRoutine();

    // Stays empty after a failed or cancelled sign-in.
    std::optional<Account> player;  // who signed in during this run
    bool gpgsSilently = false;
};

}  // namespace Korvath::Depend
