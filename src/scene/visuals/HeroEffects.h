/*
 * Declares the two components that give abilities and skills their pictures on the hero; their
 * references come from the scene's data through describe.
 */
#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game::Scene::Effects {

// What run abilities show around the hero.
class HeroEffects : public Runtime::Component {
public:
    Runtime::Ref<Runtime::SceneObject> shields, energySphere, fireSphere, iceSphere, poisonSphere;
    Runtime::Ref<Runtime::SceneObject> attackRadius;
    Runtime::Ref<Runtime::Particles> circleAttackEffect;

    // Also sets the attack radius back, so an ability's own radius has to be set after this call.
    void Reset();
    void SetAttackRadius(float r);
    void PlayCircleWave();

    void describe(Runtime::Fields& fields) override;
};

class HeroSkillEffects : public Runtime::Component {
public:
    const Runtime::Template* explosion = nullptr;  // names a pooled effect

    void Explosion(Runtime::SceneObject& target, float radius);

    void describe(Runtime::Fields& fields) override;
};

}  // namespace Korvath::Game::Scene::Effects
