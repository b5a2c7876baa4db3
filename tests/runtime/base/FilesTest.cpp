/*
 * Checks file access within a temporary folder that each test gets for itself and that is deleted
 * afterwards. Besides plain reading and writing, it covers the kept earlier version of a file, the
 * lock on a folder and what is left behind after a failure.
 */
#include "runtime/base/Files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <atomic>
#include <thread>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/FolderLock.h"
#include "runtime/base/Threads.h"

namespace {

using namespace Runtime;

class FilesTest : public testing::Test {
protected:
    FilesTest() {
        std::string name = testing::TempDir() + "korvath-files-XXXXXX";
        // mkdtemp writes the final name over the six X, which is why name can't be const.
        folder = mkdtemp(name.data());
    }
    ~FilesTest() override { std::filesystem::remove_all(folder); }
    std::filesystem::path folder;
};

TEST_F(FilesTest, ReplacesWholeFiles) {
    const auto path = folder / "a" / "tokens";
    Files::makeFolders(path.parent_path());
    Files::replace(path, "old and longer");
    // Shorter than the old text, so any rest of it would show in the reading below. The file's
    // mode must be 0600 even after the append.
    Files::replace(path, "new", {.ownerOnly = true});
    Files::append(path, "er");
    EXPECT_EQ(Files::readText(path), "newer");
    EXPECT_EQ(Files::readBytes(path).size(), 5u);
    EXPECT_EQ(Files::modified(path)->date(), Files::modified(folder)->date());
    struct stat status {};
    ASSERT_EQ(stat(path.c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0600u);
}

TEST_F(FilesTest, ADamagedOneIsAnsweredByTheOneBeforeIt) {
    const auto path = folder / "profile";
    const auto read = [&] {
        std::string text;
        // The callback decides whether the content is good: when it throws, readKept tries the
        // earlier version. It may therefore run twice, and text holds what the last run saw.
        Files::readKept(path, [&](BytesView content) {
            text = asText(content);
            if (text.empty() || text[0] == '\0') throw FormatError("expected a text.");
        });
        return text;
    };
    // Each replacement keeps the version before it, so "second" stands behind "third" at the end.
    for (const char* text : {"first", "second", "third"}) Files::replace(path, text, {.keep = true});
    EXPECT_EQ(read(), "third");
    for (const std::string& damage : {std::string(), std::string(100, '\0')}) {
        // Written without keep, so the damage doesn't push "second" out of its place as the
        // earlier version.
        Files::replace(path, damage);
        EXPECT_EQ(read(), "second");
        EXPECT_EQ(Files::readText(path), "second") << "it takes its place";
    }
    std::filesystem::remove(path);
    EXPECT_TRUE(Files::isKept(path));
    EXPECT_EQ(read(), "second");
    Files::replace(path, "");
    // Now the earlier version is empty as well, and the error of the callback reaches the caller.
    Files::replace(path, "", {.keep = true});
    EXPECT_THROW(read(), FormatError);
}

// It settles behind the game's back. By then it may have gone, and another one may bear its name.
TEST_F(FilesTest, ADeletedOneIsNoFailure) {
    for (int round = 0; round < 500; ++round) {
        Files::replace(folder / "profile", "text", {.keep = true});
        std::filesystem::remove(folder / "profile");
    }
    std::atomic<bool> settled = false;
    // The job refers to a local, so the test has to wait for it before it returns. A failure in
    // the background would appear as a console entry.
    background([&] { settled = true; });
    while (!settled) std::this_thread::yield();
    EXPECT_EQ(Console::entries().size(), 0u);
}

TEST_F(FilesTest, AFolderBelongsToOneProgram) {
    {
        const FolderLock first(folder);
        // Even the program that holds the lock can't take it a second time. Leaving the block
        // releases it.
        EXPECT_THROW(FolderLock(folder, 0), InvalidOperationError);
    }
    const FolderLock next(folder, 0);
}

TEST_F(FilesTest, AFailureNamesTheFileAndLeavesTheOldOne) {
    std::filesystem::create_directories(folder / "busy" / "inner");
    // A folder with something in it can't be replaced by a file. The failed attempt must also
    // clear away its busy.new.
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
