#pragma once

#include <memory>
#include <string>

#include "battle/damage/DamageElement.h"
#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Drund::Agents {
class AiCreature;
class Creature;
}  // namespace Drund::Agents
namespace Korvath::Model::Effects {
class TemporalEffect;
}

namespace Korvath::Game::Scene::Effects {

// Destroys missiles that touch it.
class MissileShield : public Runtime::Component {
public:
    void onTouch(Runtime::SceneObject& other) override { Handle(other); }
    void onStrike(Runtime::SceneObject& other, const Runtime::Strike&) override { Handle(other); }

private:
    void Handle(Runtime::SceneObject& other);
};

// Something that circles the hero and acts on each monster that it touches.
class AiCreatureCollisionHandler : public Runtime::Component {
public:
    const Runtime::Template* collisionFx = nullptr;  // names a pooled effect
    std::string soundFx;

    virtual void HandleCollision(Drund::Agents::AiCreature& creature) = 0;

    void describe(Runtime::Fields& fields) override;
    void onTouch(Runtime::SceneObject& other) override { Handle(other); }
    void onStrike(Runtime::SceneObject& other, const Runtime::Strike&) override { Handle(other); }

private:
    void Handle(Runtime::SceneObject& other);
};

// Hits, and puts a timed effect on whom it touches. Abilities fill it in when they switch it on.
class EffectOnCollision : public AiCreatureCollisionHandler {
public:
    std::shared_ptr<const Model::Effects::TemporalEffect> effect;
    int32_t baseDamage = 0;
    Model::Damage::DamageElement damageElement{};
    Drund::Agents::Creature* source = nullptr;  // the stage's hero

    void HandleCollision(Drund::Agents::AiCreature& creature) override;
};

// Hits, and sparks over to those around.
class ShockOnCollision : public AiCreatureCollisionHandler {
public:
    int32_t baseDamage = 0;
    int32_t chainDamage = 0;
    Drund::Agents::Creature* source = nullptr;  // the stage's hero

    void HandleCollision(Drund::Agents::AiCreature& creature) override;
};

}  // namespace Korvath::Game::Scene::Effects
