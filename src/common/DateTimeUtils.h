#pragma once

#include <cstdint>
#include <string>

#include "runtime/base/Date.h"

// The wall clock in milliseconds since 1970 UTC, and dates made from it.
namespace Quorvane::Common::DateTimeUtils {

inline constexpr int32_t MILLS_IN_DAY = 86'400'000;
inline constexpr int32_t TICKS_PER_MILLISECOND = 10'000;
inline const Runtime::Date Jan1st1970{Runtime::Date::UNIX_EPOCH_TICKS, Runtime::Date::Kind::Utc};

int64_t currentTimeMillis();
inline int64_t now() { return currentTimeMillis(); }

// The years 1 to 9999; anything else raises ArgumentError.
Runtime::Date fromMills(int64_t mills);
// Takes the date's own fields for UTC, also those of a local date.
int64_t toMills(const Runtime::Date& date);
bool isOriginDate(const Runtime::Date& date);

// 2024-03-05 gives 240305.
int MilleniumDay(const Runtime::Date& date);
std::string formatFullDate(const Runtime::Date& date);

// While it is on, time runs on from the moment of enabling, whatever happens to the device's clock.
void enableClientTimer();
void disableClientTimer();

}  // namespace Quorvane::Common::DateTimeUtils
