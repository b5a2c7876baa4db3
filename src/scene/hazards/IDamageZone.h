#pragma once

#include <functional>
#include <memory>
#include <string>

namespace Runtime {
class SceneObject;
}
namespace Korvath::Model::Effects {
class TemporalEffect;
}

namespace Korvath::Game::Behaviours::Obstacles {

// Ground that hurts, as skills lay it.
class IDamageZone {
public:
    virtual ~IDamageZone() = default;
    virtual Runtime::SceneObject& Transform() = 0;
    virtual bool IsDelayed() const = 0;
    virtual void SetSound(const std::string& soundKey) = 0;
    virtual void ReturnObject() = 0;
    virtual void SetTriggerCallback(std::function<void(IDamageZone&)> callback) = 0;
    virtual void SetEffectOnDamage(std::shared_ptr<Model::Effects::TemporalEffect> effect) = 0;
};

}  // namespace Korvath::Game::Behaviours::Obstacles
