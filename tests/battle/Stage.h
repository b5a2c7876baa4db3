#pragma once

#include "Battle.h"
#include "common/ObjectPoolContainer.h"
#include "scene/makers/SceneObjectMaker.h"

// A battle with the game's own templates, whose monsters come from the makers.
class Stage : public Battle {
protected:
    Stage();

    // A Ramling that stands where it is; 1650 hit points.
    static CreatureDef ramling();
    AiCreature& agentOf(SceneObject& monster) const;

    SceneObject& creatures;  // below the level
    Korvath::Utils::ObjectPoolContainer& creaturePool;
    Korvath::Utils::ObjectPoolContainer& missilePool;
    Korvath::Utils::ObjectPoolContainer& effectPool;
    Korvath::Game::Scene::SceneObjectMaker maker;
};
