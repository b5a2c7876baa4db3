#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "runtime/base/Signal.h"

namespace Korvath::Depend {

// Who the player is to the game server, until the server knows him by a token of its own.
struct PlatformCredentials {
    int16_t platformId = 0;
    std::string login;
    std::string authKey;

    std::string ToString() const;  // without the key
};

// The platform on which the game runs: the player's identity there, the store, the push messages.
class AbstractPlatformDependent {
public:
    static constexpr int16_t MOBILE_PLATFORM_ID = 10;  // made for the device
    static constexpr int16_t ANDROID_PLATFORM_ID = 11;
    static constexpr int16_t IOS_PLATFORM_ID = 14;
    static constexpr const char* DEV_PREFIX = "";
    static constexpr const char* GEN_PREFIX = "2::";

    using ChangeCredentialsCallback = Runtime::Action<const PlatformCredentials&>;

    virtual ~AbstractPlatformDependent() = default;

    virtual std::string ToString() const = 0;
    virtual PlatformCredentials InitCredentials() { return GetCredentials(); }
    // The callback gets an account's credentials when the player signs in, and isn't called otherwise.
    virtual void InitAsyncSignIn(ChangeCredentialsCallback) {}
    // The game server is reached.
    virtual void PostInitialize() = 0;
    virtual std::string GetAppUrl() const = 0;
    // The stored ones, or new ones of the device, which are stored then.
    virtual PlatformCredentials GetCredentials();
    // New ones of the device take the place of whatever is stored.
    virtual void RenewCredentials();
    virtual std::optional<PlatformCredentials> LoadCredentials() const;
    virtual void SaveCredentials(const std::optional<PlatformCredentials>& newCredentials);
    virtual PlatformCredentials GenerateCredentials() = 0;
    virtual std::string GenerateLogin() const;
    virtual int16_t GetTruePlatformId() const = 0;
    virtual void RequestUserReview() = 0;

    // 2 when the stored user token belongs to another server, else 0.
    int PreValidateCredentials() const;
    bool IsTruePlatform(const PlatformCredentials& of) const;
    int16_t GetPlatformId() { return GetCredentials().platformId; }
    std::string GetLogin() { return GetCredentials().login; }
    std::string GetAuthKey() { return GetCredentials().authKey; }

    static std::string Prepend(const std::string& prefix, const std::string& body) { return prefix + body; }

protected:
    // The key of device credentials: a setting of the build, or one made for this installation.
    static std::string DeviceAuthKey();
    static void RegisterForNotify(const std::string& token);

private:
    std::optional<PlatformCredentials> credentials;  // those that this run saved
};

}  // namespace Korvath::Depend
