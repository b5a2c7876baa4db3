/*
 * Runs the timed effects of a creature. Add merely queues; Update, which needs the view from
 * SetOwnerObject, first places or merges what is queued, then lets the running effects tick, and
 * removes the expired ones last. So an effect gets OnPlaced before its first tick.
 */
#include "battle/effects/Effects.h"

#include "scene/CreatureBehaviour.h"

namespace Korvath::Model::Effects {

TemporalEffect::TemporalEffect(float period, float duration)
    : period(period), nextTickTime(period > 0 ? period : Endless), expireTime(duration) {}

// At 2 seconds into its life, a newcomer of 3 seconds moves the end to 5; nextTickTime is
// untouched, so the rhythm of ticks goes on.
void TemporalEffect::Merge(View&, const TemporalEffect& other) { expireTime = lifeTime + other.expireTime; }

void TemporalEffect::Update(View& view, float dTime) {
    if (IsExpired()) return;
    lifeTime += dTime;
    // A long step makes up for the ticks it passed: with a period of 0.5, a step from 0.4 to 1.6
    // triggers three times, for 0.5, 1 and 1.5.
    while (lifeTime > nextTickTime) {
        Trigger(view);
        nextTickTime += period;
    }
    AfterUpdate(view, dTime);
}

void Effects::SetOwnerObject(::Client::Engine::CreatureBehaviour* view) { ownerObj = view; }

void Effects::Add(Effect effect) {
    const std::string name = effect->GetName();
    Add(name, std::move(effect));
}

void Effects::Add(const std::string& name, Effect effect) { pendingEffects[name] = std::move(effect); }

void Effects::Update(float dTime) {
    if (components.empty() && pendingEffects.empty()) return;
    const Runtime::Ref<::Client::Engine::CreatureBehaviour> view = ownerObj;
    if (!view) return;
    PlacePending(*view);
    for (size_t i = 0; i < components.size(); ++i) {  // a tick may end all of them
        // The copy keeps the effect alive if its own tick removes it.
        const Effect effect = components.begin()[static_cast<std::ptrdiff_t>(i)].second;
        effect->Update(*view, dTime);
    }
    RemoveExpired(*view);
}

// Whatever is added meanwhile waits for the next update.
void Effects::PlacePending(::Client::Engine::CreatureBehaviour& view) {
    if (pendingEffects.empty()) return;
    // Merge or OnPlaced may call Add; after the swap that doesn't touch the map being walked.
    std::swap(arriving, pendingEffects);
    for (auto& [name, effect] : arriving) {
        if (TemporalEffect* running = Get(name)) {
            running->Merge(view, *effect);
        } else {
            components[name] = effect;
            effect->OnPlaced(view);
        }
    }
    arriving.clear();
}

void Effects::RemoveExpired(::Client::Engine::CreatureBehaviour& view) {
    for (const auto& [name, effect] : components)
        if (effect->IsExpired()) expiredKeys.push_back(name);
    // Erasing waits until the walk over components is done.
    for (const std::string& name : expiredKeys) {
        const Effect effect = components.at(name);
        effect->OnRemoved(view);
        components.erase(name);
    }
    expiredKeys.clear();
}

void Effects::RemoveAll() {
    // Emptied first, so OnRemoved sees none of them as running.
    const Named removed = std::exchange(components, {});
    if (!ownerObj) return;
    for (const auto& [name, effect] : removed) effect->OnRemoved(*ownerObj);
}

}  // namespace Korvath::Model::Effects
