/*
 * Puts offers before the hero between two fights and taps at them while they open, stand and
 * close. A case shows a window through the scene menu, lets the probe pass some time and taps.
 * What the angel or the trainer gives comes through the callback of take() into the list taken, so
 * an empty list means that a tap decided nothing. The lengths of the waits matter, because the
 * same tap counts or doesn't depending on how long the window has been open.
 */
#include "StageTest.h"
#include "data/Enums.h"
#include "features/run/Boosters.h"
#include "gui/battle/AngelEventPopup.h"
#include "gui/battle/GameOverMenu.h"
#include "gui/battle/PauseMenu.h"
#include "gui/battle/SceneMenu.h"
#include "gui/battle/TrainerEventPopup.h"
#include "gui/battle/VictoryMenu.h"
#include "runtime/base/Time.h"
#include "runtime/system/Input.h"
#include "runtime/widgets/Pointer.h"
#include "scene/makers/SceneObjectMaker.h"
#include "windows/AppMenu.h"
#include "windows/WindowTweenHelper.h"

namespace {

using Korvath::Model::Abilities::AbilityType;
namespace WindowTweenHelper = Korvath::GUI::Utils::WindowTweenHelper;

// The angel and the trainer, whom the hero meets between two fights.
struct OffersOnTheWay : StageTest {
    static inline const std::string ANGEL = "Screens/Angel/Panel/", TRAINER = "Screens/Trainer/Panel/";
    static inline const std::string BUY = TRAINER + "Buttons/Buy", WATCH = TRAINER + "Buttons/Watch";

    static Korvath::GUI::Scene::SceneMenu& screens() { return *the<Korvath::GUI::AppMenu>().sceneMenu(); }
    // The callback holds the fixture, so it may only be called while the test lives. It appends,
    // so an ability given twice shows up as two entries.
    auto take() {
        return [this](AbilityType ability) { taken.push_back(ability); };
    }
    void meetTrainer() {
        screens().trainerEventPopup->Show(AbilityType::Heal, take());
        probe->run(1);
    }

