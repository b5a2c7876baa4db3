/*
 * Switches between the trails of an object so that at most one is active. The select methods and
 * Reset all go through Show, which keeps activeTrail in step with what is visible.
 */
#include "scene/animation/MissileTrailKeeper.h"

#include <algorithm>

#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Animation {

void MissileTrailKeeper::describe(Runtime::Fields& fields) { fields.optional("trails", trails); }

void MissileTrailKeeper::onStarted() {
    if (trails.empty())
        Runtime::Console::error("MissileTrailKeeper has empty trail list on object " + object().name() + "!");
}

void MissileTrailKeeper::SelectTrail(const std::string& name) {
    if (trails.empty()) return;
    const auto found = std::find_if(trails.begin(), trails.end(),
                                    [&name](const auto& trail) { return trail && trail->name() == name; });
    // An unknown name is reported, but the first trail is shown all the same.
    if (found == trails.end())
        Runtime::Console::error("Trail " + name + " doesn't exist on object " + object().name() + "!");
    Show(found == trails.end() ? trails.front().get() : found->get());
}

void MissileTrailKeeper::SelectDefaultTrail() {
    if (!trails.empty()) Show(trails.front().get());
}

void MissileTrailKeeper::Reset() { Show(nullptr); }

void MissileTrailKeeper::Show(Runtime::SceneObject* trail) {
    // All go off before the chosen one goes on, so even a trail that was already active is
    // switched off and on again. Null leaves every trail off.
    for (const auto& each : trails)
        if (each) each->setActive(false);
    activeTrail = trail;
    if (trail) trail->setActive(true);
}

}  // namespace Korvath::Animation

template struct Runtime::Registered<Korvath::Animation::MissileTrailKeeper>;
