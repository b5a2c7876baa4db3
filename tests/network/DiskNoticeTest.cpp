#include "../gui/menu/MenuTest.h"
#include "network/Notices.h"

namespace {

struct FullDisk : MenuTest {
    FullDisk() : MenuTest(true) {}
    // Something in the way of new files stands for a disk without room.
    void fill() { std::filesystem::create_directories(data / "disk-trial.new" / "x"); }
    void clear() { std::filesystem::remove_all(data / "disk-trial.new"); }
    bool isTold() {
        const bool told = probe->runUntil([&] { return probe->visible("Dialogs/MessageBox/Panel/Buttons/Ok"); }, 3);
        return told && text("Dialogs/MessageBox/Panel/Message/Text").find(data.string()) != std::string::npos;
    }
};

TEST_F(FullDisk, IsNamedWithItsFolderInPlaceOfTheServer) {
    fill();
    Korvath::Network::Notices::NetworkError();
    Korvath::Network::Notices::NetworkError();
    EXPECT_TRUE(isTold());
    picture("full-disk");
    ASSERT_TRUE(tap("Dialogs/MessageBox/Panel/Buttons/Ok"));
    EXPECT_FALSE(isTold()) << "once is enough";

    start();
    EXPECT_TRUE(isTold()) << "at the start too";

    clear();
    ASSERT_TRUE(tap("Dialogs/MessageBox/Panel/Buttons/Ok"));
    Korvath::Network::Notices::NetworkError();
    EXPECT_FALSE(isTold());
}

}  // namespace
