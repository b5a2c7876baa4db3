/*
 * Checks scrolling by finger, wheel and tween, and a list that makes rows just for the part in
 * view. The scene "rows" supplies the area and its list; tests set a number of rows, feed input
 * and read the content's local y, which grows as the list moves on to later rows. A vertical
 * position of 1 is the top and 0 the bottom. Movement goes on after input ends, so many checks run
 * some frames first and allow a tolerance. Others decide who gets a touch: the list, an area
 * inside it or a widget on a row.
 */
#include "runtime/widgets/ScrollArea.h"

#include <functional>
#include <utility>

#include "WidgetTest.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/RecyclingList.h"
#include "runtime/widgets/WidgetTweens.h"

using namespace Runtime;

namespace Tests {

struct NumberedRow : Component, ListRow {
    Ref<Text> number;
    int index = -1, hidden = 0;

    // Rows are numbered from 0 but shown from 1. As a row object is used again for other numbers,
    // this has to replace everything that depends on the number.
    void reload(int row) override {
        index = row;
        number->setText("Row " + std::to_string(row + 1));
    }
    void hide() override { ++hidden; }
    // Names the reference so that it can be filled from outside; nothing here assigns it.
    void describe(Fields& fields) override { fields.ref("number", number); }
};

}  // namespace Tests

namespace {

// Writes down presses and clicks apart, so a test can tell a touch that was swallowed from one
// that was merely no click.
struct Goods : Component, DownHandler, ClickHandler {
    std::string told;
    void onPointerDown(Pointer&) override { told += "pressed "; }
    void onPointerClick(Pointer&) override { told += "bought "; }
};

struct ScrollAreaTest : WidgetTest {
    ScrollAreaTest() : WidgetTest("rows") {}

    // Sorted, because reused rows needn't lie below the content in the order of their numbers.
    std::vector<int> inView() {
        std::vector<int> rows;
        for (const auto* row : area.content().object().allBelow<Tests::NumberedRow>()) rows.push_back(row->index);
        std::sort(rows.begin(), rows.end());
        return rows;
    }

    float place() const { return area.content().object().localPosition().y; }
    // The wheel acts where the mouse is, so that is put over the list first. Negative notches lead
    // to later rows. The turn is just fed here and takes effect in the frames the caller runs.
    void turnWheel(float notches) {
        move(-1, {500, 900});
        Input::Feed::wheel({0, notches});
    }

    ScrollArea& area = at<ScrollArea>("Gui/List");
    RecyclingList& list = at<RecyclingList>("Gui/List");
};

}  // namespace

TEST_F(ScrollAreaTest, MakesOnlyTheRowsInView) {
    list.setRows(500);
    // The content has the height of all 500 rows, 70000, although just a few exist.
    EXPECT_EQ(area.content().height(), 500 * 140);
    EXPECT_FLOAT_EQ(area.position().y, 1);
    const float view = area.view().height();
    const int fitting = static_cast<int>(std::ceil(view / 140));
    ASSERT_EQ(static_cast<int>(inView().size()), fitting);
    EXPECT_EQ(inView().front(), 0);

    area.setVertical(0);
    probe.step();
    EXPECT_EQ(inView().back(), 499);
    // One more than fits may be needed between two rows: a view of 1000 touches 8 rows of 140 when
    // it starts at an edge, but can touch 9 elsewhere.
    EXPECT_LE(static_cast<int>(area.content().object().children().size()), fitting + 1) << "rows are used again";

    scrollTo(area, {0, 0.5f}, 0.3f).play();
    probe.run(0.4f);
    EXPECT_FLOAT_EQ(area.position().y, 0.5f);
    // Halfway, half of what exceeds the view lies above it. With a view of 1000 that is 34500, so
    // row 246 would be the first in sight.
    const int middle = static_cast<int>((500 * 140 - view) / 2 / 140);
    EXPECT_EQ(inView().front(), middle);

    // An object the list didn't make shares the content. Shrinking the list must leave it alone
    // while surplus rows go.
    SceneObject& foreign = square("Unlock", area.content().object(), {500, 500}, 100);
    list.setRows(3);
    EXPECT_EQ(inView(), (std::vector{0, 1, 2}));
    EXPECT_TRUE(foreign.active());
    probe.step();
    EXPECT_FLOAT_EQ(area.position().y, 1) << "shorter than its view it stays at the top";
    const Box2 first = rectangle(*probe.object("Gui/List/View/Content/Row")).pixels(), around = area.view().pixels();
    EXPECT_NEAR(first.y + first.height, around.y + around.height, 0.5f);
    // Three rows are 420 high and leave nothing to scroll, so even a request for the bottom keeps
    // the top.
    area.setVertical(0);
    EXPECT_FLOAT_EQ(area.position().y, 1);
}

