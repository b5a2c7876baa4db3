/*
 * Reports the installation and game events to two attribution services. AttributionBehaviour
 * starts the first when its component is enabled, and SendEvent puts events into a queue that
 * opens at the end of that start. What the service answers about the player's origin lands in the
 * static ReferenceLink. CrmAttribution drives the second SDK instance directly, without a queue.
 */
#include "platform/AttributionBehaviour.h"

#include "network/AbstractPlatformDependent.h"
#include "platform/AnalyticsPushService.h"
#include "platform/EventQueue.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/World.h"
#include "runtime/system/App.h"
#include "runtime/system/Sdk.h"
#include "services/GameRegister.h"
#include "services/UserSettings.h"

namespace Korvath::Services {

using Runtime::AttributionSdk;
using Runtime::Application::setting;

namespace {

// Belongs to the file and not to the component, so that the static SendEvent works before any
// component exists.
EventQueue events;

// Puts the static state back to its beginning. A fresh queue has lost its target as well as its
// waiting events, so new events wait again until the next onEnabled.
const Runtime::OnClear forget([] {
    events = {};
    AttributionBehaviour::AttributionId = nullptr;
    AttributionBehaviour::ReferenceLink.clear();
    AttributionBehaviour::IsReady = false;
});

}  // namespace

// The platform object and AnalyticsPushService must be registered by now, as both are used here.
void AttributionBehaviour::onEnabled() {
    auto& sdk = AttributionSdk::current();
    // Comes before the start, so that no answer of the SDK is missed. The check keeps a component
    // that is enabled again from hearing each signal twice.
    if (subscriptions.empty()) Subscribe();
    sdk.start({.key = setting("KORVATH_ATTRIBUTION_KEY"),
               .appId = setting("KORVATH_STORE_ID"),
               .address = "",
               .debug = Settings::UserSettings::IsAttributionDebug()});
    sdk.setCustomer(GameRegister::platformDependent->GetLogin());
    AttributionId = sdk.installId();
    GameRegister::Get<AnalyticsPushService>()->OnTokenReceivedEvent(OnTokenReceived);
    IsReady = true;
    // Opened last, so the events that waited go out only after the start and with the customer
    // set.
    events.Open([](const std::string& name, const Runtime::Value::Map& parameters) {
        AttributionSdk::current().event(name, parameters);
        Runtime::Console::info("Attribution event " + name);
    });
}

void AttributionBehaviour::Subscribe() {
    auto& sdk = AttributionSdk::current();
    // The conversion data are stored as they come, while a deep link is reduced to its one value.
    // Both write the same field, so the later one stays.
    subscriptions.push_back(sdk.conversionData.connect([](const std::string& data) { ReferenceLink = data; }));
    subscriptions.push_back(sdk.openedByLink.connect(OnOpenedByLink));
    for (auto* failed : {&sdk.conversionFailed, &sdk.linkFailed})
        subscriptions.push_back(failed->connect(
            [](const std::string& reason) { Runtime::Console::info("The attribution service failed: " + reason); }));
}

void AttributionBehaviour::OnOpenedByLink(const std::string& attributionData) {
    const Runtime::Value data = Runtime::parseJson(attributionData);
    // Without the key the earlier link is kept. {"deep_link_value":"spring"} gives spring, and the
    // number 7 in its place gives the text 7.
    if (const Runtime::Value* link = data.get(DEEP_LINK_VALUE_NAME)) ReferenceLink = eventText(*link);
}

void AttributionBehaviour::OnTokenReceived(const std::string& token) {
    AttributionSdk::current().setUninstallToken(token);
    Runtime::Console::info("The attribution service has the push token.");
}

void AttributionBehaviour::SendEvent(const std::string& name, const Runtime::Value::Map& parameters) {
    events.Add(name, parameters);
}

void CrmAttribution::initialize() {
    auto& sdk = AttributionSdk::ofMaker();
    // ofMaker is another instance than current, so it needs a customer and a start of its own.
    sdk.setCustomer(GameRegister::platformDependent->GetLogin());
    sdk.start({.key = setting("KORVATH_CRM_TOKEN"), .appId = "", .address = setting("KORVATH_CRM_ADDRESS")});
}

// Goes straight to the SDK; unlike SendEvent, nothing here holds an event back until initialize
// has run.
void CrmAttribution::trackEvent(const std::string& name, const Runtime::Value::Map& parameters) {
    AttributionSdk::ofMaker().event(name, parameters);
}

}  // namespace Korvath::Services

// Makes the compiler produce this instance in full, although no other code here uses it.
template struct Runtime::Registered<Korvath::Services::AttributionBehaviour>;
