#pragma once

#include "runtime/scene/Component.h"

namespace Korvath::Game::Scene::Effects {

// Stretches from its own place to another object.
class LinkEffect : public Runtime::Component {
public:
    Runtime::Ref<Runtime::SceneObject> other;

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;
};

}  // namespace Korvath::Game::Scene::Effects
