/*
 * Tests what lies above the game: message boxes, toasts, the loading bar, the connection icon and
 * the spinner. ask() and notice() hand boxes to the one MessageBox, which shows them one after the
 * other, and their callbacks add letters to answers, so a single string tells who answered, how
 * and in which order. Much of it is a matter of time: a box takes taps only once it has opened,
 * and a waiting one comes only after the last has closed, so the tests run the probe for OPENED,
 * CLOSED and NEXT between their steps.
 */
#include <gtest/gtest.h>

#include "../common/PlayTest.h"
#include "data/UserProfile.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "network/NetworkMonitor.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Canvas2D.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/Rectangle.h"
#include "services/GameRegister.h"
#include "windows/LoadingPopup.h"
#include "windows/LoadingScreen.h"
#include "windows/MessageBox.h"
#include "windows/MessageBoxBehaviour.h"
#include "windows/PopupMessage.h"

using namespace Korvath::GUI;
using namespace Korvath::GUI::Popup;
using Korvath::GameRegister;

namespace {

// Built from left to right, so BOX has to come first.
const std::string BOX = "Dialogs/MessageBox", PANEL = BOX + "/Panel", BUTTONS = PANEL + "/Buttons";
// Seconds to wait, with something to spare. NEXT is above one second because the waiting line is
// looked at once a second.
constexpr float OPENED = 0.4f, CLOSED = 0.6f, NEXT = 1.1f;

struct Dialogs : PlayTest {
    // The base class is built before the members, and has to be, as they look up their services in
    // GameRegister.
    Dialogs() : PlayTest("boot", KORVATH_ASSETS) { probe->step(); }

    bool open() const { return shown(BOX); }
    std::string caption(const std::string& path) const {
        return probe->read(path + "/Label", "Runtime.Label.text").toText();
    }
    // Adds y or n to the answers. A box that closes without calling back adds nothing.
    void ask(const std::string& title, bool protectedFromOutside = false) {
        box.ShowOkCancel(
            title, "Sure?", [this](bool yes) { answers += yes ? 'y' : 'n'; }, "", "", protectedFromOutside);
    }
    void notice(const std::string& title) {
        box.Show(title, "So it is.", [this] { answers += 'o'; });
    }

