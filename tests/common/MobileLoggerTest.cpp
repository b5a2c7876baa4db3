/*
 * Checks what the logger writes to its file, and how it copes when there can be no file. The
 * fixture starts the program through PlayTest, and the tests log through the static logger and
 * read everything back as lines. Two of them first put something in the way of the directory or
 * the file. The last test needs no fixture and looks only at the console loggers.
 */
#include "common/MobileLogger.h"

#include <fstream>
#include <thread>

#include "PlayTest.h"
#include "common/ConsoleLogger.h"
#include "runtime/base/Error.h"
#include "runtime/base/Text.h"
#include "runtime/base/Time.h"

namespace {

using Quorvane::Logging::ConsoleLoggerFactoryImpl;
using Quorvane::Logging::MobileLogger;

class LogFile : public PlayTest {
protected:
    static std::vector<std::string> logged() {
        const auto bytes = MobileLogger::readAllLog();
        std::vector<std::string> entries;
        for (const auto line : Runtime::split(Runtime::asText(bytes), '\n')) entries.emplace_back(line);
        // Each entry ends with a line break, so splitting leaves an empty piece after the last
        // one.
        entries.pop_back();
        return entries;
    }
    // Two entries are lost, yet the complaint may appear only once. Nothing may have been logged
    // before the obstacle is in place.
    static void expectNone() {
        MobileLogger::log("lost");
        MobileLogger::log("lost too");
        EXPECT_TRUE(MobileLogger::readAllLog().empty());
        EXPECT_EQ(lines("MobileLogger can't create directory"), 1);
    }
    const std::filesystem::path file = data / "logs" / "Korvath.log";
};

TEST_F(LogFile, StampsEntriesAndEchoesBareOnes) {
    EXPECT_TRUE(MobileLogger::readAllLog().empty());
    MobileLogger::log("one");
    MobileLogger::logWarning("two", true);
    const auto entries = logged();
    ASSERT_EQ(entries.size(), 2u);
    // The sample stamp matters only for its length of 18 characters; the time in it is never
    // compared.
    EXPECT_EQ(entries[0].find("  one"), std::string_view("21:04:05.123+03:00").size());
    EXPECT_TRUE(entries[1].ends_with("  WARNING: two"));
    // The flag passed with the warning sends it to the console as well, without stamp or level.
    EXPECT_EQ(Runtime::Console::entries().back().message, "two");
}

TEST_F(LogFile, TellsOfExceptions) {
    const Runtime::FormatError error("bad");
    MobileLogger::logError("", error);
    MobileLogger::logError("While reading", error);
    const auto entries = logged();
    EXPECT_TRUE(entries[0].ends_with("  ERROR: Runtime.FormatError: bad")) << entries[0];
    // With a text of its own, the error takes a further line: the text ends the stamped line and
    // the exception follows bare on the next.
    const auto second = std::ranges::find_if(entries, [](const auto& line) { return line.ends_with("While reading"); });
    ASSERT_NE(second, entries.end());
    EXPECT_EQ(*std::next(second), "Runtime.FormatError: bad");
}

TEST_F(LogFile, LosesNothingFromManyThreads) {
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([] {
            for (int n = 0; n < 500; ++n) MobileLogger::log("entry");
        });
    }
    for (auto& thread : threads) thread.join();
    const auto entries = logged();
    // Four threads with 500 entries each make 2000. Checking the end of each line also shows that
    // no two entries ran into each other.
    EXPECT_EQ(entries.size(), 2000u);
    EXPECT_TRUE(std::ranges::all_of(entries, [](const auto& line) { return line.ends_with("  entry"); }));
}

TEST_F(LogFile, BeginsAnewEachDay) {
    const auto endHoursAgo = [&](int hours) {
        // The file is closed before its time is changed, so that a later write can't undo the
        // change and the next entry has to open it anew.
        MobileLogger::close();
        std::filesystem::last_write_time(file,
                                         std::filesystem::file_time_type::clock::now() - std::chrono::hours(hours));
    };
    MobileLogger::log("old");
    endHoursAgo(0);
    MobileLogger::log("same day");
    EXPECT_EQ(logged().size(), 2u);
    // Going back 25 hours lands on an earlier day whatever the time is now; 24 would leave no
    // margin.
    endHoursAgo(25);
    MobileLogger::log("new");
    EXPECT_EQ(logged().size(), 1u);
}

TEST_F(LogFile, IsNotNeeded) {
    std::filesystem::create_directories(data);
    // A plain file takes the name that the directory needs.
    std::ofstream(data / "logs") << "in the way";
    expectNone();
}

TEST_F(LogFile, IsMissedOnceWhenItCannotBeWritten) {
    // Here the directory can be made, but a directory also sits where the file should be. The same
    // complaint is expected.
    std::filesystem::create_directories(file);
    expectNone();
}

TEST(ConsoleLoggers, AreOneForAllNames) {
    auto& logger = ConsoleLoggerFactoryImpl::getLogger("platform");
    EXPECT_EQ(&logger, &ConsoleLoggerFactoryImpl::getLogger(typeid(int)));
    EXPECT_TRUE(logger.isWarnEnabled() && logger.isInfoEnabled() && logger.isErrorEnabled());
    EXPECT_FALSE(logger.isDebugEnabled() || logger.isTraceEnabled());
}

}  // namespace
