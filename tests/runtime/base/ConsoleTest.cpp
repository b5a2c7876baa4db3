/*
 * Checks where a console entry goes: to the hook, to the list of kept entries, to a file and to
 * the terminal. The first test logs from two threads with a hook that itself logs and throws; the
 * second compares the file with the captured stderr.
 */
#include "runtime/base/Console.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "runtime/base/Error.h"
#include "runtime/base/Files.h"

namespace {

using namespace Runtime;

class ConsoleTest : public testing::Test {
protected:
    // Hooks refer to locals of their test, so the hook is taken off before anything else can log.
    ~ConsoleTest() override { Console::onEntry({}); }
};

TEST_F(ConsoleTest, HandsEveryEntryToTheHookOnItsThread) {
    std::thread::id heardOn;
    std::vector<Console::Entry> heard;
    Console::onEntry([&](const Console::Entry& entry) {
        heardOn = std::this_thread::get_id();
        heard.push_back(entry);
        // An entry made within the hook is kept but not handed to the hook again; otherwise this
        // line would call itself without end. The error thrown below is turned into an entry too
        // and doesn't reach the code that logged.
        Console::warning("from the hook");
        throw InvalidOperationError("the hook failed");
    });
    std::thread::id logger;
    std::thread([&] {
        logger = std::this_thread::get_id();
        // The thread is joined before the next entry is made, so heard and heardOn need no lock.
        Console::assertion("must hold");
    }).join();
    Console::info("plain");

    EXPECT_EQ(heardOn == logger, false);  // the last entry came from this thread
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(heard[0].kind, Console::Kind::Assertion);
#ifdef KORVATH_BACKTRACE
    EXPECT_NE(heard[0].stack.find("(at tests/runtime/base/ConsoleTest.cpp:"), std::string::npos) << heard[0].stack;
#endif
    EXPECT_EQ(heard[1].message, "plain");

    const auto kept = Console::entries();
    ASSERT_EQ(kept.size(), 6u);  // each with the hook's own warning and failure behind it
    EXPECT_EQ(kept[5].message, "Runtime.InvalidOperationError: the hook failed");
}

TEST_F(ConsoleTest, WritesAllToItsFileAndOnlyTheWorstToTheTerminal) {
    const auto folder = std::filesystem::path(testing::TempDir()) / ("console" + std::to_string(getpid()));
    // The folder isn't there yet; writeTo has to make it. Error is the least kind that still
    // reaches the terminal, while the file gets every kind.
    Console::writeTo(folder / "Console.log", Console::Kind::Error);
    testing::internal::CaptureStderr();
    Console::info("plain");
    Console::warning("odd");
    Console::error("broken");
    const std::string terminal = testing::internal::GetCapturedStderr();
    Console::writeTo({});
    EXPECT_EQ(terminal, "error: broken\n");
    EXPECT_EQ(Files::readText(folder / "Console.log"), "plain\nwarning: odd\nerror: broken\n");
    std::filesystem::remove_all(folder);
}

}  // namespace
