/*
 * Times the widgets on one crowded screen: laying it out again after a change, a frame in which
 * nothing changes, and painting. Each benchmark builds its own Screen, whose constructor already
 * runs one frame, so the first set-up is not measured. The first two also report the allocations
 * per iteration.
 */
#include <benchmark/benchmark.h>

#include "Allocations.h"
#include "runtime/drawing/Canvas2D.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Probe.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Layout.h"

namespace Runtime {
namespace {

Rectangle& make(const char* name, Rectangle& above, Vector2 size) {
    SceneObject& object = Scene::create(name);
    object.setParent(&above.object(), Keep::Local);
    Rectangle& made = rectangle(object);
    made.setSizeDelta(size);
    return made;
}

// A column of 100 rows of ten buttons with a caption each: some 2,000 widgets in 101 layouts.
struct Screen {
    static constexpr int ROWS = 100, COLUMNS = 10;

    // Has to stay the first member: members are built in the order of their declaration, and
    // column below already creates scene objects. For the same reason the probe is the last to be
    // destroyed.
    Probe probe{[] {
        Options options;
        options.assets = KORVATH_ASSETS;
        options.scene = "";
        return options;
    }()};
    std::vector<Text*> captions;
    Rectangle& column = make("Column", rectangle(Scene::create("Gui").add<Canvas>()), {1080, 1920});

    Screen() {
        column.object().add<Column>();
        for (int row = 0; row < ROWS; ++row) {
            // Spacing aside, everything fits: 100 rows of 19 take 1,900 of the column's 1,920, and
            // ten buttons of 100 take 1,000 of a row's 1,080.
            Rectangle& line = make("Row", column, {1080, 19});
            line.object().add<Row>();
            for (int i = 0; i < COLUMNS; ++i) {
                Rectangle& button = make("Button", line, {100, 18});
                button.object().add<Image>();
                button.object().add<Button>();
                Text& caption = make("Caption", button, {96, 16}).object().add<Text>();
                caption.setFontSize(12);
                caption.setText("Button " + std::to_string(row * COLUMNS + i));
                captions.push_back(&caption);
            }
        }
        probe.step();
    }
};

void layOutAndHit(benchmark::State& state) {
    Screen screen;
    int round = 0;
    // Read after the screen is built, so that its own allocations don't count.
    const size_t before = allocations();
    for (auto _ : state) {
        // Walks through all 1,000 captions, one per iteration, and then begins again.
        Text& changed = *screen.captions[static_cast<size_t>(round % 1000)];
        // Raises round, and the next line uses the new value: the first pass writes "Something
        // else" and makes the button 101 wide, the second writes "Another caption" with a width of
        // 100.
        changed.setText(++round % 2 ? "Something else" : "Another caption");
        changed.rectangle().object().parent()->get<Image>()->rectangle().setSizeDelta({100.0f + round % 2, 18});
        // Lays the column out on the spot, before the line count and the hit test ask about it.
        // The touch at 540, 960 is the middle of a 1080 × 1920 area.
        rebuildNow(screen.column);
        benchmark::DoNotOptimize(changed.lineCount());
        benchmark::DoNotOptimize(Touch::hit({540, 960}));
    }
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations() - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(layOutAndHit)->Unit(benchmark::kMicrosecond);

void idleFrame(benchmark::State& state) {
    Screen screen;
    const size_t before = allocations();
    for (auto _ : state) screen.probe.step();
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations() - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(idleFrame)->Unit(benchmark::kMicrosecond);

void paint(benchmark::State& state) {
    Screen screen;
    for (auto _ : state) benchmark::DoNotOptimize(paintCanvases().size());
}
BENCHMARK(paint)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Runtime
