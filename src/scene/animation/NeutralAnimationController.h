#pragma once

#include <string>

#include "scene/animation/AbstractAnimationController.h"

namespace Client::Animation {

// Plays characters that are met on the way: they appear, and go again.
class NeutralAnimationController : public AbstractAnimationController {
public:
    void Spawned();
    void Dispose();

    float GetSpeed() const override { return 0; }
    float GetAttackSpeed() const override { return 1; }
    Vector3 GetDirection() override { return {}; }
    Vector3 GetDirectionToTarget() override { return {}; }

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;
    void onStarted() override;

    std::string spawnSound;
    std::string disappearSound;
};

}  // namespace Client::Animation
