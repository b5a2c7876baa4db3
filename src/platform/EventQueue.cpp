/*
 * Holds events back until a target is known, then passes them on directly.
 */
#include "platform/EventQueue.h"

#include "runtime/base/Text.h"

namespace Korvath::Services {

std::string eventText(const Runtime::Value& value) {
    if (value.isText()) return value.toText();
    // Written by hand, as true has to travel as True and not as a number.
    if (value.isBool()) return value.toBool() ? "True" : "False";
    return value.isWhole() ? std::to_string(value.toWhole()) : Runtime::format("{0}", value.toReal());
}

void EventQueue::Add(const std::string& name, const Runtime::Value::Map& values) {
    if (send) return send(name, values);
    waiting.emplace_back(name, values);
}

void EventQueue::Open(Send whereTo) {
    send = std::move(whereTo);
    // The list is emptied before sending, and send is already set, so an event added meanwhile
    // goes out directly and doesn't disturb this loop.
    for (const auto& [name, values] : std::exchange(waiting, {})) send(name, values);
}

}  // namespace Korvath::Services
