/*
 * The common base of scene components that can start a game from a chapter's start parameters.
 */
#pragma once

#include "game/run/SceneObjects.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game::Local {

// What a scene plays.
class AbstractGameRunner : public Runtime::Component {
public:
    virtual void StartGame(const Korvath::Scene::ChapterStartParams& chapterStartParams) = 0;
};

}  // namespace Korvath::Game::Local
