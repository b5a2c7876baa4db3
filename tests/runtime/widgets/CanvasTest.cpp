/*
 * Checks the quads that canvases hand over for painting: their order, place, colour and clipping.
 * A test builds a small tree below one screen canvas and calls painted(), which paints afresh and
 * returns the quads back to front. Changes to widgets show in the next call, while fades and
 * particles first need probe.run() to let time pass. Unless a test resizes it, the screen is 1080
 * × 1920 and a canvas unit is one pixel.
 */
#include "runtime/widgets/Canvas.h"

#include <set>

#include "WidgetTest.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Canvas2D.h"
#include "runtime/drawing/Font.h"
#include "runtime/drawing/Particles.h"
#include "runtime/drawing/Screen.h"
#include "runtime/widgets/Button.h"

using namespace Runtime;

namespace {

struct CanvasTest : WidgetTest {
    static std::vector<Quad2D> painted() { return paintCanvases(); }

    SceneObject& screen = Scene::create("Gui");
    Canvas& canvas = screen.add<Canvas>();
};

}  // namespace

// Panel, leaf and last come out in tree order, a parent before its child and a sibling after the
// whole branch before it.
TEST_F(CanvasTest, PaintsParentsBeforeChildrenAndGroupsFaded) {
    SceneObject& panel = square("panel", screen, {500, 500}, 300);
    SceneObject& leaf = square("leaf", panel, {600, 500}, 200);
    square("last", screen, {100, 100}, 50);
    leaf.get<Image>()->setColor({1, 0, 0, 0.5f});
    // The group's alpha multiplies into what lies below it: the white panel gets 0.5 and the leaf
    // 0.5 × 0.5 = 0.25, while "last" outside the group stays at 1.
    panel.add<CanvasGroup>().setAlpha(0.5f);
    rectangle(panel).setClips(true);

    const auto quads = painted();
    ASSERT_EQ(quads.size(), 3u);
    EXPECT_EQ(quads[0].corner, (Vector2{350, 350}));
    EXPECT_EQ(quads[0].across, (Vector2{300, 0}));
    EXPECT_FLOAT_EQ(quads[0].color.a, 0.5f);
    EXPECT_FLOAT_EQ(quads[1].color.a, 0.25f);
    // The leaf reaches from 500 to 700 but the panel ends at 650. The quad carries the panel's box
    // as its clip.
    EXPECT_EQ(quads[1].clip, (Box2{350, 350, 300, 300}));
    EXPECT_FLOAT_EQ(quads[2].color.a, 1);

    leaf.setActive(false);
    EXPECT_EQ(painted().size(), 2u);
    canvas.setEnabled(false);
    EXPECT_EQ(painted().size(), 0u);
}

TEST_F(CanvasTest, AWideGroundEndsExactlyWhereItShould) {
    constexpr float SIDE = 9000;
    SceneObject& ground = square("ground", screen, {}, SIDE);
    // These sizes give uneven scales. With a side of 9000 a tiny error in the scale grows large:
    // 0.00001 too much would already shift the far edge by 0.09 pixels.
    for (const auto& [width, height] : {std::pair(562, 1000), {1920, 704}, {2560, 1393}}) {
        Screen::resize(width, height);
        const Quad2D quad = painted().back();
        EXPECT_NEAR(quad.corner.x, ground.position().x - SIDE / 2 * Canvas::screenScale(), 0.01f) << width;
        EXPECT_NEAR(quad.across.x, SIDE * Canvas::screenScale(), 0.01f) << width;
    }
}

TEST_F(CanvasTest, FillsShowAShareOfAnImage) {
    Image& image = *square("image", screen, {500, 500}, 100).get<Image>();
    image.setFill(0.25f);
    // A quarter of 100 pixels leaves 25 across. Upwards the same share shortens the other side,
    // and clockwise it becomes a sweep instead of a shorter quad.
    EXPECT_EQ(painted()[0].across, (Vector2{25, 0}));
    image.setFillWay(Fill::Up);
    EXPECT_EQ(painted()[0].up, (Vector2{0, 25}));
    image.setFillWay(Fill::Clockwise);
    EXPECT_FLOAT_EQ(painted()[0].sweep, 0.25f);
    // An empty fill gives no quad at all, not one of zero width.
    image.setFill(0);
    EXPECT_TRUE(painted().empty());
}

TEST_F(CanvasTest, AButtonThatClosesForAMomentKeepsItsColours) {
    Button& button = square("button", screen, {500, 500}, 100).add<Button>();
    const auto alpha = [] { return painted()[0].color.a; };
    EXPECT_FLOAT_EQ(alpha(), 1);
    button.setInteractable(false);
    // The fade waits: after 0.3 seconds the colour is untouched, after 0.5 in all it is below 0.6.
    // A button closed for less than the delay doesn't flicker.
    probe.run(0.3f);
    EXPECT_FLOAT_EQ(alpha(), 1);
    probe.run(0.2f);
    EXPECT_LT(alpha(), 0.6f);

    // Opened while inactive and closed again before anything is painted, the button must look
    // closed at once. No time runs here, so a restarted delay would show as an alpha of 1.
    button.object().setActive(false);
    button.setInteractable(true);
    button.object().setActive(true);
    button.setInteractable(false);
    EXPECT_LT(alpha(), 0.6f) << "nobody has seen it open";
}

