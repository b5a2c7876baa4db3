/*
 * Times the windows of the map: the worst frame while one opens for the first time, and drawn
 * frames while the chapter cards glide. The first starts the program anew in each pass and reports
 * times it takes itself. The second keeps one program with an offscreen window and goes by the
 * wall clock, which includes the drawing.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdlib>
#include <functional>

#include "../../tests/common/Consent.h"
#include "../runtime/ThreadTime.h"
#include "gui/framework/AppMenu.h"
#include "gui/menu/ChapterSelectionWindow.h"
#include "gui/menu/CoinsPurchaseBox.h"
#include "gui/menu/EnergyPurchaseBox.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "gui/menu/NewChapterUnblockedWindow.h"
#include "gui/menu/RateApplicationPopup.h"
#include "runtime/drawing/Quality.h"
#include "runtime/scene/World.h"
#include "runtime/system/Probe.h"
#include "runtime/system/Window.h"
#include "runtime/widgets/SnappingView.h"
#include "services/GameRegister.h"

namespace {

using Korvath::GUI::MainMenu;

MainMenu& menu() { return *Korvath::GameRegister::Get<Korvath::GUI::AppMenu>()->mainMenu; }

// The benchmark's argument is an index into this table, so the range 0 to 4 given at its
// registration must match the five entries.
constexpr void (*OPENINGS[])() = {
    [] { menu().energyPurchaseBox->Show(); },
    [] { Korvath::GameRegister::Get<Korvath::GUI::AppMenu>()->coinsPurchaseBox->Show(125, {}); },
    [] { menu().rateApplicationPopup->Show({}, true); },
    [] { menu().newChapterUnblockedWindow->Show(3, {}); },
    [] { menu().chapterSelectionWindow->Show(); },
};

// The longest of the frames in which a window of the map opens for the first time.
void openAWindowOfTheMap(benchmark::State& state) {
    for (auto _ : state) {
        answerConsent();
        // A first opening happens once in a program, hence a new one for each pass.
        Runtime::Probe probe({.assets = KORVATH_ASSETS});
        probe.step();
        double longest = 0;
        // Frame 0 opens the window, but the costly work may fall into a later one, so 40 frames
        // are watched.
        for (int frame = 0; frame < 40; ++frame) {
            const double began = threadTime();
            if (frame == 0) OPENINGS[state.range(0)]();
            probe.step();
            longest = std::max(longest, threadTime() - began);
        }
        // Under UseManualTime this value, in seconds, is the result; starting the program is left
        // out.
        state.SetIterationTime(longest);
    }
}
BENCHMARK(openAWindowOfTheMap)->DenseRange(0, 4)->Unit(benchmark::kMillisecond)->Iterations(5)->UseManualTime();

// The islands of the chapters glide by, drawn.
void scrollTheChapters(benchmark::State& state) {
    // The 0 keeps a driver that is already set, so the scene can be watched on a real screen.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    answerConsent();
    Runtime::Probe probe({.assets = KORVATH_ASSETS});
    Runtime::Window window(1080, 1920);
    // Lifts the limit on the frame rate, or the wall clock would measure waiting.
    Runtime::Quality::current().targetFrameRate = 0;
    const auto frame = [&] {
        // The game moves on by a sixtieth of a second however long the frame took, so a glide
        // covers the same frames on a slow machine.
        Runtime::World::frame(1.0f / 60);
        window.present();
    };
    frame();
    menu().Show(true, true);
    menu().chapterSelectionWindow->Show();
    for (int i = 0; i < 60; ++i) frame();
    auto& cards = *probe.object("Menu/Chapters/Panel/Cards")->get<Runtime::SnappingView>();
    int left = 0;
    for (auto _ : state) {
        // Sends the cards to the other end every 15 frames, a quarter of a second of game time, so
        // they are kept in motion.
        if (left-- <= 0) {
            cards.glide(cards.selectedIndex() == 0 ? 9 : 0);
            left = 14;
        }
        frame();
    }
}
BENCHMARK(scrollTheChapters)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
