#pragma once

#include "data/HeroParams.h"
#include "data/Progress.h"
#include "runtime/base/Numbers.h"

namespace Korvath::Model::Agents::Abilities {

// An ability's share of the hero's damage, as it is when the ability is applied.
inline int32_t AbilityDamage(const Resources::AbilityResource& a, const HeroParams& params) {
    return Runtime::toInt(Runtime::roundEven(a.value * 0.01f * static_cast<float>(params.GetTotalDamage())));
}

}  // namespace Korvath::Model::Agents::Abilities
