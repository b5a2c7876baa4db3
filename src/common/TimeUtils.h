#pragma once

#include <cstdint>
#include <string>

// The device's clock since 1970 UTC, and durations as the timers on the screens show them.
namespace Korvath::Utils::TimeUtils {

int32_t Current();           // seconds
int64_t CurrentTimeMills();  // milliseconds

// "1:00:05", "01:05", "05".
std::string StringTime(int64_t sec);

// "1 d 02 h 03 m 04 s" in the player's language. Days that aren't shown are dropped. With `onlyHighest` the largest
// part alone; all but days then keep a leading blank.
std::string LongStringTime(int64_t sec, bool showDays, bool showHours, bool showMinutes, bool showSeconds,
                           bool showDaysForcibly = false, bool showHoursForcibly = false,
                           bool showMinutesForcibly = false, bool onlyHighest = false);

// The largest unit alone, days as a long word.
std::string DayStringTime(int64_t sec);

}  // namespace Korvath::Utils::TimeUtils
