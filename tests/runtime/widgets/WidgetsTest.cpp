/*
 * Exercises the widgets of one scene: buttons, toggles, a dropdown, texts, layouts, a stick,
 * tweens and a label. Tests act through taps at paths or through direct calls, and mostly collect
 * what handlers tell in one string, so that its order and any surplus call show. Some effects are
 * there right after the call, others come with the next frame, and several tests check on which
 * side of that line a change falls.
 */
#include "WidgetTest.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Resources.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Dropdown.h"
#include "runtime/widgets/Joystick.h"
#include "runtime/widgets/Layout.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/WidgetTweens.h"

using namespace Runtime;

namespace {

struct WidgetsTest : WidgetTest {
    WidgetsTest() : WidgetTest("widgets") {}

    static constexpr std::string_view PANEL = "Gui/Panel/";
    static std::string in(std::string_view path) { return std::string(PANEL) + std::string(path); }
    std::string told;
};

}  // namespace

TEST_F(WidgetsTest, CodeReplacesOnlyTheHandlersItAdded) {
    auto& button = at<Button>(in("Buttons/Play"));
    button.addHandler({&button, [&] { told += "a"; }});
    button.addHandler({&button, [&] { told += "b"; }});
    ASSERT_TRUE(probe.tap(in("Buttons/Play")));
    // Drops both handlers added before. The first tap gave "ab"; the second tap and the direct
    // press then give one "c" each.
    button.setHandler({&button, [&] { told += "c"; }});
    probe.tap(in("Buttons/Play"));
    button.press();
    EXPECT_EQ(told, "abcc");
}

TEST_F(WidgetsTest, TogglesTellRealChangesOnly) {
    auto& sound = at<Toggle>(in("Switches/Sound"));
    sound.addHandler({&sound, [&](bool on) { told += on ? "+" : "-"; }});
    // The toggle is on already, so this tells nothing. The two taps tell "-" and "+", and the last
    // call "-".
    sound.setValue(true);
    probe.tap(in("Switches/Sound"));
    EXPECT_FALSE(probe.visible(in("Switches/Sound/On")));
    probe.tap(in("Switches/Sound"));
    sound.setValue(false);
    EXPECT_EQ(told, "-+-");
}

// The handler of a preset takes the first toggle that is on.
TEST_F(WidgetsTest, SwitchingOneOfAGroupOnSwitchesTheOthersOffFirst) {
    const char* names[] = {"high", "medium", "low"};
    const auto firstOn = [&] {
        for (const char* name : names)
            if (at<Toggle>(in("Quality/") + name).value()) return std::string(name);
        return std::string("none");
    };
    for (const char* name : names) {
        auto& toggle = at<Toggle>(in("Quality/") + name);
        // The name is captured by value because the loop variable changes, while the handlers run
        // long after the loop.
        toggle.setHandler({&toggle, [&, name](bool) { told += std::string(name) + ":" + firstOn() + " "; }});
    }
    probe.tap(in("Quality/low"));
    // Medium was on. Its handler runs first and already finds low on, so the values of both have
    // changed before either handler is called.
    EXPECT_EQ(told, "medium:low low:low ");
    probe.tap(in("Quality/low"));
    EXPECT_EQ(firstOn(), "low") << "a tap can't leave the group without one";
    // Setting a value by code keeps the group's rule too: low goes off.
    at<Toggle>(in("Quality/high")).setValue(true);
    EXPECT_EQ(firstOn(), "high");
    EXPECT_FALSE(at<Toggle>(in("Quality/low")).value());
}

TEST_F(WidgetsTest, ADropdownOffersItsOptionsBeforeEverythingElse) {
    auto& language = at<Dropdown>(in("Language"));
    language.addHandler({&language, [&](int value) { told += std::to_string(value); }});
    EXPECT_EQ(at<Text>(in("Language/Caption")).text(), "Deutsch");
    probe.tap(in("Language"));
    ASSERT_TRUE(language.opened());
    // The open list lies under the Gui and not under the dropdown itself, hence a path without the
    // panel.
    ASSERT_TRUE(probe.tap("Gui/Options/Panel/View/Content/Français"));
    EXPECT_FALSE(language.opened());
    EXPECT_EQ(at<Text>(in("Language/Caption")).text(), "Français");

    probe.tap(in("Language"));
    EXPECT_FALSE(probe.visible(in("Buttons/Play")));
    // A tap beside the options closes the list without choosing, so nothing is added to the
    // string.
    tap({30, 1890});
    EXPECT_FALSE(language.opened());
    // Français was option 3 already, so this is silent. The 99 is held to 4, the last one, and
    // told, which makes "34".
    language.setValue(3);
    language.setValue(99);
    EXPECT_EQ(told, "34") << "only real changes, held to the last option";
    language.setOptions({"one", "two"});
    // With two options left, the value 4 is held to 1, and the handler is not called for it.
    EXPECT_EQ(language.value(), 1);
    EXPECT_EQ(told, "34");
}