    std::vector<AbilityType> taken;
};

TEST_F(OffersOnTheWay, TheAngelGivesOneThing) {
    context.playerHero->hp.ChangeTo(123, true);
    screens().angelEventPopup->Show({AbilityType::Heal}, take());
    EXPECT_EQ(text(ANGEL + "Note"), say("{AngelNote|123|500}"));
    EXPECT_FALSE(shown(ANGEL + "Second")) << "he has only one to offer";
    EXPECT_FALSE(probe->tap(ANGEL + "First")) << "he is still coming";
    EXPECT_EQ(Runtime::Time::scale(), 0);
    probe->run(1);
    ASSERT_TRUE(probe->tap(ANGEL + "First"));
    // This tap may hit or miss, so its result isn't asked for. What counts is that the list still
    // has one entry.
    probe->tap(ANGEL + "First");
    probe->run(1);
    EXPECT_EQ(taken, std::vector{AbilityType::Heal});
    EXPECT_FALSE(shown("Screens/Angel"));
    EXPECT_EQ(Runtime::Time::scale(), 1);
}

// However long he has held the stick, and also if he reached for it while another window still closed.
TEST_F(OffersOnTheWay, WhoLetsTheStickGoAndSteersOnTakesNoGift) {
    const Runtime::Vector2 down{540, 900}, up{640, 900};
    for (const bool behindAnother : {false, true}) {
        if (behindAnother) {
            meetTrainer();
            screens().trainerEventPopup->Hide();
            probe->run(0.1f);
        }
        Runtime::Input::Feed::pointerDown(0, down);
        probe->run(1);
        Runtime::Input::Feed::pointerMove(0, up);
        screens().angelEventPopup->Show({AbilityType::Heal, AbilityType::MaxHealthBoost}, take());
        // The finger was down before the window came, so its release half a second later must not
        // count, nor the tap right after it. Only the next tap at the same spot takes a gift.
        probe->run(0.5f);
        Runtime::Input::Feed::pointerUp(0, up);
        probe->run(0.1f);
        tapAt(up, 1);
        EXPECT_TRUE(taken.empty()) << behindAnother;
        tapAt(up, 1);
        EXPECT_EQ(std::exchange(taken, {}).size(), 1u) << "now he has seen it";
    }
}

// With the mouse he drags and clicks several times a second. The pause menu opens when he wants it.
TEST_F(OffersOnTheWay, WhoFightsOnDecidesNothingUnseen) {
    auto& menus = screens();
    const struct {
        Korvath::GUI::Common::ITweenableWindow& window;
        std::function<void()> show;
        std::string takesTaps;
        // True for a window whose button must be there already after 0.35 seconds. The others may
        // not show theirs then, but must by 0.45.
        bool atOnce = false;
    } windows[] = {
        {*menus.angelEventPopup, [&] { menus.angelEventPopup->Show({AbilityType::Heal}, {}); }, ANGEL + "First"},
        {*menus.trainerEventPopup, [&] { menus.trainerEventPopup->Show(AbilityType::Heal, {}); }, BUY},
        {*menus.gameOverMenu, [&] { menus.gameOverMenu->Show({}, {}, {}); }, "Screens/Revive/Panel/Buttons/Revive"},
        {*menus.victoryMenu, [&] { menus.victoryMenu->Show({}); }, "Screens/Results/Popup"},
        {*menus.pauseMenu, [&] { menus.pauseMenu->Show(); }, "Screens/Pause/Panel/Buttons/Home", true}};
    for (const auto& [window, show, takesTaps, atOnce] : windows) {
        SCOPED_TRACE(takesTaps);
        show();
        probe->run(0.35f);
        EXPECT_EQ(probe->visible(takesTaps), atOnce);
        probe->run(0.1f);
        EXPECT_TRUE(probe->visible(takesTaps));
        WindowTweenHelper::Drop(window);
    }
}

// Hide comes at 0.3 seconds, before the gift can be seen. The tap 0.2 seconds later must miss, and
// after another 0.25 the window is gone. The second round opens a window that was cut short
// before.
TEST_F(OffersOnTheWay, AWindowThatClosesBeforeItWasSeenTakesNothing) {
    for (int times = 0; times < 2; ++times) {
        screens().angelEventPopup->Show({AbilityType::Heal}, take());
        probe->run(0.3f);
        screens().angelEventPopup->Hide();
        probe->run(0.2f);
        EXPECT_FALSE(probe->tap(ANGEL + "First"));
        probe->run(0.25f);
        EXPECT_FALSE(shown("Screens/Angel"));
    }
    EXPECT_TRUE(taken.empty());
}

// In one moment he reaches somebody and lets go of the pause button. His offer would wait for the next run.
TEST_F(OffersOnTheWay, NobodyIsMetInARunThatIsOver) {
    for (const std::string name : {"Angel", "Trainer", "FortuneWheel"}) {
        SCOPED_TRACE(name);
        const auto& character = context.maker->CreateNeutralNoPool("Prefabs/Creatures/Npc/" + name, {0, 0, -2});
        probe->run(0.1f);
        const auto button = Runtime::Touch::reach(*probe->object("Screens/Fight/Hud/Pause")).value();
        Runtime::Input::Feed::pointerDown(0, button);
        probe->step();
        // The hero is moved and the button let go without a step between them, so the meeting and
        // the pause fall into the same frame.
        context.playerObject->setPosition(character.position());
        Runtime::Input::Feed::pointerUp(0, button);
        probe->run(0.5f);
        EXPECT_FALSE(shown("Screens/" + name));
        tap("Screens/Pause/Panel/Buttons/Home");
        tap("Dialogs/MessageBox/Panel/Buttons/Ok");
        play();
        enterStage();
        // This waits for something that must not come: an offer left from the run before would
        // open now, in the new one.
        EXPECT_FALSE(probe->runUntil([&] { return shown("Screens/" + name); }, 1));
    }
}

// The list isn't emptied between the three meetings. The first adds one ability by the video, the
// second is hidden with nothing taken, and the third adds another, which makes two.
TEST_F(OffersOnTheWay, TheTrainerWantsCrystalsOrAVideo) {
    profile().SetCredits(0);
    meetTrainer();
    EXPECT_EQ(text(BUY + "/Label"), "30");
    probe->tap(TRAINER + "Offered");
    EXPECT_TRUE(taken.empty()) << "it isn't for nothing";
    ASSERT_TRUE(probe->tap(BUY));
    probe->run(0.5f);
    EXPECT_TRUE(taken.empty());
    ASSERT_TRUE(probe->tap(WATCH)) << "who can't pay can still watch";
    ASSERT_TRUE(until([&] { return !taken.empty(); }));
    probe->run(1);
    EXPECT_FALSE(shown("Screens/Trainer"));

    probe->setSdkAnswer("ads.rewarded", "none");
    meetTrainer();
    EXPECT_FALSE(shown(WATCH)) << "there is nothing to watch";
    EXPECT_TRUE(shown(BUY));
    screens().trainerEventPopup->Hide();
    probe->run(1);

    the<Korvath::Services::Boosters::BoosterService>().SetActiveBoosters({"DISABLE_ADS"});
    meetTrainer();
    EXPECT_FALSE(shown(BUY)) << "premium has it without either";
    // The same button now gives the ability at once, so the list is read without waiting and no
    // advertisement may be shown.
    ASSERT_TRUE(probe->tap(WATCH));
    EXPECT_EQ(taken.size(), 2u);
    EXPECT_FALSE(shown("Dialogs/Advertisement"));
}

}  // namespace
