#pragma once

#include "runtime/base/Names.h"

namespace Korvath::Game::Local {

class ChapterPreloader {
public:
    // The levels that stand in the scene itself sleep until their stage; the log tells what their creatures are worth.
    static void CheckLevels(Runtime::SceneObject& root);
};

}  // namespace Korvath::Game::Local