TEST_F(WidgetsTest, ATextKnowsItsLinesRightAfterAChange) {
    auto& text = at<Text>("Gui/Story");
    text.setText("one");
    EXPECT_EQ(text.lineCount(), 1);
    text.setText("one\ntwo");
    EXPECT_EQ(text.lineCount(), 2);
    text.setText("eleven words that don't fit on a line of two hundred units");
    rectangle(text).setSize({200, 100});
    // Read without a frame in between: the count has to follow a new size as well as a new text.
    const int narrow = text.lineCount();
    rectangle(text).setSize({400, 100});
    EXPECT_LT(text.lineCount(), narrow);

    auto& unbroken = at<Text>(in("Switches/SoundName"));
    unbroken.setText(text.text());
    // The same long text stays on one line here, since this text doesn't wrap.
    EXPECT_EQ(unbroken.lineCount(), 1);
}

TEST_F(WidgetsTest, LayoutsFollowWhatComesAndGoes) {
    const auto x = [&](const char* name) { return rectangle(at<Button>(in("Buttons/") + name)).pixels(); };
    const float before = x("Play").width;
    // Three buttons share what two gaps of 28 leave: 960 - 96 - 56 = 808, about 269.3 each.
    EXPECT_FLOAT_EQ(before, (960 - 96 - 2 * 28) / 3.0f);
    probe.object(in("Buttons/Shop"))->setActive(false);
    EXPECT_FLOAT_EQ(x("Play").width, before) << "laid out before drawing, not in the call";
    rebuildNow(*findRectangle(*probe.object(in("Buttons"))));
    // With one button gone there is one gap less, and two share 836, which is 418 each.
    EXPECT_FLOAT_EQ(x("Play").width, (960 - 96 - 28) / 2.0f);
    EXPECT_FLOAT_EQ(x("Closed").x, x("Play").x + x("Play").width + 28);

    auto& item = rectangle(*probe.object(in("Items/C")));
    const Vector2 place = item.anchoredPosition();
    item.setAnchoredPosition(place + Vector2{0, 50});
    probe.step();
    EXPECT_EQ(item.anchoredPosition(), (place + Vector2{0, 50})) << "moved by hand until something changes";
    // A sibling that goes away makes the layout run again, and that undoes the move by hand.
    probe.object(in("Items/A"))->setActive(false);
    probe.step();
    EXPECT_FLOAT_EQ(item.anchoredPosition().y, place.y);

    probe.object(in("Items"))->add<LayoutElement>().setSmallestHeight(300);
    const float below = rectangle(*probe.object(in("Health"))).anchoredPosition().y;
    probe.step();
    EXPECT_FLOAT_EQ(rectangle(*probe.object(in("Items"))).height(), 300);
    // The row grows to its smallest height without moving Health.
    EXPECT_FLOAT_EQ(rectangle(*probe.object(in("Health"))).anchoredPosition().y, below);
}

TEST_F(WidgetsTest, WhatIsLaidOutStaysWhereItIsMovedWhateverItsSize) {
    const Template& window = *Resources::objectTemplate("Gui/Window");  // as high as its content
    SceneObject& outer = copy(window, {.parent = probe.object("Gui")});
    // One window inside the other, so a change of the item's height passes through two fitted
    // sizes.
    SceneObject& inner = copy(window, {.parent = &outer});
    Rectangle& item = rectangle(square("Item", inner, {}, 100));
    for (int i = 0; i < 50; ++i) {
        // The heights run from 60 to 78.13 in steps of 0.37, with 900 in between, so the sizes to
        // be added up are mostly fractions. Should a layout run again for a tiny difference, it
        // would put the item back and undo the move below.
        for (const float height : {60 + 0.37f * static_cast<float>(i), 900.0f}) {
            item.setSize({100, height});
            probe.step();
        }
        const Vector2 moved = item.anchoredPosition() + Vector2{0, 50};
        item.setAnchoredPosition(moved);
        probe.step();
        // Compared exactly, and the first round that differs ends the test.
        ASSERT_EQ(item.anchoredPosition(), moved) << i;
    }
}

