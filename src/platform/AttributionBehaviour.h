#pragma once

#include <string>
#include <vector>

#include "protocol/Values.h"
#include "runtime/base/Json.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::Services {

// Tells the install-attribution service of this installation and of what its player does.
class AttributionBehaviour : public Runtime::Component {
public:
    static inline Text AttributionId;         // of this installation, sent with each check-in
    static inline std::string ReferenceLink;  // how the player found the game: conversion data, or a deep link
    static inline bool IsReady = false;
    static constexpr const char* DEEP_LINK_VALUE_NAME = "deep_link_value";

    // Waits until the service has started.
    static void SendEvent(const std::string& name, const Runtime::Value::Map& parameters);

    void onEnabled() override;

private:
    void Subscribe();
    static void OnTokenReceived(const std::string& token);
    static void OnOpenedByLink(const std::string& attributionData);

    std::vector<Runtime::Subscription> subscriptions;
};

// The second one, which reports to the game's own maker.
namespace CrmAttribution {

void initialize();
void trackEvent(const std::string& name, const Runtime::Value::Map& parameters);

}  // namespace CrmAttribution

}  // namespace Korvath::Services
