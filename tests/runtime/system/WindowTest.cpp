/*
 * Draws real scenes and judges them by the colour of single pixels, and checks how the game's
 * window behaves when it is hidden, behind others or on a weak card. Tests on Pictures or
 * Portraits build their scene by hand and photograph it; seenAt() finds the pixel of a world point
 * with the camera's own toScreen(). Tests on OwnWindow run an App with its window instead. Three
 * SDL functions are replaced here for the whole test program, steered by cardIsOld and liesBehind,
 * so a test that sets one of these has to set it back.
 */
#include "runtime/system/Window.h"

#include <dlfcn.h>
#include <epoxy/gl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdlib>
#include <string>
#include <string_view>

#include "OwnWindow.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Light.h"
#include "runtime/drawing/MeshCombiner.h"
#include "runtime/drawing/Particles.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/drawing/Shading.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"
#include "runtime/system/Probe.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"

// LeakSanitizer calls this by name at the end, and a nonzero answer skips its search for leaks.
// Runs in which no window was opened are still searched.
extern "C" int __lsan_is_turned_off() { return Runtime::windowOpened; }

// A card that can't draw the game. The processor does if the driver is asked for it before it meets the display.
namespace {
bool cardIsOld = false, processorDraws = false;
}
// A function of this name in the test program is found before the one in SDL's library, so calls
// land here and RTLD_NEXT leads on to the real one. The variable is read at this moment, so a
// request made only after this call doesn't count.
extern "C" int SDL_InitSubSystem(uint32_t systems) {
    const char* asked = std::getenv("LIBGL_ALWAYS_SOFTWARE");
    processorDraws = asked && std::string_view(asked) == "1";
    static const auto original = reinterpret_cast<decltype(&SDL_InitSubSystem)>(dlsym(RTLD_NEXT, "SDL_InitSubSystem"));
    return original(systems);
}
extern "C" SDL_GLContext SDL_GL_CreateContext(SDL_Window* window) {
    static const auto original =
        reinterpret_cast<decltype(&SDL_GL_CreateContext)>(dlsym(RTLD_NEXT, "SDL_GL_CreateContext"));
    return cardIsOld && !processorDraws ? nullptr : original(window);
}

// Other windows keep the focus.
namespace {
bool liesBehind = false;
}
extern "C" uint32_t SDL_GetWindowFlags(SDL_Window* window) {
    static const auto original =
        reinterpret_cast<decltype(&SDL_GetWindowFlags)>(dlsym(RTLD_NEXT, "SDL_GetWindowFlags"));
    return original(window) & (liesBehind ? ~uint32_t{SDL_WINDOW_INPUT_FOCUS} : ~0u);
}

namespace Runtime {
namespace {

// What cameras draw into, besides textures.
size_t drawingBuffers() {
    size_t count = 0;
    // OpenGL can't be asked how many there are, so the names are tried one by one. That needs a
    // current context, and it counts only names below 1000, which is enough as long as the driver
    // hands out small numbers.
    for (unsigned name = 1; name < 1000; ++name) count += glIsRenderbuffer(name);
    return count;
}

// From 0 for black to 3 for white; alpha doesn't count.
float brightness(Color color) { return color.r + color.g + color.b; }

// A floor seen from above at a slant, the sun behind the left shoulder.
class Pictures : public testing::Test {
protected:
    // probe is initialised before this body runs, so there is a program to create objects in.
    // Stepping back 20 along its own view puts the origin in the middle of the picture. The
    // sunlight falls at 45 degrees towards +x, so a shadow reaches as far to +x as its solid is
    // high.
    Pictures() {
        windowOpened = true;
        SceneObject& eye = Scene::create("Camera");
        eye.setTag("MainCamera");
        eye.setAngles({50, 0, 0});
        eye.setPosition(eye.forward() * -20);
        camera = &eye.add<Camera>();
        camera->orthographicSize = 5;
        SceneObject& sun = Scene::create("Sun");
        sun.setAngles({45, 90, 0});
        sun.add<Light>();
        put("plane", "Tiles", {0, 0, 0}, 40);
    }