TEST_F(ScrollAreaTest, FollowsTheFingerAndRunsOn) {
    list.setRows(500);
    const float top = area.content().object().localPosition().y;
    const auto scrolled = [&] { return area.content().object().localPosition().y - top; };
    down(0, {500, 600});
    move(0, {500, 700});
    move(0, {700, 800});
    // The full 200 count, including what the finger moved before the drag was recognised; the 200
    // to the side are ignored.
    EXPECT_FLOAT_EQ(scrolled(), 200);
    EXPECT_FLOAT_EQ(area.content().object().localPosition().x, 0) << "it scrolls one way only";
    up(0, {700, 800});
    probe.run(0.2f);
    const float ran = scrolled();
    // After the release it must have run at least 50 further by itself.
    EXPECT_GT(ran, 250);
    down(0, {500, 600});
    probe.run(0.2f);
    EXPECT_LT(scrolled() - ran, 100) << "a finger stops it";
    const float stopped = scrolled();
    move(0, {500, 700});
    // The new drag starts from where the list stopped, without a jump to the finger.
    EXPECT_FLOAT_EQ(scrolled(), stopped + 100) << "and takes it on";
    up(0, {500, 700});

    area.setVertical(1);
    down(0, {500, 900});
    move(0, {500, 500});
    EXPECT_LT(scrolled(), 0);
    // Pulled 400 beyond the top, the content follows by less than that, and returns to exactly 0
    // after the release.
    EXPECT_GT(scrolled(), -400) << "beyond the edge it gives way less and less";
    up(0, {500, 500});
    probe.run(1);
    EXPECT_FLOAT_EQ(scrolled(), 0);

    Input::Feed::pointerMove(-1, {500, 900});
    Input::Feed::wheel({0, -1});
    probe.run(0.5f);
    EXPECT_GT(scrolled(), 50);
}

TEST_F(ScrollAreaTest, ItsRowsArePressedByFingersThatSlip) {
    int clicks = 0;
    square("button", area.view().object(), {500, 600}, 100).add<Button>().setHandler({&area, [&] { ++clicks; }});
    for (const float threshold : {15.0f, 0.0f}) {  // in the menu and in battle
        Touch::setDragThreshold(threshold);
        clicks = 0;
        // Slips of 1 and 14 pixels are clicks and one of 16 is a drag, whatever the general
        // threshold says. With zero taken literally, a slip of one pixel would lose the click.
        for (const float slip : {1.0f, 14.0f, 16.0f}) {
            down(0, {500, 600});
            move(0, {500, 600 + slip});
            up(0, {500, 600 + slip});
        }
        EXPECT_EQ(clicks, 2) << threshold;
    }
}

TEST_F(ScrollAreaTest, FollowsOneFingerAtATime) {
    list.setRows(500);
    const auto place = [&] { return area.content().object().localPosition().y; };
    const float top = place();
    down(0, {500, 600});
    down(1, {600, 600});
    move(0, {500, 700});
    move(1, {600, 900});
    // The second finger moved 300 meanwhile, and none of that may show.
    EXPECT_FLOAT_EQ(place(), top + 100);
    up(0, {500, 700});
    const float left = place();
    move(1, {600, 910});
    // When the first finger leaves, the second takes over from its present place at 900. Only the
    // 10 from there to 910 count, not the 300 it moved before.
    EXPECT_NEAR(place(), left + 10, 1) << "the other one goes on from where it is";
    move(1, {600, 950});
    EXPECT_NEAR(place(), left + 50, 1);
    up(1, {600, 950});
}

