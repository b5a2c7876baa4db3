/*
 * Boots the whole program and waits until a hero exists and the pause button of the fight shows,
 * so a derived test begins inside a running stage. From there the helpers push the game on by
 * setting its status or by tapping the map's button.
 */
#pragma once

#include "../../common/PlayTest.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/run/GameContext.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"
#include "scene/GameMaster.h"
#include "scene/Gateway.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

// The program with the first stage of its first chapter. The server counts as reachable.
struct StageTest : PlayTest {
    StageTest() : PlayTest("boot", KORVATH_ASSETS) {
        Korvath::Settings::GameSettings::ServerPingEnabled = false;
        enterStage();
    }
    void enterStage() {
        ASSERT_TRUE(until([&] { return context.playerHero && probe->visible("Screens/Fight/Hud/Pause"); }));
    }

    // Through the door, without a fight.
    void enterNextStage() {
        // The old hero's address is the marker: the wait below ends once the context points to
        // another one. The status has to be Win before the door is touched.
        const auto* last = context.playerHero;
        context.gameMaster->ChangeStatus(Korvath::Game::GameStatus::Win);
        probe->object("Battle/Stage/Door")->get<Korvath::GUI::Scene::Gateway>()->onTouch(*context.playerObject);
        ASSERT_TRUE(until([&] { return context.playerHero != last; }));
    }

    // From the map, once it is there.
    void play() {
        ASSERT_TRUE(probe->runUntil([&] { return probe->tap("Menu/Tabs/Map/Content/Play"); }));
        probe->run(1);
    }

    static Korvath::Model::SceneData& run() { return *profile().GetSceneData(); }

    void lose() { context.gameMaster->ChangeStatus(Korvath::Game::GameStatus::Lose); }

    // Initialised after the base class and before the constructor's body, where enterStage already
    // uses it.
    Korvath::Game::GameContext& context = the<Korvath::Game::GameContext>();
};
