#include "StageTest.h"
#include "features/dao/ChapterRunDao.h"
#include "runtime/base/Time.h"
#include "runtime/system/Preferences.h"

namespace {

constexpr const char* MENU = "Screens/Pause/Panel";

struct PauseMenus : StageTest {
    void pause() {
        ASSERT_TRUE(probe->tap("Screens/Fight/Hud/Pause"));
        probe->run(0.5f);
        ASSERT_TRUE(probe->visible(MENU));
    }
};

TEST_F(PauseMenus, HoldTheStageStill) {
    pause();
    const float time = Runtime::Time::gameTime();
    probe->run(1);
    EXPECT_EQ(Runtime::Time::gameTime(), time);
    ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Buttons/Resume"));
    probe->run(1);
    EXPECT_FALSE(shown("Screens/Pause"));
    EXPECT_GT(Runtime::Time::gameTime(), time);
}

TEST_F(PauseMenus, OpenAndCloseWithTheBackKeyAndInTheBackground) {
    probe->back();
    probe->run(0.5f);
    EXPECT_TRUE(probe->visible(MENU));
    probe->back();
    probe->run(0.5f);
    EXPECT_FALSE(shown("Screens/Pause"));
    probe->pauseApp(true);
    probe->pauseApp(false);
    probe->run(0.5f);
    EXPECT_TRUE(probe->visible(MENU));
}

TEST_F(PauseMenus, RememberTheSound) {
    pause();
    ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Sound/Switch"));
    EXPECT_EQ(Runtime::Preferences::text("SoundSettings"), "off");
    EXPECT_FALSE(probe->object("Application/Sounds")->activeSelf());
    ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Sound/Switch"));
    EXPECT_EQ(Runtime::Preferences::text("SoundSettings"), "on");
    EXPECT_TRUE(probe->object("Application/Sounds")->activeSelf());
}

TEST_F(PauseMenus, AskBeforeTheRunIsLeft) {
    run().coins = 77;
    const int32_t coins = profile().GetCoins();
    pause();
    ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Buttons/Home"));
    probe->run(0.5f);
    ASSERT_TRUE(probe->tap("Dialogs/MessageBox/Panel/Buttons/Cancel"));
    probe->run(0.5f);
    EXPECT_TRUE(probe->visible(MENU));

    ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Buttons/Home"));
    probe->run(0.5f);
    ASSERT_TRUE(probe->tap("Dialogs/MessageBox/Panel/Buttons/Ok"));
    play();
    enterStage();
    EXPECT_EQ(run().coins, 0) << "a new run";
    EXPECT_EQ(profile().GetCoins(), coins);
    EXPECT_EQ(the<Korvath::Dao::ChapterRunDao>().RowCount(), 1);
    EXPECT_EQ(Runtime::Time::scale(), 1);
}

}  // namespace
