#pragma once

#include <functional>
#include <string>

#include "runtime/base/Signal.h"
#include "runtime/scene/Routine.h"

namespace Korvath {

// Checks that developers run in the living game. Each waits a few seconds, acts and tells the console.
class Tests {
public:
    static bool Enabled() { return false; }

    explicit Tests(Runtime::Component& host) : host(host) {}
    void Run() {}  // put the checks of the day here
    void Run(const std::function<Runtime::Routine()>& test) { Runtime::start(*host, test()); }

    static Runtime::Routine ParseDates();
    static Runtime::Routine HttpPingMain();
    static Runtime::Routine HttpPingMainAsync(std::string url);
    static Runtime::Routine PingMain();
    static Runtime::Routine DelegateEqualityTest();
    static Runtime::Routine CheckInTest();
    static Runtime::Routine DevAuthKeyTest();
    static Runtime::Routine WipeProfileTest();

private:
    static Runtime::Action<int> GetDelegate(int multiplier);

    Runtime::Ref<Runtime::Component> host;
};

}  // namespace Korvath
