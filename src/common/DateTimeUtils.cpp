/*
 * Tells the time in milliseconds since 1970 and converts it to and from dates. While timeWatch is
 * empty the system clock answers; once it is set, the time is its start plus what the steady clock
 * has counted since. That state is shared by the whole program, so switching it affects every
 * caller.
 */
#include "common/DateTimeUtils.h"

#include <chrono>
#include <optional>

#include "runtime/base/Error.h"
#include "runtime/base/Time.h"

namespace Quorvane::Common::DateTimeUtils {

namespace {

struct ClientTimer {
    int64_t watchStartTime;
    std::chrono::steady_clock::time_point started;
};
std::optional<ClientTimer> timeWatch;

// The years 1 and 9999.
constexpr int64_t FIRST_DATE = -62'135'596'800'000;
constexpr int64_t LAST_DATE = 253'402'300'799'999;

}  // namespace

int64_t currentTimeMillis() {
    if (!timeWatch) return Runtime::Time::utcMillis();
    const auto elapsed = std::chrono::steady_clock::now() - timeWatch->started;
    return timeWatch->watchStartTime + std::chrono::duration_cast<std::chrono::milliseconds>(elapsed).count();
}

Runtime::Date fromMills(int64_t mills) {
    if (mills < FIRST_DATE || mills > LAST_DATE) {
        throw Runtime::ArgumentError("No date is that far from 1970", "mills", std::to_string(mills));
    }
    return Runtime::Date::fromUnixMillis(mills);
}

// The division drops the rest towards zero: 15,000 ticks after 1970 give 1.
int64_t toMills(const Runtime::Date& date) { return (date.ticks() - Jan1st1970.ticks()) / TICKS_PER_MILLISECOND; }

bool isOriginDate(const Runtime::Date& date) { return date == Jan1st1970; }

// Years 1000 apart share a number: 1024-03-05 also gives 240305.
int MilleniumDay(const Runtime::Date& date) { return date.year() % 1000 * 10000 + date.month() * 100 + date.day(); }

std::string formatFullDate(const Runtime::Date& date) {
    // The offset without its minutes.
    const std::string text = date.text("yyyy-MM-dd HH:mm:ss.fffzzz");
    return text.substr(0, text.size() - 3);
}

// Both clocks are read together, as the pair ties steady time to wall time. Calling it again
// starts from the wall clock anew.
void enableClientTimer() { timeWatch = {Runtime::Time::utcMillis(), std::chrono::steady_clock::now()}; }

void disableClientTimer() { timeWatch.reset(); }

}  // namespace Quorvane::Common::DateTimeUtils
