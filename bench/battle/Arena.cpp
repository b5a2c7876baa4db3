/*
 * Builds a battlefield without a scene file. The constructor lays the floor, its navigation and
 * the pools; begin() then puts a stage with a hero and monsters on it, and end() takes the stage
 * away while floor and pools stay. SceneObjects and GameContext, both from the registry, carry
 * what is built here to the game code. Call end() between two begin() calls, because it is what
 * gives the pooled objects back.
 */
#include "Arena.h"

#include "data/HeroParams.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonConfigResolver.h"
#include "game/run/GameContext.h"
#include "game/run/SceneObjects.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "scene/Vfx.h"
#include "scene/controls/EnemyScanner.h"
#include "scene/makers/CreatureMaker.h"
#include "services/GameRegister.h"

using namespace Korvath;

namespace {

constexpr const char* MONSTERS[] = {"Ramling", "Nibbler", "Tusker", "Leveret", "Bumble"};

Utils::ObjectPoolContainer& poolsOf(const char* path) {
    auto& container = *Runtime::copy(*Runtime::Resources::objectTemplate(path)).get<Utils::ObjectPoolContainer>();
    container.Init();
    return container;
}

}  // namespace

Arena::Arena(int monsters)
    : probe({.assets = KORVATH_ASSETS, .scene = ""}), repository(*GameRegister::Get<Game::Config::ConfigRepository>()) {
    Game::Config::JsonConfigResolver::ProcessAll();
    auto& floor = level.add<Runtime::BoxCollider>();
    floor.size = {10, 1, 12};
    // With a height of 1, a centre at -0.5 puts the top of the floor at y = 0.
    floor.center = {0, -0.5f, 0};
    floor.walking = Runtime::Walking::Ground;
    Runtime::Navigation::build(level);
    auto& objects = *GameRegister::Get<Scene::SceneObjects>();
    objects.levelRoot = level;
    objects.walkArea = floor;
    objects.objectPoolContainer = poolsOf("Prefabs/Missiles/Pools");
    objects.vfxPoolContainer = poolsOf("Prefabs/Effects/Pools");
    Game::Scene::Vfx::SetPoolContainer(objects.vfxPoolContainer.get());
    for (const char* name : MONSTERS) defs.push_back(repository.GetCreatureDef(name));
    // The division drops the remainder: 50 monsters over five definitions ask for 10 of a kind,
    // while 3 monsters ask for 0.
    for (const CreatureDef* def : defs)
        pools.CreatePool(def, Game::Scene::CreatureMaker::BuildMonsterTemplatePath(*def),
                         monsters / static_cast<int>(defs.size()));
    probe.step();
}

// The order matters: end() still needs the registry and the pools, and Vfx must let go of its
// container before the scene that holds it is destroyed.
Arena::~Arena() {
    end();
    Game::Scene::Vfx::SetPoolContainer(nullptr);
    Runtime::Scene::destroyAll();
    GameRegister::reset();
}

void Arena::begin(int monsters) {
    stage = std::make_unique<Stage>(pools);
    auto& game = stage->game;
    auto& context = *GameRegister::Get<Game::GameContext>();
    hero = &game.Make<Drund::Agents::Hero>(std::make_shared<Model::Agents::HeroParams>());
    hero->SetImmune(Drund::Agents::Creature::Immunity::Skill, true);
    context.playerObject = heroObject;
    context.playerHero = hero;
    context.currentGame = &game;
    context.worldScene = &stage->worldScene;
    context.maker = &stage->maker;
    context.objectLocator = &stage->locator;
    game.AddPlayer(1, *hero);
    heroView.SetAgent(*hero);
    heroView.InitOnStart();
    // Fills rows of nine around the centre and goes round the definitions: monster 49 is a Bumble
    // (49 % 5 = 4) at column 49 % 9 - 4 = 0 and row 49 / 9 - 4 = 1.
    for (int i = 0; i < monsters; ++i)
        stage->maker.CreateMonster(*defs[static_cast<size_t>(i) % defs.size()], i % 9 - 4, i / 9 - 4);
}

void Arena::end() {
    // Makes a second call harmless, such as the one from the destructor after an explicit end().
    if (!stage) return;
    // The view lets go of the hero and the maker returns its objects while the stage still exists;
    // after the reset neither could be reached.
    heroView.Clear();
    stage->maker.ReturnPoolObjects();
    GameRegister::Get<Scene::SceneObjects>()->objectPoolContainer->ReturnAll();
    stage.reset();
}
