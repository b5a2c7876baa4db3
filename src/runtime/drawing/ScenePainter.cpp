/*
 * Draws the cameras' views into targets of its own, then shows them in the window, and draws the
 * scene again only when the last result may not be reused. look() comes first in a frame: it
 * gathers the scene, light and cameras and compares them with the last ones. draw() or
 * drawPictures() then asks rests(), which goes by that comparison, the time and the number of
 * things. Cameras with a picture name draw into `live`, the others share `screen`; words for the
 * window are put on top last, in its full size.
 */
#include "runtime/drawing/ScenePainter.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>
#include <vector>

#include "runtime/base/Style.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Shaders.h"
#include "runtime/drawing/Sunlight.h"
#include "runtime/drawing/Textures.h"
#include "runtime/drawing/View.h"

namespace Runtime {
namespace {

struct Ease {
    bool smooth;  // four samples a pixel
    float scale;
    int shadows;  // their picture is smaller by so much
};
// Indexed by `ease`. At level 2 a window 1000 pixels wide is drawn 850 wide, without smoothing.
constexpr std::array<Ease, ScenePainter::MOST_EASE + 1> EASES{
    {{true, 1, 1}, {false, 1, 1}, {false, 0.85f, 2}, {false, 0.66f, 2}}};

Vector2 sizeOf(const Gl::Target& target) {
    return {static_cast<float>(target.width()), static_cast<float>(target.height())};
}

// The camera's view is in shares of the target, so it is turned into whole pixels here.
void useView(const Camera& camera, Vector2 size) {
    const auto pixel = [](float value) { return static_cast<int>(std::lround(value)); };
    glViewport(pixel(camera.view.x * size.x), pixel(camera.view.y * size.y), pixel(camera.view.width * size.x),
               pixel(camera.view.height * size.y));
}

Vector2 within(const Camera& camera, Vector2 size) { return {size.x * camera.view.width, size.y * camera.view.height}; }

// Such a camera fills every pixel itself, so nothing needs to be cleared before it.
bool covers(const Camera& camera) { return camera.clears && camera.view == Box2{0, 0, 1, 1}; }

}  // namespace

// Draws the dark corners once, for show() to lay over each frame. It calls OpenGL, so a context
// must be current.
ScenePainter::ScenePainter(CanvasPainter& letters)
    : flats(letters),
      backgroundLook("background", {Shaders::SCREEN_VERTEX}, {Shaders::BACKGROUND_LOOK}),
      showLook("show", {Shaders::BOX_VERTEX}, {Shaders::SHOW_LOOK}) {
    corners.use();
    const Gl::Program cornersLook("corners", {Shaders::SCREEN_VERTEX}, {Shaders::CORNERS_LOOK});
    cornersLook.use();
    cover.draw();
}

// Takes back the textures handed out by drawPicture before the targets that own them go.
ScenePainter::~ScenePainter() {
    for (const auto& [name, targets] : live) Textures::assign(Picture::live(name), 0);
}

// Another size replaces the plain target and drops the smooth one. After that the smooth one is
// made or dropped as the ease asks.
void ScenePainter::prepare(Targets& targets, int width, int height) const {
    if (!targets.plain || targets.plain->width() != width || targets.plain->height() != height)
        targets = {nullptr, std::make_unique<Gl::Target>(Gl::Target::Kind::Color, width, height)};
    if (EASES[ease].smooth == (targets.smooth != nullptr)) return;
    targets.smooth =
        targets.smooth ? nullptr : std::make_unique<Gl::Target>(Gl::Target::Kind::SmoothColor, width, height);
}

void ScenePainter::look() {
    // The last list moves to `before`, and gather() empties the older one and fills it again,
    // reusing its memory.
    std::swap(list, before);
    list.gather();
    const Sunlight lastLight = std::exchange(light, Sunlight::ofScene());
    std::vector<Eye> seeing;
    for (const Camera* camera : Camera::all())
        seeing.push_back({camera->projectionMatrix() * camera->viewMatrix(), camera->view, camera->layers,
                          camera->clears, camera->background, camera->picture, camera->pixels()});
    // The lists are compared only if light and cameras are the same.
    const bool sameView = lastLight == light && seeing == eyes, same = sameView && list.shows(before);
    eyes = std::move(seeing);
    stillLooks = same ? stillLooks + 1 : 0;
    // Can only fall here; noteDrawn() is what raises it.
    settled = settled && same;
    if (!sameView) {
        drawnAt = {};  // no patience with another view
        dropUnusedSmoothing();
    }
    Gl::ended("looking");
}

// What no camera draws any more stays as it was: only the larger half of its memory can go.
void ScenePainter::dropUnusedSmoothing() {
    // prepare() makes the smooth target again once a camera draws that picture.
    for (auto& [name, targets] : live)
        if (std::ranges::find(eyes, name, &Eye::picture) == eyes.end()) targets.smooth.reset();
}

// Either the picture has settled, or it is recent enough, the count of solids and spots is
// unchanged and all cameras are calm. With a patience of 0 only the first can hold.
bool ScenePainter::rests() const {
    return settled || (Clock::now() - drawnAt < patience && things() == thingsDrawn && calm());
}

bool ScenePainter::calm() {
    return std::ranges::all_of(Camera::all(), [](const Camera* camera) { return camera->calm; });
}

// Whether `screen`, of that size, may be shown again.
bool ScenePainter::keeps(int width, int height) const {
    // `easeShown` has to be compared first: it is empty until `screen` has been drawn, and till
    // then `screen.plain` may be null.
    return easeShown == ease && screen.plain->width() == width && screen.plain->height() == height && rests();
}

void ScenePainter::noteDrawn() {
    constexpr int SETTLING = 4;  // effects on cameras may take a moment until they show
    // Counts looks without a change, so the fifth in a row is the first that can settle it.
    settled = stillLooks > SETTLING;
    drawnAt = Clock::now();
    thingsDrawn = things();
}

void ScenePainter::draw(int width, int height) {
    const float scale = EASES[ease].scale;
    const int columns = static_cast<int>(std::lround(static_cast<float>(width) * scale)),
              rows = static_cast<int>(std::lround(static_cast<float>(height) * scale));
    if (keeps(columns, rows)) {
        // Cameras announce also when the old picture is shown again.
        for (const Camera* camera : Camera::all()) camera->announce();
    } else {
        prepare(screen, columns, rows);
        drawScene();
        easeShown = ease;
        noteDrawn();
    }
    show(width, height);
    // Words go straight into the window and not into `screen`, so they are drawn even when the
    // scene is reused.
    drawWords(width, height);
    Gl::ended("showing");
}

void ScenePainter::drawScene() {
    const Gl::Target& target = screen.smooth ? *screen.smooth : *screen.plain;
    bool begun = false;
    for (const Camera* camera : Camera::all()) {
        const Sunlight sun = castShadows(*camera);
        if (!camera->picture.empty()) {
            drawPicture(*camera, sun);
            continue;
        }
        // Comes after the shadows and the pictures, since drawPicture() leaves its own target in
        // use.
        target.use();
        // The exchange must stay on the left: it marks the target as begun for every camera, and
        // so just the first can cause a clear.
        if (!std::exchange(begun, true) && !covers(*camera)) clear(Style::BACKGROUND_TOP, Style::BACKGROUND_BOTTOM);
        drawCamera(*camera, sizeOf(target), sun);
    }
    // No camera drew into the window's target, so it would still hold its old content.
    if (!begun) {
        target.use();
        clear(Style::BACKGROUND_TOP, Style::BACKGROUND_BOTTOM);
    }
    // show() reads the plain target, so the smoothed samples are merged into it.
    if (screen.smooth) screen.smooth->copyTo(screen.plain->frame());
}

void ScenePainter::drawPictures() {
    // `screen` isn't drawn here, yet noteDrawn() records the scene as drawn. Without this reset
    // draw() could take an outdated `screen` for the current one.
    easeShown.reset();
    const bool same = rests();
    for (const Camera* camera : Camera::all())
        if (camera->picture.empty() || same)
            camera->announce();
        else
            drawPicture(*camera, castShadows(*camera));
    if (!same) noteDrawn();
}

Sunlight ScenePainter::castShadows(const Camera& camera) {
    // A copy for this camera; `light` stays as the scene gave it, for look() to compare.
    Sunlight sun = light;
    shadows.cast(camera, sun, EASES[ease].shadows);
    Gl::ended("shadows");
    return sun;
}

void ScenePainter::drawPicture(const Camera& camera, const Sunlight& sun) {
    const Picture& picture = Picture::live(camera.picture);
    Targets& targets = live[camera.picture];
    prepare(targets, picture.width(), picture.height());
    // prepare() may have made a new target, so the texture is assigned each time.
    Textures::assign(picture, targets.plain->texture());
    const Gl::Target& target = targets.smooth ? *targets.smooth : *targets.plain;
    target.use();
    // drawCamera() draws no background for a picture without a background colour, so it is cleared
    // to transparent here.
    if (camera.clears && camera.background.a == 0) {
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    drawCamera(camera, sizeOf(target), sun);
    // Words belong to the picture itself, so they are drawn before the smooth target is copied.
    flats.drawWords(list, View(camera, sizeOf(target)));
    if (targets.smooth) targets.smooth->copyTo(targets.plain->frame());
}

void ScenePainter::drawCamera(const Camera& camera, Vector2 size, const Sunlight& sun) {
    const View view(camera, camera.picture.empty() ? within(camera, size) : size);
    if (camera.picture.empty()) useView(camera, size);
    // glClear leaves the depth alone while its mask is off. It also ignores the viewport, so each
    // camera starts with fresh depth and draws over those before it.
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    // Equal depth must pass, or a background at the far end would fail against the cleared depth.
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
    glDisable(GL_BLEND);
    solids.drawOpaque(list, view, sun);
    if (camera.clears) {  // only where nothing stands before it
        // A background with any alpha fills top and bottom alike; otherwise a window camera gets
        // the style's two colours.
        const bool own = camera.background.a > 0;
        if (own || camera.picture.empty())
            drawBackground(own ? camera.background : Style::BACKGROUND_TOP,
                           own ? camera.background : Style::BACKGROUND_BOTTOM);
    }
    Gl::ended("background");
    // drawBackground() switched culling and blending off. What is seen through comes after the
    // background, as it blends with it; the blend expects colours already multiplied by their
    // alpha.
    glEnable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    solids.drawClear(list, view, sun);
    flats.draw(list, view);
    Gl::ended("clear things");
}

void ScenePainter::clear(Color top, Color bottom) {
    glDisable(GL_DEPTH_TEST);
    drawBackground(top, bottom);
}

void ScenePainter::drawBackground(Color top, Color bottom) {
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    backgroundLook.use();
    backgroundLook.set("top", top);
    backgroundLook.set("bottom", bottom);
    cover.draw();
}

void ScenePainter::show(int width, int height) {
    // The dark corners are laid on only if some camera looks into the window, not over a bare
    // background.
    const bool seen = std::any_of(eyes.begin(), eyes.end(), [](const Eye& eye) { return eye.picture.empty(); });
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, width, height);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    showLook.use();
    showLook.set("picture", 0);
    showPicture(*screen.plain, screen.plain->width() != width);
    if (!seen) return;
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    showPicture(corners, true);
}

// A stretched one ends in the middle of its outermost pixels: a processor is several times slower where it must look
// beyond.
void ScenePainter::showPicture(const Gl::Target& picture, bool stretched) {
    const Vector2 size = sizeOf(picture);
    // Half a pixel in shares of the picture: for the 128 wide corners 0.5 / 128, about 0.004.
    showLook.set("inset", stretched ? Vector2{0.5f / size.x, 0.5f / size.y} : Vector2{});
    Gl::bindTexture(0, picture.texture());
    cover.draw(2);
}

void ScenePainter::drawWords(int width, int height) {
    if (list.words.empty()) return;
    const Vector2 size{static_cast<float>(width), static_cast<float>(height)};
    for (const Camera* camera : Camera::all()) {
        if (!camera->picture.empty()) continue;
        useView(*camera, size);
        flats.drawWords(list, View(*camera, within(*camera, size)));
    }
    // Each camera narrowed the viewport to its part, so the whole window is set again.
    glViewport(0, 0, width, height);
}

}  // namespace Runtime
