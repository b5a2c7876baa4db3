/*
 * Goes through all that waits on the map after a night and takes it by tapping, as a player would.
 * Each step ends back on the map and is compared with the server there, so a difference shows up
 * at the step that caused it. At the end the game is started again and must find the same
 * belongings.
 */
#include "../HomeSession.h"

namespace {

// What a player finds on his map the next morning, by taps alone.
struct Morning : HomeSession {
    static constexpr const char* MAP = "Menu/Tabs/Map/Content/Sides/";

    // An empty close is for a window that goes away by itself once its reward is taken. Either way
    // Play has to be visible again before the next step, which starts from the map.
    void take(const std::string& button, const std::string& take, const std::string& close) {
        SCOPED_TRACE(button);
        tap(MAP + button);
        tap(take);
        closeRewards();
        if (!close.empty()) tap(close);
        ASSERT_TRUE(until([&] { return probe->visible("Menu/Tabs/Map/Content/Play"); }));
        probe->run(1);
        expectSameAsServer(button);
    }
    // What calls from the map.
    std::string calls() const {
        // A badge that does not exist counts like a hidden one. Each name is followed by a blank,
        // so the expected text ends with one.
        std::string all;
        for (const char* badge : {"Left/Rewards/Button/Badge", "Left/Season/Badge", "Right/Letters/Badge"})
            if (const auto* object = probe->object(MAP + std::string(badge)); object && object->active())
                all += std::string(badge) + " ";
        return all;
    }
};

TEST_F(Morning, BringsALetterAMilestoneIdleHoursASeasonAndATalent) {
    play(1, 5, 0, 200);
    server.tell(R"(letter {"title":"Good morning","awardsString":"COINS:300;CREDITS:5"})");
    server.tell("ahead 43200");
    sync();
    settle();
    EXPECT_EQ(calls(), "Left/Rewards/Button/Badge Left/Season/Badge Right/Letters/Badge ");

    take("Right/Letters", "Menu/Letters/Panel/Buttons/TakeAll", "Menu/Letters/Panel/Close");
    take("Left/Rewards/Button", "Menu/Milestones/Panel/Buttons/Take", "Menu/Milestones/Panel/Close");
    take("Left/Treasure", "Menu/IdleReward/Panel/Take", "");
    take("Left/Season", "Menu/BattlePass/Panel/Head/Middle/TakeAll", "Menu/BattlePass/Panel/Head/Middle/Close");
    EXPECT_EQ(calls(), "");

    tap("Menu/Bottom/Buttons/TalentsSmall");
    tap("Menu/Tabs/Talents/Content/Buy/Upgrade");
    tap("Menu/TalentUpgrade/Everywhere");
    probe->run(1);
    expectSameAsServer("the talent");

    // Noted before the new start: what only the game knew, and not the server, would be missing
    // afterwards.
    const auto evening = belongings();
    start();
    awaitCheckIn();
    EXPECT_EQ(belongings(), evening);
    EXPECT_EQ(text("Menu/Tabs/Talents/Content/Upgraded/Text"), say("{Upgraded|1}"));
}

TEST_F(Morning, EnergyAndCrystalsComeFromTheMapToo) {
    tap("Menu/Top/In/Energy");
    tap("Menu/EnergyBox/Panel/Offers/Crystals/Buy");
    closeRewards();
    expectSameAsServer("energy for crystals");
    tap(MAP + std::string("Left/FreeCrystals/Button"));
    closeRewards();
    expectSameAsServer("crystals for a video");
}

}  // namespace
