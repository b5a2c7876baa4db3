#pragma once

#include <cstdint>

#include "protocol/Enums.h"

namespace Korvath::GUI::Utils {

class EquipmentHelper {
public:
    // Whether the player could upgrade an item of this kind and level now: it is below its rarity's highest level, and
    // there are scrolls and coins for it.
    static bool IsUpdateAvailable(::Korvath::Common::CurrencyType currency, int32_t itemLevel);
};

}  // namespace Korvath::GUI::Utils
