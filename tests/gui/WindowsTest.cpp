/*
 * Checks how windows are tweened in and out and how the manager keeps track of them, on a small
 * scene with one window that has a panel and one that has none. The fixture counts the callbacks
 * for shown and hidden, and the tests advance time in small pieces to look at a window before,
 * during and after a move. Most calls go through WindowTweenHelper; the last test uses Show() and
 * Hide() of the window itself.
 */
#include <gtest/gtest.h>

#include "../common/PlayTest.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Canvas.h"
#include "services/GameRegister.h"
#include "windows/GamePausingUIWindow.h"
#include "windows/TweenableWindow.h"
#include "windows/UIManager.h"
#include "windows/WindowTweenHelper.h"

using namespace Korvath::GUI::Common;
using Korvath::GUI::Utils::WindowTweenType;
namespace WindowTweenHelper = Korvath::GUI::Utils::WindowTweenHelper;

namespace WindowTests {

// Counts purchases and opens up the dim and the panel, which the tests have to read.
struct Window : TweenableWindow<GamePausingUIWindow> {
    int bought = 0;
    void Buy() {
        ++bought;
        WindowTweenHelper::Hide(*this);
    }
    // Makes Buy known by its name, so the button in the scene can call it. The base has to
    // describe its own fields too.
    void describe(Runtime::Fields& fields) override {
        TweenableWindow::describe(fields);
        fields.call("Buy", &Window::Buy);
    }
    float dim() const { return bg->alpha(); }
    Runtime::SceneObject& panel() const { return popupTransform->object(); }
};

struct Windows : PlayTest {
    Windows() : PlayTest("window") {}

    void open(WindowTweenType type = WindowTweenType::ScaleBounce) {
        WindowTweenHelper::ReOpen(window, type, [this] { ++shown; });
    }
    void close(WindowTweenType type = WindowTweenType::ScaleBounce) {
        WindowTweenHelper::Hide(window, type, [this] { ++hidden; });
    }

