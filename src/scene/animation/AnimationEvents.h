/*
 * Declares components whose methods clips can call by the names given in describe.
 */
#pragma once

#include "runtime/scene/Component.h"

// What clips may call on their way.
class AnimationEventHandler : public Runtime::Component {
public:
    void PlayFirstSound() {}
    void PlaySecondSound() {}

    void describe(Runtime::Fields& fields) override;
};

class ObjectToggle : public Runtime::Component {
public:
    void Disable();
    void Enable();

    void describe(Runtime::Fields& fields) override;

    // The object to switch, filled in through describe; it may stay empty.
    Runtime::Ref<Runtime::SceneObject> target;
};
