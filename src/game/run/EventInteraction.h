#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game::Scene::Interactions {

// A character that the hero meets by touching it, once.
class EventInteraction : public Runtime::Component {
public:
    virtual void OnInteraction() = 0;
    virtual void Dispose();  // it goes

    // Beside the exit that it watches, so that nobody leaves without having met it.
    void OnSpawned(Runtime::BoxCollider& exit);
    bool IsDue() const { return isTouched && !isInteracted; }  // the hero is there, but hasn't met it yet

    void describe(Runtime::Fields& fields) override;
    void onEnabled() override;
    void onFrame() override;
    void onTouch(Runtime::SceneObject& other) override;

private:
    void Interact();

    float activationDelay = 0;
    Runtime::Ref<Runtime::Collider> defaultCollider;
    Runtime::Ref<Runtime::BoxCollider> earlyExitCollider;
    float zPositionOffset = 0;
    bool adsVideoServiceRequired = false;
    bool isTouched = false;
    bool isInteracted = false;
    float timeToActivation = 0;
};

}  // namespace Korvath::Game::Scene::Interactions