// As a row of goods does in a long shop.
TEST_F(ScrollAreaTest, OneToTheSideLeavesEverythingElseToTheListAroundIt) {
    // The goods are 1800 wide on a shelf of 600, with their left edges both at 200, so the inner
    // area has 1200 to scroll sideways.
    list.setRows(500);
    SceneObject& shelf = square("shelf", area.content().object(), {500, 700}, 600);
    SceneObject& goods = square("goods", shelf, {1100, 700}, 1800);
    ScrollArea& row = shelf.add<ScrollArea>();
    row.setContent(rectangle(goods));
    // The starting places are captured once, when the lambda is made, so both rounds of the loop
    // measure from the same origin.
    const auto scrolled = [&, left = goods.localPosition().x, top = area.content().object().localPosition().y] {
        return Vector2{left - goods.localPosition().x, area.content().object().localPosition().y - top};
    };
    for (const bool scrolls : {true, false}) {
        SCOPED_TRACE(scrolls ? "more than fits" : "all of it fits");
        row.setScrolls(scrolls, false);
        row.setHorizontal(0);
        area.setVertical(1);
        down(0, {500, 600});
        move(0, {400, 650});
        // The finger moves 100 sideways and 50 up, so the inner area takes the drag. If it can't
        // scroll, the list gets it and uses the 50.
        EXPECT_EQ(scrolled(), scrolls ? Vector2(100, 0) : Vector2(0, 50));
        up(0, {400, 650});
        probe.run(1);

        row.setHorizontal(0);
        area.setVertical(1);
        down(0, {500, 600});
        move(0, {550, 700});
        move(0, {400, 750});
        // The first move is mostly upwards and gives the drag to the list. The later one leads far
        // to the side but no longer changes that.
        EXPECT_EQ(scrolled(), (Vector2{0, 150})) << "whoever has it keeps it";
        down(1, {600, 600});
        move(1, {600, 900});
        EXPECT_EQ(scrolled().y, 150) << "one finger at a time";
        up(1, {600, 900});
        move(0, {400, 850});
        up(0, {400, 850});
        probe.run(0.1f);
        const float ran = scrolled().y;
        EXPECT_GT(ran, 270);
        // The shelf has moved along with the list, so the press needs its present height to land
        // on it.
        const Vector2 onShelf{500, shelf.position().y};
        down(0, onShelf);
        probe.run(0.2f);
        EXPECT_LT(scrolled().y - ran, 50) << "a finger stops it";
        up(0, onShelf);

        area.setVertical(1);
        move(-1, {500, 600});
        Input::Feed::wheel({0, -1});
        probe.run(0.5f);
        // The inner area scrolls sideways only, so a wheel turned above it has to reach the list.
        EXPECT_GT(scrolled().y, 50);
        EXPECT_EQ(scrolled().x, 0);
    }
}

TEST_F(ScrollAreaTest, NoLongerRunsByItselfOnceSomebodyMovesIt) {
    list.setRows(100);
    for (const bool byWheel : {false, true}) {
        area.setVertical(1);
        scrollTo(area, {0, 0}, 0.4f).play();
        probe.run(0.2f);
        // Both ways push back towards the top halfway through the tween. Were the tween still
        // going, the list would be at 0 long before the two seconds are over.
        if (byWheel) {
            Input::Feed::pointerMove(-1, {500, 600});
            Input::Feed::wheel({0, 1});
        } else {
            down(0, {500, 900});
            move(0, {500, 800});
            up(0, {500, 800});
        }
        probe.run(2);
        EXPECT_GT(area.position().y, 0.1f) << byWheel;
    }
}

