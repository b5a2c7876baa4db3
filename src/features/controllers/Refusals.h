#pragma once

#include "protocol/ItemsNames.h"
#include "protocol/ProfileNames.h"
#include "protocol/Values.h"

namespace Korvath::Model {
class UserProfile;
}

// A refusal may tell what the player really has: what it brings counts, what it lacks stays as it is.
namespace Korvath::Network::Controllers {

// A refusal to somebody whom the server doesn't know, say, brings no list at all; on the binary wire all are empty.
template <class... Lists>
bool SaysNothing(const Lists&... lists) {
    const bool allMissing = ((lists == nullptr) && ...);
    const bool allThere = (!(lists == nullptr) && ...);
    return (lists.empty() && ...) && (allMissing || allThere);
}

void TakeItems(Model::UserProfile& profile,
               const List<Shared<Generated::Korvath::Messages::Structures::HeroStructure>>& heroes,
               const List<Shared<Generated::Korvath::Model::EquipmentItem>>& backpack);

}  // namespace Korvath::Network::Controllers
