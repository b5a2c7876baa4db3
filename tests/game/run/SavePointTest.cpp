/*
 * Checks that a run survives the end of the program. The first tests work on the save point
 * service directly, with damaged or outdated data. The others close or kill the game at chosen
 * moments, start it again on the same data directory, accept the offer to continue and compare the
 * run with what was there before.
 */
#include "../../gui/battle/StageTest.h"
#include "data/Progress.h"
#include "data/Run.h"
#include "features/economy/FortuneWheelRewardService.h"
#include "features/run/SavePointService.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/PickupMaker.h"
#include "gui/battle/FortuneWheelEventPopup.h"
#include "gui/battle/NewAbilityWindow.h"
#include "gui/battle/SceneMenu.h"
#include "gui/battle/TrainerEventPopup.h"
#include "scene/makers/SceneObjectMaker.h"
#include "windows/AppMenu.h"

namespace {

using Korvath::Game::GameStatus;
using Korvath::Game::Player::AdventureLevelUpController;
using Korvath::Model::SavePoint;
using Korvath::Model::Abilities::AbilityType;

struct SavePoints : StageTest {
    Korvath::Services::SavePointService& service = the<Korvath::Services::SavePointService>();
};

// As a damaged file gives them.
TEST_F(SavePoints, ThatLackAListAreDiscarded) {
    // Each entry removes one list from an otherwise complete save point.
    const std::pair<const char*, void (*)(SavePoint&)> GAPS[] = {
        {"abilities", [](SavePoint& saved) { saved.abilities = nullptr; }},
        {"equipment to come", [](SavePoint& saved) { saved.generatedEquipmentDrop = nullptr; }},
        {"scrolls to come", [](SavePoint& saved) { saved.generatedScrollDrop = nullptr; }},
    };
    int failed = 0;
    for (const auto& [name, lose] : GAPS) {
        SCOPED_TRACE(name);
        // A complete save is written and restored first, so that the failure after it can only
        // come from the missing list. The log count goes up by one for each entry: 1, 2, 3.
        service.Persist(true);
        EXPECT_TRUE(service.RestoreScene());
        lose(*service.GetSavePoint());
        EXPECT_FALSE(service.RestoreScene());
        EXPECT_TRUE(service.IsEmpty());
        EXPECT_EQ(lines("SavePointService.RestoreScene failed"), ++failed);
    }
}

TEST_F(SavePoints, AChapterThatIsGoneLeavesTheNextRunAlone) {
    const auto next = service.GetSceneData();
    const auto gone = std::make_shared<Korvath::Model::SceneData>(*next);
    // A copy is altered, so that the original can serve as the next run below.
    gone->sceneId = 99;
    service.OnResumeSuccess(gone);
    EXPECT_TRUE(service.IsEmpty());

    profile().SetSceneData(next);
    service.Init();
    // The new coins go to the running scene only. The save point has to keep the amount from
    // before, although time passes.
    next->coins += 100;
    probe->run(2.5f);
    EXPECT_EQ(service.GetSavePoint()->coins, next->coins - 100) << "they count once the stage is won";
}

// A run that the player was in when the program ended, and that he goes on with.
struct ClosedRuns : PlayTest {
    // The values index NAMES, so the two have to keep the same order.
    enum End { Closed, Killed };
    static constexpr const char* NAMES[] = {", closed", ", killed"};
    static constexpr const char* ROULETTE = "Screens/Roulette";

    ClosedRuns() : PlayTest("boot", KORVATH_ASSETS) { enterStage(); }

    // These look their object up on each call, because goOn tears the program down and builds a
    // new one. A reference kept across it would point to something destroyed.
    static Korvath::Game::GameContext& stage() { return the<Korvath::Game::GameContext>(); }
    static Korvath::Model::SceneData& run() { return *profile().GetSceneData(); }
    static Korvath::GUI::Scene::SceneMenu& screens() { return *the<Korvath::GUI::AppMenu>().sceneMenu(); }
    static AdventureLevelUpController& levels() { return the<AdventureLevelUpController>(); }