TEST_F(ScrollAreaTest, APressWhereItRunsOnlyStopsIt) {
    list.setRows(500);
    // The two targets leave a gap from 500 to 550. The movements below start at 525, so setting
    // the list going never touches the goods.
    SceneObject& shelf = square("shelf", area.content().object(), {750, 900}, 400);
    SceneObject& onShelf = square("on a shelf", shelf, {750, 900}, 400);
    shelf.add<ScrollArea>().setContent(rectangle(onShelf));
    shelf.get<ScrollArea>()->setScrolls(true, false);
    SceneObject& inList = square("in the list", area.content().object(), {300, 900}, 400);
    // This one hangs on the area and not on its content, so it stays put while the list runs.
    Goods& beside = square("beside", area.object(), {500, 1800}, 100).add<Goods>();

    const std::pair<const char*, std::function<void()>> movements[] = {
        {"thrown",
         [&] {
             down(0, {525, 900});
             move(0, {525, 960});
             up(0, {525, 960});
         }},
        {"turned", [&] { turnWheel(-0.4f); }},
        {"on its way back from beyond its edge",
         [&] {
             down(0, {525, 900});
             move(0, {525, 600});
             up(0, {525, 600});
         }},
        {"led by a tween",
         [&] {
             // The tween lasts a second and covers a hundredth of the way, so it is still going
             // when the tap comes 0.05 seconds later.
             scrollTo(area, {0, 0.99f}, 1).play();
         }},
    };
    for (SceneObject* object : {&inList, &onShelf}) {
        Goods& goods = object->add<Goods>();
        const Vector2 finger{object->position().x, 900};
        for (const auto& [what, begin] : movements) {
            SCOPED_TRACE(what + (" " + object->name()));
            area.setVertical(1);
            begin();
            probe.run(0.05f);
            tap({500, 1800});
            EXPECT_EQ(std::exchange(beside.told, ""), "pressed bought ") << "it doesn't move";
            area.setVertical(1);
            begin();
            probe.run(0.05f);
            tap(finger);
            // Not even the press is told: the touch that stops the list is used up by that.
            EXPECT_EQ(goods.told, "");
            probe.run(0.5f);
            const float stopped = place();
            probe.run(0.2f);
            // It has to stay where it was stopped. After that the same finger in the same place is
            // an ordinary click.
            EXPECT_NEAR(place(), stopped, 1);
            tap(finger);
            EXPECT_EQ(std::exchange(goods.told, ""), "pressed bought ");
        }
    }
}

TEST_F(ScrollAreaTest, WhatRestsAtItsEdgeIsPressedHoweverItGotThere) {
    list.setRows(20);
    Goods& goods = square("goods", area.content().object(), {500, 900}, 400).add<Goods>();
    // The list is already at the top, so this turn moves nothing and mustn't make the next tap
    // count as one that stops it.
    turnWheel(3);
    tap({500, 900});
    EXPECT_EQ(std::exchange(goods.told, ""), "pressed bought ");
    down(0, {100, 900});
    move(0, {100, 100});
    // The first finger is still down beside the goods and holds the list pulled beyond its edge.
    // It is at rest there, so a second finger may click.
    probe.run(0.3f);
    tap({500, goods.object().position().y}, 1);
    EXPECT_EQ(goods.told, "pressed bought ") << "held there by another finger";
}

TEST_F(ScrollAreaTest, GoesAsFarAsTheWheelIsTurnedInFramesOfAnyLength) {
    list.setRows(500);
    const float top = place();
    const auto expectSoon = [&](float way, float frame) {
        probe.run(0.3f, frame);
        EXPECT_NEAR(place() - top, way, 5);
    };
    // From four frames a second to 250: the way must not depend on the length of a frame.
    for (const float frame : {0.25f, 1 / 60.0f, 0.004f}) {
        SCOPED_TRACE(frame);
        area.setVertical(1);
        turnWheel(-1);
        // One notch is worth 600.
        expectSoon(600, frame);
        for (int notch = 0; notch < 3; ++notch) {
            turnWheel(-1);
            probe.step(frame);
        }
        // Three notches follow one another faster than the list moves, and must add up to 600 +
        // 1800 = 2400 instead of replacing each other.
        expectSoon(2400, frame);
        for (int part = 0; part < 20; ++part) {  // as touchpads do
            turnWheel(0.1f);
            probe.step(frame);
        }
        // Twenty tenths make two notches back: 2400 - 1200 = 1200.
        expectSoon(1200, frame);
        turnWheel(-1);
        probe.step(frame);
        turnWheel(1);
        // A notch forth and one back cancel out, even though the first was already under way.
        expectSoon(1200, frame);
        turnWheel(5);
        float highest = place();
        // Five notches would lead 3000 back where only 1200 are left. The smallest value seen on
        // the way is kept, so passing the top for a single frame would be noticed.
        probe.runUntil([&] { return (highest = std::min(highest, place())) < top; }, 0.5f, frame);
        EXPECT_EQ(highest, top) << "not beyond the edge";
    }
    rectangle(area).setSize({900, 424});
    probe.step();
    const float before = place();
    turnWheel(-1);
    probe.run(0.5f);
    // In a low view a notch is limited to 0.8 of its height, for instance 339 at a height of 424,
    // so a fifth of what was in sight remains.
    EXPECT_NEAR(place() - before, 0.8f * area.view().height(), 1) << "nothing is passed unseen";
}

// Instantiates the registration for the row type. The tests never create such a row themselves;
// they come with the scene's list.
template struct Runtime::Registered<Tests::NumberedRow>;
