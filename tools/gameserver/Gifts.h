#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "gameserver/Awards.h"

namespace Korvath::Resources {
class ResourceManager;
namespace Loot {
class DropSlotParams;
}
}  // namespace Korvath::Resources

// What the server draws by chance.
namespace GameServer {

Korvath::Resources::ResourceManager& resources();  // the design data that the game has, too

// What a product, a letter or a tier of the pass gives: "COINS:100; RANDOM_EQUIP:{count:2, chances:[RARE:70,
// EPIC:30]}". Items suit the current hero as often as in a run.
Awards Draw(std::string_view gifts, const UserProfileStructure& profile);
Awards Draw(std::string_view gifts, int32_t chapter, int32_t heroId);
// The same chances as in a run of that hero: what another one alone can wear has a share of its own, or none.
std::shared_ptr<const Korvath::Resources::Loot::DropSlotParams> Suiting(
    const Korvath::Resources::Loot::DropSlotParams& slot, int32_t heroId);
// The text that gives them. Items get new properties.
std::string GiftsOf(const Awards& awards);

// An item of that level with its rolled properties, or so many scrolls.
Shared<GenericAwardStructure> NewItem(Korvath::Common::CurrencyType kind, int32_t count);

}  // namespace GameServer
