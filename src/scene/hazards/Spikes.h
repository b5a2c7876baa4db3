#pragma once

#include <cstdint>

#include "runtime/scene/Component.h"

namespace Korvath::Game::Behaviours::Obstacles {

// Hurts the hero each time he runs into it.
class Spikes : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;
    void onTouch(Runtime::SceneObject& other) override;

    int32_t damage = 125;
};

// The end of every monster that gets here, unless it is immune. Nobody is credited with it.
class CreatureKillZone : public Runtime::Component {
public:
    void onTouch(Runtime::SceneObject& other) override;
};

}  // namespace Korvath::Game::Behaviours::Obstacles
