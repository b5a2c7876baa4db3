#pragma once

#include <string>

// What a developer sets for the own installation, in the asset "UserSettings".
namespace Korvath::Settings::UserSettings {

std::string GetPlatformID();
bool IsAdMediationDebug();
bool IsAttributionDebug();
bool IsPublisherSdkDebug();

}  // namespace Korvath::Settings::UserSettings
