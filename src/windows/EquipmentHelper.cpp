/*
 * Tells whether an upgrade is possible by comparing what the player owns with the price of the
 * item's level.
 */
#include "windows/EquipmentHelper.h"

#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "services/GameRegister.h"
#include "windows/RarityHelper.h"

namespace Korvath::GUI::Utils {

bool EquipmentHelper::IsUpdateAvailable(::Korvath::Common::CurrencyType currency, int32_t itemLevel) {
    auto* resources = GameRegister::Get<Resources::ResourceManager>();
    const auto* profile = GameRegister::Get<Model::UserProfile>();
    const auto& item = resources->GetCurrencyResource(currency);
    const auto* price = resources->GetEquipmentLevelResource(itemLevel);
    // The price is tested before it is read, so a level without one gives false. The cap is
    // exclusive: with a cap of 10, level 9 passes and 10 doesn't.
    return item.IsKnown() && price && itemLevel < RarityHelper::GetLevelCap(item.rarity) &&
           profile->GetScrollsCount(item.resourceToUpgrade) >= price->scrolls && profile->GetCoins() >= price->coins;
}

}  // namespace Korvath::GUI::Utils
