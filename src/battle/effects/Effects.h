#pragma once

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "battle/Components.h"
#include "runtime/base/Ref.h"

namespace Client::Engine {
class CreatureBehaviour;
}

namespace Korvath::Model::Effects {

// Something that acts on a creature for a while. Times are seconds that it has been updated for. Those that a creature
// can have stand in TemporalEffects.h.
class TemporalEffect {
public:
    using View = ::Client::Engine::CreatureBehaviour;
    static constexpr float Endless = std::numeric_limits<float>::infinity();

    TemporalEffect(float period, float duration);  // a period that isn't above 0 brings no ticks
    virtual ~TemporalEffect() = default;

    virtual void OnPlaced(View&) {}
    virtual void OnRemoved(View&) {}
    virtual void AfterUpdate(View&, float) {}
    virtual void Trigger(View&) {}
    virtual void Merge(View& view, const TemporalEffect& other);  // what remains becomes the newcomer's whole time
    virtual std::string GetName() const = 0;
    virtual std::shared_ptr<TemporalEffect> Clone() const = 0;

    void Update(View& view, float dTime);
    bool IsExpired() const { return lifeTime > expireTime; }

    float period;
    float lifeTime = 0;
    float nextTickTime;
    float expireTime;
};

// The timed effects of one creature, one of a name. New ones wait for the next update.
class Effects : public Components<TemporalEffect> {
public:
    using Effect = std::shared_ptr<TemporalEffect>;

    void Add(Effect effect);
    void AddClone(const TemporalEffect& effect) { Add(effect.Clone()); }  // the given one stays a pattern for others
    void Add(const std::string& name, Effect effect) override;            // the last one of a name counts
    void RemoveAll();                                                     // those that wait stay
    bool HasEffect(const std::string& name) const { return components.contains(name); }
    void Update(float dTime);
    void SetOwnerObject(::Client::Engine::CreatureBehaviour* view);

private:
    using Named = Runtime::OrderedMap<std::string, Effect>;

    void PlacePending(::Client::Engine::CreatureBehaviour& view);
    void RemoveExpired(::Client::Engine::CreatureBehaviour& view);

    Named pendingEffects;
    Named arriving;  // their room is used again
    std::vector<std::string> expiredKeys;
    Runtime::Ref<::Client::Engine::CreatureBehaviour> ownerObj;
};

}  // namespace Korvath::Model::Effects
