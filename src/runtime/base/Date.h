#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Runtime {

// A point in time as a count of 100 ns since the year 1, with the kind of clock it was read from.
class Date {
public:
    enum class Kind { None, Utc, Local };

    static constexpr int64_t TICKS_PER_MILLI = 10'000;
    static constexpr int64_t TICKS_PER_SECOND = 10'000'000;
    static constexpr int64_t TICKS_PER_DAY = 864'000'000'000;
    static constexpr int64_t UNIX_EPOCH_TICKS = 621'355'968'000'000'000;

    Date() = default;
    explicit Date(int64_t ticks, Kind kind = Kind::None) : count(ticks), clock(kind) {}
    Date(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int milli = 0,
         Kind kind = Kind::None);

    static Date fromUnixMillis(int64_t millis);  // UTC
    int64_t toUnixMillis() const;                // a local date is taken to UTC first; Kind::None counts as UTC

    int64_t ticks() const { return count; }
    Kind kind() const { return clock; }
    int year() const;
    int month() const;
    int day() const;
    int hour() const;
    int minute() const;
    int second() const;
    int millisecond() const;

    Date date() const;  // the day alone
    Date toLocal() const;
    Date toUtc() const;
    Date addTicks(int64_t ticks) const { return Date(count + ticks, clock); }
    Date addMillis(int64_t millis) const { return addTicks(millis * TICKS_PER_MILLI); }

    // A pattern of y M d H m s f and zzz; other characters stand for themselves.
    std::string text(std::string_view pattern) const;
    // ISO 8601 with the local offset, the form in which dates are stored.
    std::string iso() const;
    // Date, or date and time; "Z", "+0300", "+03:00"; without an offset it is local.
    static std::optional<Date> parse(std::string_view text);

    std::strong_ordering operator<=>(const Date& other) const { return count <=> other.count; }
    bool operator==(const Date& other) const { return count == other.count; }

private:
    int64_t count = 0;
    Kind clock = Kind::None;
};

}  // namespace Runtime
