/*
 * Moves three snapping views of one scene by call, by finger and by size change, and checks which
 * element ends at the middle and what is told on the way. The fixture's handlers write each event
 * into one string, so a single comparison covers both the kinds of events and their order. Motion
 * needs frames: a test starts it, lets the probe run and then reads the string, which it clears
 * before the next part.
 */
#include "runtime/widgets/SnappingView.h"

#include "runtime/base/Time.h"
#include "WidgetTest.h"

using namespace Runtime;

namespace {

struct SnappingViewTest : WidgetTest {
    SnappingViewTest() : WidgetTest("snapping") {
        // The references below are bound before this body runs, and the base has loaded the scene
        // by then, so their addresses can be taken here. Events from the base's first 0.1 s are
        // not recorded.
        for (SnappingView* view : {&tabs, &cards, &wheel}) {
            view->onSelected.add({view, [&](SceneObject* object) { told += object->name() + " "; }});
            view->onStopped.add({view, [&] { told += "stopped "; }});
            view->onScrolling.add({view, [&] { ++moved; }});
            view->onSwitchedOn.add({view, [&] { told += "on "; }});
        }
    }

    static float localX(const SceneObject& object) { return object.localPosition().x; }

    SnappingView& tabs = at<SnappingView>("Gui/Tabs");
    SnappingView& cards = at<SnappingView>("Gui/Cards");
    SnappingView& wheel = at<SnappingView>("Gui/Wheel");
    std::string told;
    int moved = 0;
};

}  // namespace

TEST_F(SnappingViewTest, TellsWhatIsSelectedWhenItHasComeToRest) {
    cards.glide(2);
    probe.run(0.1f);
    EXPECT_EQ(cards.selectedIndex(), 0) << "until it rests";
    EXPECT_GT(moved, 0);
    EXPECT_EQ(told, "");
    probe.run(0.3f);
    EXPECT_EQ(told, "Three stopped ");
    EXPECT_EQ(cards.selectedObject()->name(), "Three");
    EXPECT_FLOAT_EQ(localX(*cards.selectedObject()), 0);
    // The selected element lies at 0 and its neighbour 360 before it.
    EXPECT_FLOAT_EQ(localX(cards.elements()[1]->object()), -360);

    told.clear();
    moved = 0;
    cards.jump(1);
    EXPECT_EQ(told, "Two ") << "inside the call, and nothing stopped";
    probe.run(0.3f);
    EXPECT_EQ(moved, 0);
    cards.glide(1);
    probe.run(0.3f);
    // The first "Two " comes from the jump, which tells no stop. The glide to the same index adds
    // "Two stopped ".
    EXPECT_EQ(told, "Two Two stopped ") << "also when it is the same as before";

    told.clear();
    cards.setUp();
    cards.setEnabled(false);
    cards.setEnabled(true);
    EXPECT_EQ(told, "on ");
    // The index was 1 before these three calls. It is back at 0 without a selection being told.
    EXPECT_EQ(cards.selectedIndex(), 0);
    // These elements have an end: a step back from the first one stays there, while the wheel
    // below goes round.
    cards.step(-1);
    probe.run(0.3f);
    EXPECT_EQ(cards.selectedIndex(), 0);
}

TEST_F(SnappingViewTest, HiddenOnItsWayItArrivesWhenItIsShownAgain) {
    tabs.glide(2);
    probe.run(0.1f);
    tabs.object().setActive(false);
    probe.run(0.5f);
    EXPECT_EQ(told, "");
    tabs.object().setActive(true);
    probe.run(0.5f);
    // The glide is kept while the object is inactive and goes on afterwards, so "on " comes before
    // the selection.
    EXPECT_EQ(told, "on Map stopped ");
    EXPECT_FLOAT_EQ(localX(*tabs.selectedObject()), 0);
}

