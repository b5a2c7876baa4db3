/*
 * Plays a stage and works the pause menu as a player does, with taps, the back key, the stick and
 * by sending the app to the background. The outcome is read from visible widgets, the game time
 * and its scale, where 0 means a held stage and 1 a running one. pause() has to come before
 * askToLeave(), and a box must be open before answer(). The helpers run frames after their tap so
 * that animations end before the next look; several tests run fewer on purpose, to act while a
 * window still closes.
 */
#include "StageTest.h"
#include "features/dao/ChapterRunDao.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/PickupMaker.h"
#include "game/run/SceneLoader.h"
#include "gui/battle/SceneMenu.h"
#include "gui/menu/MainMenu.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/SceneList.h"
#include "runtime/system/Input.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Canvas.h"
#include "scene/makers/SceneObjectMaker.h"
#include "windows/AppMenu.h"
#include "windows/MessageBox.h"
#include "windows/MessageBoxBehaviour.h"

namespace {

using Korvath::GUI::Popup::MessageBox;

// Checks for an open menu look at this panel, those for a closed one at its parent
// "Screens/Pause", which is still shown while the menu closes.
constexpr const char* MENU = "Screens/Pause/Panel";

struct PauseMenus : StageTest {
    // A failed ASSERT leaves this helper but not the test that called it, so later lines of the
    // test still run.
    void pause() {
        ASSERT_TRUE(probe->tap("Screens/Fight/Hud/Pause"));
        probe->run(0.5f);
        ASSERT_TRUE(probe->visible(MENU));
    }
    void askToLeave() {
        ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Buttons/Home"));
        probe->run(0.5f);
        EXPECT_EQ(text("Dialogs/MessageBox/Panel/Message/Text"), say("{BattleLeaveWarning}"));
    }
    // Waits a whole second, because the box has to close and the next waiting message may have to
    // open before the caller looks.
    void answer(const std::string& button) {
        ASSERT_TRUE(probe->tap("Dialogs/MessageBox/Panel/Buttons/" + button));
        probe->run(1);
    }
    // Asks for the Ok button as well, so that words left in a hidden box don't count as told.
    bool isTold(const std::string& message) const {
        return probe->visible("Dialogs/MessageBox/Panel/Buttons/Ok") &&
               text("Dialogs/MessageBox/Panel/Message/Text") == message;
    }
};

TEST_F(PauseMenus, HoldTheStageStill) {
    pause();
    const float time = Runtime::Time::gameTime();
    probe->run(1);
    // Compared exactly, without tolerance: a held clock adds nothing at all.
    EXPECT_EQ(Runtime::Time::gameTime(), time);
    ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Buttons/Resume"));
    probe->run(1);
    EXPECT_FALSE(shown("Screens/Pause"));
    EXPECT_GT(Runtime::Time::gameTime(), time);
}

// Without a graphics card each new picture costs much, and this one may stay for hours.
TEST_F(PauseMenus, ShowTheSamePictureAllTheTime) {
    // Takes the scene and the painted widgets apart from each other, so that a failure tells which
    // of the two still moves.
    const auto look = [] {
        Runtime::SceneList room;
        room.gather();
        return std::pair(room, Runtime::paintCanvases());
    };
    context.maker->pickupMaker()->CreateCoins({0, 0, -2}, 5, 5);
    const auto& isOffline = *probe->object("Dialogs/NetworkIndicator/Red")->get<Runtime::Image>();
    // The red sign has to be lit before the first look. If it came on between the two looks, the
    // pictures would differ for that reason alone.
    ASSERT_TRUE(until([&] { return isOffline.enabled(); }));
    // Gives the coins time to come to rest before the stage is held.
    probe->run(2);
    pause();
    const auto [room, widgets] = look();
    probe->run(0.3f);
    const auto [roomLater, widgetsLater] = look();
    EXPECT_TRUE(roomLater.shows(room)) << "coins lie on the floor";
    EXPECT_TRUE(widgetsLater == widgets) << "a sign tells of the lost connection";
}

TEST_F(PauseMenus, OpenAndCloseWithTheBackKeyAndInTheBackground) {
    probe->back();
    probe->run(0.5f);
    EXPECT_TRUE(probe->visible(MENU));
    probe->back();
    probe->run(0.5f);
    EXPECT_FALSE(shown("Screens/Pause"));
    // Goes to the background and returns with no frame between; the menu must open all the same.
    probe->pauseApp(true);
    probe->pauseApp(false);
    probe->run(0.5f);
    EXPECT_TRUE(probe->visible(MENU));
}

TEST_F(PauseMenus, OpenAsSoonAsARunWouldGoOnWithoutItsPlayer) {
    // Both rows bring the game to a moment when the menu can't simply open: it is closing already,
    // or there is no stage yet. The second row starts from the running stage that the first one
    // leaves.
    const struct {
        const char* leaves;
        std::function<void()> before;
    } ROWS[] = {{"while the last menu closes",
                 [&] {
                     pause();
                     ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Buttons/Resume"));
                     // Shorter than the closing takes, so the app is left in the midst of it.
                     probe->run(0.1f);
                 }},
                {"while a run loads", [&] {
                     the<Korvath::GUI::AppMenu>().sceneMenu()->QuitToMainMenu();
                     // The tap is tried again until it hits, since the button can't be reached
                     // before the main menu has come up.
                     ASSERT_TRUE(probe->runUntil([&] { return probe->tap("Menu/Tabs/Map/Content/Play"); }));
                     ASSERT_TRUE(until([&] { return the<Korvath::Scene::SceneLoader>().IsLoading(); }));
                 }}};
    for (const auto& [leaves, before] : ROWS) {
        SCOPED_TRACE(leaves);
        before();
        probe->pauseApp(true);
        // Loading goes on in the background. The hero is awaited too, because the stage can't be
        // judged before he stands in it.
        ASSERT_TRUE(until([&] { return !the<Korvath::Scene::SceneLoader>().IsLoading() && context.playerHero; }));
        probe->run(1);
        const float time = Runtime::Time::gameTime();
        probe->run(5);
        EXPECT_EQ(Runtime::Time::gameTime(), time);
        probe->pauseApp(false);
        probe->run(1);
        EXPECT_TRUE(probe->visible(MENU)) << "it is his to close";
        ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Buttons/Resume"));
        probe->run(1);
        // Also what the next row needs, as it starts from a stage that runs.
        EXPECT_EQ(Runtime::Time::scale(), 1);
    }
}

// Another program may keep it, or he went home meanwhile.
TEST_F(PauseMenus, StayClosedForWhoPlaysWithoutTheFocus) {
    // No pauseApp(false) follows in this test, so the focus stays away to its end.
    probe->pauseApp(true);
    probe->run(1);
    ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Buttons/Resume"));
    // Long enough for the menu to come back if the missing focus alone opened it.
    probe->run(2);
    EXPECT_FALSE(shown("Screens/Pause"));
    EXPECT_EQ(Runtime::Time::scale(), 1);
    probe->pauseApp(true);
    // Looked at without running a frame: leaving once more opens the menu at once, though the
    // focus had not returned in between.
    EXPECT_TRUE(shown("Screens/Pause")) << "he left again";
    the<Korvath::GUI::AppMenu>().sceneMenu()->QuitToMainMenu();
    play();
    enterStage();
    probe->run(2);
    EXPECT_FALSE(shown("Screens/Pause"));
}

TEST_F(PauseMenus, GiveWayToAChoiceThatHoldsTheStageStill) {
    auto& levels = the<Korvath::Game::Player::AdventureLevelUpController>();
    // Taps the nine cells in turn, as it isn't known here which of them are in view. A scale of 1
    // tells that the choice is made and has let go of time.
    const auto choose = [&] {
        ASSERT_TRUE(probe->runUntil([&] {
            for (int cell = 1; cell <= 9; ++cell)
                probe->tap("Screens/Roulette/Panel/Strip/Cells/" + std::to_string(cell));
            return Runtime::Time::scale() == 1;
        }));
    };
    pause();
    // Two choices fall due while the menu is open. The first takes its place; after it the back
    // key opens the menu again, and the second choice takes its place once more.
    levels.GiveAbilities(2);
    for (int left = 2; left > 0; --left) {
        probe->run(0.5f);
        EXPECT_FALSE(shown("Screens/Pause"));
        EXPECT_TRUE(shown("Screens/Roulette"));
        EXPECT_EQ(Runtime::Time::scale(), 0);
        choose();
        probe->back();  // while the choice closes
        probe->run(0.1f);
        EXPECT_TRUE(shown("Screens/Pause"));
    }
    probe->run(1);
    // The choice has closed by now and must not have set time going, since the menu holds it.
    EXPECT_EQ(Runtime::Time::scale(), 0);
    probe->back();
    probe->run(1);
    EXPECT_EQ(Runtime::Time::scale(), 1);
}

// In a hurry he pushes the stick while the menu still closes. A thumb is never quite still.
TEST_F(PauseMenus, LeaveTheStickToWhoeverReachesForIt) {
    using namespace Runtime::Input;
    // The way is the sign of the movement expected along z. From 500 to 560 the thumb goes up,
    // which gives 1; from 600 to 500 it goes down, which gives -1.
    const struct {
        const char* thumb;
        Runtime::Vector2 down, pushed;
        float way;  // along z
    } ROWS[] = {{"rests where it was pushed", {540, 500}, {540, 560}, 1},
                {"has left the stick's half", {540, 900}, {540, 1100}, 1},
                {"came back", {540, 600}, {540, 500}, -1}};
    for (const auto& [thumb, down, pushed, way] : ROWS) {
        SCOPED_TRACE(thumb);
        pause();
        ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Buttons/Resume"));
        probe->run(0.1f);
        const float before = context.playerObject->position().z;
        Feed::pointerDown(0, down);
        // A frame of its own for the touch, so that the push arrives as a later movement of the
        // same finger.
        probe->step();
        Feed::pointerMove(0, pushed);
        probe->run(0.1f);
        // Makes sure that the push really came while the menu was still closing.
        ASSERT_TRUE(shown("Screens/Pause"));
        ASSERT_TRUE(until([&] { return !shown("Screens/Pause"); }));
        // Two pixels back towards the start, 560 to 558 or 500 to 502: a small tremble that must
        // not turn the hero round.
        Feed::pointerMove(0, pushed - Runtime::Vector2{0, 2 * way});
        probe->run(0.5f);
        // Multiplied by the way, both directions can be compared alike: a walk of -1.5 with a way
        // of -1 counts as 1.5.
        EXPECT_GT((context.playerObject->position().z - before) * way, 1);
        // The stick's centre is where the thumb came down, not where it was when the menu had
        // gone.
        EXPECT_EQ(probe->object("Screens/Fight/Stick/Base")->position(), (Runtime::Vector3{down.x, down.y, 0}));
        Feed::pointerUp(0, pushed);
        probe->run(0.1f);
        const float after = context.playerObject->position().z;
        probe->run(0.5f);
        EXPECT_NEAR(context.playerObject->position().z, after, 0.1f) << "he stands when it is let go";
    }
}

// It waits in the menu, and so does its claim to the back key.
TEST_F(PauseMenus, OpenThoughTheMenuHasANotice) {
    menu().subsInformer->ShowQueued({.title = "Notice", .msg = "of the server"});
    probe->run(1);
    // This back key has to open the pause menu although a notice is queued. The one in the main
    // menu then closes the notice.
    probe->back();
    probe->run(0.5f);
    ASSERT_TRUE(probe->visible(MENU));
    the<Korvath::GUI::AppMenu>().sceneMenu()->QuitToMainMenu();
    ASSERT_TRUE(until([&] { return shown("Menu/Notice"); }));
    probe->run(0.5f);
    probe->back();
    probe->run(1);
    EXPECT_FALSE(shown("Menu/Notice"));
}

// Somebody else signs in while it is open.
TEST_F(PauseMenus, AreGoneWithTheirRun) {
    pause();
    askToLeave();
    // Waits behind the question about leaving. Both are dropped with the run, and dropping must
    // not call the callback as if somebody had answered.
    the<MessageBox>().ShowOkCancel("Question", "during the run", [](bool) { FAIL() << "nobody has answered"; });
    the<Korvath::GUI::AppMenu>().sceneMenu()->QuitToMainMenu();
    play();
    enterStage();
    EXPECT_FALSE(shown("Screens/Pause"));
    EXPECT_EQ(Runtime::Time::scale(), 1);
}

TEST_F(PauseMenus, TellWhatAnAbilityDoesAndFrameNone) {
    const std::string cell = "Screens/Pause/Panel/Abilities/Cells/Ability";
    run().abilities = {Korvath::Model::Abilities::AbilityType::Pierce};
    pause();
    // Twice, because the cell must answer again after its text has been closed.
    for (const char* time : {"first", "second"}) {
        ASSERT_TRUE(probe->tap(cell)) << time;
        probe->run(0.5f);
        EXPECT_EQ(text("Dialogs/MessageBox/Panel/Message/Text"), text(cell + "/Description")) << time;
        EXPECT_FALSE(shown(cell + "/Chosen")) << time;
        // Closes the box on top and leaves the pause menu open, which the second round needs.
        probe->back();
        probe->run(1);
    }
}

TEST_F(PauseMenus, RememberTheSound) {
    pause();
    ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Sound/Switch"));
    EXPECT_EQ(Runtime::Preferences::text("SoundSettings"), "off");
    EXPECT_FALSE(probe->object("Application/Sounds")->activeSelf());
    const Runtime::Box2 word = Runtime::rectangle(*probe->object("Screens/Pause/Panel/Sound/Caption")).pixels();
    // A tap on the word beside the switch, 20 pixels from its left edge and at half its height,
    // has to work like the switch.
    tapAt({word.x + 20, word.y + word.height / 2}, 0.1f);
    EXPECT_EQ(Runtime::Preferences::text("SoundSettings"), "on");
    EXPECT_TRUE(probe->object("Application/Sounds")->activeSelf());
}

// What others have to tell comes in between.
TEST_F(PauseMenus, AskWhoeverElseHasSomethingToTell) {
    auto& box = the<MessageBox>();
    pause();
    askToLeave();
    box.Show("Notice", "one");
    box.Show("Notice", "two");
    // Cancel closes the question but not the queue: both notices follow in the order in which they
    // were shown.
    answer("Cancel");
    for (const char* notice : {"one", "two"}) {
        EXPECT_TRUE(isTold(notice));
        answer("Ok");
    }
    askToLeave();
    box.Show("Notice", "three");
    answer("Ok");
    // This Ok leaves the run, so the notice may need longer than the second that answer() waits.
    ASSERT_TRUE(until([&] { return isTold("three"); }));
    probe->run(1);
    answer("Ok");
    EXPECT_TRUE(probe->visible("Menu/Tabs/Map/Content/Play"));
}

// It came to wait while time went on.
TEST_F(PauseMenus, AskBehindANoticeThatWaits) {
    auto& box = the<MessageBox>();
    box.Show("Notice", "one");
    box.Show("Notice", "two");
    probe->run(0.4f);
    ASSERT_TRUE(probe->tap("Dialogs/MessageBox/Panel/Buttons/Ok"));
    // Stops at the first frame without a box, so that the pause comes before the second notice can
    // open.
    ASSERT_TRUE(probe->runUntil([&] { return !shown("Dialogs/MessageBox"); }));
    pause();
    EXPECT_FALSE(shown("Dialogs/MessageBox"));
    // Taps the button itself, since askToLeave() expects the warning at once and here the waiting
    // notice goes first.
    ASSERT_TRUE(probe->tap("Screens/Pause/Panel/Buttons/Home"));
    probe->run(0.5f);
    EXPECT_TRUE(isTold("two"));
    answer("Ok");
    EXPECT_TRUE(isTold(say("{BattleLeaveWarning}")));
    answer("Ok");
    EXPECT_TRUE(until([&] { return probe->visible("Menu/Tabs/Map/Content/Play"); }));
}

TEST_F(PauseMenus, AskBeforeTheRunIsLeft) {
    run().coins = 77;
    // Taken before leaving: the 77 coins of the abandoned run must not reach the profile.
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
    // The abandoned run may not leave a row beside that of the new one.
    EXPECT_EQ(the<Korvath::Dao::ChapterRunDao>().RowCount(), 1);
    EXPECT_EQ(Runtime::Time::scale(), 1);
}

}  // namespace
