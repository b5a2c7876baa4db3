/*
 * Moves the clips of enabled animations forward once a frame in the Clips phase and shows them
 * through a Pose. Enabling puts a component on the shared list and disabling takes it off, while
 * `moving` tells whether its run goes on. The Pose is made at the first advance and kept, as it
 * remembers how the object was before.
 */
#include "runtime/motion/ClipAnimation.h"

#include <vector>

#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

std::vector<ClipAnimation*> enabledAnimations;

}  // namespace

void playClips() {
    static std::vector<Ref<ClipAnimation>> all;  // keeps its memory from frame to frame
    // Events may enable or disable animations on the way, which changes the shared list but not
    // this copy.
    all.assign(enabledAnimations.begin(), enabledAnimations.end());
    for (const Ref<ClipAnimation>& animation : all)
        if (animation && animation->moving) animation->advance();
}

namespace {
const OnPhase clips(Phase::Clips, playClips);
}  // namespace

void ClipAnimation::play() {
    if (clip.empty()) return;
    // An empty run counts as over too; only an unfinished run of the same clip goes on.
    if (run.over() || run.clip->name != clip) run = {&Clip::find(clip)};
    moving = true;
}

void ClipAnimation::pause() { moving = false; }

void ClipAnimation::stop() {
    moving = false;
    run = {};
    // Without runs the used parts go back to rest, at once since no fade was asked for.
    if (pose) pose->show({}, 0);
}

bool ClipAnimation::playing() const { return moving && activeAndEnabled(); }

void ClipAnimation::advance() {
    if (!pose) pose = std::make_unique<Pose>(object());
    const float delta = unscaled ? Time::unscaledDelta() : Time::delta();
    run.advance(delta);
    pose->show({&run}, delta);
    if (run.over()) moving = false;
    // Comes last, since a handler may call stop() or play() and so replace the run.
    callEvents(object(), run);
}

void ClipAnimation::describe(Fields& fields) {
    fields.value("clip", clip);
    fields.value("playsWhenEnabled", playsWhenEnabled);
    fields.value("unscaled", unscaled);
    fields.call("Play", &ClipAnimation::play);
    fields.call("Pause", &ClipAnimation::pause);
    fields.call("Stop", &ClipAnimation::stop);
}

void ClipAnimation::onEnabled() {
    enabledAnimations.push_back(this);
    if (!playsWhenEnabled) return;
    run = {};
    play();
}

void ClipAnimation::onDisabled() {
    std::erase(enabledAnimations, this);
    moving = false;
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::ClipAnimation>;
