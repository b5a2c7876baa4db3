#pragma once

#include <deque>

#include "../common/PlayTest.h"
#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "battle/ObjectLocator.h"
#include "battle/damage/DamageInstance.h"
#include "data/HeroParams.h"
#include "game/run/GameContext.h"
#include "game/run/LevelParams.h"
#include "runtime/scene/Scene.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/GameMaster.h"
#include "scene/HeroBehaviour.h"

// A stage without scene files: a floor of 10 × 12 around the origin, the hero in its middle, and whoever a test adds.
class Battle : public PlayTest {
protected:
    using AiCreature = Drund::Agents::AiCreature;
    using AiView = Client::Engine::Behaviours::AiCreatureBehaviour;
    using Creature = Drund::Agents::Creature;
    using CreatureDef = Korvath::Model::Agents::CreatureDef;
    using DamageInstance = Korvath::Model::Damage::DamageInstance;
    using DamageType = Korvath::Model::Damage::DamageType;
    using Hero = Drund::Agents::Hero;
    using HeroView = Client::Engine::HeroBehaviour;
    using SceneObject = Runtime::SceneObject;

    explicit Battle(const std::string& assets = KORVATH_TEST_ASSETS);
    ~Battle() override;

    // 1650 hit points and no skills, standing where it is, unless the definition says otherwise.
    AiCreature& addMonster(double x, double z, CreatureDef def = monsterDef());
    AiCreature& addMonster(SceneObject& body, CreatureDef def);  // on an object of its own, such as a pool's copy
    static CreatureDef monsterDef();
    static AiView& viewOf(const AiCreature& monster);
    static void addWall(Runtime::Vector3 at, Runtime::Vector3 size, const char* layer = "walls");

    // As the stage runner does: frames, and the game master in each.
    void play(float seconds);
    void frame(float delta = Runtime::Probe::FRAME);

    // Straight to the view, without the dice of damage.
    static void hit(Creature& target, int32_t value, DamageType type = DamageType::Melee);

    Korvath::Game::Local::LevelParams levelParams;
    Drund::KorvathGame game;
    Client::Engine::Local::LocalClientEventKeeper events{1};
    Client::Engine::Core::GameMaster master{game, events, 15};
    Client::Engine::WorldScene worldScene;
    Korvath::Model::Levels::ObjectLocator locator{game};
    Korvath::Game::GameContext& context;
    SceneObject& level;
    SceneObject& heroObject;
    Hero& hero;
    HeroView& heroView;

private:
    static SceneObject& makeBody(SceneObject& body, const char* layer, double x, double z);
    SceneObject& makeLevel();

    std::deque<CreatureDef> defs;
};
