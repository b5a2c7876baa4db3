/*
 * Declares a battlefield that outlasts its stages: probe, level and pools live as long as the
 * Arena, while begin() makes a Stage and end() drops it. Callers run frames through probe and
 * reach the current fight through stage and hero.
 */
#pragma once

#include <memory>
#include <vector>

#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "battle/ObjectLocator.h"
#include "common/ObjectPoolContainerEx.h"
#include "game/run/LevelParams.h"
#include "runtime/system/Probe.h"
#include "scene/GameMaster.h"
#include "scene/HeroBehaviour.h"
#include "scene/makers/SceneObjectMaker.h"

namespace Korvath::Game::Config {
class ConfigRepository;
}

// Open ground, a hero who only stands there, and warm pools of monsters that chase, wander and jump.
class Arena {
public:
    using CreatureDef = Korvath::Model::Agents::CreatureDef;

    // Members are made in the order of declaration, so maker and locator have to stay below the
    // objects handed to them.
    struct Stage {
        explicit Stage(Korvath::Utils::IObjectPoolContainer& pools) : maker(game, worldScene, levelParams, pools) {}
        Drund::KorvathGame game;
        Client::Engine::WorldScene worldScene;
        Korvath::Game::Local::LevelParams levelParams;
        Korvath::Game::Scene::SceneObjectMaker maker;
        Korvath::Model::Levels::ObjectLocator locator{game};
    };

    explicit Arena(int monsters);
    ~Arena();

    void begin(int monsters);
    void end();

    // Stays the first member: the initialisers further down create scene objects, which need the
    // runtime up, and it is also the last to be destroyed.
    Runtime::Probe probe;
    std::unique_ptr<Stage> stage;
    // Set by begin() and good until the matching end().
    Drund::Agents::Hero* hero = nullptr;

private:
    Korvath::Game::Config::ConfigRepository& repository;
    Runtime::SceneObject& level = Runtime::Scene::create("Level");
    Runtime::SceneObject& heroObject = Runtime::Scene::create("Hero");
    Client::Engine::HeroBehaviour& heroView = heroObject.add<Client::Engine::HeroBehaviour>();
    Korvath::Utils::ObjectPoolContainerExImpl<const CreatureDef*> pools{level, nullptr, "Creatures"};
    std::vector<const CreatureDef*> defs;
};
