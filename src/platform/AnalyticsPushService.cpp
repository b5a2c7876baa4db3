/*
 * Starts the analytics and push SDK and stands between it and the game. The constructor only asks
 * whether the SDK is available; OnChecked then opens the event queue or makes it drop everything.
 * Events logged before that answer wait in the queue, and callbacks for the push token wait in a
 * signal until a token comes.
 */
#include "platform/AnalyticsPushService.h"

#include "runtime/base/Console.h"
#include "runtime/system/Sdk.h"
#include "services/GameRegister.h"

namespace Korvath::Services {

namespace Console = Runtime::Console;

AnalyticsPushService::AnalyticsPushService() {
    // Looks the service up when the answer comes instead of holding this, so an answer after its
    // end finds nothing and does nothing.
    Runtime::AnalyticsSdk::current().check([](bool available) {
        if (auto* service = GameRegister::Find<AnalyticsPushService>()) service->OnChecked(available);
    });
}

void AnalyticsPushService::OnChecked(bool available) {
    if (!available) {
        // Empties the queue and lets later events vanish at once, so they don't pile up for an SDK
        // that won't start.
        events.Drop();
        return Console::error("Analytics and push messages aren't available.");
    }
    tokens = Runtime::AnalyticsSdk::current().pushToken.connect({this, &AnalyticsPushService::OnTokenReceived});
    ready = true;
    events.Open([](const std::string& name, const Runtime::Value::Map& parameters) {
        Runtime::AnalyticsSdk::current().event(name, parameters);
    });
    Console::info("Analytics and push messages are ready.");
}

// Whoever has the token can write to the player: it stays out of the log.
void AnalyticsPushService::OnTokenReceived(const std::string& newToken) {
    // Stored before the signal is raised, so whoever asks from within a callback already gets this
    // token.
    token = newToken;
    Console::info("A push token has come.");
    onTokenReceivedEvent.raise(token);
}

// A callback that finds a token is called once and not added to the signal, so it doesn't hear of
// a later token.
void AnalyticsPushService::OnTokenReceivedEvent(Runtime::Action<const std::string&> callback) {
    if (token.empty())
        onTokenReceivedEvent.add(std::move(callback));
    else
        callback(token);
}

void AnalyticsPushService::LogEvent(const std::string& name, const Runtime::Value::Map& parameters) {
    Console::info("Analytics event {0}, ready: {1}", name, ready);
    events.Add(name, parameters);
}

}  // namespace Korvath::Services
