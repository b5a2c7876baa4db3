/*
 * Checks how command line arguments become Options, and that the help text and the parser agree.
 * Good arguments are compared field by field; bad ones must throw an ArgumentError whose message
 * is fit to be shown as it is.
 */
#include "runtime/base/Options.h"

#include <gtest/gtest.h>

#include <map>
#include <sstream>
#include <vector>

#include "runtime/base/Error.h"
#include "runtime/base/Files.h"

namespace {

using namespace Runtime;

// Takes the arguments alone, without the program's name in front.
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
    // Without arguments the defaults apply.
    EXPECT_EQ(parse({}).scene, "boot");
}

TEST(Options, AreThoseThatTheHelpLists) {
    // Reads the help out of the play script itself, so an option listed there but unknown to the
    // parser fails here. KORVATH_TEST_ASSETS has to be a string literal, as it's joined with the
    // path by the compiler.
    std::istringstream script(Files::readText(KORVATH_TEST_ASSETS "/../../play"));
    int listed = 0;
    for (std::string line; std::getline(script, line);) {
        if (!line.starts_with("  --") || line.starts_with("  --help")) continue;
        std::istringstream words(line);
        std::string name, value;
        words >> name >> value;
        const std::map<std::string, const char*> examples{{"DIR", "x"},  {"N", "7"},    {"WxH", "1x2"},
                                                          {"NAME", "x"}, {"FILE", "x"}, {"SECONDS", "2"}};
        const auto example = examples.find(value);
        std::vector<const char*> arguments{name.c_str()};
        // If the second word is no known placeholder, it already belongs to the description, and
        // the option is passed without a value.
        if (example != examples.end()) arguments.push_back(example->second);
        EXPECT_NO_THROW(parse(arguments)) << line;
        ++listed;
    }
    // Keeps the test from passing when no line was recognised. The number has to change with the
    // options in the help; --help isn't counted.
    EXPECT_EQ(listed, 8);
}

TEST(Options, AreRefusedWithAClearLine) {
    // A value that is absent or empty gets one message, a value that can't be used another. 0x5 is
    // a size with no width.
    const std::pair<std::vector<const char*>, std::string> cases[] = {
        {{"--fast"}, "There is no option --fast; ./play --help lists them all."},
        {{"data"}, "There is no option data; ./play --help lists them all."},
        {{"--data"}, "This option needs a value: --data DIR"},
        {{"--data="}, "This option needs a value: --data DIR"},
        {{"--seed", "abc"}, "This option needs another value: --seed N"},
        {{"--size", "540"}, "This option needs another value: --size WxH"},
        {{"--size", "0x5"}, "This option needs another value: --size WxH"},
        {{"--after=x"}, "This option needs another value: --after SECONDS"},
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
