#pragma once

#include <optional>
#include <string>

#include "runtime/base/Names.h"

namespace Korvath::Settings {

// What a developer sets for the own installation.
class UserSettings {
public:
    static constexpr const char* ASSET_NAME = "UserSettings";

    static std::optional<UserSettings> TryLoadUserSettings();

    // Without an asset an empty text and false.
    static std::string GetPlatformID();
    static bool IsAdMediationDebug();
    static bool IsAttributionDebug();
    static bool IsPublisherSdkDebug();

    std::string platformId;
    bool isAdMediationDebug = false;
    bool isAttributionDebug = false;
    bool isPublisherSdkDebug = false;
    void describe(Runtime::Fields& fields);
};

}  // namespace Korvath::Settings
