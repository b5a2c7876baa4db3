#pragma once

#include <cstdint>

#include "runtime/base/Signal.h"

namespace Korvath::Game {

// How a run goes, for the services that store it and the screens that show it. It outlives all runs.
struct RunEvents {
    Runtime::Signal<> OnOpeningLoaded;       // a stage that doesn't count stands: the start's or a tutorial's
    Runtime::Signal<> OnStageCompleted;      // its progress counts; a restored stage has none
    Runtime::Signal<> OnStageWon;            // its door is open, and somebody may wait there
    Runtime::Signal<bool> OnStageFinished;   // the hero has left it; with whether it was a restored one
    Runtime::Signal<> OnHeroLost;            // and the stage waits for his revival or its end
    Runtime::Signal<int32_t> OnChapterDone;  // its number; the last door was taken
};

}  // namespace Korvath::Game