    static Options options() {
        Options options;
        options.scene = "";
        options.width = 180;
        options.height = 320;
        options.assets = KORVATH_ASSETS;
        return options;
    }
    static SceneObject& put(const char* mesh, const char* material, Vector3 at, float size = 1) {
        SceneObject& object = Scene::create(mesh);
        object.setPosition(at);
        object.setLocalScale({size, size, size});
        auto& renderer = object.add<MeshRenderer>();
        renderer.setMesh(mesh);
        renderer.setMaterials({material});
        return object;
    }
    static void putMark(const char* color, Vector3 at, float width) {
        put("cylinder", color, at).setLocalScale({width, 0.02f, width});
    }
    static Line& putLine(Vector3 from, Vector3 to, float width) {
        auto& line = Scene::create("Line").add<Line>();
        line.points = {from, to};
        line.width = width;
        line.color = line.endColor = {1, 0, 0, 1};
        return line;
    }
    // Takes a new photograph at each call, so it shows the scene as it is now. Where many points
    // of one moment are compared, take one Snapshot and read them all from it.
    Color seenAt(Vector3 world) const {
        const Vector3 pixel = camera->toScreen(world);
        return Window::photograph().at({pixel.x, pixel.y});
    }

    Probe probe{options()};
    Camera* camera;
};

TEST_F(Pictures, ASolidStandsWhereTheCameraSaysAndThrowsItsShadow) {
    // Both colours are taken before the ball is there. At 45 degrees its shadow falls around x =
    // 0.8, the height of its middle, and covers 1.4, which the ball itself doesn't.
    const Color floor = seenAt({0, 0, 0}), beside = seenAt({1.4f, 0, 0});
    SceneObject& ball = put("ball", "red", {0, 0.8f, 0}, 1.6f);
    const Color red = seenAt({0, 0.8f, 0});
    EXPECT_GT(red.r, red.g * 1.8f);
    EXPECT_LT(brightness(seenAt({1.4f, 0, 0})), brightness(beside) * 0.8f);
    ball.setActive(false);
    EXPECT_EQ(seenAt({0, 0, 0}), floor);
}

TEST_F(Pictures, APhotographMayBeSmallerThanAWindow) {
    const Snapshot seen = Window::photograph();
    EXPECT_EQ(std::pair(seen.width, seen.height), std::pair(180, 320));
}

TEST_F(Pictures, NeedNoDisplayWhateverDriverTheWindowsHave) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    EXPECT_NO_THROW(Window::photograph());
    unsetenv("SDL_VIDEODRIVER");
}

// Another file in the place of /dev/null would harm the whole system.
TEST_F(Pictures, GoIntoWhatIsThereAndDontReplaceIt) {
    // This file has no name in a folder, so a picture written beside it and moved over it would
    // never arrive; its length would stay 0.
    const int file = memfd_create("picture", MFD_CLOEXEC);
    Window::photograph("/proc/self/fd/" + std::to_string(file));
    EXPECT_GT(lseek(file, 0, SEEK_END), 0);
    close(file);
}

TEST_F(Pictures, TheProcessorDrawsWhatAnOldCardCannot) {
    constexpr const char* ASKED = "LIBGL_ALWAYS_SOFTWARE";
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    cardIsOld = true;
    // The window has to ask for the processor itself when the card fails, even over a "0" of the
    // user, and put the variable back: to "0" here, to unset below.
    setenv(ASKED, "0", 1);
    EXPECT_NO_THROW(Window(180, 320));
    EXPECT_STREQ(std::getenv(ASKED), "0");
    unsetenv(ASKED);
    EXPECT_NO_THROW(Window(180, 320));
    EXPECT_EQ(std::getenv(ASKED), nullptr);
    cardIsOld = false;
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
}

TEST_F(Pictures, AFloorThatReachesBehindTheEyeStaysWhereItIs) {
    put("plane", "Chapter1Floor", {0, 0.1f, 0}, 40);
    camera->orthographic = false;
    camera->object().setAngles({0, 0, 0});
    // The floor is 40 wide, so it ends at z = -20, 0.1 behind the eye. Triangles that reach behind
    // the eye have to be cut, or their corners there would be thrown across the picture.
    camera->object().setPosition({0, 1.1f, -19.9f});  // its edge lies a little behind
    const Color floor = seenAt({0, 0.1f, -16});
    EXPECT_GT(floor.g, floor.b * 1.2f);
}

// It shakes at each hard blow.
TEST_F(Pictures, ShadowsStayOnAWideFloorWhenTheCameraShakes) {
    camera->orthographicSize = 9.6f;
    put("plane", "Tiles", {0, 0.01f, 0}, 36);
    const float row[] = {-4, -2, 0, 2, 4};
    for (const float z : row) put("box", "red", {0, 0.8f, z}, 1.6f);
    const Vector3 still = camera->object().angles();
    for (const float roll : {-0.2f, 0.2f}) {
        camera->object().setAngles(still + Vector3{0, 0, roll});
        const float floor = brightness(seenAt({-2, 0, 0}));
        for (const float z : row) EXPECT_LT(brightness(seenAt({1.2f, 0, z})), floor * 0.8f) << z;
    }
}

TEST_F(Pictures, AMarkOnTheGroundIsSeenThroughAHigherOne) {
    putMark("#000000C0", {0, 0.05f, -0.5f}, 2);  // its middle is nearer to the eye
    putMark("#FF000040", {0, 0.09f, 0.5f}, 2);
    // Marks of width 2 overlap from z = -0.5 to 0.5. At 0 both count, at 1.2 the upper alone, so
    // the lower one must be drawn first although it is nearer.
    EXPECT_LT(brightness(seenAt({0, 0.09f, 0})), brightness(seenAt({0, 0.09f, 1.2f})) * 0.6f);
}

TEST_F(Pictures, MarksAtOneHeightDontTearEachOther) {
    putMark("#00000080", {-0.9f, 0.05f, 0.3f}, 4);
    putMark("#00000080", {0.9f, 0.05f, -0.2f}, 3.7f);
    const Snapshot picture = Window::photograph();
    const auto at = [&](Vector3 world) {
        const Vector3 pixel = camera->toScreen(world);
        return brightness(picture.at({pixel.x, pixel.y}));
    };
    // Both discs cover the whole grid: its corner farthest from the first is 1.78 away, from the
    // second 1.72, with radii of 2 and 1.85. If the two fought for the same depth, some points
    // would show just one of them.
    const float both = at({0, 0.06f, 0});
    for (float x = -0.5f; x <= 0.5f; x += 0.1f)
        for (float z = -0.8f; z <= 0.8f; z += 0.1f) EXPECT_NEAR(at({x, 0.06f, z}), both, 0.1f) << x << ", " << z;
}

TEST_F(Pictures, WhatIsAheadShowsBelowOthersWhereItStands) {
    const Vector3 middle{0.3f, 0.5f, 0}, beside{-0.1f, 0.5f, 0};
    auto& shot = *put("ball", "#FF0000 glow 1", middle, 0.4f).get<MeshRenderer>();
    const Color red = seenAt(middle);
    put("ball", "#3040FF", {0, 1.2f, 0}, 1.2f);
    const Color blue = seenAt(beside);
    EXPECT_NE(seenAt(middle), red);
    shot.ahead = 2;
    EXPECT_EQ(seenAt(middle), red);
    EXPECT_EQ(seenAt(beside), blue);
}

TEST_F(Pictures, ACoreLightensTheMiddleOfALineAndFadesWithIt) {
    Line& line = putLine({-2, 1, 0}, {2, 1, 0}, 0.6f);
    // The line fades out over its length of 4. At x = 1.9 it has gone 3.9 / 4 of the way, so about
    // 0.025 of its alpha is left, and a core that fades with it can add little there.
    line.endColor = {1, 0, 0, 0};
    const Vector3 middle{-1, 1, 0}, edge{-1, 1, 0.22f}, end{1.9f, 1, 0};
    const Color plain = seenAt(middle), edgeBefore = seenAt(edge), endBefore = seenAt(end);
    line.core = {1, 1, 1, 1};
    EXPECT_GT(seenAt(middle).g, plain.g + 0.4f);
    EXPECT_EQ(seenAt(edge), edgeBefore);
    EXPECT_NEAR(seenAt(end).g, endBefore.g, 0.1f);
}

TEST_F(Pictures, AThinLineDoesntBreakIntoDots) {
    // 320 pixels show 2 * 5 units of height, so a unit has 32. The line is half a pixel wide and
    // would miss the middle of many pixels if drawn at its true width.
    constexpr float PIXEL = 1 / 32.0f;
    putLine({-2, 1, 0}, {2, 1, 0.4f}, PIXEL / 2);
    const Snapshot picture = Window::photograph();
    for (float x = -1.9f; x < 1.9f; x += PIXEL) {
        const Vector3 pixel = camera->toScreen({x, 1, 0.2f + x * 0.1f});
        const Color seen = picture.at({pixel.x, pixel.y});
        EXPECT_GT(seen.r, seen.b * 2) << x;
    }
}

TEST_F(Pictures, WidgetsLieOverTheSceneInTheirOrder) {
    SceneObject& canvas = Scene::create("Gui");
    canvas.add<Canvas>();
    const auto add = [&](Color color, float size) {
        SceneObject& object = Scene::create("Panel");
        object.setParent(&canvas, Keep::Local);
        object.add<Rectangle>().setSize({size, size});
        object.add<Image>().setColor(color);
    };
    add({0, 0, 1, 1}, 600);
    add({1, 0, 0, 0.5f}, 300);
    probe.step();
    const Snapshot seen = Window::photograph();
    EXPECT_NEAR(seen.at({90, 160}).r, 0.5f, 0.01f);
    EXPECT_NEAR(seen.at({90, 160}).b, 0.5f, 0.01f);
    EXPECT_EQ(seen.at({50, 160}), (Color{0, 0, 1, 1}));
    EXPECT_GT(seen.at({20, 160}).g, 0.2f);  // the floor
}

TEST_F(Pictures, AStillSceneIsKeptUntilSomethingMovesOrHidesIt) {
    SceneObject& canvas = Scene::create("Gui");
    canvas.add<Canvas>();
    SceneObject& curtain = Scene::create("Curtain");
    curtain.setParent(&canvas, Keep::Local);
    curtain.add<Rectangle>().setSize({5000, 5000});
    curtain.add<Image>().setColor({0, 0, 1, 1});
    const auto seen = [&](bool hidden) {
        curtain.setActive(hidden);
        probe.step();
        return seenAt({0, 0, 0});
    };
    const Color floor = seen(false);
    for (int i = 0; i < 8; ++i) ASSERT_EQ(seen(false), floor);
    EXPECT_EQ(seen(true), (Color{0, 0, 1, 1}));
    // Comes while the curtain hides the scene. A picture kept from before would still show the
    // bare floor when the curtain goes.
    put("ball", "red", {0, 0, 0}, 2);
    for (int i = 0; i < 8; ++i) seen(true);
    EXPECT_GT(seen(false).r, floor.r * 1.2f);
}

TEST_F(Pictures, NothingShowsWhereAnImageIsNotFilledYet) {
    SceneObject& canvas = Scene::create("Gui");
    canvas.add<Canvas>();
    const Color floor = Window::photograph().at({60, 160});
    SceneObject& ring = Scene::create("Ring");
    ring.setParent(&canvas, Keep::Local);
    ring.add<Rectangle>().setSize({600, 600});
    auto& image = ring.add<Image>();
    image.setColor({1, 0, 0, 1});
    image.setFillWay(Fill::Clockwise);
    image.setFill(0.5f);
    probe.step();
    const Snapshot seen = Window::photograph();
    EXPECT_EQ(seen.at({120, 160}), (Color{1, 0, 0, 1}));
    EXPECT_EQ(seen.at({60, 160}), floor);
}

TEST_F(Pictures, TheLightAroundADiscIsRound) {
    SceneObject& canvas = Scene::create("Gui");
    canvas.add<Canvas>();
    const auto make = [&](const char* name) -> SceneObject& {
        SceneObject& made = Scene::create(name);
        made.setParent(&canvas, Keep::Local);
        return made;
    };
    SceneObject& night = make("Night");
    night.add<Rectangle>().setSize({5000, 5000});
    night.add<Image>().setColor({0, 0, 0, 1});
    SceneObject& disc = make("Disc");
    // How many canvas units make one pixel: a scale of 0.25 gives 4. The disc is 40 pixels wide
    // with a radius of 20, thus a circle.
    const float pixel = 1 / disc.worldScale().x;
    disc.add<Rectangle>().setSize(Vector2{40, 40} * pixel);
    auto& image = disc.add<Image>();
    image.surface.radius = 20 * pixel;
    image.surface.shadow = 60 * pixel;
    image.surface.shadowColor = {1, 1, 1, 1};
    probe.step();
    const Snapshot seen = Window::photograph();
    const Vector2 middle{static_cast<float>(seen.width) / 2, static_cast<float>(seen.height) / 2};
    // Both points are about 45 pixels from the middle, as 32 * sqrt(2) = 45.3, so a round light is
    // equally bright at them.
    const float beside = seen.at(middle + Vector2{45, 0}).r, aslant = seen.at(middle + Vector2{32, 32}).r;
    EXPECT_GT(beside, 0.1f);
    EXPECT_NEAR(aslant, beside, 0.02f);
}

// A second camera sees a bright ball; an image shows the picture that it draws.
struct Portraits : Pictures {
    Portraits() : eye(Scene::create("Portrait")) {
        // 100 units to the side, far off the floor and out of the main camera's sight, so the ball
        // can reach the middle of the window only through the picture. Camera and image meet by
        // the name "portrait".
        eye.setPosition({100, 0.5f, -5});
        auto& portrait = eye.add<Camera>();
        portrait.orthographicSize = 0.4f;
        portrait.picture = "portrait";
        put("ball", "Light", {100, 0.5f, 0});
        SceneObject& canvas = Scene::create("Gui");
        canvas.add<Canvas>();
        SceneObject& frame = Scene::create("Frame");
        frame.setParent(&canvas, Keep::Local);
        frame.add<Rectangle>().setSize({400, 400});
        frame.add<Image>().setPicture(&Picture::live("portrait"));
        probe.step();
    }

