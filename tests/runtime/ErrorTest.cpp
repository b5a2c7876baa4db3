/*
 * Checks that an error's stack text starts with the file and line of its throw, and its error text
 * with type and message.
 */
#include "runtime/Error.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

using namespace Runtime;

TEST(Error, KnowsWhereItWasThrown) {
    // The throw must stay exactly two lines below this one.
    const int line = __LINE__ + 2;
    try {
        throw FormatError("broken");
    } catch (const std::exception& error) {
        const std::string place = "(at tests/runtime/ErrorTest.cpp:" + std::to_string(line) + ")";
        const std::string first = errorStack(error).substr(0, errorStack(error).find('\n'));
        EXPECT_TRUE(first.ends_with(place)) << first;
        EXPECT_TRUE(errorText(error).starts_with("Runtime.FormatError: broken\n")) << errorText(error);
    }
}

}  // namespace
