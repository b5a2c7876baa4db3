/*
 * Measures the renderer with scenes of two kinds: a crowd of simple figures of a chosen size, and
 * a whole fight loaded from a scene file. The first builds its camera, light, floor and figures by
 * hand and plays its own frames, moving the camera a little each time. The second leaves window,
 * warm-up and frames to measureDrawnFrames, and only has to keep its probe alive meanwhile.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "DrawnFrames.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Light.h"
#include "runtime/drawing/Quality.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"
#include "runtime/system/Probe.h"
#include "runtime/system/Window.h"

namespace Runtime {
namespace {

// The six solids are children of one object and are placed relative to it, so the single position
// given here moves the whole figure.
void addFigure(Vector3 at) {
    constexpr struct {
        const char* solid;
        Vector3 at, scale;
    } PARTS[] = {{"capsule", {0, 0.75f, 0}, {0.5f, 0.75f, 0.4f}},   {"ball", {0, 1.3f, 0}, {0.5f, 0.5f, 0.5f}},
                 {"capsule", {-0.1f, 0.2f, 0}, {0.2f, 0.5f, 0.2f}}, {"capsule", {0.1f, 0.2f, 0}, {0.2f, 0.5f, 0.2f}},
                 {"capsule", {-0.3f, 0.8f, 0}, {0.2f, 0.5f, 0.2f}}, {"capsule", {0.3f, 0.8f, 0}, {0.2f, 0.5f, 0.2f}}};
    SceneObject& figure = Scene::create("Figure");
    figure.setPosition(at);
    for (const auto& part : PARTS) {
        SceneObject& object = Scene::create(part.solid);
        object.setParent(&figure, Keep::Local);
        object.setLocalPosition(part.at);
        object.setLocalScale(part.scale);
        object.add<MeshRenderer>().setMesh(part.solid);
    }
}

// The first argument tells how many figures of six solids there are.
void drawFigures(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);  // needs no display
    Options options;
    options.scene = "";
    Probe probe(options);
    Window window(1080, 1920);
    Quality::current().targetFrameRate = 0;
    SceneObject& eye = Scene::create("Camera");
    eye.setTag("MainCamera");
    eye.setAngles({52, 0, 0});
    // The angles have to be set before this, as forward() follows from them. Going 25 back along
    // the line of sight puts the origin in the middle of the picture.
    eye.setPosition(eye.forward() * -25);
    eye.add<Camera>();
    Scene::create("Sun").add<Light>().object().setAngles({50, 40, 0});
    SceneObject& floor = Scene::create("Floor");
    floor.setLocalScale({40, 1, 40});
    floor.add<MeshRenderer>().setMesh("plane");
    // Rows of 17 figures, about the origin. Figure 0 stands at x = -4.8 and z = -6.8, figure 16 at
    // x = 4.8 in the same row, and figure 17 begins the next row at z = -5.95. With 300 figures
    // there are 18 rows and 1800 solids; with 0 only the floor is left.
    for (int i = 0; i < state.range(0); ++i)
        addFigure({static_cast<float>(i % 17 - 8) * 0.6f, 0, static_cast<float>(i / 17 - 8) * 0.85f});
    for (auto _ : state) {
        eye.setPosition(eye.position() + Vector3::RIGHT * 1e-4f);  // what stands still isn't drawn again
        World::frame(1.0f / 60);
        window.present();
    }
}
BENCHMARK(drawFigures)->Arg(0)->Arg(50)->Arg(300)->Unit(benchmark::kMillisecond)->UseRealTime();

// The fullest fight there is.
void drawFight(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Options options;
    options.scene = KORVATH_TEST_ASSETS "/scenes/fight.json";
    options.assets = KORVATH_ASSETS;
    Probe probe(options);
    measureDrawnFrames(state);
}
BENCHMARK(drawFight)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace Runtime