    // Takes one step first, so the scene is there when the window is looked up. It runs while the
    // fixture is being built, as the initialiser of the reference below.
    Window& load() {
        probe->step();
        return *probe->object("Gui/Window")->get<Window>();
    }
    Window& window = load();
    int shown = 0, hidden = 0;
};

TEST_F(Windows, OpenAndCloseWithTheirCallbacks) {
    open();
    EXPECT_TRUE(window.object().active());
    EXPECT_FLOAT_EQ(window.panel().localScale().x, 0.65f);
    EXPECT_EQ(window.panel().localPosition(), Runtime::Vector3());
    EXPECT_EQ(window.dim(), 0);
    probe->run(0.3f);
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(window.panel().localScale(), Runtime::Vector3::ONE);
    EXPECT_EQ(window.dim(), 1);

    close();
    probe->run(0.3f);
    // Closing takes longer than opening: after 0.3 seconds the window is still there, at 0.45 it
    // is gone.
    EXPECT_TRUE(window.object().active());
    probe->run(0.15f);
    EXPECT_EQ(hidden, 1);
    EXPECT_FALSE(window.object().active());
    // The dim is whole again on the hidden window, ready for the next opening.
    EXPECT_EQ(window.dim(), 1);
}

TEST_F(Windows, SlideUpFromBelowTheirOwnHeight) {
    open(WindowTweenType::DownUpBounce);
    EXPECT_EQ(window.panel().localPosition().y, -600);
    probe->run(0.45f);
    EXPECT_EQ(window.panel().localPosition().y, 0);
    close(WindowTweenType::DownUpBounce);
    probe->run(0.3f);
    EXPECT_EQ(window.panel().localPosition().y, -600);
    // One callback from opening and one from closing.
    EXPECT_EQ(shown + hidden, 2);
}

// A request during a move is neither queued nor does it turn the move round. The first close() is
// lost, so the window stays open; then the open() is lost, so it closes. The last close() meets a
// hidden window and calls nothing back.
TEST_F(Windows, DropWhatIsAskedOfThemWhileTheyMove) {
    open();
    close();
    probe->run(1);
    EXPECT_TRUE(window.object().active());
    close();
    open();
    probe->run(1);
    EXPECT_FALSE(window.object().active());
    close();
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(hidden, 1);
}

TEST_F(Windows, TakeNoTapsWhileTheyMove) {
    open();
    probe->run(0.1f);
    EXPECT_FALSE(probe->tap("Gui/Window/Panel/Buy"));
    probe->run(0.3f);
    EXPECT_TRUE(probe->tap("Gui/Window/Panel/Buy"));
    // The first purchase has begun to hide the window, so the second tap finds it moving and buys
    // nothing.
    EXPECT_FALSE(probe->tap("Gui/Window/Panel/Buy"));
    probe->run(1);
    EXPECT_EQ(window.bought, 1);
}

TEST_F(Windows, MoveInAPausedGameWhileTheirDimWaits) {
    // At scale 0 the panel still arrives, as it runs on real time, while the dim follows game time
    // and stays at 0.
    Runtime::Time::setScale(0);
    open();
    probe->run(0.3f);
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(window.dim(), 0);
    close();
    probe->run(0.5f);
    Runtime::Time::setScale(1);
    probe->run(0.5f);
    EXPECT_EQ(window.dim(), 1) << "a left-over fade hid the dim for the next time";
}

// Else it stands on the window below, whose own texts show already.
TEST_F(Windows, FadeAtOnceWhereTheirPanelHasAGroup) {
    const auto& group = window.panel().add<Runtime::CanvasGroup>();
    for (const float scale : {1.0f, 0.0f}) {
        Runtime::Time::setScale(scale);
        // Drop() ends a hide that is under way; without it the hide runs to its end. Both have to
        // leave the window inactive, with the group faded out well before that.
        for (const bool dropped : {false, true}) {
            open();
            EXPECT_EQ(group.alpha(), 1);
            probe->run(0.3f);
            close();
            probe->run(0.2f);
            EXPECT_TRUE(window.object().active());
            EXPECT_EQ(group.alpha(), 0);
            open();  // is ignored
            if (dropped) WindowTweenHelper::Drop(window);
            probe->run(0.3f);
            EXPECT_FALSE(window.object().active());
        }
    }
    open();
    EXPECT_EQ(group.alpha(), 1);
}

TEST_F(Windows, ArriveEvenIfTheirPanelsTweensAreKilled) {
    open();
    probe->step();
    // The shown callback must not hang on the panel's tweens, which other code may kill.
    Runtime::killTweens(window.panel());
    probe->run(0.3f);
    EXPECT_EQ(shown, 1);
}

TEST_F(Windows, WithoutAPanelAreThereAtOnce) {
    auto& plain = *probe->object("Gui/Plain")->get<Window>();
    WindowTweenHelper::ReOpen(plain, [this] { ++shown; });
    EXPECT_TRUE(plain.object().active());
    WindowTweenHelper::Hide(plain, [this] { ++hidden; });
    EXPECT_FALSE(plain.object().active());
    // Without a panel the callback for hiding is called, the one for showing isn't.
    EXPECT_EQ(shown, 0);
    EXPECT_EQ(hidden, 1);
}

TEST_F(Windows, AreTrackedFromShowToHide) {
    auto& manager = *Korvath::GameRegister::Get<UIManager>();
    std::string toggles;
    manager.OnWindowToggle.add([&](BaseUIWindow&, bool shown) { toggles += shown ? '+' : '-'; });
    // Show() needs Init() first and throws without it. A second Init() changes nothing.
    EXPECT_THROW(window.Show(), Runtime::Error);
    window.Init();
    window.Init();

    window.Hide();
    window.Show();
    window.Show();
    window.Hide();
    EXPECT_FALSE(manager.IsGamePausingMenuActive()) << "shown twice, it is there once";

    window.object().setActive(true);
    window.Show();
    EXPECT_TRUE(manager.IsGamePausingMenuActive());
    // The window passed in is left out of the question, so it can ask whether another one pauses
    // the game.
    EXPECT_FALSE(manager.IsGamePausingMenuActive(&window));
    window.object().setActive(false);
    EXPECT_FALSE(manager.IsGamePausingMenuActive()) << "a tap beside it closed it";
    // Hide, Show, Show and Hide give -++-, then Show and the deactivation give +-. Setting the
    // object active by hand isn't reported.
    EXPECT_EQ(toggles, "-++-+-");

    window.Show();
    manager.CloseAll();
    EXPECT_FALSE(manager.IsGamePausingMenuActive());
}

}  // namespace WindowTests

// An explicit instantiation has to stand in a namespace that encloses the template's own, so it
// comes after WindowTests is closed.
template struct Runtime::Registered<WindowTests::Window>;