    void enterStage() {
        Korvath::Settings::GameSettings::ServerPingEnabled = false;
        // Either sign will do: a run that still owes a choice may open with the roulette in front.
        ASSERT_TRUE(until(
            [&] { return stage().playerHero && (shown(ROULETTE) || probe->visible("Screens/Fight/Hud/Pause")); }));
    }
    void goOn(End end) {
        const std::filesystem::path left = data.string() + "-left";  // on the disk, when nobody could write any more
        // Shutting down may still write to the directory. A kill is imitated by copying it
        // beforehand and putting that copy in its place afterwards, so that only what was already
        // on the disk counts.
        if (end == Killed) std::filesystem::copy(data, left, std::filesystem::copy_options::recursive);
        probe.reset();
        if (end == Killed) {
            // The old directory has to go first, since a rename doesn't replace one that has files
            // in it.
            std::filesystem::remove_all(data);
            std::filesystem::rename(left, data);
        }
        start();
        tap("Dialogs/MessageBox/Panel/Buttons/Ok");
        enterStage();
    }
    void beginAnother() {
        profile().SetExperience(1);  // who has played before begins without a tutorial
        screens().QuitToMainMenu();
        tap("Menu/Tabs/Map/Content/Play", 0);
        // Without a save point there would be nothing to go on with after a restart, so the helper
        // waits for the first one.
        ASSERT_TRUE(until([] { return !the<Korvath::Services::SavePointService>().IsEmpty(); }));
    }
    void win() {
        stage().gameMaster->ChangeStatus(GameStatus::Win);
        ASSERT_TRUE(the<Korvath::Services::SavePointService>().GetSavePoint());
    }
    void choose() {
        const size_t before = run().abilities.size();
        ASSERT_TRUE(until([&] {
            // Tapped again and again, as the cells may not react while the strip moves. The
            // growing list of abilities tells that a choice was accepted.
            for (char cell = '1'; cell <= '9'; ++cell) probe->tap(ROULETTE + std::string("/Panel/Strip/Cells/") + cell);
            return run().abilities.size() > before;
        }));
    }
    // How often the player may choose.
    int choices() {
        int count = 0;
        // The second passes before each look at the screen, so that a roulette about to open is
        // seen and one that is closing isn't counted.
        for (; probe->run(1), shown(ROULETTE); ++count) choose();
        return count;
    }
};

TEST_F(ClosedRuns, KeepWhatWasGainedBeforeAWindowOpened) {
    const std::pair<const char*, std::function<void()>> WINDOWS[] = {
        {"the pause menu", [&] { screens().Pause(); }},
        {"the trainer's", [&] { screens().trainerEventPopup->Show(AbilityType::Heal, {}); }},
        {"the wheel", [&] { screens().fortuneWheelPopup->Show({}); }},
        {"the choice of an ability", [&] { levels().GiveAbilities(1); }},
    };
    win();
    float coins = run().coins;
    for (const auto& [name, open] : WINDOWS) {
        for (const End end : {Closed, Killed}) {
            // Set directly and raised by 5 each time, so that a value left over from an earlier
            // round can't pass. Opening the window is what has to get it saved, even when the
            // program is killed.
            run().coins = coins += 5;
            open();
            probe->run(3);
            goOn(end);
            EXPECT_EQ(run().coins, coins) << name << NAMES[end];
            // Takes any choices still owed, so that the next round doesn't start behind a
            // roulette.
            choices();
        }
    }
}

TEST_F(ClosedRuns, KeepTheCoinsOfAWonRoomThatStillLieThere) {
    win();
    for (const bool revived : {false, true}) {
        SCOPED_TRACE(revived ? "after a revival there" : "after the victory");
        if (revived) {
            // The revival needs a life to spend. It must lead back to the won state, not to a new
            // fight in the same room.
            profile().AddBonus(Korvath::Common::BonusType::LIFE, 1);
            stage().gameMaster->ChangeStatus(GameStatus::Lose);
            tap("Screens/Revive/Panel/Buttons/Revive");
            ASSERT_TRUE(until([] { return stage().gameMaster->status() == GameStatus::Win; }));
        }
        const float experience = run().experience;
        const int32_t level = levels().CurrentLvl();
        stage().maker->pickupMaker()->CreateCoins({}, 60, 10);
        // Short enough for the coins to be still on the floor when the program closes.
        probe->run(0.2f);
        goOn(Closed);
        EXPECT_EQ(run().experience, experience + 60);
        EXPECT_GT(levels().CurrentLvl(), level);
        // The coins are paid on the way out or in, and the levels they bring must each give a
        // choice after the restart.
        EXPECT_EQ(choices(), levels().CurrentLvl() - level);
        goOn(Closed);
        EXPECT_EQ(run().experience, experience + 60) << "they count once";
        EXPECT_EQ(choices(), 0);
    }
}

TEST_F(ClosedRuns, OweTheChoicesThatWereNotMade) {
    EXPECT_EQ(run().choicesOwed, 0) << "a tutorial has none";
    beginAnother();
    ASSERT_FALSE(shown(ROULETTE)) << "it opens a moment later";
    // Restarting four times before choosing must neither lose the one choice nor add another.
    for (const End end : {Killed, Closed, Killed, Closed}) goOn(end);
    EXPECT_EQ(choices(), 1);
    goOn(Killed);
    EXPECT_EQ(choices(), 0);

    for (const bool inFight : {false, true}) {
        for (const End end : {Closed, Killed}) {
            SCOPED_TRACE(std::string(inFight ? "in a fight" : "in a won room") + NAMES[end]);
            if (inFight) the<Korvath::Services::SavePointService>().OnStageFinished(false);
            const size_t abilities = run().abilities.size();
            // Three are owed. One is taken before each of the first two restarts, which leaves one
            // for choices() to find; the last restart then has to show three new abilities and
            // nothing owed.
            levels().GiveAbilities(3);
            choose();
            goOn(end);
            EXPECT_EQ(run().abilities.size(), abilities + 1);
            choose();
            goOn(end);
            EXPECT_EQ(choices(), 1);
            goOn(end);
            EXPECT_EQ(run().abilities.size(), abilities + 3);
            EXPECT_EQ(choices(), 0);
        }
    }
}

TEST_F(ClosedRuns, OweNoFirstChoiceToWhoClosedItWithoutOne) {
    beginAnother();
    ASSERT_TRUE(until([&] { return shown(ROULETTE); }));
    EXPECT_TRUE(levels().IsChoiceDue());
    // Closing the window without choosing gives up the claim, so it must not come back.
    screens().newAbilityWindow->Hide(true);
    EXPECT_FALSE(levels().IsChoiceDue());
    EXPECT_EQ(choices(), 0);
}

// It is there while he thinks about a second turn.
TEST_F(ClosedRuns, KeepTheAbilityThatTheWheelGave) {
    using namespace Korvath::Services;
    screens().fortuneWheelPopup->Show({});
    const auto sectors = the<FortuneWheelRewardService>().GetWheelRewards(FortuneWheelType::BOSS);
    // Picks the ability sector itself, as a real turn could land on any reward.
    const auto ability = std::ranges::find_if(
        sectors, [](const auto& sector) { return sector->rewardType == FortuneWheelReward::Ability; });
    ASSERT_NE(ability, sectors.end());
    the<FortuneWheelRewardService>().ProduceReward(**ability);
    // A copy, because the run it comes from is gone after the restart. That it isn't empty is
    // checked at the end, or two empty lists would pass as equal.
    const auto abilities = run().abilities;
    goOn(Killed);
    EXPECT_EQ(run().abilities, abilities);
    EXPECT_FALSE(abilities.empty());
}

TEST_F(ClosedRuns, AreNotThrownAwayByWhoClicksThroughTheStart) {
    constexpr const char* CANCEL = "Dialogs/MessageBox/Panel/Buttons/Cancel";
    // Unlike goOn, this leaves the question about the old run unanswered.
    const auto startAnew = [&] {
        probe.reset();
        start();
    };
    startAnew();
    ASSERT_TRUE(until([&] { return probe->visible(CANCEL); }));
    EXPECT_FALSE(shown("Dialogs/MessageBox/Panel/Exit")) << "it would end the run, too";
    probe->run(1);
    // The spot is measured once while the question is open, so that later clicks can fall there
    // before the button appears.
    const auto place = Runtime::Touch::reach(*probe->object(CANCEL)).value();

    // The first click that reaches the game falls on the question while that opens.
    startAnew();
    probe->step();
    ASSERT_TRUE(until([&] { return shown("Dialogs/MessageBox"); }));
    for (int click = 0; click < 3; ++click) tapAt(place, 0.7f);
    EXPECT_FALSE(the<Korvath::Services::SavePointService>().IsEmpty());

    startAnew();
    float seen = 0;
    // Keeps clicking until the button has been visible for three rounds: 0.7, 1.4, then 2.1, which
    // is more than 2. A steady stream of clicks must not count as an answer.
    ASSERT_TRUE(until([&] {
        tapAt(place, 0.7f);
        return probe->visible(CANCEL) && (seen += 0.7f) > 2;
    }));
    EXPECT_FALSE(the<Korvath::Services::SavePointService>().IsEmpty());
    // This short rest is what sets the next click apart from the stream, and that one has to
    // discard the run.
    probe->run(0.4f);
    tapAt(place, 1);
    EXPECT_TRUE(the<Korvath::Services::SavePointService>().IsEmpty()) << "whoever means it isn't kept waiting";
}

}  // namespace
