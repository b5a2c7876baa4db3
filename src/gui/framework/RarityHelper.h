#pragma once

#include "protocol/Enums.h"

namespace Korvath::GUI::Utils {

class RarityHelper {
public:
    // The highest level that an item of this rarity can reach; 0 for what is no rarity.
    static constexpr int32_t GetLevelCap(Common::ResourceRarity rarity) {
        const bool known = rarity >= Common::ResourceRarity::COMMON && rarity <= Common::ResourceRarity::LEGENDARY;
        return known ? 10 * static_cast<int32_t>(rarity) : 0;
    }
};

}  // namespace Korvath::GUI::Utils
