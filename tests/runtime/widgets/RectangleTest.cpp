/*
 * Checks how a rectangle derives its size and place from anchors, pivot, anchored position and
 * size delta, and how it works back from a position set from outside. The setters take effect
 * within the call, so results are read without running a frame. Most tests change a parent and
 * look at its child in canvas units, and the last compares world positions with pixels.
 */
#include "runtime/widgets/Rectangle.h"

#include <gtest/gtest.h>

#include "runtime/drawing/Screen.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Probe.h"
#include "runtime/widgets/Canvas.h"

using namespace Runtime;

namespace {

// Lengths pass through several float steps, so they are compared to a thousandth of a unit.
bool near(Vector2 a, Vector2 b) { return (a - b).length() < 1e-3f; }

// A canvas on a screen of half the reference size, with a parent of 400 × 200 whose pivot is its lower left corner.
struct RectangleTest : testing::Test {
    // Members are built in order: the probe has to come before the objects created below and is
    // destroyed after these references.
    Probe probe{[] {
        Options options;
        options.assets = KORVATH_TEST_ASSETS;
        options.scene = "";
        options.width = 540;
        options.height = 960;
        return options;
    }()};
    SceneObject& screen = Scene::create("Gui");
    Canvas& canvas = screen.add<Canvas>();
    Rectangle& parent = make("Parent", screen);
    Rectangle& child = make("Child", parent.object());

    RectangleTest() {
        parent.setSizeDelta({400, 200});
        parent.setPivot({0, 0});
    }

    // Attaches the object before asking for its rectangle. Keep::Local leaves its local values as
    // they are under the new parent.
    static Rectangle& make(const char* name, SceneObject& above) {
        SceneObject& object = Scene::create(name);
        object.setParent(&above, Keep::Local);
        return rectangle(object);
    }
};

}  // namespace

TEST_F(RectangleTest, FollowsItsParentWithinTheCall) {
    struct Case {
        Vector2 low, high, pivot, at, delta;
        Vector2 size, local, offsetMin, offsetMax;
    };
    // In the first case the anchor lies at (200, 100), so the pivot is at (210, 120), and half the
    // size of (80, 40) to either side gives the offsets (-30, 0) and (50, 40). Where anchors
    // differ, the delta adds to the span between them: the last case has 0.75 - 0.25 of 400, which
    // is 200, plus 0.
    const Case cases[] = {
        {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {10, 20}, {80, 40}, {80, 40}, {210, 120}, {-30, 0}, {50, 40}},
        {{0, 1}, {0, 1}, {0, 1}, {5, -7}, {80, 40}, {80, 40}, {5, 193}, {5, -47}, {85, -7}},
        {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {-20, -10}, {380, 190}, {200, 100}, {10, 5}, {-10, -5}},
        {{0.25f, 0}, {0.75f, 1}, {0, 0.5f}, {3, 0}, {0, 0}, {200, 200}, {103, 100}, {3, 0}, {3, 0}},
    };
    // One child serves for the whole table, so a case sets all four values and leaves nothing from
    // the one before.
    for (const Case& each : cases) {
        child.setAnchors(each.low, each.high);
        child.setPivot(each.pivot);
        child.setAnchoredPosition(each.at);
        child.setSizeDelta(each.delta);
        const Vector3 local = child.object().localPosition();
        EXPECT_TRUE(near(child.size(), each.size)) << child.width() << " " << child.height();
        EXPECT_TRUE(near({local.x, local.y}, each.local)) << local.x << " " << local.y;
        EXPECT_TRUE(near(child.offsetMin(), each.offsetMin));
        EXPECT_TRUE(near(child.offsetMax(), each.offsetMax));
        EXPECT_EQ(child.anchoredPosition(), each.at);
    }

    child.setAnchors({0, 0}, {1, 1});
    child.setOffsetMin({30, 20});
    child.setOffsetMax({-40, -10});
    // Margins of 30 and 40 leave 330 of 400, those of 20 and 10 leave 170 of 200. When the parent
    // grows, the margins stay and the size follows.
    EXPECT_TRUE(near(child.size(), {330, 170}));
    parent.setSizeDelta({500, 300});
    EXPECT_TRUE(near(child.size(), {430, 270}));
    EXPECT_TRUE(near(child.offsetMin(), {30, 20}));
}

TEST_F(RectangleTest, TakesOverALocalPositionSetByHand) {
    child.setAnchors({1, 1}, {1, 1});
    child.setAnchoredPosition({0, 0});
    child.object().setLocalPosition({390, 180, 0});
    // The anchor is the parent's upper right corner at (400, 200), so (390, 180) means (-10, -20)
    // from it.
    EXPECT_TRUE(near(child.anchoredPosition(), {-10, -20}));
    parent.setSizeDelta({800, 400});
    EXPECT_TRUE(near(child.anchoredPosition(), {-10, -20}));
    // The position set by hand has become part of the layout: the corner moves to 800 and the
    // child to 790.
    EXPECT_FLOAT_EQ(child.object().localPosition().x, 790);
}

TEST_F(RectangleTest, KeepsItsLayoutOrItsPlaceUnderANewParent) {
    Rectangle& other = make("Other", screen);
    other.setSizeDelta({100, 100});
    other.setAnchoredPosition({0, 300});
    child.setAnchors({1, 0}, {1, 0});
    child.setAnchoredPosition({-15, 25});

    child.object().setParent(&other.object(), Keep::Local);
    EXPECT_EQ(child.anchoredPosition(), (Vector2{-15, 25}));
    // The anchored position is kept and the place follows: the other's right edge is 50 from its
    // middle, less 15 gives 35.
    EXPECT_FLOAT_EQ(child.object().localPosition().x, 35);

    const Vector3 before = child.object().position();
    child.object().setParent(&parent.object(), Keep::World);
    EXPECT_LT(distance(child.object().position(), before), 1e-3f);
    const Vector3 local = child.object().localPosition();
    // Now the place in the world is kept and the anchored position is worked out anew, from the
    // parent's lower right corner at (400, 0).
    EXPECT_TRUE(near(child.anchoredPosition(), {local.x - 400, local.y}));
}

TEST_F(RectangleTest, WorldPositionsBelowAScreenCanvasArePixels) {
    EXPECT_FLOAT_EQ(Canvas::screenScale(), 0.5f);
    Rectangle& corner = make("Corner", screen);
    corner.setAnchors({1, 1}, {1, 1});
    corner.setAnchoredPosition({-100, -200});
    corner.setSizeDelta({80, 40});
    const Vector3 at = corner.object().position();
    // At a scale of 0.5 the distance (-100, -200) becomes (-50, -100) pixels from the screen's
    // corner (540, 960).
    EXPECT_TRUE(near({at.x, at.y}, {490, 860}));
    const Box2 pixels = corner.pixels();
    EXPECT_TRUE(near({pixels.x, pixels.y}, {470, 850}));
    EXPECT_TRUE(near({pixels.width, pixels.height}, {40, 20}));

    Screen::resize(1920, 960);
    const Vector3 moved = corner.object().position();
    // The scale remains 0.5 at this height, so the corner stays 50 pixels from the right edge, now
    // at 1920.
    EXPECT_TRUE(near({moved.x, moved.y}, {1870, 860})) << "the canvas takes the window's new size";
}
