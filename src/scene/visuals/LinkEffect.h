#pragma once

#include <optional>

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game::Scene::Effects {

// Stretches from its own place to another object.
class LinkEffect : public Runtime::Component {
public:
    Runtime::Ref<Runtime::SceneObject> other;

    void Join(Runtime::SceneObject& object);

    void describe(Runtime::Fields& fields) override;
    void onDisabled() override;
    void onFrame() override;

private:
    struct Ends {
        Runtime::Vector3 near, far;
    };
    Ends FindEnds() const;
    void Stretch(const Ends& ends);
    bool HasJumped(const Ends& ends) const;

    std::optional<Ends> last;  // of the frame before
};

}  // namespace Korvath::Game::Scene::Effects
