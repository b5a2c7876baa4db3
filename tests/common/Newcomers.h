#pragma once

#include "protocol/Enums.h"

// What somebody wears who comes to a chapter for the first time.
struct Gear {
    Korvath::Common::CurrencyType weapon;
    Korvath::Common::CurrencyType armor;
    int16_t level;
};
inline constexpr Gear NEWCOMERS[] = {
    {Korvath::Common::CurrencyType::SPEAR, Korvath::Common::CurrencyType::SHOULDER_STRAP_ARMOR, 1},
    {Korvath::Common::CurrencyType::SPEAR, Korvath::Common::CurrencyType::SHOULDER_STRAP_ARMOR, 2},
    {Korvath::Common::CurrencyType::SPEAR_GREAT, Korvath::Common::CurrencyType::SHOULDER_STRAP_ARMOR_GREAT, 3},
    {Korvath::Common::CurrencyType::SPEAR_GREAT, Korvath::Common::CurrencyType::SHOULDER_STRAP_ARMOR_GREAT, 7},
    {Korvath::Common::CurrencyType::SPEAR_RARE, Korvath::Common::CurrencyType::SHOULDER_STRAP_ARMOR_RARE, 8},
    {Korvath::Common::CurrencyType::SPEAR_RARE, Korvath::Common::CurrencyType::SHOULDER_STRAP_ARMOR_RARE, 11},
    {Korvath::Common::CurrencyType::SPEAR_EPIC, Korvath::Common::CurrencyType::SHOULDER_STRAP_ARMOR_EPIC, 11},
    {Korvath::Common::CurrencyType::SPEAR_EPIC, Korvath::Common::CurrencyType::SHOULDER_STRAP_ARMOR_EPIC, 14},
    {Korvath::Common::CurrencyType::SPEAR_ANCIENT, Korvath::Common::CurrencyType::SHOULDER_STRAP_ARMOR_ANCIENT, 13},
    {Korvath::Common::CurrencyType::SPEAR_ANCIENT, Korvath::Common::CurrencyType::SHOULDER_STRAP_ARMOR_ANCIENT, 16},
};
