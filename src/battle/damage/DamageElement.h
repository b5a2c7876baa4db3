/*
 * Sorts a hit along two independent axes, its delivery and its element, and gives the values of
 * both a text form. The enumRows overloads use their unnamed parameter merely to choose the table
 * by enum type. The rows are written by hand, so a new enumerator has no name here until a row is
 * added.
 */
#pragma once

#include <cstdint>

#include "runtime/base/Enum.h"

namespace Korvath::Model::Damage {

// How a hit is delivered. Only blows and missiles can be dodged.
enum class DamageType : int32_t { Melee, Ranged, Dot, System, Area };
constexpr auto enumRows(DamageType) {
    return std::to_array<Runtime::EnumRow<DamageType>>({{DamageType::Melee, "Melee"},
                                                        {DamageType::Ranged, "Ranged"},
                                                        {DamageType::Dot, "Dot"},
                                                        {DamageType::System, "System"},
                                                        {DamageType::Area, "Area"}});
}

// Combines freely with the delivery: a burn tick is Dot with Fire, a chain hit Dot with Energy.
enum class DamageElement : int32_t { Physical, Energy, Fire, Frost, Poison };
constexpr auto enumRows(DamageElement) {
    return std::to_array<Runtime::EnumRow<DamageElement>>({{DamageElement::Physical, "Physical"},
                                                           {DamageElement::Energy, "Energy"},
                                                           {DamageElement::Fire, "Fire"},
                                                           {DamageElement::Frost, "Frost"},
                                                           {DamageElement::Poison, "Poison"}});
}

}  // namespace Korvath::Model::Damage
