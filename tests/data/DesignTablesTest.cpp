/*
 * Puts one mistake at a time into copies of the design tables, runs the Python tool that builds
 * from them and compares its complaint word for word. The fixture makes the copies in a temporary
 * folder; complaint() spoils a file, runs the tool, mends the file and returns what was said, so
 * calls can follow one another. The expected line numbers are those of the shipped tables, so
 * adding lines there can shift them.
 */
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
        for (const char* inner : {"design", "levels"}) {
            std::filesystem::create_directories(folder / inner);  // a copy would be as read-only as the sources
            std::filesystem::copy(sources / "assets" / inner, folder / inner);
        }
        std::filesystem::create_directory_symlink(sources / "assets/Configs", folder / "Configs");
    }
    // The linked Configs folder survives this: remove_all deletes a symbolic link, not what it
    // points to.
    ~DesignTables() override { std::filesystem::remove_all(folder); }

    // What the build says to a file in which `from` reads `to`.
    std::string complaint(const std::string& tool, const std::string& name, std::string_view from,
                          std::string_view to) {
        const auto file = folder / name;
        const std::string good = Files::readText(file);
        // Replaces every occurrence, so `from` must be long enough to fit the intended place
        // alone. If it fits nowhere, the file stays good and the tool's success fails the check
        // below.
        Files::replace(file, Runtime::replaceAll(good, from, to));
        const std::string out = folder / "out";
        // Only the error output goes to the log, which is read below. The quotes keep paths with
        // blanks in one piece.
        const std::string command = Runtime::format("python3 '{0}' '{1}' '{2}' 2> '{2}.log'",
                                                    (sources / "tools" / tool).string(), folder.string(), out);
        EXPECT_NE(system(command.c_str()), 0);
        // The check above isn't fatal, so the file is mended even if the tool found nothing wrong.
        Files::replace(file, good);
        return Runtime::replaceAll(Files::readText(out + ".log"), (file.parent_path() / "").string(), "");
    }

    const std::filesystem::path sources = std::filesystem::canonical(KORVATH_TEST_ASSETS "/../..");
    // The process number keeps test runs at the same time out of each other's folder.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("korvath-tables-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(DesignTables, TellWhereSomethingIsWrong) {
    EXPECT_EQ(complaint("sheets.py", "design/rules.tsv", "runEnergy\t5", "runEnergy\tfive"),
              "rules.tsv:14, value: expected a number, found \"five\"\n");
    EXPECT_EQ(complaint("sheets.py", "design/heroes.tsv", "BROAD_SWORD", "BROOM"),
              "heroes.tsv:4, weapon: expected a family of weapons.tsv, found \"BROOM\"\n");
    EXPECT_EQ(complaint("sheets.py", "design/weapons.tsv", "\nAXE\t8000", "\nCLUB\t8500\nAXE\t8000"),
              "weapons.tsv:3: the row ends before the column hero\n");
}

TEST_F(DesignTables, TellWhereALevelIsWrong) {
    const auto said = [&](std::string_view from, std::string_view to) {
        return complaint("levels.py", "levels/Chapter1.txt", from, to);
    };
    EXPECT_EQ(said("stages 0 Start\n", ""),
              "Chapter1.txt:15: expected \"stages\" or \"boss\" before the first level\n");
    EXPECT_EQ(said("level Start\n", "wave s\n"), "Chapter1.txt:16: expected a level before its wave\n");
    EXPECT_EQ(said("wave r.s.", "wave r.z."),
              "Chapter1.txt:97: expected \".\" or a creature's letter from the head of the file, found \"z\"\n");
    // The number behind the file name counts lines of the file, while rows count from the top of
    // the level's own map.
    EXPECT_EQ(said("b........\n.#.....#.", "b........\n.#>....#."),
              "Chapter1.txt:58: level Gate: a merchant would hide the \">\" of row 2\n");
    EXPECT_EQ(said("..#...#..\n.........\n\nstages 4", ".>.......\n.........\n\nstages 4"),
              "Chapter1.txt:16: level Start: the \">\" of row 10 is in the way of who runs up from the door; keep the "
              "middle column of the last 5 rows free\n");
    EXPECT_EQ(
        said(".........\n.~~...~~.\n.~~...~~.", ".........\n.~~~~~~~.\n.~~...~~."),
        "Chapter1.txt:16: level Start: who runs up from the door ends in a pocket in row 5; open it above, or close "
        "it below\n");
    // The "^" lies in the middle column with a wall right above it, so whoever runs up comes to a
    // halt on it.
    EXPECT_EQ(said(".~~...~~.\n.~~...~~.\n.#", ".~~.#.~~.\n.~~.^.~~.\n.#"),
              "Chapter1.txt:16: level Start: who runs up from the door is stopped in the \"^\" of row 6\n");
}
