#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "runtime/base/Json.h"

namespace Korvath::Services {

// The form in which a value of an event travels as text.
std::string eventText(const Runtime::Value& value);

// Events for a service of another maker. They wait until it is ready, and go nowhere when it can't start.
class EventQueue {
public:
    using Send = std::function<void(const std::string& name, const Runtime::Value::Map& values)>;

    void Add(const std::string& name, const Runtime::Value::Map& values);
    void Open(Send send);
    void Drop() {
        Open([](const auto&, const auto&) {});
    }

private:
    Send send;
    std::vector<std::pair<std::string, Runtime::Value::Map>> waiting;
};

}  // namespace Korvath::Services
