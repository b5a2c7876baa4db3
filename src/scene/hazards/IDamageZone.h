#pragma once

#include <functional>
#include <memory>
#include <string>

#include "runtime/base/Names.h"

namespace Korvath::Model::Effects {
class TemporalEffect;
}

namespace Korvath::Game::Behaviours::Obstacles {

// A damage zone as skills see it. It may end by itself and serve somebody else: keep it as Utils::Borrowed.
class IDamageZone {
public:
    using Callback = std::function<void(IDamageZone&)>;
    using Effect = std::shared_ptr<Model::Effects::TemporalEffect>;

    virtual ~IDamageZone() = default;
    virtual Runtime::SceneObject& Transform() = 0;
    virtual bool IsDelayed() const = 0;
    virtual void SetSound(const std::string& soundKey) = 0;
    virtual void ReturnObject() = 0;
    virtual void SetTriggerCallback(Callback callback) = 0;  // a delayed one calls it when it strikes
    virtual void SetEffectOnDamage(Effect effect) = 0;       // each hit puts on a clone
};

}  // namespace Korvath::Game::Behaviours::Obstacles