TEST_F(SnappingViewTest, FollowsTheFingerAndSnaps) {
    EXPECT_FLOAT_EQ(tabs.target(1), -tabs.viewport().width());
    down(0, {540, 1580});
    move(0, {440, 1580});
    EXPECT_FLOAT_EQ(tabs.position(), -100);
    // Elements move along with the position: the second one rests at 980 and is at 880 after a
    // drag of 100 to the left.
    EXPECT_FLOAT_EQ(localX(tabs.elements()[1]->object()), 980 - 100);
    probe.run(0.1f);
    up(0, {440, 1580});
    probe.run(0.5f);
    EXPECT_EQ(told, "Bank stopped ") << "too short a way";

    told.clear();
    down(0, {900, 1580});
    // Six moves of one frame each carry the finger 600 of the 980 units to the next element.
    for (float x = 800; x >= 300; x -= 100) move(0, {x, 1580});
    up(0, {300, 1580});
    probe.run(0.5f);
    EXPECT_EQ(told, "Hero stopped ");

    told.clear();
    down(0, {500, 1580});
    // Only 150 units, but let go while still moving. The 100 units above, held for 0.1 s before
    // the release, led back to the same element.
    for (float x = 530; x <= 650; x += 30) move(0, {x, 1580});
    up(0, {650, 1580});
    probe.run(0.5f);
    EXPECT_EQ(told, "Bank stopped ") << "a quick finger needs no long way";
}

TEST_F(SnappingViewTest, TheSelectedOneStaysInAViewOfAnotherSize) {
    tabs.jump(2);
    Rectangle& view = rectangle(tabs);
    view.setSize({view.width() * 1.7f, view.height()});
    probe.step();
    EXPECT_FLOAT_EQ(localX(*tabs.selectedObject()), 0);
    EXPECT_EQ(tabs.selectedIndex(), 2);
}

TEST_F(SnappingViewTest, ElementsMayComeAndGoAroundTheSelectedOne) {
    tabs.jump(2);
    told.clear();
    SceneObject& bank = *probe.object("Gui/Tabs/Bank");
    SceneObject& map = *tabs.selectedObject();
    bank.setActive(false);
    // Bank leaves the view's children altogether, so Map moves up from index 2 to 1 while it stays
    // selected and at 0.
    bank.setParent(tabs.object().parent());
    tabs.rearrange();
    EXPECT_EQ(tabs.selectedObject(), &map);
    EXPECT_EQ(tabs.selectedIndex(), 1);
    EXPECT_FLOAT_EQ(localX(map), 0);

    map.setActive(false);
    tabs.rearrange();
    EXPECT_EQ(tabs.selectedObject(), &map) << "asked for right after it was locked";
    map.setActive(true);
    bank.setParent(&tabs.object());
    bank.setActive(true);
    // Back in first place, Bank pushes Map to index 2 again. This time a frame is enough, without
    // a call to rearrange.
    bank.setChildIndex(0);
    probe.step();
    EXPECT_EQ(tabs.selectedIndex(), 2);
    EXPECT_FLOAT_EQ(localX(map), 0);
    EXPECT_EQ(told, "");
    tabs.jump(0);
    EXPECT_EQ(tabs.selectedObject(), &bank);
}

TEST_F(SnappingViewTest, AnEndlessOneSpinsBackwardsWhileTheGameIsPaused) {
    Time::setScale(0);
    int stops = 0;
    // This handler joins the fixture's instead of replacing it, although both name the same owner.
    // It starts the next step from inside the event: one step from the test and eight from here
    // make nine stops, and 0 - 9 + 10 gives index 1.
    wheel.onStopped.add({&wheel, [&] {
                             if (++stops < 9) wheel.step(-1);
                         }});
    const float start = Time::realTime();
    wheel.step(-1);
    ASSERT_TRUE(probe.runUntil([&] { return stops == 9; }, 5));
    // Measured in real time because game time stands still at scale 0.
    EXPECT_LT(Time::realTime() - start, 2.5f);
    EXPECT_EQ(wheel.selectedIndex(), 1);  // nine back on a wheel of five
    EXPECT_TRUE(told.starts_with("Naginata stopped Chakram stopped ")) << told;
    const auto elements = wheel.elements();
    EXPECT_FLOAT_EQ(elements[1]->object().localPosition().y, 0);
    EXPECT_FLOAT_EQ(elements[2]->object().localPosition().y, -210) << "the next one lies below";
    EXPECT_FLOAT_EQ(elements[0]->object().localPosition().y, 210);

    wheel.step(-1);
    // Stops the step while it is under way, so that the position is still short of its target.
    probe.run(0.05f);
    wheel.setEnabled(false);
    probe.run(0.5f);
    EXPECT_EQ(stops, 9) << "switched off it stays where it is";
    EXPECT_NE(wheel.position(), wheel.target(0));
}
