/*
 * Plays without end and prints a line whenever the state of the run changes. A component on the
 * persistent host works out the state late in a frame, while the loop below keeps the player
 * going.
 */
#include "UnattendedPlayer.h"

#include <iostream>

#include "ChapterPlayer.h"
#include "battle/Hero.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/run/GameContext.h"
#include "gui/battle/GameOverMenu.h"
#include "gui/battle/SceneMenu.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Button.h"
#include "scene/GameMaster.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace {

using Korvath::GameRegister;

// The menus are looked into only while a hero is there and no victory is shown. A lost run counts
// as "lost" as long as the Close button can be pressed, and as "rising" once it can't.
std::string stateOfRun() {
    const auto& context = *GameRegister::Get<Korvath::Game::GameContext>();
    const auto& screens = *GameRegister::Get<Korvath::GUI::AppMenu>()->sceneMenu();
    if (!context.playerHero || screens.victoryMenu->object().active()) return "none";
    const bool lost = context.gameMaster->status() == Korvath::Game::GameStatus::Lose;
    const bool asked =
        screens.gameOverMenu->object().child("Panel")->child("Close")->get<Runtime::Button>()->interactable();
    const int32_t won = GameRegister::Get<Korvath::Model::UserProfile>()->GetSceneData()->stageProgress;
    return (!lost ? "run " : asked ? "lost " : "rising ") + std::to_string(won);
}

// In the frame in which it changes.
struct Reporter : Runtime::Component {
    void onLateFrame() override {
        // The flush matters: the process ends by being killed, which would discard buffered lines.
        if (std::string state = stateOfRun(); state != told) std::cout << (told = state) << std::endl;
    }
    std::string told;
};

}  // namespace

int playUntilKilled(const std::filesystem::path& data) {
    Runtime::Probe probe({.data = data, .assets = KORVATH_ASSETS});
    probe.step();
    Runtime::Scene::persistentHost().object().add<Reporter>();
    // Returning false tells the player that the run isn't over, so he goes on after the results
    // are closed and the energy is refilled.
    const auto again = [&] {
        probe.tap("Screens/Results/Popup/Panel/Foot/TapToClose");
        GameRegister::Get<Korvath::Model::UserProfile>()->SetEnergy(20);
        return false;
    };
    while (true) ChapterPlayer(probe).play(again, 3600);
}
