#pragma once

#include <vector>

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::Utils {

// The pictures that the start-up scene hands to the game's data.
class SpritesStore : public Runtime::Component {
public:
    std::vector<const Runtime::Picture*> Sprites;

    void describe(Runtime::Fields& fields) override;
};

}  // namespace Korvath::Utils
