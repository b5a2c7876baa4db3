#pragma once

#include <string>
#include <string_view>

#include "gameserver/Awards.h"
#include "protocol/Items.h"

namespace Korvath::Resources {
class ResourceManager;
}

// What the server draws by chance.
namespace GameServer {

Korvath::Resources::ResourceManager& resources();  // the design data that the game has, too

// What a product, a letter or a tier of the pass gives: "COINS:100; RANDOM_EQUIP:{count:2, chances:[RARE:70,
// EPIC:30]}". Items suit the current hero more often than not.
Awards Draw(std::string_view gifts, const UserProfileStructure& profile);
// The text that gives them. Items get new properties.
std::string GiftsOf(const Awards& awards);

// An item of that level with its rolled properties, or so many scrolls.
Shared<GenericAwardStructure> NewItem(Korvath::Common::CurrencyType kind, int32_t count);

using Properties = Quorvane::List<Quorvane::Slot<Generated::Korvath::Model::ItemProperty>>;
// Fills up to what an item of this kind has. Most kinds have none.
Properties WithRolledProperties(Korvath::Common::CurrencyType kind, Properties known = {});
// A value between those that the kind can have; none for a property that it can't.
std::optional<int16_t> RollProperty(Korvath::Common::CurrencyType kind, int16_t propertyId);

}  // namespace GameServer
