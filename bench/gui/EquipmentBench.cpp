/*
 * Times the equipment tab of a player with a large backpack: its first opening, the fuse menu,
 * changing an item, refreshing, sorting and scrolling. Each benchmark gets its player from a
 * Collector, which starts the game and fills the profile, and then opens the tab. The two that
 * time a first opening build a new Collector per iteration and clock only the part of interest.
 * The others share one across the whole loop, so the state that one iteration leaves behind is
 * what the next one begins with.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "app/GdprService.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "gui/equipment/EquipmentMenu.h"
#include "gui/items/FuseEquipmentMenu.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "protocol/Items.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Preferences.h"
#include "runtime/system/Probe.h"
#include "runtime/widgets/ScrollArea.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"

namespace {

using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::EquipmentRef;
using Korvath::GameRegister;
using Korvath::GUI::MainMenu;
using Korvath::Model::UserProfile;

// A player at home whose backpack holds 500 items, no two alike. Nothing is drawn.
struct Collector {
    // The probe is a member, so it is already built when this body runs. The settings and
    // preferences are written before the first step, so that the first frame already finds them.
    Collector() {
        using Korvath::GUI::Helpers::GuiInstructorController;
        using Korvath::Services::GdprService;
        Korvath::Settings::GameSettings::ServerPingEnabled = false;
        Runtime::Preferences::set(GdprService::GdprServicePref, GdprService::DontShowGdpr);
        Runtime::Preferences::set(GuiInstructorController::EQUIP_TUTORIAL_PASSED, 1);
        Runtime::Preferences::set(GuiInstructorController::TALENTS_TUTORIAL_PASSED, 1);
        probe.step();
        profile().SetLevel(5);
        probe.run(2);
        // Only what can be worn is taken: kinds with an equipment type and a family, and with a
        // heroId of at most 1.
        const auto kinds =
            GameRegister::Get<Korvath::Resources::ResourceManager>()->FindCurrencies([](const auto& kind) {
                return kind.inventoryType != Korvath::Common::EquipmentType::NONE && kind.heroId <= 1 &&
                       !kind.family.empty();
            });
        // The level rises by one each time the kinds have been gone through, which keeps the pairs
        // of kind and level distinct. With 120 kinds, item 0 is kind 0 at level 1 and item 120 is
        // kind 0 at level 2. There must be at least one kind, since its count is the divisor.
        for (size_t i = 0; i < 500; ++i)
            profile().AddBackpack(Korvath::makeShared<EquipmentItem>(kinds[i % kinds.size()]->type,
                                                                     static_cast<int16_t>(1 + i / kinds.size())));
        // The menu is told once, after all the items are in, and the frames that follow are played
        // here so that they don't fall into a benchmark's time.
        menu().UpdateAllParameters(true, true);
        probe.run(1);
    }
    // The step belongs to the opening: a caller that clocks open() also gets the first frame that
    // the tab is shown in.
    void open() {
        menu().GoToScreen(MainMenu::MainMenuScreenIndex::EQUIPMENTS, true);
        probe.step();
    }
    static UserProfile& profile() { return *GameRegister::Get<UserProfile>(); }
    static MainMenu& menu() { return *GameRegister::Get<Korvath::GUI::AppMenu>()->mainMenu; }

    Runtime::Probe probe{{.assets = KORVATH_ASSETS}};
};

// A game can open the tab for the first time only once, hence a new Collector in each iteration.
// Its set-up comes before the clock starts and its end after the time is handed over, so neither
// is counted.
void openTheEquipmentForTheFirstTime(benchmark::State& state) {
    for (auto _ : state) {
        Collector player;
        const auto start = std::chrono::steady_clock::now();
        player.open();
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
}
// The number of iterations is fixed, because the library would otherwise choose it by the manual
// time alone and leave the set-up out of account.
BENCHMARK(openTheEquipmentForTheFirstTime)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

// Whoever taps the button has looked at the tab for a moment.
void openTheFuse(benchmark::State& state) {
    for (auto _ : state) {
        Collector player;
        player.open();
        // These frames let the tab finish what its opening began, so that only the fuse menu is on
        // the clock.
        player.probe.run(2);
        const auto start = std::chrono::steady_clock::now();
        player.menu().fuseEquipmentMenu->Show();
        player.probe.step();
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
}
BENCHMARK(openTheFuse)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

// Two weapons change places, and the file on disk is written each time.
void putOnAnItem(benchmark::State& state) {
    Collector player;
    player.open();
    for (auto _ : state) {
        // The front is read anew in each iteration, as the last change has altered the backpack.
        // The currency and level are copied into ref, so the call doesn't depend on the item
        // staying where it is.
        const auto& next = *player.profile().GetBackpack().front();
        EquipmentRef ref;
        ref.currency = next.currency;
        ref.level = next.level;
        player.menu().equipmentMenu->OnEquipBtnClick(ref);
    }
}
BENCHMARK(putOnAnItem)->Unit(benchmark::kMicrosecond);

void refreshTheEquipment(benchmark::State& state) {
    Collector player;
    player.open();
    for (auto _ : state) player.menu().equipmentMenu->UpdateMenu();
}
BENCHMARK(refreshTheEquipment)->Unit(benchmark::kMicrosecond);

void sortTheBackpack(benchmark::State& state) {
    Collector player;
    player.open();
    for (auto _ : state) player.menu().equipmentMenu->OnSortBtnClick();
}
BENCHMARK(sortTheBackpack)->Unit(benchmark::kMicrosecond);

void scrollThroughTheBackpack(benchmark::State& state) {
    Collector player;
    player.open();
    player.probe.run(1);
    auto& list = *player.probe.object("Menu/Tabs/Equipment/Content/List")->get<Runtime::ScrollArea>();
    float place = 1;
    for (auto _ : state) {
        // One pass from 1 to below 0.01 takes about 330 frames; then the list jumps back to 1 and
        // the next pass begins. The jump is part of the measurement.
        place = place < 0.01f ? 1 : place - 0.003f;
        list.setVertical(place);
        player.probe.step();
    }
}
BENCHMARK(scrollThroughTheBackpack)->Unit(benchmark::kMicrosecond);

}  // namespace
