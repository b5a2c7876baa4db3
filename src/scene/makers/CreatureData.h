#pragma once

#include <cstdint>

#include "runtime/scene/Component.h"

namespace Korvath::Game::Behaviours {

// Tells which creature a monster is that stands in a level already.
class CreatureData : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;

    int32_t id = 0;
};

}  // namespace Korvath::Game::Behaviours
