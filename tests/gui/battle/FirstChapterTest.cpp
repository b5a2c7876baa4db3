#include "../../common/ChapterPlayer.h"
#include "StageTest.h"

namespace {

struct FirstChapter : StageTest {
    int32_t number(std::string_view path) const { return std::stoi(text(path)); }

    ChapterPlayer player{*probe};
};

// From the splash to the results and the map, by stick, taps and time.
TEST_F(FirstChapter, IsPlayedAsAPlayerWould) {
    probe->perform("seed 7");
    ASSERT_TRUE(
        player.play([&] { return !run().abilities.empty() && probe->visible("Screens/Fight/Hud/Pause"); }, 600));
    ASSERT_TRUE(probe->tap("Screens/Fight/Hud/Pause"));
    probe->run(1);
    EXPECT_EQ(probe->object("Screens/Pause/Panel/Abilities/Cells")->children().size(), run().abilities.size());
    ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Buttons/Resume"));

    const int32_t coins = profile().GetCoins();
    ASSERT_TRUE(player.playToResults());
    EXPECT_EQ(number("Screens/Results/Popup/Panel/Head/Stages/Count"), run().stageProgress);
    EXPECT_EQ(profile().GetCoins(), coins + number("Screens/Results/Popup/Panel/Loot/Cells/Coins/Count/Label"));
    probe->run(5);
    EXPECT_EQ(number("Screens/Results/Popup/Panel/Head/Experience/Star/Level"), profile().GetLevel());
    EXPECT_GT(profile().GetLevel() * 1000 + profile().GetExperience(), 1000);

    ASSERT_TRUE(player.playToResults());  // a new level has come in front
    ASSERT_TRUE(probe->tap("Screens/Results/Popup/Panel/Foot/TapToClose"));
    EXPECT_TRUE(probe->runUntil([&] {  // who has won is shown the next chapter first
        return probe->visible("Menu/Tabs/Map/Content/Play") || probe->visible("Menu/NewChapter/Panel/Column/Go");
    }));
}

}  // namespace
