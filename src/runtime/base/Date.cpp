/*
 * Converts between tick counts, calendar fields, clocks and text. The count is the only stored
 * time; fields are computed from it on demand, and local time is a count shifted by the system's
 * offset for that moment. Text is read by a DateReader that moves from left to right and remembers
 * any misfit, so parse checks validity once, after the last piece. Offsets written in a text are
 * taken off to reach UTC, and the result is then returned as local time.
 */
#include "runtime/base/Date.h"

#include <time.h>

#include <chrono>

#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace Runtime {

namespace {

// 719162 days, the distance between the year 1, where ticks start, and 1970, where std::chrono
// starts.
constexpr int64_t DAYS_BEFORE_1970 = Date::UNIX_EPOCH_TICKS / Date::TICKS_PER_DAY;

std::chrono::year_month_day dayOf(int64_t ticks) {
    return std::chrono::sys_days(std::chrono::days(ticks / Date::TICKS_PER_DAY - DAYS_BEFORE_1970));
}

// Needs a UTC count, since the offset depends on the moment. Positive east of Greenwich, and 0 if
// the system can't convert the time.
int64_t offsetAt(int64_t utcTicks) {
    const time_t seconds = (utcTicks - Date::UNIX_EPOCH_TICKS) / Date::TICKS_PER_SECOND;
    tm local{};
    return localtime_r(&seconds, &local) ? local.tm_gmtoff * Date::TICKS_PER_SECOND : 0;
}

// Only fills up; a number with more digits than asked for keeps all of them.
std::string padded(int64_t value, size_t size) {
    const std::string digits = std::to_string(value);
    return digits.size() < size ? std::string(size - digits.size(), '0') + digits : digits;
}

std::string offsetText(int64_t offset) {
    // The sign is split off first, so that hours and minutes both come out positive: an offset of
    // -210 minutes gives "-03:30".
    const int64_t minutes = std::abs(offset) / (60 * Date::TICKS_PER_SECOND);
    return (offset < 0 ? "-" : "+") + padded(minutes / 60, 2) + ":" + padded(minutes % 60, 2);
}

// Reads a date's text from the left; a piece that doesn't fit makes the whole text invalid.
class DateReader {
public:
    explicit DateReader(std::string_view text) : rest(text) {}

    bool valid = true;

    bool done() const { return rest.empty(); }
    bool skip(char c) {
        if (rest.empty() || rest[0] != c) return false;
        rest.remove_prefix(1);
        return true;
    }
    // skip stands first, so the character is consumed even when the text is already invalid.
    void need(char c) { valid = skip(c) && valid; }
    // Takes up to `most` digits and marks the text invalid if there are fewer than `fewest`.
    // Without digits the value is 0, and reading goes on.
    int number(size_t fewest, size_t most) {
        size_t size = 0;
        while (size < std::min(most, rest.size()) && rest[size] >= '0' && rest[size] <= '9') ++size;
        valid = valid && size >= fewest;
        const int value = parseWhole<int>(rest.substr(0, size)).value_or(0);
        rest.remove_prefix(size);
        return value;
    }
    // Digits behind a decimal point, as ticks; more than seven say nothing a tick could hold.
    int64_t fraction() {
        int64_t value = 0;
        size_t size = 0;
        for (; size < rest.size() && rest[size] >= '0' && rest[size] <= '9'; ++size)
            if (size < 7) value = value * 10 + rest[size] - '0';
        valid = valid && size > 0;
        // Fills up to seven places: ".5" becomes 5,000,000 ticks, half a second. Digits after the
        // seventh are consumed but cut off, not rounded.
        for (size_t i = size; i < 7; ++i) value *= 10;
        rest.remove_prefix(size);
        return value;
    }

private:
    std::string_view rest;
};

}  // namespace

Date::Date(int year, int month, int day, int hour, int minute, int second, int milli, Kind kind) : clock(kind) {
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    const auto within = [](int value, int bound) { return value >= 0 && value < bound; };
    // date.ok() knows the lengths of months and leap years, so 30 February is refused. So is a
    // second of 60.
    if (year < 1 || year > 9999 || !date.ok() || !within(hour, 24) || !within(minute, 60) || !within(second, 60) ||
        !within(milli, 1000))
        throw ArgumentError("Year, month, day and time describe no date that exists.");
    const int64_t days = std::chrono::sys_days(date).time_since_epoch().count() + DAYS_BEFORE_1970;
    // The time of day is added to whole days: 1 January 1970, 00:00 gives exactly
    // UNIX_EPOCH_TICKS.
    count = days * TICKS_PER_DAY + ((hour * 60 + minute) * 60 + second) * TICKS_PER_SECOND + milli * TICKS_PER_MILLI;
}

Date Date::fromUnixMillis(int64_t millis) { return Date(UNIX_EPOCH_TICKS + millis * TICKS_PER_MILLI, Kind::Utc); }
// Whatever is smaller than a millisecond is dropped.
int64_t Date::toUnixMillis() const { return (toUtc().count - UNIX_EPOCH_TICKS) / TICKS_PER_MILLI; }

