/*
 * Runs tools/records.py on a small schema and checks that it refuses an answer whose number
 * doesn't fit its request. The lambda complaint() writes the schema, starts the script as a
 * process of its own and returns what it printed to stderr. It needs python3 and a POSIX shell.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include "runtime/base/Files.h"
#include "runtime/base/Text.h"

namespace Files = Runtime::Files;
using Runtime::format;

// Else the game would build, and its player read that the server can't be reached.
TEST(Schema, RefusesAnAnswerWhoseNumberIsNotItsRequestsPlus1000) {
    // The process id keeps test runs at the same time out of each other's folder.
    const auto folder = std::filesystem::temp_directory_path() / ("korvath-schema-" + std::to_string(getpid()));
    Files::makeFolders(folder);
    const auto complaint = [&](const std::string& answer) {
        Files::write(folder / "Well.schema", format("namespace Trial\n"
                                                    "command AbstractRequest\n"
                                                    "command AbstractResponse\n"
                                                    "command 59 WishRequest : AbstractRequest\n"
                                                    "command 60 WellRequest : AbstractRequest\n"
                                                    "command {0} : AbstractResponse\n",
                                                    answer));
        const std::string command = format("python3 '{0}/../../tools/records.py' '{1}/out' 'protocol={1}' 2> '{1}/log'",
                                           KORVATH_TEST_ASSETS, folder.string());
        const bool made = system(command.c_str()) == 0;
        const std::string said = Files::readText(folder / "log");
        // Exit status and output must agree: success is silent, and a failure says why.
        EXPECT_EQ(made, said.empty());
        // The path with its final slash is cut out, so that the expected text doesn't depend on
        // the folder.
        return Runtime::replaceAll(said, (folder / "").string(), "");
    };
    EXPECT_EQ(complaint("1060 WellResponse"), "");
    // The name is free as long as the number fits: 1060 belongs to request 60.
    EXPECT_EQ(complaint("1060 Refreshment"), "");
    // 1059 would fit request 59, but WellResponse belongs to WellRequest by name. Adding 5 to
    // answer skips the four digits and the space.
    for (const char* answer : {"1061 WellResponse", "1059 WellResponse", "1061 Refreshment"})
        EXPECT_EQ(complaint(answer),
                  format("Well.schema:6: {0} needs the number of its request plus 1000\n", std::string(answer + 5)));
    std::filesystem::remove_all(folder);
}
