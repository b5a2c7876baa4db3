#include "runtime/base/Options.h"

#include <gtest/gtest.h>

#include <vector>

#include "runtime/base/Error.h"

namespace {

using namespace Runtime;

Options parse(const std::vector<const char*>& arguments) { return Options::parse(arguments); }

TEST(Options, AreReadInBothForms) {
    const Options options =
        parse({"--headless", "--data", "/tmp/a b", "--assets=x", "--seed", "7", "--size", "540x960"});
    EXPECT_TRUE(options.headless);
    EXPECT_EQ(options.data, "/tmp/a b");
    EXPECT_EQ(options.assets, "x");
    EXPECT_EQ(options.seed, 7u);
    EXPECT_EQ(options.width, 540);
    EXPECT_EQ(options.height, 960);
    EXPECT_EQ(parse({}).scene, "boot");
}

TEST(Options, AreRefusedWithAClearLine) {
    const std::pair<std::vector<const char*>, std::string> cases[] = {
        {{"--fast"}, "There is no option --fast; --help lists them all."},
        {{"data"}, "There is no option data; --help lists them all."},
        {{"--data"}, "Write it as --data DIR."},
        {{"--seed", "x"}, "Write it as --seed N."},
        {{"--size", "540"}, "Write it as --size WxH."},
        {{"--size", "0x5"}, "Write it as --size WxH."},
        {{"--headless=1"}, "--headless takes no value."},
    };
    for (const auto& [arguments, message] : cases) {
        try {
            parse(arguments);
            ADD_FAILURE() << message;
        } catch (const ArgumentError& error) {
            EXPECT_EQ(error.message(), message);
        }
    }
}

}  // namespace
