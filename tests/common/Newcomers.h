/*
 * Tells which rarity and level of gear to give a hero for a chapter, from a table with one row per
 * chapter.
 */
#pragma once

#include <iterator>

#include "protocol/Enums.h"
#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

// What somebody wears who comes to a chapter for the first time.
struct Gear {
    using CurrencyType = Korvath::Common::CurrencyType;

    Korvath::Common::ResourceRarity rarity;
    int16_t level;

    // Steps from a family's first member to the one of this rarity: a rarity with the value 3 adds
    // 2. It relies on the members following each other in order of rarity.
    CurrencyType of(CurrencyType family) const {
        return static_cast<CurrencyType>(static_cast<int>(family) + static_cast<int>(rarity) - 1);
    }
};
inline constexpr Gear NEWCOMERS[] = {
    {Korvath::Common::ResourceRarity::COMMON, 1}, {Korvath::Common::ResourceRarity::COMMON, 2},
    {Korvath::Common::ResourceRarity::COMMON, 5}, {Korvath::Common::ResourceRarity::GREAT, 6},
    {Korvath::Common::ResourceRarity::GREAT, 9},  {Korvath::Common::ResourceRarity::GREAT, 13},
    {Korvath::Common::ResourceRarity::RARE, 14},  {Korvath::Common::ResourceRarity::RARE, 17},
    {Korvath::Common::ResourceRarity::RARE, 21},  {Korvath::Common::ResourceRarity::EPIC, 22},
};

// Chapters count from 1, so chapter 4 reads row 3, GREAT at level 6. Outside 1 to 10 it throws.
inline const Gear& newcomerTo(int chapter) {
    if (chapter < 1 || chapter > std::ssize(NEWCOMERS))
        throw Runtime::KeyNotFoundError(Runtime::format(
            "tests/common/Newcomers.h lacks a line for chapter {0}: what newcomers wear there.", chapter));
    return NEWCOMERS[chapter - 1];
}
