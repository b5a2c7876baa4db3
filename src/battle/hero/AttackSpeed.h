#pragma once

namespace Drund::Agents {
class Hero;
}

namespace Korvath::Model::Skills::Heroic {

// His weapon takes the new speed at once.
void AddAttackSpeedBonus(Drund::Agents::Hero& hero, float bonus);

}  // namespace Korvath::Model::Skills::Heroic
