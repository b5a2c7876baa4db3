/*
 * Times a frame of the fight's display, in which 50 health bars and the coin counter change before
 * the step. The canvas, the counter and the bars are built by hand from templates, after the probe
 * has been made. One step before the loop keeps their first frame out of the time.
 */
#include <benchmark/benchmark.h>

#include "gui/battle/BattleUI.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Probe.h"
#include "runtime/widgets/Canvas.h"
#include "scene/HealthBar.h"

namespace {

using Korvath::GUI::Battle::BattleUI;
using Korvath::GUI::Scene::HealthBar;
using Runtime::Resources::objectTemplate;

// A whole frame in which every creature is hit and a coin comes in; nothing is drawn.
void showTheFight(benchmark::State& state) {
    Runtime::Options options;
    options.assets = KORVATH_ASSETS;
    options.scene = "";
    Runtime::Probe probe(options);
    auto& canvas = Runtime::Scene::create("Screens").add<Runtime::Canvas>();
    auto& hud = *copy(*objectTemplate("Gui/Battle/Hud"), {.parent = &canvas.object()}).get<BattleUI>();
    std::vector<HealthBar*> bars;
    for (int i = 0; i < 50; ++i) {
        auto& bar = copy(*objectTemplate("Prefabs/BattleUi/HealthBar"), {.parent = &Runtime::Scene::create("Monster")});
        bars.push_back(bar.get<HealthBar>());
        bars.back()->Init(1000);
    }
    probe.step();
    int32_t coins = 0;
    for (auto _ : state) {
        // The sign follows the coins, which go up by one per iteration: -7 at 0, 7 at 1. Each bar
        // thus has a change to show in each frame, while the changes cancel out over two frames
        // and no bar runs empty in a long run.
        for (HealthBar* bar : bars) bar->Change(coins % 2 ? 7 : -7, false);
        hud.UpdateCoins(++coins);
        probe.step();
    }
}
BENCHMARK(showTheFight)->Unit(benchmark::kMicrosecond);

}  // namespace