    MessageBox& box = *GameRegister::Get<MessageBox>();
    std::string answers;
};

TEST_F(Dialogs, SoundAsTheyOpenAndCloseButNotWhenNothingMoves) {
    notice("News");
    probe->run(OPENED);
    box.Hide();
    // Neither this Hide during the closing nor the one after it may be heard.
    box.Hide();
    probe->run(CLOSED);
    box.Hide();
    std::string heard;
    const auto sounds = probe->record("sounds");
    for (const auto& sound : sounds.toList())  // others come from the fight behind
        if (sound.toText().starts_with("Window")) heard += sound.toText() + ' ';
    EXPECT_EQ(heard, "WindowOpen WindowClose ");
}

TEST_F(Dialogs, AnswerOnceHoweverOftenTheyAreTapped) {
    ask("Buy?");
    probe->run(0.1f);
    EXPECT_FALSE(probe->tap(BUTTONS + "/Ok")) << "it is still opening";
    probe->run(OPENED);
    EXPECT_EQ(caption(BUTTONS + "/Ok"), say("{ok}"));
    EXPECT_EQ(caption(BUTTONS + "/Cancel"), say("{cancel}"));
    EXPECT_TRUE(probe->tap(BUTTONS + "/Ok"));
    // The first tap settles it. Another tap and the back key during the closing must not add a
    // second letter.
    EXPECT_FALSE(probe->tap(BUTTONS + "/Ok"));
    probe->back();
    probe->run(CLOSED);
    EXPECT_FALSE(open());
    EXPECT_EQ(answers, "y");
}

TEST_F(Dialogs, WaitInLine) {
    notice("First");
    ask("Second");
    probe->run(OPENED);
    EXPECT_EQ(text(PANEL + "/Title/Text"), "First");
    EXPECT_FALSE(probe->visible(BUTTONS + "/Cancel"));
    probe->tap(BUTTONS + "/Ok");
    // Comes while First is closing and Second still waits, and must not slip in before Second.
    notice("Third");
    probe->run(CLOSED + NEXT);
    EXPECT_EQ(text(PANEL + "/Title/Text"), "Second");
    probe->run(OPENED);
    probe->tap(BUTTONS + "/Cancel");
    probe->run(CLOSED + NEXT);
    EXPECT_EQ(text(PANEL + "/Title/Text"), "Third");
    // The o is from First and the n from Second. Third is still open and has said nothing.
    EXPECT_EQ(answers, "on");
}

// The line is looked at once a second from the first box on. So there is a moment between two.
TEST_F(Dialogs, GiveThePlayerAMomentBetweenTwo) {
    notice("First");
    ask("Second");
    probe->run(OPENED);
    probe->tap(BUTTONS + "/Ok");
    // With OPENED this makes 0.9 seconds since First came, so the line hasn't been looked at
    // again. The 0.2 that follow lead past the full second, and Second opens.
    probe->run(0.5f);
    EXPECT_FALSE(open());
    probe->run(0.2f);
    EXPECT_TRUE(open());
    probe->run(OPENED);
    probe->tap(BUTTONS + "/Cancel");
    probe->run(CLOSED);
    // With the line empty a box opens at once and doesn't wait for the next look.
    notice("Third");
    EXPECT_TRUE(open()) << "nobody else waits";
}

TEST_F(Dialogs, LeaveTheNextQuestionToWhoClicksOn) {
    for (const char* title : {"First", "Second"}) ask(title);
    probe->run(OPENED);
    // Taken once, as a point on the screen, so that later clicks hit the same place whichever box
    // is there.
    const auto place = Runtime::Touch::reach(*probe->object(BUTTONS + "/Cancel")).value();
    // Nine clicks 0.4 seconds apart last 3.6 seconds, long enough for Second to open under them.
    // The first click answers First; the others must not answer Second for a player who merely
    // goes on clicking.
    for (int click = 0; click < 9; ++click) tapAt(place, 0.4f);
    EXPECT_TRUE(open());
    EXPECT_EQ(answers, "n");
    // After this pause a click is meant for the box that is there, and it counts.
    probe->run(0.7f);
    tapAt(place, CLOSED);
    EXPECT_EQ(answers, "nn");
}

TEST_F(Dialogs, CloseByTheBackKeyWithoutAYes) {
    for (const bool asks : {true, false}) {
        // A question takes the back key for a no, while a notice closes without calling back. So
        // the answers end as a lone n and not as "no".
        asks ? ask("Question") : notice("Notice");
        probe->run(OPENED + NEXT);
        probe->back();
        probe->run(CLOSED);
        EXPECT_FALSE(open());
    }
    EXPECT_EQ(answers, "n");
    // The boxes use up the key, so it doesn't get through to the app.
    EXPECT_FALSE(probe->app().quitting());
}

TEST_F(Dialogs, StayOpenOnAnOutsideTapOnlyIfTheyAreMeantTo) {
    ask("Open to all");
    notice("Closed to taps outside");
    box.DisableCloseByBackground();  // for the one that waits
    probe->run(OPENED);
    EXPECT_TRUE(probe->tap(BOX + "/Dim"));
    EXPECT_FALSE(open());
    probe->run(NEXT + OPENED);
    EXPECT_TRUE(probe->tap(BOX + "/Dim"));
    EXPECT_TRUE(open());
    // Unlike the back key, a tap beside a question is not a no: its callback isn't called.
    EXPECT_EQ(answers, "");
}

TEST_F(Dialogs, WithoutButtonsCloseByAnyTap) {
    // With true in place of a callback the box has no buttons, and a collider in the panel takes
    // the tap.
    box.Show("Ricochet", "Jumps on.", true);
    probe->run(OPENED);
    EXPECT_FALSE(probe->visible(BUTTONS));
    EXPECT_TRUE(probe->tap(PANEL + "/CloseCollider"));
    probe->run(CLOSED);
    EXPECT_FALSE(open());
}

TEST_F(Dialogs, KeepTheirButtonsOnTheScreenUnderAnyText) {
    std::string text;
    for (int i = 0; i < 300; ++i) text += "Word after word ";
    // The message is 4800 characters of short words and then 500 letters without a gap at which a
    // line could break.
    box.Show(text, text + std::string(500, 'W'), {}, text);
    probe->run(OPENED);
    EXPECT_TRUE(probe->tap(BUTTONS + "/Ok"));
}

TEST_F(Dialogs, ShadeTheEdgeBelowWhichATextGoesOn) {
    // The strength of the shade: 1 while the text goes on below, 0 once its end is reached.
    const auto shade = [&] { return probe->object(PANEL + "/Message/More")->get<Runtime::Image>()->color().a; };
    std::string lines;
    for (int i = 1; i < 60; ++i) lines += "Line " + std::to_string(i) + "\n";
    box.Show("News", lines, {});
    probe->run(OPENED);
    EXPECT_EQ(shade(), 1);
    probe->drag(PANEL + "/Message", {0, 900});
    probe->drag(PANEL + "/Message", {0, 900});
    probe->run(1);
    EXPECT_EQ(shade(), 0);
}

TEST_F(Dialogs, TheBackKeyClosesTheBoxThatOpenedLastThenTheOneBehind) {
    // A second box from the same template, shown directly and not through the MessageBox service,
    // so that both stand open at once. Its answers are capital letters, to tell them from the
    // other's.
    Runtime::SceneObject& second =
        Runtime::copy(*Runtime::Resources::objectTemplate("Gui/MessageBox"), {.parent = probe->object("Dialogs")});
    ask("Behind");
    second.get<MessageBoxBehaviour>()->ShowQueued(
        {.title = "In front", .callbackBool = [this](bool yes) { answers += yes ? 'Y' : 'N'; }});
    probe->run(OPENED);
    // The first press reaches the box in front, the second the one behind.
    for (const char* expected : {"N", "Nn"}) {
        probe->back();
        probe->run(CLOSED);
        EXPECT_EQ(answers, expected);
    }
    EXPECT_FALSE(second.active() || open() || probe->app().quitting());
}

TEST_F(Dialogs, TheBackKeyAsksBeforeItQuits) {
    const auto& context = *GameRegister::Get<Korvath::Game::GameContext>();
    // The stage has to be up, with its hero, before it is shut down.
    ASSERT_TRUE(probe->runUntil([&] { return context.playerHero; }));
    context.levelRunner->Shutdown();  // in a stage the key pauses
    for (int i = 0; i < 2; ++i) {     // once more after the prompt is gone
        probe->back();
        // Long enough for the prompt to go, so the next press counts as a first one again. Further
        // down just one second lies between two presses, and the second of them quits.
        probe->run(2.2f);
        EXPECT_FALSE(probe->app().quitting());
    }
    probe->back();
    probe->run(1);
    probe->back();
    probe->step();
    EXPECT_TRUE(probe->app().quitting());
}

struct Toasts : Dialogs {
    Toasts() { profile().SetExperience(10); }  // or his first run begins, and ends them

