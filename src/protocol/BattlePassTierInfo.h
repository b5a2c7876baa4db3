#pragma once

#include <cstdint>

namespace Generated::Korvath::Battlepass::Model {

// Where a progress stands: the tier, the progress at which it starts, and what the tier itself takes.
struct BattlePassTierInfo {
    int32_t tierIx = 0;
    int32_t offset = 0;
    int32_t amount = 0;
};

}  // namespace Generated::Korvath::Battlepass::Model
