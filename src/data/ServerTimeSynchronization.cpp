#include "data/ServerTimeSynchronization.h"

#include "runtime/Console.h"
#include "runtime/Numbers.h"
#include "runtime/Text.h"
#include "runtime/Time.h"

namespace Korvath::Model {

void ServerTimeSynchronization::Init(int64_t newServerTime) {
    serverTime = newServerTime;
    timeWhenReceiveServerTime = Runtime::Time::realTime();
    Runtime::Console::info(Runtime::format("Server time: {0}", serverTime));
    Runtime::Console::info(Runtime::format("Time sice startup: {0}", timeWhenReceiveServerTime));
}

int64_t ServerTimeSynchronization::TimeLeft() const {
    return Runtime::toInt<int64_t>(Runtime::roundEven(Runtime::Time::realTime() - timeWhenReceiveServerTime));
}

}  // namespace Korvath::Model
