/*
 * Reads a developer's settings from the asset named by ASSET_NAME. Each static getter goes through
 * settings(), which asks for the asset anew and falls back to a default UserSettings, so callers
 * needn't check whether there is one.
 */
#include "services/UserSettings.h"

#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"

namespace Korvath::Settings {

namespace {

// The result is a temporary, so GetPlatformID has to return its text by value.
UserSettings settings() { return UserSettings::TryLoadUserSettings().value_or(UserSettings()); }

}  // namespace

std::optional<UserSettings> UserSettings::TryLoadUserSettings() {
    return Runtime::Resources::asset<UserSettings>(ASSET_NAME);
}

std::string UserSettings::GetPlatformID() { return settings().platformId; }
bool UserSettings::IsAdMediationDebug() { return settings().isAdMediationDebug; }
bool UserSettings::IsAttributionDebug() { return settings().isAttributionDebug; }
bool UserSettings::IsPublisherSdkDebug() { return settings().isPublisherSdkDebug; }

void UserSettings::describe(Runtime::Fields& fields) {
    fields.value("platformId", platformId);
    fields.value("isAdMediationDebug", isAdMediationDebug);
    fields.value("isAttributionDebug", isAttributionDebug);
    fields.value("isPublisherSdkDebug", isPublisherSdkDebug);
}

}  // namespace Korvath::Settings
