/*
 * Checks helpers for text, versions, dates, callbacks, timers, compression and geometry, mainly by
 * comparing results with fixed values. Most tests stand alone, but two touch state that the whole
 * program shares: the one on assertions switches throwing off and on again, and the one on actions
 * clears the world it made an object in. The texts with time units pass through withLetters first,
 * so that the expected values don't depend on the language.
 */
#include <gtest/gtest.h>

#include "common/Actions.h"
#include "common/Assertion.h"
#include "common/BitConverterUtils.h"
#include "common/DateTimeUtils.h"
#include "common/GZipUtils.h"
#include "common/GeomUtils.h"
#include "common/LinearRegression.h"
#include "common/LocalizationHelper.h"
#include "common/NetworkUtils.h"
#include "common/StringUtils.h"
#include "common/TimeUtils.h"
#include "runtime/base/Error.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

namespace {

using namespace Quorvane::Common;
using namespace Korvath::Utils;
using Runtime::Vector3;

TEST(StringUtils, ShortensByCharacters) {
    // The length includes the three dots, so 5 leaves room for two letters. The last text has 6
    // characters but 12 bytes in UTF-8; counting bytes would cut it elsewhere, perhaps inside a
    // letter.
    const std::vector<std::tuple<std::string, int, std::string>> cases{
        {"abcdef", 5, "ab..."}, {"abcdef", 3, "..."}, {"abcdef", 6, "abcdef"}, {"", 0, ""}, {"äöüßéè", 5, "äö..."}};
    for (const auto& [text, length, shortened] : cases) {
        EXPECT_EQ(StringUtils::Ellispsize(text, length), shortened) << text << length;
    }
}

TEST(NetworkUtils, PacksVersions) {
    // Each part fills one byte, the first the highest: 1 * 16777216 + 1 * 65536 + 0 * 256 + 14.
    EXPECT_EQ(NetworkUtils::versionFromString("1.1.0.14"), 16842766);
    EXPECT_EQ(NetworkUtils::versionToString(16842766), "1.1.0.14");
    // 200 sets the topmost of the 32 bits, which must not come back as a minus sign.
    EXPECT_EQ(NetworkUtils::versionToString(NetworkUtils::versionFromString("200.0.0.1")), "200.0.0.1");
    // Too few parts and a part that doesn't fit a byte are different errors.
    EXPECT_THROW(NetworkUtils::versionFromString("1.2.3"), Runtime::IndexRangeError);
    EXPECT_THROW(NetworkUtils::versionFromString("1.2.3.256"), Runtime::FormatError);
}

TEST(NetworkUtils, LeavesAddressesAsTheyAre) { EXPECT_EQ(NetworkUtils::ResolveHostName("127.0.0.1"), "127.0.0.1"); }

TEST(DateTimeUtils, StampsDays) {
    EXPECT_EQ(DateTimeUtils::MilleniumDay(Runtime::Date(2024, 3, 5)), 240305);
    // The year goes in modulo 1000, then two digits each for month and day: 2024 gives 24, but
    // 1999 gives 999.
    EXPECT_EQ(DateTimeUtils::MilleniumDay(Runtime::Date(1999, 1, 2)), 9990102);
    EXPECT_EQ(DateTimeUtils::toMills(DateTimeUtils::fromMills(1234567890123)), 1234567890123);
    // The last millisecond of the year 9999 still makes a date; the largest 64-bit number is
    // refused.
    EXPECT_EQ(DateTimeUtils::fromMills(253'402'300'799'999).year(), 9999);
    EXPECT_THROW(DateTimeUtils::fromMills(INT64_MAX), Runtime::ArgumentError);
    EXPECT_TRUE(DateTimeUtils::isOriginDate(Runtime::Date(1970, 1, 1)));
    EXPECT_EQ(DateTimeUtils::formatFullDate(DateTimeUtils::fromMills(1500)), "1970-01-01 00:00:01.500+00");
}

TEST(BitConverterUtils, KeepsBits) {
    // 1.0 has the exponent bits 0x3FF and an empty fraction.
    EXPECT_EQ(BitConverterUtils::DoubleToInt64Bits(1.0), 0x3FF0000000000000);
    // Negative zero has the sign bit alone, the same bits as the smallest integer.
    EXPECT_EQ(BitConverterUtils::FloatToInt32Bits(-0.0f), INT32_MIN);
}

TEST(Assertions, TellAndThrow) {
    std::string told;
    // The listener writes to a local string, so it must not outlive this test.
    const auto listening = Assertion::OnAssertionFailed.connect(Runtime::Action<const std::string&, const std::string&>(
        [&](const std::string&, const std::string& message) { told += message; }));
    Assertion::IsTrue(true, "fine");
    EXPECT_THROW(Assertion::IsFalse(true, "a"), Runtime::AssertionError);
    // Failures are now only told, not thrown. The switch is global, so it has to be set back
    // before other tests run.
    Assertion::RaiseExceptions = false;
    EXPECT_NO_THROW(Assertion::IsTrue(false, "b"));
    Assertion::RaiseExceptions = true;
    // Both failures were told, thrown or not, while the assertion that held told nothing.
    EXPECT_EQ(told, "ab");
}

TEST(Actions, PassOverWhatIsGone) {
    struct Screen : Runtime::Component {
        void show() { ++shown; }
        int shown = 0;
    };
    Runtime::SceneObject& object = Runtime::Scene::create("screen");
    auto& screen = object.add<Screen>();
    const Runtime::Action<> action(&screen, &Screen::show);
    // An action bound to nothing is passed over without an error.
    Actions::TryCall(Runtime::Action<>());
    Actions::DelayedCall(Runtime::Action<>());
    Actions::DelayedCall(action);
    // The delayed call has already happened when it returns, with no frame in between.
    EXPECT_EQ(screen.shown, 1);
    object.destroy();
    Actions::DelayedCall(action);
    Actions::TryCall(action);
    EXPECT_EQ(screen.shown, 1);  // its memory stands until the frame ends
    // Takes the destroyed object away, so that later tests start with an empty world.
    Runtime::World::clear();
}

TEST(TimeUtils, ShowsTimers) {
    // Hours appear from 3600 seconds on, without a leading zero, and never turn into days: 90061
    // is 25 hours, one minute and one second.
    const std::vector<std::pair<int64_t, std::string>> cases{{0, "00"},         {59, "59"},         {60, "01:00"},
                                                             {600, "10:00"},    {3599, "59:59"},    {3600, "1:00:00"},
                                                             {3605, "1:00:05"}, {90061, "25:01:01"}};
    for (const auto& [seconds, text] : cases) EXPECT_EQ(TimeUtils::StringTime(seconds), text);
}

// The units as one letter, whatever the language.
std::string withLetters(std::string text) {
    for (const auto& [term, letter] : {std::pair{"DaysShort", "d"},
                                       {"HoursShort", "h"},
                                       {"MinutesShort", "m"},
                                       {"SecondsShort", "s"},
                                       {"DaysLong", "days"}}) {
        // The space before the term is part of the match, so only a unit that follows a number or
        // a gap is replaced.
        text = Runtime::replaceAll(text, " " + LocalizationHelper::Localize(term), std::string(" ") + letter);
    }
    return text;
}

TEST(TimeUtils, ShowsLongTimes) {
    const auto full = [](int64_t sec) { return withLetters(TimeUtils::LongStringTime(sec, true, true, true, true)); };
    EXPECT_EQ(full(0), "00 s");
    EXPECT_EQ(full(3725), "01 h 02 m 05 s");
    // Units above the highest one in use are left out, but those below it stay even at zero: 90000
    // is one day and one hour.
    EXPECT_EQ(full(90000), "1 d 01 h 00 m 00 s");
    EXPECT_EQ(full(93784), "1 d 02 h 03 m 04 s");

    const auto highest = [](int64_t sec) {
        return withLetters(TimeUtils::LongStringTime(sec, true, true, true, true, false, false, false, true));
    };
    EXPECT_EQ(highest(2 * 86400 + 5 * 3600), "2 d");
    // Only the highest unit is kept, and the space that would part it from the days stays in
    // front.
    EXPECT_EQ(highest(5 * 3600 + 180), " 05 h");

    // With the days switched off their time is dropped, not added to the hours: 25 hours show as
    // 01.
    EXPECT_EQ(withLetters(TimeUtils::LongStringTime(90000, false, true, true, true)), "01 h 00 m 00 s");
    // Here the hours show although they are zero, while the empty minutes are left out.
    EXPECT_EQ(withLetters(TimeUtils::LongStringTime(59, false, true, true, true, false, true)), "00 h 59 s");
    // The odd second is dropped; below a day, as with 61 seconds, a smaller unit is shown instead.
    EXPECT_EQ(withLetters(TimeUtils::DayStringTime(2 * 86400 + 1)), "2 days");
    EXPECT_EQ(withLetters(TimeUtils::DayStringTime(61)), "01 m");
}

TEST(GZipUtils, GivesBackWhatItTook) {
    // An empty text, a short one, and a long run of one letter that packs very small.
    for (const std::string& text : {std::string(), std::string("abc"), std::string(100'000, 'x')}) {
        const auto zipped = GZipUtils::GZip(Runtime::asBytes(text));
        EXPECT_EQ(Runtime::asText(GZipUtils::GUnzip(zipped)), text);
    }
    EXPECT_THROW(GZipUtils::GUnzip(Runtime::asBytes("not zipped")), Runtime::FormatError);
}

TEST(GeomUtils, MeetsSpheres) {
    const Vector3 end{10, 0, 0};
    // The line starts at the origin and cuts the sphere round x = 2 at 1 and 3; the farther point
    // comes first.
    EXPECT_EQ(Math::GeomUtils::LineSphereIntersections({}, end, {2, 0, 0}, 1),
              (std::vector<Vector3>{{3, 0, 0}, {1, 0, 0}}));
    // The centre is exactly one radius from the line, so it touches at a single point.
    EXPECT_EQ(Math::GeomUtils::LineSphereIntersections({}, end, {5, 1, 0}, 1), (std::vector<Vector3>{{5, 0, 0}}));
    EXPECT_TRUE(Math::GeomUtils::LineSphereIntersections({}, end, {5, 1, 0}, 0.5f).empty());
    EXPECT_TRUE(Math::GeomUtils::LineSphereIntersections(end, end, end, 1).empty()) << "a line without length";
}

TEST(LinearRegression, FitsALine) {
    // The 99 lies outside the range from 1 up to but not including 4. The three points left lie
    // exactly on y = 2x; with the first one counted, no line would fit so well.
    const std::vector<double> x{0, 1, 2, 3}, y{99, 2, 4, 6};
    const auto line = Math::LinearRegression::Eval(x, y, 1, 4);
    EXPECT_DOUBLE_EQ(line.slope, 2);
    EXPECT_DOUBLE_EQ(line.yintercept, 0);
    EXPECT_DOUBLE_EQ(line.rsquared, 1);
}

}  // namespace
