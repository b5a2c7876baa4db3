/*
 * Dress first takes off everything the named heroes wear and puts it into the backpack, then fills
 * the slots from there in three passes: exact matches, finds whose properties the wish doesn't
 * know, and at last what was worn before. An item is moved, never copied, so none is lost or
 * doubled.
 */
#include "features/equipment/Outfits.h"

#include <algorithm>
#include <utility>

#include "data/UserProfile.h"

namespace Korvath::Rewards {

using Item = Shared<EquipmentItem>;

namespace {

struct Place {
    // Refers to the hero's own slot, so the hero's equipment mustn't be resized while places
    // exist.
    Item& item;
    Item before;
    Item wanted;
};

// Heroes without a wish get no places and keep their gear. Slots beyond the end of the wished list
// count as wanting nothing.
std::vector<Place> placesOf(const std::vector<Shared<HeroStructure>>& heroes,
                            const std::vector<Shared<HeroEquipment>>& wanted) {
    std::vector<Place> places;
    for (const auto& hero : heroes) {
        const auto outfit =
            std::ranges::find_if(wanted, [&](const auto& other) { return hero && other && other->id == hero->id; });
        if (outfit == wanted.end()) continue;
        const auto& items = (*outfit)->equipment;
        hero->equipment.resize(Model::UserProfile::SLOTS);
        for (size_t i = 0; i < hero->equipment.size(); ++i)
            places.push_back({hero->equipment[i], hero->equipment[i], i < items.size() ? items[i] : nullptr});
    }
    return places;
}

}  // namespace

void Dress(const std::vector<Shared<HeroStructure>>& heroes, std::vector<Item>& backpack,
           const std::vector<Shared<HeroEquipment>>& wanted, const std::vector<Item>& finds) {
    std::vector<Place> places = placesOf(heroes, wanted);
    for (Place& place : places)
        if (place.item) backpack.push_back(std::exchange(place.item, nullptr));
    const auto take = [&backpack](Place& place, const auto& fits) {
        const auto found = std::find_if(backpack.rbegin(), backpack.rend(), fits);  // what was worn lies last
        if (found == backpack.rend()) return;
        // Taken before the erase, which invalidates `found`.
        place.item = *found;
        backpack.erase(std::next(found).base());
    };
    for (Place& place : places)
        if (place.wanted) take(place, [&](const Item& item) { return item && item->Equals(*place.wanted); });
    for (const Item& find : finds) {
        // A wish equal to an item of this kind and level alone doesn't tell the properties, so the
        // find itself may fill it.
        const EquipmentItem bare(find->currency, find->level);
        const auto place = std::ranges::find_if(
            places, [&](const Place& other) { return other.wanted && !other.item && other.wanted->Equals(bare); });
        if (place != places.end()) take(*place, [&](const Item& item) { return item && item->Equals(*find); });
    }
    // Last, so that it can't take an item that another place wants. Wearing A, wanting B and
    // owning only C, the backpack goes from C to C, A and back to C, with A in its slot again.
    for (Place& place : places)
        if (place.wanted && !place.item && place.before)
            take(place, [&](const Item& item) { return item == place.before; });
}

}  // namespace Korvath::Rewards
