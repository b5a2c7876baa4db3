#pragma once

#include <functional>
#include <optional>

#include "runtime/base/Vectors.h"
#include "runtime/system/Probe.h"

// Plays a run as a person does: it looks at the fight, holds the stick and taps.
class ChapterPlayer {
public:
    explicit ChapterPlayer(Runtime::Probe& probe) : probe(probe) {}

    // From wherever the game is until the results are open, or until `over`. False when that takes longer, in game
    // time.
    bool playToResults(float limit = 1800);
    static bool seesResults(const Runtime::Probe& probe);
    bool play(const std::function<bool()>& over, float limit);

private:
    static constexpr float GLANCE = 0.15f;  // seconds between two decisions
    static constexpr float STEP = 0.05f;    // and between two looks at the way

    bool answerWindows();
    Runtime::Vector2 wish();  // for the stick; zero to stand and fight
    Runtime::Vector2 fight(Runtime::Vector3 here);
    Runtime::Vector2 walk(Runtime::Vector3 to);
    void steer(Runtime::Vector2 way);

    Runtime::Probe& probe;
    bool holding = false;
    bool refused = false;
    std::optional<Runtime::Vector3> goal;  // of its walk
    std::optional<Runtime::Vector3> post;  // from which it will see whom it can't hit
    float idle = 0;                        // how long it has stood where it hits nobody
    float waiting = 0;                     // since it last struck
    float brave = 0;                       // how long it will stand whatever comes
};
