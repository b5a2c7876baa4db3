#include "../gui/menu/MenuTest.h"
#include "features/dao/UserProfileDao.h"
#include "network/Notices.h"
#include "runtime/base/Files.h"

namespace {

struct FullDisk : MenuTest {
    FullDisk() : MenuTest(true) {}
    // Something in the way of new files stands for a disk without room.
    void fill() { std::filesystem::create_directories(data / "disk-trial.new" / "x"); }
    void clear() { std::filesystem::remove_all(data / "disk-trial.new"); }
    bool isTold() { return isTold(data); }
    bool isTold(const std::filesystem::path& folder) {
        const bool told = probe->runUntil([&] { return probe->visible("Dialogs/MessageBox/Panel/Buttons/Ok"); }, 3);
        return told && text("Dialogs/MessageBox/Panel/Message/Text").find(folder.string()) != std::string::npos;
    }
};

TEST_F(FullDisk, IsNamedWithItsFolderInPlaceOfTheServer) {
    fill();
    Korvath::Network::Notices::NetworkError();
    Korvath::Network::Notices::NetworkError();
    EXPECT_TRUE(isTold());
    picture("full-disk");
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    EXPECT_FALSE(isTold()) << "once is enough";

    start();
    EXPECT_TRUE(isTold()) << "at the start too";

    clear();
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");
    Korvath::Network::Notices::NetworkError();
    EXPECT_FALSE(isTold());
}

// He plays on, and a start would find nothing of it.
TEST_F(FullDisk, IsToldThoughOnlyTheTablesCannotBeWritten) {
    const auto tables = data / "korv-db";
    std::filesystem::remove_all(tables);
    Runtime::Files::replace(tables, "not a folder");
    the<Korvath::Dao::UserProfileDao>().Persist();
    EXPECT_TRUE(isTold(tables));
    tap("Dialogs/MessageBox/Panel/Buttons/Ok");

    std::filesystem::remove(tables);  // the next write makes it
    Korvath::Network::Notices::NetworkError();
    EXPECT_FALSE(isTold());
}

}  // namespace
