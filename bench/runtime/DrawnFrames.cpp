/*
 * Plays frames in two rounds: first under the library's clock, then 40 more in which each part is
 * timed for the counters.
 */
#include "DrawnFrames.h"

#include <chrono>
#include <utility>

#include "runtime/drawing/Gl.h"
#include "runtime/drawing/Quality.h"
#include "runtime/scene/World.h"
#include "runtime/system/Probe.h"
#include "runtime/system/Window.h"

void Runtime::measureDrawnFrames(benchmark::State& state) {
    Window window(1080, 1920);
    Quality::current().targetFrameRate = 0;
    const auto frame = [&] {
        World::frame(Probe::FRAME);
        window.present();
    };
    for (int i = 0; i < 120; ++i) frame();  // shaders are compiled, and the pace is found
    for (auto _ : state) frame();

    using Clock = std::chrono::steady_clock;
    constexpr int WATCHED = 40;
    auto last = Clock::now();
    Gl::watchParts([&](const char* part) {
        const auto now = Clock::now();
        // Dividing at once makes the sum a mean per frame: a part of 2 ms adds 0.05 in each of 40
        // frames.
        state.counters[part] +=
            std::chrono::duration<double, std::milli>(now - std::exchange(last, now)).count() / WATCHED;
    });
    for (int i = 0; i < WATCHED; ++i) {
        frame();
        // Starts the next frame's first part afresh, without what came after the last part.
        last = Clock::now();
    }
    // The callback refers to locals, so it must be gone before they are.
    Gl::watchParts(nullptr);
}
