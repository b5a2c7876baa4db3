/*
 * Writes the heroes and backpack of a refusal into the profile, skipping null entries.
 */
#include "features/controllers/Refusals.h"

#include "data/UserProfile.h"
#include "protocol/Profile.h"

namespace Korvath::Network::Controllers {

void TakeItems(Model::UserProfile& profile,
               const List<Shared<Generated::Korvath::Messages::Structures::HeroStructure>>& heroes,
               const List<Shared<Generated::Korvath::Model::EquipmentItem>>& backpack) {
    for (const auto& hero : heroes)
        if (hero) profile.SetHeroById(hero->id, hero);
    // An empty backpack that is present does replace the player's; only a missing one leaves it.
    if (backpack == nullptr) return;
    profile.GetBackpack() = backpack;
    std::erase(profile.GetBackpack(), nullptr);
}

}  // namespace Korvath::Network::Controllers
