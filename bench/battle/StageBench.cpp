#include <benchmark/benchmark.h>

#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "battle/ObjectLocator.h"
#include "common/ObjectPoolContainerEx.h"
#include "data/HeroParams.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonConfigResolver.h"
#include "game/run/GameContext.h"
#include "game/run/LevelParams.h"
#include "game/run/SceneObjects.h"
#include "runtime/base/Random.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/system/Probe.h"
#include "scene/GameMaster.h"
#include "scene/HeroBehaviour.h"
#include "scene/controls/EnemyScanner.h"
#include "scene/makers/CreatureMaker.h"
#include "scene/makers/SceneObjectMaker.h"
#include "services/GameRegister.h"

namespace {

using namespace Korvath;
using Model::Agents::CreatureDef;
using Runtime::SceneObject;

constexpr const char* MONSTERS[] = {"Ramling", "Nibbler", "Tusker", "Leveret", "Bumble"};

// Open ground, a hero who only stands there, and warm pools of monsters that chase, wander and jump.
class Arena {
public:
    explicit Arena(int monsters) : probe({.assets = KORVATH_ASSETS, .scene = ""}) {
        Game::Config::JsonConfigResolver::ProcessAll();
        auto& floor = level.add<Runtime::BoxCollider>();
        floor.size = {10, 1, 12};
        floor.center = {0, -0.5f, 0};
        floor.walking = Runtime::Walking::Ground;
        Runtime::Navigation::build(level);
        auto& objects = *GameRegister::Get<Scene::SceneObjects>();
        objects.levelRoot = level;
        objects.walkArea = floor;
        objects.objectPoolContainer = level.add<Utils::ObjectPoolContainer>();
        for (const char* name : MONSTERS) defs.push_back(repository.GetCreatureDef(name));
        for (const CreatureDef* def : defs)
            pools.CreatePool(def, Game::Scene::CreatureMaker::BuildMonsterTemplatePath(*def),
                             monsters / static_cast<int>(defs.size()));
        probe.step();
    }
    ~Arena() {
        end();
        Runtime::Scene::destroyAll();
        GameRegister::reset();
    }

    void begin(int monsters) {
        stage = std::make_unique<Stage>(pools);
        auto& game = stage->game;
        auto& context = *GameRegister::Get<Game::GameContext>();
        context.playerObject = heroObject;
        context.currentGame = &game;
        context.worldScene = &stage->worldScene;
        context.maker = &stage->maker;
        context.objectLocator = &stage->locator;
        auto& hero = game.Make<Drund::Agents::Hero>(std::make_shared<Model::Agents::HeroParams>());
        hero.SetImmune(Drund::Agents::Creature::Immunity::Skill, true);
        game.AddPlayer(1, hero);
        heroView.SetAgent(hero);
        heroView.InitOnStart();
        for (int i = 0; i < monsters; ++i)
            stage->maker.CreateMonster(*defs[static_cast<size_t>(i) % defs.size()], i % 9 - 4, i / 9 - 4);
    }
    void end() {
        if (!stage) return;
        heroView.Clear();
        stage->maker.ReturnPoolObjects();
        stage.reset();
    }

    Runtime::Probe probe;

private:
    struct Stage {
        explicit Stage(Utils::IObjectPoolContainer& pools) : maker(game, worldScene, levelParams, pools) {}
        Drund::KorvathGame game;
        Client::Engine::WorldScene worldScene;
        Game::Local::LevelParams levelParams;
        Game::Scene::SceneObjectMaker maker;
        Model::Levels::ObjectLocator locator{game};
    };

    Game::Config::ConfigRepository& repository = *GameRegister::Get<Game::Config::ConfigRepository>();
    SceneObject& level = Runtime::Scene::create("Level");
    SceneObject& heroObject = Runtime::Scene::create("Hero");
    Client::Engine::HeroBehaviour& heroView = heroObject.add<Client::Engine::HeroBehaviour>();
    Utils::ObjectPoolContainerExImpl<const CreatureDef*> pools{level, nullptr, "Creatures"};
    std::vector<const CreatureDef*> defs;
    std::unique_ptr<Stage> stage;
};

void frameOfMonsters(benchmark::State& state) {
    const int count = static_cast<int>(state.range(0));
    Arena arena(count);
    Runtime::Random::seed(7);
    arena.begin(count);
    arena.probe.run(3);  // until all are awake
    for (auto _ : state) arena.probe.step();
}
BENCHMARK(frameOfMonsters)->Arg(0)->Arg(50)->Unit(benchmark::kMicrosecond);

void populateStage(benchmark::State& state) {
    constexpr int MONSTERS_OF_A_STAGE = 30;
    Arena arena(MONSTERS_OF_A_STAGE);
    for (auto _ : state) {
        arena.begin(MONSTERS_OF_A_STAGE);
        state.PauseTiming();
        arena.end();
        arena.probe.step();
        state.ResumeTiming();
    }
}
BENCHMARK(populateStage)->Unit(benchmark::kMicrosecond);

}  // namespace
