/*
 * Copies heroes and their equipment, and cuts a full profile down to a simple one.
 */
#include "protocol/Profile.h"

namespace Generated::Korvath::Messages::Structures {

using Model::EquipmentItem;

const List<Shared<HeroStructure>> HeroStructure::NO_ITEMS = Empty{};

// Lists from outside may have fewer than six slots: a missing one is empty.
Shared<EquipmentItem> HeroStructure::GetEquipmentItem(::Korvath::Common::EquipmentType type) const {
    // With five slots stored, slot 5 gives nullptr. What is returned is the hero's own item, not a
    // copy.
    const auto slot = static_cast<size_t>(type);
    return slot < equipment.size() ? equipment[slot] : nullptr;
}

Shared<HeroStructure> HeroStructure::DeepClone() const {
    auto copy = makeShared<HeroStructure>(*this);
    // The copy constructor alone would leave the items shared. A new field that holds shared
    // records needs the same step here.
    copy->equipment = EquipmentItem::DeepClone(equipment);
    return copy;
}

Shared<HeroStructure> HeroStructure::DeepClone(const Shared<HeroStructure>& hero) {
    return hero ? hero->DeepClone() : nullptr;
}

List<Shared<HeroStructure>> HeroStructure::DeepClone(const List<Shared<HeroStructure>>& heroes) {
    // A null list stays null, and a null hero keeps its place as null.
    if (heroes == nullptr) return nullptr;
    std::vector<Shared<HeroStructure>> copies;
    for (const auto& hero : heroes) copies.push_back(DeepClone(hero));
    return copies;
}

Shared<HeroEquipment> HeroStructure::AsHeroEquipmentStruct() const {
    auto result = makeShared<HeroEquipment>();
    result->id = id;
    result->equipment = EquipmentItem::DeepClone(equipment);
    return result;
}

List<Shared<HeroEquipment>> HeroStructure::AsHeroEquipmentStructs(const std::vector<Shared<HeroStructure>>& heroes) {
    std::vector<Shared<HeroEquipment>> result;
    // Unlike DeepClone, this expects no null among the heroes.
    for (const auto& hero : heroes) result.push_back(hero->AsHeroEquipmentStruct());
    return result;
}

// The heroes are taken over without DeepClone, so don't count on their being separate from those
// of the full profile.
SimpleProfileStructure::SimpleProfileStructure(const UserProfileStructure& fullProfile)
    : id(fullProfile.id),
      loginTime(fullProfile.loginTime),
      checkInTime(fullProfile.checkInTime),
      level(fullProfile.level),
      exp(fullProfile.exp),
      coins(fullProfile.coins),
      credits(fullProfile.credits),
      energy(fullProfile.energy),
      energyUpdateTime(fullProfile.energyUpdateTime),
      talentUpgradeCount(fullProfile.talentUpgradeCount),
      heroes(fullProfile.heroes),
      currentHeroId(fullProfile.currentHeroId),
      abGroup(fullProfile.abGroup) {}

}  // namespace Generated::Korvath::Messages::Structures