TEST_F(CanvasTest, LettersStandOnQuartersOfAPixelUntilTheyAreLarge) {
    square("text", screen, {500, 500}, 500).add<Text>().setText("iiiiiiii");
    for (const int scale : {1, 2}) {
        Screen::resize(1080 * scale, 1920 * scale);
        // Eight equal letters differ only in where they fall between pixels, so the number of
        // different parts tells how many shapes were drawn for them: several at normal size, a
        // single one at double size.
        std::set<float> shapes;
        for (const Quad2D& quad : painted())
            if (quad.kind == Quad2D::Kind::Glyph) shapes.insert(quad.part.x);
        EXPECT_EQ(shapes.size() > 1, scale == 1) << scale;
    }
}

TEST_F(CanvasTest, TheFullestPictureKeepsAllItsLetters) {
    // Twelve sizes of 26 letters make 312 different glyphs wanted in one painting.
    for (int size = 150; size < 162; ++size) {
        auto& text = square("text", screen, {500, 500}, 500).add<Text>();
        text.setText("ABCDEFGHIJKLMNOPQRSTUVWXYZ");
        text.setFontSize(static_cast<float>(size));
    }
    // The first painting may restart the font's picture while it fills. The second needs the same
    // letters and must find them there, or it would restart in every frame.
    painted();
    const int restarts = Font::restarts();
    painted();
    EXPECT_EQ(Font::restarts(), restarts);
}

TEST_F(CanvasTest, ParticlesFlyAmongTheWidgets) {
    SceneObject& panel = square("panel", screen, {500, 500}, 300);
    square("front", screen, {500, 500}, 50);
    SceneObject& coins = Scene::create("coins");
    coins.setParent(&panel, Keep::Local);
    coins.setPosition({540, 960, 0});
    auto& particles = coins.add<Particles>();
    // One particle of constant size without spread makes the expected place exact.
    particles.burst = 1;
    particles.rate = particles.spread = 0;
    particles.size = particles.endSize = 40;
    particles.velocity = {300, 400, 0};
    particles.play();
    probe.run(0.5f);
    const auto quads = painted();
    ASSERT_EQ(quads.size(), 3u);
    // Half a second at (300, 400) carries it (150, 200) from the centre, and half its size of 40
    // comes off for the corner. As quads[1] it lies between the panel it belongs to and the
    // sibling in front.
    EXPECT_NEAR(quads[1].corner.x, 540 + 150 - 20, 0.1f);
    EXPECT_NEAR(quads[1].corner.y, 960 + 200 - 20, 0.1f);
    EXPECT_NEAR(quads[1].across.x, 40, 0.01f);
}

TEST_F(CanvasTest, OneInTheWorldIsSeenThroughTheCamera) {
    SceneObject& eye = Scene::create("Camera");
    eye.setTag("MainCamera");
    eye.setPosition({0, 0, -10});
    eye.add<Camera>().orthographicSize = 5;

    SceneObject& hero = Scene::create("Hero");
    hero.setPosition({1, 2, 0});
    SceneObject& bar = Scene::create("Health");
    // The object stays inactive until its canvas is marked as one in the world.
    bar.setActive(false);
    bar.setParent(&hero, Keep::Local);
    bar.setLocalScale({0.01f, 0.01f, 0.01f});
    bar.add<Canvas>().setInWorld(true);
    bar.setActive(true);
    rectangle(bar).setSizeDelta({100, 20});
    bar.add<Image>();
    int taps = 0;
    bar.add<Button>().addHandler([&] { ++taps; });

    // 1920 pixels show 10 units, so a unit is 192 of them.
    ASSERT_EQ(painted().size(), 1u);
    const Quad2D before = painted()[0];
    // The bar is 100 × 0.01 = 1 unit wide and 0.2 high, so its corner lies 96 pixels left of and
    // 19.2 below the hero's place at (732, 1344).
    EXPECT_NEAR(before.corner.x, 540 + 192 - 96, 0.1f);
    EXPECT_NEAR(before.corner.y, 960 + 2 * 192 - 0.1f * 192, 0.1f);
    EXPECT_NEAR(before.across.x, 192, 0.1f);
    tap({540 + 192, 960 + 384});
    hero.setPosition({-1, 2, 0});
    probe.run(0.2f);  // until the button is up again
    // Two units to the left are 384 pixels. The second tap goes to the new place, so touches must
    // follow the camera's view as the painting does.
    EXPECT_NEAR(painted()[0].corner.x, before.corner.x - 384, 0.1f);
    tap({540 - 192, 960 + 384});
    EXPECT_EQ(taps, 2);
}
