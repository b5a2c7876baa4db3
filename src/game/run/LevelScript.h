/*
 * Gives a level's script access to the game, the scene's objects and their maker, through Init,
 * before its step method can use them.
 */
#pragma once

#include "runtime/scene/Component.h"

namespace Drund {
class KorvathGame;
}
namespace Korvath::Game::Scene {
class SceneObjectMaker;
}
namespace Korvath::Scene {
class SceneObjects;
}

namespace Korvath::Game::Local::LevelScript {

// What one level does by itself, before each step of its world.
class AbstractLevelScript : public Runtime::Component {
public:
    // An override has to call this one or set the pointers itself; they are null until then.
    virtual void Init(Drund::KorvathGame& theGame, Korvath::Scene::SceneObjects& objects,
                      Scene::SceneObjectMaker& maker) {
        game = &theGame;
        sceneObjects = &objects;
        sceneObjectMaker = &maker;
    }
    virtual void BeforeGameStep() = 0;

protected:
    // Borrowed, like the two below; the script doesn't delete them.
    Drund::KorvathGame* game = nullptr;
    Korvath::Scene::SceneObjects* sceneObjects = nullptr;
    Scene::SceneObjectMaker* sceneObjectMaker = nullptr;
};

}  // namespace Korvath::Game::Local::LevelScript
