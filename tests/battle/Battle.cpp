/*
 * Builds a small stage in code and drives it frame by frame. The constructor makes the floor and
 * the hero and enters the fixture's own game, world and master in the shared GameContext;
 * addMonster then joins a body, an agent, its navigation and its view in the same way. Tests act
 * on agents or views and let time pass with play or frame, which step the scene first and the game
 * master after it.
 */
#include "Battle.h"

#include <memory>
#include <string_view>

#include "game/run/SceneObjects.h"
#include "runtime/base/Time.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Layers.h"
#include "scene/Navigation.h"
#include "scene/missiles/MissileBehaviour.h"
#include "services/GameRegister.h"

using Korvath::GameRegister;
using Korvath::Game::Movement::NavMeshNavigation;
using Korvath::Game::Movement::SimpleNavigation;
using Runtime::SceneObject;

// A body from a pool may still have the component from its earlier use; a new body gets one here.
template <class T>
static T& part(SceneObject& body) {
    T* found = body.get<T>();
    return found ? *found : body.add<T>();
}

// Members are made in the order in which Battle.h declares them. The game stands before the hero
// there, so game.Make can be called in this list, and heroObject is ready when its view is added.
Battle::Battle(const std::string& assets)
    : PlayTest({}, assets),
      context(*GameRegister::Get<Korvath::Game::GameContext>()),
      level(makeLevel()),
      heroObject(makeBody(Runtime::Scene::create("Hero"), "hero", 0, 0)),
      hero(game.Make<Hero>(std::make_shared<Korvath::Model::Agents::HeroParams>())),
      heroView(heroObject.add<HeroView>()) {
    context.currentGame = &game;
    context.worldScene = &worldScene;
    context.objectLocator = &locator;
    context.gameMaster = &master;
    context.levelParams = &levelParams;
    context.playerObject = heroObject;
    context.playerHero = &hero;

    heroObject.add<Runtime::Walker>();
    hero.navigation = heroObject.add<NavMeshNavigation>();
    game.AddPlayer(1, hero);
    heroView.SetAgent(hero);
    heroView.InitOnStart();
    worldScene.RegisterAgent(heroView);
}

// This body runs before the members go, so the game and the world still exist while the scene's
// objects are destroyed. The scene and the register are static and would otherwise carry over into
// the next test.
Battle::~Battle() {
    Runtime::Scene::destroyAll();
    GameRegister::reset();
}

SceneObject& Battle::makeLevel() {
    SceneObject& surface = Runtime::Scene::create("Level");
    auto& floor = surface.add<Runtime::BoxCollider>();
    floor.size = {10, 1, 12};
    // Half a unit down, a floor of height 1 has its top at 0, the height at which makeBody places
    // its bodies.
    floor.center = {0, -0.5f, 0};
    floor.walking = Runtime::Walking::Ground;
    Runtime::Navigation::build(surface);
    auto& objects = *GameRegister::Get<Korvath::Scene::SceneObjects>();
    objects.levelRoot = surface;
    objects.walkArea = floor;
    return surface;
}

SceneObject& Battle::makeBody(SceneObject& body, const char* layer, double x, double z) {
    body.setLayer(Runtime::Layers::named(layer).value());
    body.setPosition({static_cast<float>(x), 0, static_cast<float>(z)});
    Runtime::Scene::create("Model").setParent(&body, Runtime::Keep::Local);
    auto& shape = body.add<Runtime::CapsuleCollider>();
    shape.trigger = true;
    shape.radius = 0.35f;
    return body;
}

Korvath::Model::Agents::CreatureDef Battle::monsterDef() {
    CreatureDef def;
    def.templateName = "monster";
    def.baseHpLevel = 10;
    def.collisionDamage = 0;
    return def;
}

Drund::Agents::AiCreature& Battle::addMonster(double x, double z, CreatureDef def) {
    return addMonster(makeBody(Runtime::Scene::create("Monster"), "monster", x, z), std::move(def));
}

Drund::Agents::AiCreature& Battle::addMonster(SceneObject& body, CreatureDef def) {
    // The agent keeps a pointer to its definition. A deque leaves its elements where they are when
    // it grows at the end, so earlier monsters keep theirs; a vector could move them.
    defs.push_back(std::move(def));
    auto& monster = game.Make<AiCreature>(defs.back(), &levelParams);
    monster.Place(body.position().x, body.position().z);
    body.setName(monster.GetName());
    body.setTag("Enemy");
    if (const auto* shape = body.get<Runtime::CapsuleCollider>()) monster.radius = shape->radius;
    // Flyers get no Walker and don't depend on the mesh that makeLevel builds.
    if (monster.def->flying) {
        monster.navigation = body.add<SimpleNavigation>();
    } else {
        part<Runtime::Walker>(body).setEnabled(true);
        monster.navigation = body.add<NavMeshNavigation>();
    }
    auto& view = part<AiView>(body);
    view.setEnabled(true);
    view.SetAgent(monster);
    game.AddCreature(monster);
    view.initManually = true;
    view.Init();
    worldScene.RegisterAgent(view);
    return monster;
}

// Only for a monster that still has its view: behaviour is empty after its death or its return to
// a pool. A behaviour of another type throws std::bad_cast.
Battle::AiView& Battle::viewOf(const AiCreature& monster) { return dynamic_cast<AiView&>(*monster.behaviour); }

void Battle::addWall(Runtime::Vector3 at, Runtime::Vector3 size, const char* layer) {
    SceneObject& wall = Runtime::Scene::create(layer);
    wall.setPosition(at);
    wall.setLayer(Runtime::Layers::named(layer).value());
    if (std::string_view(layer) == "borders") wall.setTag(Client::Engine::MissileBehaviour::BorderTag);
    wall.add<Runtime::BoxCollider>().size = size;
}

void Battle::frame(float delta) {
    probe->step(delta);
    // In a frame that takes no game time the scene is stepped, but the master stands still.
    if (Runtime::Time::delta() > 0) master.TryStep();
}

// Plays whole frames, so a time between two frames is rounded up, and 0 plays none.
void Battle::play(float seconds) {
    for (float played = 0; played < seconds; played += Runtime::Probe::FRAME) frame();
}

void Battle::hit(Creature& target, int32_t value, DamageType type) {
    target.behaviour->Damage({.damageType = type, .target = &target, .value = value});
}
