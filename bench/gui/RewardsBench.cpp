/*
 * Times the inbox, when it opens and when it scrolls, and the rebuilding of the talents. Menu
 * starts a game that stays at home, and write() fills the inbox through its controller before the
 * popup is shown. Opening needs a new game for each iteration, while the other two keep theirs for
 * the whole loop.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "../../tests/common/Consent.h"
#include "../runtime/ThreadTime.h"
#include "data/UserProfile.h"
#include "features/rewards/InboxController.h"
#include "gui/menu/MainMenu.h"
#include "gui/rewards/InboxPopup.h"
#include "gui/talents/TalentsMenu.h"
#include "protocol/Rewards.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Probe.h"
#include "runtime/widgets/ScrollArea.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace {

using Korvath::GameRegister;
using Korvath::Network::Controllers::InboxController;

// The menu without a server; nothing is drawn.
struct Menu {
    Menu() {
        answerConsent();
        probe.step();
        GameRegister::Get<Korvath::Model::UserProfile>()->SetLevel(5);  // beginners leave for their first chapter
        probe.run(1);
    }
    Korvath::GUI::MainMenu& menu() { return *GameRegister::Get<Korvath::GUI::AppMenu>()->mainMenu; }
    Runtime::Probe probe{{.assets = KORVATH_ASSETS}};
};

// Needs a living Menu, as the controller comes from the GameRegister that the game fills. The
// letters differ only in their ids, which run from 0 to count - 1, so each of them costs the same
// to show.
void write(int count) {
    InboxController::Letters letters = Quorvane::Empty{};
    for (int i = 0; i < count; ++i) {
        const auto letter = Korvath::makeShared<InboxController::InboxMessageStructure>();
        letter->id = i;
        letter->title = "A gift from the Sunken Ruins";
        letter->body = "Toads, mist and a very old lantern. Bring dry boots and a friend.";
        letter->awardsString = "CREDITS:50;ENERGY:10;AXE_RARE:3;COINS:2000;LIFE:1";
        letter->creationDate = 1'700'000'000'000;
        letters.push_back(letter);
    }
    GameRegister::Get<InboxController>()->SetInbox(letters);
}

// From the tap to the first frame with 200 letters of five gifts each. Those further down get their gifts in the next
// frames, the slowest of which is the counter.
void openTheInbox(benchmark::State& state) {
    double slowest = 0;
    for (auto _ : state) {
        Menu game;
        write(200);
        const double tapped = threadTime();
        game.menu().inboxPopup->Show();
        game.probe.step();
        // threadTime() counts in seconds, as SetIterationTime expects. The 40 frames below come
        // after this and so go only into the counter.
        state.SetIterationTime(threadTime() - tapped);
        for (int frame = 0; frame < 40; ++frame) {
            const double began = threadTime();
            game.probe.step();
            slowest = std::max(slowest, threadTime() - began);
        }
    }
    state.counters["later ms"] = slowest * 1000;
}
BENCHMARK(openTheInbox)->Unit(benchmark::kMillisecond)->Iterations(10)->UseManualTime();

void scrollTheInbox(benchmark::State& state) {
    Menu game;
    write(200);
    game.menu().inboxPopup->Show();
    // By the end of these frames the letters further down have had time to get their gifts, so
    // that the loop measures scrolling and not the filling.
    game.probe.run(1);
    auto& list = *game.probe.object("Menu/Letters/Panel/List")->get<Runtime::ScrollArea>();
    float at = 1;
    for (auto _ : state) {
        // A pass from 1 down to 0.01 takes about 990 frames, and then the list jumps back to 1.
        at = at > 0.01f ? at - 0.001f : 1;
        list.setVertical(at);
        game.probe.step();
    }
}
BENCHMARK(scrollTheInbox)->Unit(benchmark::kMicrosecond);

// No frame is played in the loop, so this is the cost of ReInit() itself, without what the next
// frame would add.
void refillTheTalents(benchmark::State& state) {
    Menu game;
    for (auto _ : state) game.menu().talentsMenu->ReInit();
}
BENCHMARK(refillTheTalents)->Unit(benchmark::kMicrosecond);

}  // namespace
