#pragma once

#include <algorithm>
#include <iterator>

#include "protocol/Enums.h"

// What the code asks of items' enumerations.
namespace Korvath::Common {

struct CurrencyTypeX {
    static constexpr int16_t Id(CurrencyType type) { return static_cast<int16_t>(type); }
    static constexpr bool IsEnabled(CurrencyType) { return true; }
};

struct TalentTypeX {
    static constexpr int16_t Id(TalentType type) { return static_cast<int16_t>(type); }
    // Whether a table has one row for each talent.
    template <class Row, size_t N>
    static constexpr bool AllIn(const Row (&rows)[N]) {
        constexpr auto talents = Runtime::valuesOf<TalentType>();
        return N == talents.size() && std::ranges::all_of(talents, [&](const auto& known) {
                   return std::ranges::find(rows, known.value, &Row::talent) != std::end(rows);
               });
    }
};

struct EquipmentTypeX {
    // The slot's place in a hero's equipment.
    static constexpr int32_t Ix(EquipmentType slot) { return static_cast<int32_t>(slot); }
    // Where lists of mixed equipment show it.
    static constexpr int32_t SortOrder(EquipmentType slot) {
        switch (slot) {
            case EquipmentType::WEAPON:
                return 10;
            case EquipmentType::ARMOR:
                return 20;
            case EquipmentType::RING:
            case EquipmentType::RING2:
                return 30;
            case EquipmentType::PET:
                return 40;
            case EquipmentType::AMULET:
                return 50;
            default:
                return 999;
        }
    }
};

}  // namespace Korvath::Common
