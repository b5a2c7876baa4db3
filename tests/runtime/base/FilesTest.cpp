#include "runtime/base/Files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "runtime/base/Error.h"

namespace {

using namespace Runtime;

class FilesTest : public testing::Test {
protected:
    FilesTest() {
        std::string name = testing::TempDir() + "korvath-files-XXXXXX";
        folder = mkdtemp(name.data());
    }
    ~FilesTest() override { std::filesystem::remove_all(folder); }
    std::filesystem::path folder;
};

TEST_F(FilesTest, ReplacesWholeFiles) {
    const auto path = folder / "a" / "tokens";
    Files::makeFolders(path.parent_path());
    Files::replace(path, "old and longer");
    Files::replace(path, "new", {.ownerOnly = true});
    Files::append(path, "er");
    EXPECT_EQ(Files::readText(path), "newer");
    EXPECT_EQ(Files::readBytes(path).size(), 5u);
    EXPECT_EQ(Files::modified(path)->date(), Files::modified(folder)->date());
    struct stat status {};
    ASSERT_EQ(stat(path.c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0600u);
}

TEST_F(FilesTest, AFailureNamesTheFileAndLeavesTheOldOne) {
    std::filesystem::create_directories(folder / "busy" / "inner");
    EXPECT_THROW(Files::replace(folder / "busy", "text"), FileError);
    EXPECT_FALSE(Files::exists(folder / "busy.new"));
    EXPECT_EQ(Files::modified(folder / "none"), std::nullopt);
    try {
        Files::readText(folder / "none");
        FAIL();
    } catch (const FileError& error) {
        EXPECT_EQ(error.message(), "Can't read " + (folder / "none").string() + ": No such file or directory.");
    }
}

}  // namespace
