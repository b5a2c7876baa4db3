#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battle/Components.h"
#include "runtime/base/Ref.h"

namespace Client::Engine {
class CreatureBehaviour;
}

namespace Korvath::Model::Effects {

// Something that acts on a creature for a while. Times are seconds that it has been updated for.
class TemporalEffect {
public:
    using View = ::Client::Engine::CreatureBehaviour;

    TemporalEffect(float period, float duration) : period(period), nextTickTime(period), expireTime(duration) {}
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
    void AddClone(const TemporalEffect& effect);  // the given one stays a pattern for others
    void Add(const std::string& name, Effect effect) override;
    void RemoveAll();
    bool HasEffect(const std::string& name) const;
    void Update(float dTime);
    void SetOwnerObject(::Client::Engine::CreatureBehaviour* view);

private:
    Runtime::OrderedMap<std::string, Effect> pendingEffects;
    std::vector<std::string> expiredKeys;
    Runtime::Ref<::Client::Engine::CreatureBehaviour> ownerObj;
};

}  // namespace Korvath::Model::Effects
