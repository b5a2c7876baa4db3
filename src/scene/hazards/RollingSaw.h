#pragma once

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game::Behaviours::Obstacles {

// Something that slides to and fro. What it carries hurts.
class RollingSaw : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;
    void onStarted() override;

    virtual void Init();
    virtual void Revert();  // it has arrived

    Runtime::Ref<Runtime::SceneObject> sawObject;
    Runtime::Vector3 targetMovement;
    float speed = 4;
    float initialDelay = 0;
    float revertDelay = 0;
    bool initialRevert = false;  // starts at the far end

protected:
    bool reverted = false;

private:
    void MoveAfter(float delay);

    Runtime::Vector3 targetPos;
    float moveTime = 0;
};

// Mirrored on its way back.
class HorizontalSaw : public RollingSaw {
public:
    static constexpr Runtime::Vector3 normalScale{1, 1, 1}, revertedScale{-1, 1, 1};

    void Revert() override;
};

// Turned round on its way back.
class VerticalSaw : public RollingSaw {
public:
    void Init() override;
    void Revert() override;

private:
    Runtime::Rotation normalRotation, revertedRotation;
};

}  // namespace Korvath::Game::Behaviours::Obstacles
