/*
 * Reads the device's clock and turns durations in seconds into text. Parts splits a duration into
 * its units, and the small helpers format each of them with a blank in front, so that they can be
 * strung together; the blank that ends up at the very start is trimmed off last.
 */
#include "common/TimeUtils.h"

#include "runtime/base/Text.h"
#include "runtime/base/Time.h"
#include "runtime/widgets/Localisation.h"

namespace Korvath::Utils::TimeUtils {

namespace {

using Runtime::Localisation::translate;

// Days take whatever is left over and don't wrap; the others are remainders. 93784 seconds give 1
// day, 2 hours, 3 minutes and 4 seconds.
struct Parts {
    explicit Parts(int64_t sec)
        : days(sec / 86400), hours(sec / 3600 % 24), minutes(sec / 60 % 60), seconds(sec % 60) {}
    int64_t days, hours, minutes, seconds;
};

std::string twoDigits(int64_t value) { return (value > 9 ? "" : "0") + std::to_string(value); }

std::string part(int64_t value, const char* unit) { return " " + twoDigits(value) + " " + translate(unit); }

std::string trimmed(const std::string& text) { return std::string(Runtime::trim(text)); }

}  // namespace

int32_t Current() { return static_cast<int32_t>(CurrentTimeMills() / 1000); }

int64_t CurrentTimeMills() { return Runtime::Time::utcMillis(); }

std::string StringTime(int64_t sec) {
    std::string text;
    // Hours don't wrap into days here: 90000 seconds read "25:00:00".
    if (sec >= 3600) text += std::to_string(sec / 3600) + ":";
    if (sec >= 60) text += twoDigits(sec / 60 % 60) + ":";
    return text + twoDigits(sec % 60);
}

std::string LongStringTime(int64_t sec, bool showDays, bool showHours, bool showMinutes, bool showSeconds,
                           bool showDaysForcibly, bool showHoursForcibly, bool showMinutesForcibly, bool onlyHighest) {
    const Parts time(sec);
    std::string text;
    if (showDays && (time.days > 0 || showDaysForcibly)) {
        text = std::to_string(time.days) + " " + translate("DaysShort");
        if (onlyHighest) return text;
    }
    // Tests the whole duration, not the hours within the day, so a zero between larger and smaller
    // parts stays: 86400 seconds still show "00" hours after the day.
    if (showHours && (sec >= 3600 || showHoursForcibly)) {
        text += part(time.hours, "HoursShort");
        if (onlyHighest) return text;
    }
    if (showMinutes && (sec >= 60 || showMinutesForcibly)) {
        text += part(time.minutes, "MinutesShort");
        if (onlyHighest) return text;
    }
    if (showSeconds) {
        text += part(time.seconds, "SecondsShort");
        if (onlyHighest) return text;
    }
    // Without days the text starts with the blank that part() puts before each unit.
    return trimmed(text);
}

std::string DayStringTime(int64_t sec) {
    const Parts time(sec);
    if (time.days > 0) return trimmed(std::to_string(time.days) + " " + translate("DaysLong"));
    if (time.hours > 0) return trimmed(part(time.hours, "HoursShort"));
    if (time.minutes > 0) return trimmed(part(time.minutes, "MinutesShort"));
    return trimmed(part(time.seconds, "SecondsShort"));
}

}  // namespace Korvath::Utils::TimeUtils
