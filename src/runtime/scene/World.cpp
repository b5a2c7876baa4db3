/*
 * Plays a frame as a fixed row of phases, each running the functions registered for it, and
 * empties the world on demand. The hooks lie in a function's static, so OnPhase and OnClear
 * objects in other files can register during static initialization in whatever order.
 */
#include "runtime/scene/World.h"

#include <array>
#include <utility>
#include <vector>

#include "runtime/base/Error.h"
#include "runtime/base/Threads.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Lifecycle.h"

namespace Runtime {

namespace {

// Sizes the array, so Freeing has to stay the last phase.
constexpr size_t PHASES = static_cast<size_t>(Phase::Freeing) + 1;
constexpr int MAX_CLEAR_ROUNDS = 10;

struct Hooks {
    std::array<std::vector<std::function<void()>>, PHASES> phases;
    std::vector<std::function<void()>> clearing;
    bool inFrame = false;
    bool appPaused = false;
};

Hooks& hooks() {
    static Hooks hooks;
    return hooks;
}

constexpr bool restsWhilePaused(Phase phase) { return phase >= Phase::Walkers && phase <= Phase::Contacts; }

}  // namespace

void World::onPhase(Phase phase, std::function<void()> work) {
    hooks().phases[static_cast<size_t>(phase)].push_back(std::move(work));
}

void World::onClear(std::function<void()> work) { hooks().clearing.push_back(std::move(work)); }

void World::frame(float seconds) {
    if (std::exchange(hooks().inFrame, true)) throw InvalidOperationError("A frame can't be played inside a frame.");
    Time::advance(seconds);
    for (size_t phase = 0; phase < PHASES; ++phase) {
        // The scale is read anew for each phase, so a pause set early in a frame already skips
        // later ones.
        if (restsWhilePaused(static_cast<Phase>(phase)) && Time::scale() == 0) continue;
        for (const auto& work : hooks().phases[phase]) guarded(work);
    }
    hooks().inFrame = false;
}

void World::pauseApp(bool paused) {
    if (std::exchange(hooks().appPaused, paused) != paused) Lifecycle::sendAppPaused(paused);
}

bool World::appPaused() { return hooks().appPaused; }

void World::clear() {
    // Destruction can run code that makes new objects, hence the rounds; the limit ends it if they
    // keep coming.
    for (int round = 0; round < MAX_CLEAR_ROUNDS && !Lifecycle::roots().empty(); ++round) Lifecycle::destroyAll(true);
    Lifecycle::freeDestroyed();
    // Runs after the objects are freed, since they may use what these hooks drop, such as
    // blueprints.
    for (const auto& work : hooks().clearing) guarded(work);
    Time::setScale(1);  // who paused the game is gone
    hooks().appPaused = false;
}

static const OnPhase posted(Phase::Posted, runPosted);

}  // namespace Runtime
