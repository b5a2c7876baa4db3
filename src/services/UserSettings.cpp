#include "services/UserSettings.h"

#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"

namespace Korvath::Settings::UserSettings {

namespace {

struct Asset {
    std::string platformId;
    bool isAdMediationDebug = false;
    bool isAttributionDebug = false;
    bool isPublisherSdkDebug = false;

    void describe(Runtime::Fields& fields) {
        fields.value("platformId", platformId);
        fields.value("isAdMediationDebug", isAdMediationDebug);
        fields.value("isAttributionDebug", isAttributionDebug);
        fields.value("isPublisherSdkDebug", isPublisherSdkDebug);
    }
};

Asset TryLoadUserSettings() { return Runtime::Resources::asset<Asset>("UserSettings").value_or(Asset()); }

}  // namespace

std::string GetPlatformID() { return TryLoadUserSettings().platformId; }
bool IsAdMediationDebug() { return TryLoadUserSettings().isAdMediationDebug; }
bool IsAttributionDebug() { return TryLoadUserSettings().isAttributionDebug; }
bool IsPublisherSdkDebug() { return TryLoadUserSettings().isPublisherSdkDebug; }

}  // namespace Korvath::Settings::UserSettings
