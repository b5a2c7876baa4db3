/*
 * Checks printing, parsing and clock changes of dates in a fixed time zone. The fixture sets the
 * zone for the whole process, because local dates take their offset from it, and its destructor
 * restores the earlier one. Expected hours below all rest on that zone: two hours ahead of UTC in
 * winter, three in summer.
 */
#include "runtime/base/Date.h"

#include <gtest/gtest.h>
#include <time.h>

#include <cstdlib>

#include "runtime/base/Error.h"

namespace {

using namespace Runtime;

// The time zone is the process's own, so each test brings its zone and puts the old one back.
class Dates : public testing::Test {
protected:
    // POSIX zone rules count westwards, so -2 means two hours ahead of UTC. Summer time runs from
    // the last Sunday of March at 3:00 to the last Sunday of October at 4:00. The old value is
    // copied, since setenv may make getenv's pointer invalid.
    Dates() : before(getenv("TZ") ? getenv("TZ") : "") { zone("EET-2EEST,M3.5.0/3,M10.5.0/4"); }
    ~Dates() override { zone(before); }
    static void zone(const std::string& name) {
        name.empty() ? unsetenv("TZ") : setenv("TZ", name.c_str(), 1);
        // Makes the C library read TZ again.
        tzset();
    }
    std::string before;
};

TEST_F(Dates, PrintPatterns) {
    const Date date(2024, 3, 5, 7, 8, 9, 42, Date::Kind::Local);
    EXPECT_EQ(date.text("yyyy-MM-dd-HH:mm:ss.fff"), "2024-03-05-07:08:09.042");
    EXPECT_EQ(date.text("d/M/yy H:m"), "5/3/24 7:8");
    EXPECT_EQ(date.text("HH:mm:ss.fffzzz"), "07:08:09.042+02:00");
    EXPECT_EQ(Date(2024, 7, 5, 0, 0, 0, 0, Date::Kind::Local).text("zzz"), "+03:00");
    EXPECT_EQ(date.iso(), "2024-03-05T07:08:09.0420000+02:00");
    EXPECT_EQ(Date::parse(date.iso()), date);
}

TEST_F(Dates, ParseWhatStoredFilesAndServersWrite) {
    const auto local = [](int hour, int minute = 0) {
        return Date(2024, 1, 31, hour, minute, 0, 0, Date::Kind::Local);
    };
    // A text without an offset is local time; one with an offset is converted. 10:30 at +03:00 is
    // 7:30 UTC and so 9:30 here. Impossible days or hours and trailing text give no date.
    const std::pair<const char*, std::optional<Date>> cases[] = {
        {"2024-01-31", local(0)},
        {"2024-01-31 10:30", local(10, 30)},
        {"2024-01-31T10:30:00Z", local(12, 30)},
        {"2024-01-31 10:30:00 +0300", local(9, 30)},
        {"2024-01-31T10:30:00.000+03:00", local(9, 30)},
        {"2024-01-31T10:30:00-01:00", local(13, 30)},
        {"2024-02-30", std::nullopt},
        {"2024-01-31T25:00", std::nullopt},
        {"2024-01-31 10:30 x", std::nullopt},
        {"", std::nullopt},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(Date::parse(text), expected) << text;
}

TEST_F(Dates, ChangeClocksAcrossSummerTime) {
    for (const int day : {30, 31})  // summer time begins on the 31st at 3:00
        for (const int hour : {1, 2, 5}) {
            const Date local(2024, 3, day, hour, 0, 0, 0, Date::Kind::Local);
            EXPECT_EQ(local.toUtc().toLocal(), local);
        }
    // Five o'clock is already summer time, so three hours are taken off.
    EXPECT_EQ(Date(2024, 3, 31, 5, 0, 0, 0, Date::Kind::Local).toUtc().hour(), 2);
    EXPECT_EQ(Date::fromUnixMillis(0).text("yyyy-MM-dd"), "1970-01-01");
    // 365 days lead to 28 February 2025, the last one to 1 March.
    EXPECT_EQ(Date(2024, 2, 29).addTicks(366 * Date::TICKS_PER_DAY), Date(2025, 3, 1));
    EXPECT_THROW(Date(2023, 2, 29), ArgumentError);
}

}  // namespace