    std::string newest() const {
        // The newest toast is the last child. The pool is among the children too, so a toast has
        // to be up when this is called.
        const auto toasts = probe->object("Dialogs/Toasts")->children();
        return toasts[toasts.size() - 1]->child("Plate")->child("Text")->get<Runtime::Text>()->text();
    }
    PopupMessage& messages = *GameRegister::Get<PopupMessage>();
};

TEST_F(Toasts, TheUrgentOvertakeTheOthers) {
    probe->step();
    for (const char* msg : {"a", "b", "c"}) messages.Show(msg, MessageColor::White, PopupPriority::Low);
    messages.Show("urgent", MessageColor::Red, PopupPriority::High);
    // The first is up at once, so the urgent one can overtake just b and c.
    std::string order = newest();
    for (int i = 0; i < 3; ++i) {
        // Enough for a toast of one line to let the next one up, but not for two of them.
        probe->run(0.8f);
        order += " " + newest();
    }
    EXPECT_EQ(order, "a urgent b c");
}

TEST_F(Toasts, HoldBackTheNextForEachOfTheirLines) {
    messages.Show("one\ntwo", MessageColor::White, PopupPriority::Low);
    messages.Show("next", MessageColor::White, PopupPriority::Low);
    // Two lines hold the next toast back for more than 1.4 seconds and let it come by 1.6, while
    // one line is done within 0.8.
    probe->run(1.4f);
    EXPECT_EQ(newest(), "one\ntwo");
    probe->run(0.2f);
    EXPECT_EQ(newest(), "next");
}

// Whoever would repeat one asks whether it is still read.
TEST_F(Toasts, TellNothingMoreOnceTheyMadeWay) {
    for (const char* msg : {"rises", "waits"}) messages.Show(msg);
    EXPECT_TRUE(messages.IsTelling("rises") && messages.IsTelling("waits"));
    // Takes away the toast that is up, but not those that wait.
    messages.Dismiss();
    EXPECT_FALSE(messages.IsTelling("rises"));
    EXPECT_TRUE(messages.IsTelling("waits"));
}

TEST_F(Toasts, GoBackToTheirPool) {
    messages.Show("rises", MessageColor::White, PopupPriority::Low);
    messages.ShowStaticTextAtBottom("stands", MessageColor::White, 2);
    const auto living = [&] { return probe->object("Dialogs/Toasts")->children().size(); };
    // Two toasts and the pool. After 2.1 seconds the static one, shown for 2, is gone; the rising
    // one takes longer.
    EXPECT_EQ(living(), 3u);
    probe->run(2.1f);
    EXPECT_EQ(living(), 2u);
    probe->run(4);
    EXPECT_EQ(living(), 1u) << "only the pool itself";
}

TEST_F(Dialogs, TheLoadingBarEndsAFewPercentShort) {
    auto& screen = *probe->object("Dialogs/LoadingScreen")->get<LoadingScreen>();
    screen.Show();
    const auto& bar = *probe->object("Dialogs/LoadingScreen/Track/Bar")->get<Runtime::Image>();
    // The bar shows the progress less 0.05, but nothing below 0: 0.03 gives 0 and 0.55 gives 0.5.
    // At the end it stops at 0.95, which is 758.1 of a full width of 798.
    for (const auto& [progress, fill] : {std::pair(0.03f, 0.0f), {0.55f, 0.5f}, {1.0f, 0.95f}}) {
        screen.Progress(progress);
        EXPECT_FLOAT_EQ(bar.fill(), fill);
        EXPECT_FLOAT_EQ(bar.rectangle().width(), fill * 798);
    }
}

TEST_F(Dialogs, AnIconTellsOfABadConnection) {
    auto& monitor = *GameRegister::Get<Korvath::Network::NetworkMonitor>();
    const std::string icon = "Dialogs/NetworkIndicator";
    // Names the colour that is lit; two at once would give "RedYellow" and match no case. On the
    // way it checks that the icon itself is on exactly when a colour is.
    const auto shown = [&] {
        std::string shown;
        for (const char* color : {"Red", "Yellow"})
            if (probe->object(icon + "/" + color)->get<Runtime::Image>()->enabled()) shown += color;
        EXPECT_EQ(probe->object(icon)->get<Runtime::Image>()->enabled(), !shown.empty());
        return shown;
    };
    // Quality 0.5 is still yellow and 0.49 is red. Without a connection it is red even at quality
    // 1. The last case checks that the icon goes out again after a red one.
    struct {
        bool connected;
        double quality;
        const char* icon;
    } const cases[] = {{true, 0.75, ""}, {true, 0.5, "Yellow"}, {true, 0.49, "Red"}, {false, 1, "Red"}, {true, 1, ""}};
    for (const auto& [connected, quality, expected] : cases) {
        monitor.ServerReachableEvent.raise(monitor,
                                           {connected, quality, Korvath::Network::ConnectionStateChange::Quality});
        EXPECT_EQ(shown(), expected) << connected << " " << quality;
    }
}

// Most answers come within a few frames, and the screen shouldn't flicker at each.
TEST_F(Dialogs, TheSpinnerKeepsTouchesAtOnceButIsSeenOnlyByWhoWaits) {
    // How strongly the wheel is really painted, found by its picture among the painted quads, or 0
    // if it isn't among them. Asking the object wouldn't do, as it is active and takes touches
    // before the wheel can be seen.
    const auto wheel = [this] {
        const auto* picture = probe->object("Dialogs/Spinner/Wheel")->get<Runtime::Image>()->picture();
        for (const Runtime::Quad2D& quad : Runtime::paintCanvases())
            if (quad.picture == picture) return quad.color.a;
        return 0.0f;
    };
    auto& spinner = *GameRegister::Get<LoadingPopup>();
    probe->run(1);
    Runtime::Time::setScale(0);  // for a purchase during a run
    // The second round checks that the wheel starts unseen again and doesn't keep the strength it
    // had when it was hidden.
    for (int wait = 0; wait < 2; ++wait) {
        spinner.Show();
        probe->step();
        EXPECT_TRUE(probe->visible("Dialogs/Spinner"));
        EXPECT_LT(wheel(), 0.02f);
        probe->run(0.5f);
        EXPECT_EQ(wheel(), 1);
        spinner.Hide();
    }
}

TEST_F(Dialogs, OneHideEndsTheSpinnerForAll) {
    auto& spinner = *GameRegister::Get<LoadingPopup>();
    spinner.Show();
    spinner.Show();
    EXPECT_TRUE(probe->visible("Dialogs/Spinner/Wheel"));
    // Calls to Show are not counted, so one close is enough for both. The spinner stays for the
    // second it is given and is gone after 1.1.
    spinner.CloseWithin(1);
    EXPECT_TRUE(spinner.Visible());
    probe->run(1.1f);
    EXPECT_FALSE(spinner.Visible());
}

}  // namespace
