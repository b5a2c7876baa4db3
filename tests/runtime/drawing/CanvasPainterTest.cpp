/*
 * Checks two decisions that CanvasPainter takes from a display list and the window's size: how
 * much a later cover hides, and whether a veil lies over what is shown live. The fixture builds
 * quads of chosen gap and opacity, and two live pictures that differ in their background. List
 * order is drawing order, so a cover acts on what stands before it.
 */
#include "runtime/drawing/CanvasPainter.h"

#include <gtest/gtest.h>

#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Picture.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Probe.h"

namespace Runtime {
namespace {

constexpr int WIDTH = 562, HEIGHT = 1000;

struct Covers : testing::Test {
    // The probe is a member and thus ready before this body creates the cameras.
    Covers() {
        for (const char* name : {"hall", "coin"}) {
            auto& camera = Scene::create(name).add<Camera>();
            camera.picture = name;
            // Only the hall fills its picture with an opaque ground; the coin's leaves see-through
            // places, so it can't hide anything.
            camera.background.a = camera.picture == "hall" ? 1 : 0;
        }
    }

    static Options options() {
        Options options;
        options.scene = "";
        return options;
    }
    // All around so far from the window's edge.
    static Quad2D quad(float gap, float alpha) {
        Quad2D quad;
        quad.corner = {gap, gap};
        // The gap comes off at both ends: the button, with 200, is 162 wide and 600 high.
        quad.across = {WIDTH - 2 * gap, 0};
        quad.up = {0, HEIGHT - 2 * gap};
        quad.clip = {0, 0, WIDTH, HEIGHT};
        quad.color.a = quad.lower.a = alpha;
        return quad;
    }
    static Quad2D live(const char* name, float gap = 0.01f) {
        Quad2D shown = quad(gap, 1);
        shown.kind = Quad2D::Kind::Picture;
        shown.picture = &Picture::live(name);
        return shown;
    }

    Probe probe{options()};
    const Quad2D button = quad(200, 1), ground = quad(0.01f, 1), veil = quad(0.01f, 0.7f);
};

TEST_F(Covers, HideAllBehindThemThoughTheyEndAHairBeforeTheEdge) {
    const struct {
        const char* what;
        DisplayList list;
        size_t hidden;
    } CASES[] = {{"nothing", {}, 0},
                 {"a ground", {button, ground, button}, 2},
                 {"one that leaves a row of pixels", {button, quad(1, 1), button}, 0},
                 {"a veil", {button, veil, button}, 0},
                 {"a hall", {button, live("hall"), button}, 2},
                 {"a smaller one", {button, live("hall", 100), button}, 0},
                 {"a coin on nothing", {button, live("coin"), button}, 0}};
    for (const auto& each : CASES) EXPECT_EQ(CanvasPainter::hidden(each.list, WIDTH, HEIGHT), each.hidden) << each.what;
}

TEST_F(Covers, AFigureInFrontOfAVeilIsntInItsShade) {
    const Quad2D figure = live("hall", 100);
    const struct {
        const char* what;
        DisplayList list;
        bool veiled;
    } CASES[] = {{"the scene alone", {button}, false},
                 {"a dialog before it", {button, veil, button}, true},
                 {"a figure on the ground of its tab", {ground, figure, button}, false},
                 {"a dialog before that", {ground, figure, veil, button}, true},
                 {"a figure in the dialog", {ground, figure, veil, figure, button}, false}};
    for (const auto& each : CASES) EXPECT_EQ(CanvasPainter::veiled(each.list, WIDTH, HEIGHT), each.veiled) << each.what;
}

}  // namespace
}  // namespace Runtime
