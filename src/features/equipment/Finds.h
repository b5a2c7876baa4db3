#pragma once

#include <optional>
#include <vector>

#include "data/ItemsNames.h"
#include "protocol/ChapterRunsNames.h"
#include "protocol/EnumsNames.h"
#include "protocol/Items.h"
#include "runtime/base/Random.h"

// What rare and better gear can do besides, which is a matter of chance.
namespace Korvath::Rewards {

using Properties = List<Slot<Generated::Korvath::Model::ItemProperty>>;
using Chance = Runtime::Random::Generator;

// What can roll on an item of this kind.
std::vector<const Resources::Items::ItemPropertyResource*> PossibleProperties(Common::CurrencyType kind);
// A value for an item as rare as this kind, other than the last one. Older items may have a property that no longer
// rolls on theirs.
std::optional<int16_t> RollProperty(Common::CurrencyType kind, int16_t propertyId, Chance& chance, int16_t last = 0);
// Fills up to what an item of this kind has. Most kinds have none.
Properties WithRolledProperties(Common::CurrencyType kind, Properties known, Chance& chance);
// What a fuse makes of an item's properties: each keeps its place among the values of its rarity, and new ones join it.
Properties FusedProperties(Common::CurrencyType from, Common::CurrencyType to, Properties known, Chance& chance);

// The gear that a run brought. Its record alone decides what that can do: the game and its server roll the same.
std::vector<Shared<Generated::Korvath::Model::EquipmentItem>> FindsOf(
    const Generated::Korvath::Messages::Structures::ChapterRun& run);

}  // namespace Korvath::Rewards