    static bool shown() { return brightness(Window::photograph().at({90, 160})) > 2.8f; }

    SceneObject& eye;
};

TEST_F(Portraits, AreDrawnByAnotherCameraIntoAPictureThatAnImageShows) { EXPECT_TRUE(shown()); }

TEST_F(Portraits, TakeNoMoreMemoryAfterAChangeOfSizeAndLessWhenTheirCameraSleeps) {
    EXPECT_TRUE(shown());
    // Counted after a first drawing, when the buffers are there. Each new size has to free the old
    // ones, or the count would grow.
    const size_t buffers = drawingBuffers();
    for (const int side : {60, 300, 90}) {
        Picture::live("portrait", side, side);
        EXPECT_TRUE(shown()) << side;
        EXPECT_EQ(drawingBuffers(), buffers) << side;
    }
    eye.setActive(false);
    EXPECT_TRUE(shown()) << "it stays";
    EXPECT_LT(drawingBuffers(), buffers) << "what smoothed its edges has gone";
}

// An effect that finds nothing in the shadow.
struct NoShadow : Component, Shading::BeforeView {
    void onBeforeView() override {
        Shading::drawSolids(sheet, {}, 0, "");
        Shading::set(Shading::property("_ProjectedShadowTexture"), std::weak_ptr(sheet));
        Shading::set(Shading::property("_ProjectedShadowMatrix"), Matrix4{});
    }
    const std::shared_ptr<Shading::Sheet> sheet = Shading::makeSheet(64, 64);
};

TEST_F(Portraits, KeepTheirShadowsToThemselves) {
    const Color floor = seenAt({1.4f, 0, 0});
    put("ball", "red", {0, 0.8f, 0}, 1.6f);
    // On the portrait's camera the effect must not touch the main view. The same effect on the
    // main camera, below, takes the shadow away there, which shows that it works at all.
    eye.add<NoShadow>();
    EXPECT_LT(brightness(seenAt({1.4f, 0, 0})), brightness(floor) * 0.8f);
    camera->object().add<NoShadow>();
    EXPECT_GE(brightness(seenAt({1.4f, 0, 0})), brightness(floor) * 0.99f);
}

TEST_F(Pictures, WhatACombinerHidesIsStillSeenWhereItIs) {
    SceneObject& coin = put("ball", "green", {0, 0.5f, 0});
    SceneObject& holder = Scene::create("Combiner");
    auto& combiner = holder.add<MeshCombiner>();
    combiner.add({&coin});
    // apply() turns the coin's own renderer off and draws the coin in its place, so from here on
    // the combiner has to follow the coin when it moves or sleeps. clear() turns the renderer on
    // again.
    combiner.apply();
    EXPECT_FALSE(coin.get<MeshRenderer>()->enabled());
    const auto isGreen = [](Color color) { return color.g > color.r * 1.3f; };
    EXPECT_TRUE(isGreen(seenAt({0, 0.5f, 0})));
    coin.setPosition({2, 0.5f, 2});
    EXPECT_FALSE(isGreen(seenAt({0, 0.5f, 0})));
    EXPECT_TRUE(isGreen(seenAt({2, 0.5f, 2})));
    coin.setActive(false);
    EXPECT_FALSE(isGreen(seenAt({2, 0.5f, 2})));
    coin.setActive(true);
    combiner.clear();
    EXPECT_TRUE(coin.get<MeshRenderer>()->enabled());
}

TEST_F(Pictures, AMaterialMayBeAColourAndAnObjectIsTintedWithoutLosingIt) {
    auto& ball = *put("ball", "#2040FF glow 1", {0, 0.8f, 0}, 1.6f).get<MeshRenderer>();
    const auto seen = [&] { return seenAt({0, 0.8f, 0}); };
    const Color own = seen();
    EXPECT_GT(own.b, own.r * 4);
    ball.tint = {1, 0, 0, 1};
    EXPECT_GT(seen().r, seen().b * 4);
    // The alpha of tint is its strength: at 1 the ball turns red, at 0 its own colour is back
    // unchanged.
    ball.tint.a = 0;
    EXPECT_EQ(seen(), own);
    const Color floor = seenAt({-2, 0, 0});
    ball.opacity = 0.5f;
    EXPECT_GT(seen().r, own.r + 0.1f);
    EXPECT_LT(seen().r, floor.r);
    // A colour in place of a material's name must not be reported as a missing material.
    EXPECT_TRUE(probe.console().empty());
}

TEST_F(Pictures, SparksStayInTheWorldWhileTheirMissileFliesOn) {
    for (const bool stays : {false, true}) {
        const Color floor = seenAt({0, 0.3f, 0});
        SceneObject& missile = Scene::create("Missile");
        missile.setPosition({0, 0.3f, 0});
        auto& sparks = missile.add<Particles>();
        // Eight sparks at one spot, with none to follow, so the brightness at the start tells
        // whether they stayed there or went along to x = 3.
        sparks.burst = 8;
        sparks.rate = sparks.spread = 0;
        sparks.size = 1;
        sparks.staysInWorld = stays;
        sparks.play();
        missile.setPosition({3, 0.3f, 0});
        probe.step();
        EXPECT_EQ(brightness(seenAt({0, 0.3f, 0})) > brightness(floor) + 0.3f, stays);
        missile.destroy();
        probe.step();
    }
}

// Counts how often it is drawn.
struct Counted : MeshRenderer {
    void draw(DrawList& list) const override {
        ++times;
        MeshRenderer::draw(list);
    }
    mutable int times = 0;
};

// SDL switches the screen saver off when its video starts, so the window has to allow it again.
TEST_F(OwnWindow, LetsTheScreenLock) { EXPECT_TRUE(SDL_IsScreenSaverEnabled()); }

// The player is elsewhere, and no loss of the focus will tell of it.
TEST_F(OwnWindow, KnowsThatItOpenedBehindOthers) {
    liesBehind = true;
    // No event tells of the lost focus; pump() has to look at the window's flags, which
    // SDL_GetWindowFlags() above now gives without it.
    Window::current()->pump();
    liesBehind = false;
    EXPECT_TRUE(World::appPaused());
}

TEST_F(OwnWindow, IsDrawnAgainWhenItComesBackAndNotBefore) {
    SceneObject& eye = Scene::create("Camera");
    eye.setPosition({0, 0, -10});
    eye.add<Camera>();
    auto& wall = Scene::create("Wall").add<Counted>();
    wall.object().setLocalScale({50, 50, 1});
    wall.setMaterials({"red"});
    const auto framesDrawn = [&] {
        const int before = wall.times;
        for (int i = 0; i < 10; ++i) app->frame(Probe::FRAME);
        return wall.times - before;
    };
    const auto red = [] {
        uint8_t pixel[4];
        glReadPixels(90, 160, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
        return pixel[0];
    };
    EXPECT_EQ(framesDrawn(), 10);
    EXPECT_GT(red(), 100);
    hide();
    // Wipes the last picture, so red at the end can only come from a new drawing.
    glClear(GL_COLOR_BUFFER_BIT);
    EXPECT_EQ(framesDrawn(), 0);
    show();
    app->frame(Probe::FRAME);
    EXPECT_GT(red(), 100) << "though nothing has moved meanwhile";
}

TEST_F(Pictures, UnknownNamesShowAPlaceholderAndOneLineEach) {
    put("no such mesh", "no such material", {0, 0.5f, 0});
    const Color seen = seenAt({0, 0.5f, 0});
    EXPECT_GT(seen.r, seen.g);
    // A second photograph of the same scene must not repeat the two lines.
    Window::photograph();
    ASSERT_EQ(probe.console().size(), 2u);
    EXPECT_EQ(probe.console()[0].message, "There is no mesh \"no such mesh\".");
    EXPECT_EQ(probe.console()[1].message, "There is no material \"no such material\".");
}

}  // namespace
}  // namespace Runtime