TEST_F(WidgetsTest, TheStickTellsItsPhasesEachFrameWhileOthersAreTapped) {
    auto& stick = at<Joystick>("Gui/Stick");
    stick.onDown.add({&stick, [&](float, float) { told += "down "; }});
    // Adds the initial of the phase at each update, so the string shows the updates frame by
    // frame.
    stick.onUpdate.add({&stick, [&](float, float, TouchPhase phase) { told += nameOf(phase)[0]; }});
    auto& button = at<Button>(in("Buttons/Play"));
    button.addHandler({&button, [&] { told += " tap "; }});

    probe.step();
    down(3, {540, 90});
    move(3, {565, 90});
    // 25 pixels from the middle at (540, 90) give 0.5, so 50 give the full 1. The next move, 810
    // pixels up, is held to length 1.
    EXPECT_EQ(stick.axes(), (Vector2{0.5f, 0}));
    move(3, {540, 900});
    EXPECT_EQ(stick.axes(), (Vector2{0, 1}));
    tap(*Touch::reach(button.object()), 0);
    up(3, {540, 900});
    EXPECT_EQ(stick.axes(), (Vector2{0, 0}));
    probe.step();
    // N before the touch, B for the press and M for each move. The tap's two frames give S both
    // times, with the button's handler before the second one. Then E for the release and N again.
    EXPECT_EQ(told, "Ndown BMMS tap SEN");

    told.clear();
    probe.joystick({-1, 0}, "Began");
    probe.run(0.05f);
    EXPECT_EQ(stick.axes(), (Vector2{-1, 0}));
    probe.joystick({}, "Ended");
    probe.step();
    probe.step();
    EXPECT_EQ(told, "down BSSEN");

    told.clear();
    down(3, {540, 115});
    // A second finger doesn't take over while the first one holds the stick.
    down(4, {565, 90});
    EXPECT_EQ(stick.axes(), (Vector2{0, 0.5f}));
    up(3, {540, 115});
    EXPECT_EQ(stick.axes(), (Vector2{0.5f, 0})) << "the other thumb goes on";
    up(4, {565, 90});
    EXPECT_EQ(stick.axes(), (Vector2{0, 0}));
    // The release of the first finger tells E and hands the stick to the second with another "down
    // ", but without a B. Its own release tells the second E.
    EXPECT_EQ(told, "down BSEdown E");
}

TEST_F(WidgetsTest, TweensEndExactlyAndByWhomTheyAreKilled) {
    auto& image = at<Image>("Gui/Panel");
    Rectangle& place = rectangle(image);
    const Vector2 size = place.sizeDelta();
    colorTo(image, {1, 0, 0, 0.5f}, 0.2f).play();
    fillTo(image, 0.25f, 0.2f).play();
    moveAnchoredAxis(place, 0, 7, 0.2f).unscaled().play();
    moveAnchoredAxis(place, 1, 9, 0.2f).unscaled().play();
    resizeTo(place, size * 2, 0.2f, true).play();
    Time::setScale(0);
    probe.run(0.1f);
    // At scale 0 the fill hasn't begun, while the unscaled moves are half through their 0.2 s.
    EXPECT_EQ(image.fill(), 1);
    EXPECT_NE(place.anchoredPosition(), (Vector2{7, 9}));
    Time::setScale(1);
    probe.run(0.1f);
    // The last argument of the resize keeps to whole numbers, even half way.
    EXPECT_EQ(place.sizeDelta(), (Vector2{std::round(place.width()), std::round(place.height())}));
    // Stops the resize alone: colour and fill still reach their ends after this.
    killTweens(image.object());
    const Vector2 left = place.sizeDelta();
    probe.run(0.2f);
    EXPECT_EQ(place.anchoredPosition(), (Vector2{7, 9}));
    EXPECT_EQ(place.sizeDelta(), left);
    EXPECT_EQ(image.fill(), 0.25f);
    EXPECT_EQ(image.color(), (Color{1, 0, 0, 0.5f}));
}

TEST_F(WidgetsTest, ALabelFollowsTheLanguage) {
    auto& label = probe.object("Gui/Title")->add<Label>();
    // A term without a translation is shown as it is.
    label.setTerm("a term that nobody translates");
    EXPECT_EQ(label.text(), "a term that nobody translates");
}
