#pragma once

#include "scene/animation/AbstractAnimationController.h"

namespace Client::Engine::Behaviours {
class AiCreatureBehaviour;
}
namespace Drund::Agents {
class AiCreature;
}

namespace Client::Animation {

// Plays monsters and pets. The maker calls Init and Revive each time it places one.
class AiCreatureAnimationController : public AbstractAnimationController {
public:
    void Init(Runtime::SceneObject& unit) override;
    float GetSpeed() const override;
    float GetAttackSpeed() const override;
    Vector3 GetDirection() override;
    Vector3 GetDirectionToTarget() override;
    void HandleAttack(uint8_t animationTypeId) override;  // it strikes when its skill does
    void HandleDispose() override;
    void OnReset() override;

    void onFrame() override;

private:
    void Bind();
    bool CheckFreeze();
    void AdjustFlyingCreature(float deltaY);
    void Sink();
    void PlayDeathEffect() const;
    Runtime::SceneObject* Model() const;
    void KillTweens() const;

    Runtime::Ref<Engine::Behaviours::AiCreatureBehaviour> bhvr;
    Drund::Agents::AiCreature* aiCreature = nullptr;
    Runtime::Ref<::Korvath::Game::Movement::Navigation> navigation;
};

}  // namespace Client::Animation
