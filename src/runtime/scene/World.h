#pragma once

#include <functional>
#include <utility>

#include "runtime/base/Guard.h"

namespace Runtime {

// The parts of a frame, in the order in which they run.
enum class Phase {
    Input,            // keys and pointers are read; the clocks have just advanced
    Posted,           // calls from other threads
    SceneActivation,  // a loaded scene comes alive
    Starts,           // onStarted, until nobody is waiting for it
    Walkers,          // this and the next two not while the game is paused
    Movers,
    Contacts,
    Pointers,  // events of fingers and mouse on widgets
    Widgets,   // what widgets do by themselves: a gliding list, the joystick
    Frame,     // onFrame
    Routines,
    Repeats,
    Tweens,
    Animators,
    Clips,
    Particles,
    Sounds,
    LateFrame,  // onLateFrame
    Layout,
    Drawing,
    FrameEnd,  // routines that wait for it
    Freeing,   // what was destroyed
};

// The frame and who takes part in it. A module registers its work once, beside its code:
//   static const OnPhase hook(Phase::Movers, [] { … });
class World {
public:
    // Work of one phase runs in order of registration. The hooks last as long as the program.
    static void onPhase(Phase phase, std::function<void()> work);
    // Called when everything ends, after all objects are gone: modules drop what they keep.
    static void onClear(std::function<void()> work);

    static void frame(float seconds);   // one frame that is `seconds` of unscaled time after the last
    static void pauseApp(bool paused);  // tells all active components that the program went to the background, or back
    static bool appPaused();            // it is there now; who slept wasn't told
    static void clear();                // destroys every object, those that survive loads included
};

struct OnPhase {
    OnPhase(Phase phase, std::function<void()> work) { World::onPhase(phase, std::move(work)); }
};
struct OnClear {
    explicit OnClear(std::function<void()> work) { World::onClear(std::move(work)); }
};

}  // namespace Runtime
