#pragma once

#include <string>
#include <vector>

#include "data/ItemsNames.h"
#include "gui/items/ItemPropertyCell.h"

namespace Korvath::GUI {
class ResourceCell;
}

namespace Korvath::GUI::Equipment {

// What a window shows of an item that the player owns: the cell, the texts, and a line for each attribute and property.
// The window's own fields and these stand side by side in its template.
struct ItemCard {
    using EquipmentRef = Generated::Korvath::Model::EquipmentRef;

    static bool IsOwned(const EquipmentRef& itemRef);

    // Without a callback no property can be rolled anew. False when the player no longer has the item.
    bool Fill(const Shared<EquipmentRef>& itemRef, const ItemPropertyCell::ItemCallback& onPropertyUpdate = {}) const;
    void InitProperties(const Shared<EquipmentRef>& itemRef, const std::vector<std::string>& attributes,
                        const ItemPropertyCell::ItemCallback& onPropertyUpdate) const;
    void Rebuild() const;

    void describe(Runtime::Fields& fields);

    Runtime::Ref<Runtime::Text> itemName, itemDesc, epicEffectTitle, epicEffect, rarityText;
    Runtime::Ref<ResourceCell> resourceCell;
    std::vector<Runtime::Ref<ItemPropertyCell>> propertyCells;
    std::vector<Runtime::Ref<Runtime::Rectangle>> rebuildOrder;

private:
    void ShowRarity(const Resources::Items::Currency::CurrencyResource& kind) const;

    std::vector<Runtime::Ref<Runtime::Image>> tinted;  // in the colour of the rarity
    Runtime::Ref<Runtime::Image> frame;                // all of the card; its border has that colour, too
    Runtime::Ref<Runtime::SceneObject> shine;          // from EPIC on
};

// Brings the layouts up to date, in this order.
void Rebuild(const std::vector<Runtime::Ref<Runtime::Rectangle>>& layouts);

}  // namespace Korvath::GUI::Equipment
