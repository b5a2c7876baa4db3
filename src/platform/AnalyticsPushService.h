#pragma once

#include <string>

#include "platform/EventQueue.h"
#include "runtime/base/Json.h"
#include "runtime/base/Signal.h"

namespace Korvath::Services {

// Analytics events and push messages, which come from one maker.
class AnalyticsPushService {
public:
    AnalyticsPushService();

    bool IsReady() const { return ready; }
    // Called at once with a token that is known, else with every one that comes.
    void OnTokenReceivedEvent(Runtime::Action<const std::string&> callback);
    // Waits until the service is ready; lost when it can't start.
    void LogEvent(const std::string& name, const Runtime::Value::Map& parameters);
    void LogEvent(const std::string& name, const std::string& parameterName, const std::string& parameterValue) {
        LogEvent(name, {{parameterName, parameterValue}});
    }

private:
    void OnChecked(bool available);
    void OnTokenReceived(const std::string& newToken);

    bool ready = false;
    std::string token;
    EventQueue events;
    Runtime::Signal<const std::string&> onTokenReceivedEvent;
    Runtime::Subscription tokens;
};

}  // namespace Korvath::Services
