/*
 * Measures a drawn frame of the chapter selection while its cards are kept gliding. The probe runs
 * the game, the window takes its pictures, and a small lambda joins the two into one frame. The
 * menu is shown and 120 frames are played before the loop, so what is timed is the scrolling
 * alone.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "../../tests/common/Consent.h"
#include "data/UserProfile.h"
#include "gui/menu/ChapterSelectionWindow.h"
#include "gui/menu/MainMenu.h"
#include "runtime/drawing/Quality.h"
#include "runtime/scene/World.h"
#include "runtime/system/Probe.h"
#include "runtime/system/Window.h"
#include "runtime/widgets/SnappingView.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace {

using Korvath::GameRegister;

// The islands of the chapters glide by, drawn.
void scrollTheChapters(benchmark::State& state) {
    // The last argument, 0, leaves a driver alone that the environment already names.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);  // needs no display
    Runtime::Probe probe({.assets = KORVATH_ASSETS});
    answerConsent();
    probe.step();
    GameRegister::Get<Korvath::Model::UserProfile>()->SetExperience(10);  // no tutorial
    probe.run(1);
    Runtime::Window window(1080, 1920);
    Runtime::Quality::current().targetFrameRate = 0;
    const auto frame = [&] {
        Runtime::World::frame(Runtime::Probe::FRAME);
        window.present();
    };
    GameRegister::Get<Korvath::GUI::AppMenu>()->mainMenu->chapterSelectionWindow->Show();
    for (int i = 0; i < 120; ++i) frame();  // shaders are compiled, and the pace is found
    auto& cards = *probe.object("Menu/Chapters/Panel/Cards")->get<Runtime::SnappingView>();
    int frames = 0;
    for (auto _ : state) {
        // A step comes every 15 frames, and its direction is taken after the increment. Counts 0
        // and 15 are read as 1 and 16, below 30, and go forward; 30 and 45 are read as 31 and 46
        // and go back. So two steps one way are followed by two the other way.
        if (frames++ % 15 == 0) cards.step(frames % 60 < 30 ? 1 : -1);
        frame();
    }
}
BENCHMARK(scrollTheChapters)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

}  // namespace
