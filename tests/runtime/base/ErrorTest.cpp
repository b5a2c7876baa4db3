/*
 * Checks what an error can tell about itself: the place it was thrown at, its chain of causes, the
 * argument it blames and whether it has been reported already. The two tests of places exist only
 * in builds with KORVATH_BACKTRACE.
 */
#include "runtime/base/Error.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <vector>

namespace {

using namespace Runtime;

#ifdef KORVATH_BACKTRACE
TEST(Error, KnowsWhereItWasThrown) {
    // Must name the line of the throw, so the two lines between them have to stay as they are.
    const int line = __LINE__ + 2;
    try {
        throw FormatError("broken");
    } catch (const std::exception& error) {
        const std::string place = "(at tests/runtime/base/ErrorTest.cpp:" + std::to_string(line) + ")";
        const std::string first = errorStack(error).substr(0, errorStack(error).find('\n'));
        EXPECT_TRUE(first.ends_with(place)) << first;
    }
}

// Errors of the standard library are thrown by its own code, which has no lines of ours.
TEST(Error, FindsThePlaceBehindTheStandardLibrary) {
    try {
        static_cast<void>(std::vector<int>().at(1));
    } catch (const std::exception& error) {
        // Looks through the whole stack, not just its first line, because the library's own frames
        // come before ours.
        EXPECT_NE(errorStack(error).find("tests/runtime/base/ErrorTest.cpp:" + std::to_string(__LINE__ - 2)),
                  std::string::npos)
            << errorStack(error);
    }
}
#endif

TEST(Error, TellsItsCauses) {
    try {
        try {
            static_cast<void>(std::vector<int>().at(1));
        } catch (...) {
            // The current exception is handed over as the cause, and errorText prints it on a line
            // of its own.
            throw FormatError("broken", std::current_exception());
        }
    } catch (const std::exception& error) {
        const std::string text = errorText(error);
        EXPECT_TRUE(text.starts_with("Runtime.FormatError: broken\n caused by std.out_of_range: ")) << text;
    }
}

TEST(Error, NamesTheArgumentBehindItsMessage) {
    const ArgumentError error("Must not be negative", "size", "-1");
    EXPECT_EQ(error.message(), "Must not be negative");
    EXPECT_TRUE(errorMessage(error).ends_with("size = -1")) << errorMessage(error);
}

TEST(Error, IsReportedOnce) {
    const auto claimTwice = [](auto thrown) {
        try {
            // Throws a copy, as thrown lives outside the try block and is needed again below.
            throw thrown;
        } catch (const std::exception& error) {
            EXPECT_TRUE(claimReport(error));
        }
        try {
            throw thrown;
        } catch (const std::exception& error) {
            // A claim made on one copy of a Runtime error counts for its other copies, so this is
            // false for FormatError. A standard error has no such memory across throws and can be
            // claimed anew.
            const bool first = claimReport(error);
            EXPECT_FALSE(claimReport(error));
            return first;
        }
    };
    EXPECT_FALSE(claimTwice(FormatError("a copy is the same failure")));
    EXPECT_TRUE(claimTwice(std::runtime_error("here each throw is a failure of its own")));
}

}  // namespace
