#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "runtime/base/Files.h"
#include "runtime/base/Text.h"

namespace {

namespace Files = Runtime::Files;

// The tables that people write, copied and spoilt in one place.
class DesignTables : public testing::Test {
protected:
    DesignTables() {
        std::filesystem::create_directory(folder);
        std::filesystem::copy(sources / "assets/design", folder / "design");
    }
    ~DesignTables() override { std::filesystem::remove_all(folder); }

    // What the build says to a table in which `from` reads `to`.
    std::string complaint(const std::string& table, std::string_view from, std::string_view to) {
        const auto file = folder / "design" / table;
        const std::string good = Files::readText(file);
        Files::replace(file, Runtime::replaceAll(good, from, to));
        const std::string out = folder / "out";
        const std::string command = Runtime::format("python3 '{0}' '{1}' '{2}' 2> '{2}.log'",
                                                    (sources / "tools/sheets.py").string(), folder.string(), out);
        EXPECT_NE(system(command.c_str()), 0);
        Files::replace(file, good);
        return Runtime::replaceAll(Files::readText(out + ".log"), (folder / "design/").string(), "");
    }

    const std::filesystem::path sources = std::filesystem::canonical(KORVATH_TEST_ASSETS "/../..");
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("korvath-tables-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(DesignTables, TellWhereSomethingIsWrong) {
    EXPECT_EQ(complaint("rules.tsv", "runEnergy\t5", "runEnergy\tfive"),
              "rules.tsv:14, value: expected a number, found \"five\"\n");
    EXPECT_EQ(complaint("heroes.tsv", "BROAD_SWORD", "BROOM"),
              "heroes.tsv:4, weapon: expected a family of weapons.tsv, found \"BROOM\"\n");
    EXPECT_EQ(complaint("weapons.tsv", "\nAXE\t8000", "\nCLUB\t8500\nAXE\t8000"),
              "weapons.tsv:3: the row ends before the column hero\n");
}
