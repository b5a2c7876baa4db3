/*
 * Keeps a reference time together with the moment it arrived, measured since the start of the
 * program, so elapsed time can be told without the device's calendar clock.
 */
#include "data/ServerTimeSynchronization.h"

#include "runtime/base/Console.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Time.h"

namespace Korvath::Model {

void ServerTimeSynchronization::Init(int64_t newServerTime) {
    toldByServer = true;
    serverTime = newServerTime;
    timeWhenReceiveServerTime = Runtime::Time::sinceStart();
    Runtime::Console::info("Server time: {0}", serverTime);
    Runtime::Console::info("Time sice startup: {0}", timeWhenReceiveServerTime);
}

void ServerTimeSynchronization::InitByDevice(int64_t deviceTime) {
    // Must come first, because Init sets toldByServer to true.
    Init(deviceTime);
    toldByServer = false;
}

int64_t ServerTimeSynchronization::TimeLeft() const {
    return Runtime::toInt<int64_t>(Runtime::roundEven(Runtime::Time::sinceStart() - timeWhenReceiveServerTime));
}

}  // namespace Korvath::Model
