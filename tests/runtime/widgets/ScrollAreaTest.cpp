#include "runtime/widgets/ScrollArea.h"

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

    void reload(int row) override {
        index = row;
        number->setText("Row " + std::to_string(row + 1));
    }
    void hide() override { ++hidden; }
    void describe(Fields& fields) override { fields.ref("number", number); }
};

}  // namespace Tests

namespace {

struct ScrollAreaTest : WidgetTest {
    ScrollAreaTest() : WidgetTest("rows") {}

    std::vector<int> inView() {
        std::vector<int> rows;
        for (const auto* row : area.content().object().allBelow<Tests::NumberedRow>()) rows.push_back(row->index);
        std::sort(rows.begin(), rows.end());
        return rows;
    }

    ScrollArea& area = at<ScrollArea>("Gui/List");
    RecyclingList& list = at<RecyclingList>("Gui/List");
};

}  // namespace

TEST_F(ScrollAreaTest, MakesOnlyTheRowsInView) {
    list.setRows(500);
    EXPECT_EQ(area.content().height(), 500 * 140);
    EXPECT_FLOAT_EQ(area.position().y, 1);
    const float view = area.view().height();
    const int fitting = static_cast<int>(std::ceil(view / 140));
    ASSERT_EQ(static_cast<int>(inView().size()), fitting);
    EXPECT_EQ(inView().front(), 0);

    area.setVertical(0);
    probe.step();
    EXPECT_EQ(inView().back(), 499);
    EXPECT_LE(static_cast<int>(area.content().object().children().size()), fitting + 1) << "rows are used again";

    scrollTo(area, {0, 0.5f}, 0.3f).play();
    probe.run(0.4f);
    EXPECT_FLOAT_EQ(area.position().y, 0.5f);
    const int middle = static_cast<int>((500 * 140 - view) / 2 / 140);
    EXPECT_EQ(inView().front(), middle);

    SceneObject& foreign = square("Unlock", area.content().object(), {500, 500}, 100);
    list.setRows(3);
    EXPECT_EQ(inView(), (std::vector{0, 1, 2}));
    EXPECT_TRUE(foreign.active());
    probe.step();
    EXPECT_FLOAT_EQ(area.position().y, 1) << "shorter than its view it stays at the top";
    const Box2 first = rectangle(*probe.object("Gui/List/View/Content/Row")).pixels(), around = area.view().pixels();
    EXPECT_NEAR(first.y + first.height, around.y + around.height, 0.5f);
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
    EXPECT_FLOAT_EQ(scrolled(), 200);
    EXPECT_FLOAT_EQ(area.content().object().localPosition().x, 0) << "it scrolls one way only";
    up(0, {700, 800});
    probe.run(0.2f);
    const float ran = scrolled();
    EXPECT_GT(ran, 250);
    down(0, {500, 600});
    probe.run(0.2f);
    EXPECT_LT(scrolled() - ran, 100) << "a finger stops it";
    up(0, {500, 600});

    area.setVertical(1);
    down(0, {500, 900});
    move(0, {500, 500});
    EXPECT_LT(scrolled(), 0);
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
    EXPECT_FLOAT_EQ(place(), top + 100);
    up(0, {500, 700});
    const float left = place();
    move(1, {600, 910});
    EXPECT_NEAR(place(), left + 10, 1) << "the other one goes on from where it is";
    move(1, {600, 950});
    EXPECT_NEAR(place(), left + 50, 1);
    up(1, {600, 950});
}

// As a row of goods does in a long shop.
TEST_F(ScrollAreaTest, OneToTheSideLeavesEverythingElseToTheListAroundIt) {
    list.setRows(500);
    SceneObject& shelf = square("shelf", area.content().object(), {500, 700}, 600);
    SceneObject& goods = square("goods", shelf, {1100, 700}, 1800);
    ScrollArea& row = shelf.add<ScrollArea>();
    row.setContent(rectangle(goods));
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
        EXPECT_EQ(scrolled(), scrolls ? Vector2(100, 0) : Vector2(0, 50));
        up(0, {400, 650});
        probe.run(1);

        row.setHorizontal(0);
        area.setVertical(1);
        down(0, {500, 600});
        move(0, {550, 700});
        move(0, {400, 750});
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
        const Vector2 onShelf{500, shelf.position().y};
        down(0, onShelf);
        probe.run(0.2f);
        EXPECT_LT(scrolled().y - ran, 50) << "a finger stops it";
        up(0, onShelf);

        area.setVertical(1);
        move(-1, {500, 600});
        Input::Feed::wheel({0, -1});
        probe.run(0.5f);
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

template struct Runtime::Registered<Tests::NumberedRow>;