int Date::year() const { return static_cast<int>(dayOf(count).year()); }
int Date::month() const { return static_cast<int>(static_cast<unsigned>(dayOf(count).month())); }
int Date::day() const { return static_cast<int>(static_cast<unsigned>(dayOf(count).day())); }
int Date::hour() const { return static_cast<int>(count / (3600 * TICKS_PER_SECOND) % 24); }
int Date::minute() const { return static_cast<int>(count / (60 * TICKS_PER_SECOND) % 60); }
int Date::second() const { return static_cast<int>(count / TICKS_PER_SECOND % 60); }
int Date::millisecond() const { return static_cast<int>(count / TICKS_PER_MILLI % 1000); }

Date Date::date() const { return Date(count - count % TICKS_PER_DAY, clock); }

// Kind::None is shifted as if it were UTC; a local date comes back as it is.
Date Date::toLocal() const { return clock == Kind::Local ? *this : Date(count + offsetAt(count), Kind::Local); }

// offsetAt wants UTC, which isn't known yet, so the offset is looked up twice. Take a zone that
// goes from +1 to +2 at 01:00 UTC: local 01:30 on that day first finds +2, giving 23:30 the day
// before; there +1 holds, and the result is 00:30 UTC.
Date Date::toUtc() const {
    if (clock != Kind::Local) return Date(count, Kind::Utc);
    return Date(count - offsetAt(count - offsetAt(count)), Kind::Utc);  // the inner offset may be off by a summer hour
}

std::string Date::text(std::string_view pattern) const {
    std::string result;
    while (!pattern.empty()) {
        const char letter = pattern[0];
        // A run of one letter is one field, and its length is the width: "yyyyMMdd" falls into
        // runs of 4, 2 and 2.
        const size_t size = std::min(pattern.find_first_not_of(letter), pattern.size());
        pattern.remove_prefix(size);
        switch (letter) {
            case 'y':
                // Two letters give the year within its century, so 2024 becomes 24; other widths
                // write the full year.
                result += padded(size == 2 ? year() % 100 : year(), size);
                break;
            case 'M':
                result += padded(month(), size);
                break;
            case 'd':
                result += padded(day(), size);
                break;
            case 'H':
                result += padded(hour(), size);
                break;
            case 'm':
                result += padded(minute(), size);
                break;
            case 's':
                result += padded(second(), size);
                break;
            case 'f':
                // Filled to seven digits before cutting, so leading zeros survive: 50 ms are
                // 500,000 ticks, "0500000", and "fff" writes 050.
                result += padded(count % TICKS_PER_SECOND, 7).substr(0, size);
                break;
            case 'z':
                // Found by converting to UTC and taking the difference. Kind::None is read as
                // local here, unlike in toLocal.
                result += offsetText(clock == Kind::Utc ? 0 : count - Date(count, Kind::Local).toUtc().count);
                break;
            default:
                result.append(size, letter);
        }
    }
    return result;
}

std::string Date::iso() const { return toLocal().text("yyyy-MM-ddTHH:mm:ss.fffffffzzz"); }

std::optional<Date> Date::parse(std::string_view text) {
    DateReader in(trim(text));
    const int year = in.number(4, 4);
    in.need('-');
    const int month = in.number(1, 2);
    in.need('-');
    const int day = in.number(1, 2);
    int hour = 0, minute = 0, second = 0;
    int64_t fraction = 0;
    if (!in.done()) {
        // Behind the day only a time may follow, after a T or a space; an offset directly behind
        // the day is refused.
        if (!in.skip('T')) in.need(' ');
        hour = in.number(1, 2);
        in.need(':');
        minute = in.number(2, 2);
        // Seconds and fraction are each optional.
        if (in.skip(':')) second = in.number(2, 2);
        if (in.skip('.')) fraction = in.fraction();
    }
    in.skip(' ');

    std::optional<int64_t> offset;
    if (in.skip('Z') || in.skip('z')) {
        offset = 0;
    } else if (const bool west = in.skip('-'); west || in.skip('+')) {
        const int hours = in.number(1, 2);
        // Minutes may follow with or without a colon, or be missing: "+03:00", "+0300" and "+3"
        // all mean 180 minutes.
        const int minutes = in.skip(':') || !in.done() ? in.number(2, 2) : 0;
        in.valid = in.valid && hours <= 14 && minutes < 60;
        offset = (west ? -1 : 1) * (hours * 60 + minutes) * 60 * TICKS_PER_SECOND;
    }
    // Text left over at the end makes the whole invalid, as any misfit before it does.
    if (!in.valid || !in.done()) return std::nullopt;

    try {
        const Date written = Date(year, month, day, hour, minute, second, 0, Kind::Local).addTicks(fraction);
        // The written fields are the clock at the given offset, so the offset is subtracted:
        // 12:00+03:00 is 09:00 UTC. Without an offset they are already local.
        return offset ? Date(written.count - *offset, Kind::Utc).toLocal() : written;
    } catch (const ArgumentError&) {
        // The reader checks only the form; the constructor refuses dates such as 2023-02-29.
        return std::nullopt;
    }
}

}  // namespace Runtime
