/*
 * Fills the card of an item that the player owns and fits it into its place. Fill looks the item
 * up in the profile, sets the cell and the texts, colours the card by rarity and deals the
 * attribute and property lines out to a fixed set of cells. Rebuild belongs after it, because the
 * scale it chooses rests on the height that those texts give the card.
 */
#include "gui/items/ItemCard.h"

#include <algorithm>

#include "data/Items.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "gui/economy/ResourceCell.h"
#include "gui/items/ItemLines.h"
#include "protocol/Items.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Style.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Layout.h"
#include "runtime/widgets/Localisation.h"

namespace Korvath::GUI::Equipment {

using ::Korvath::Common::ResourceRarity;
using Runtime::Localisation::translate;

constexpr float ITEM_ABOVE = 66;  // by which the item's cell reaches beyond the card
constexpr float MARGIN = 12;

void ItemCard::describe(Runtime::Fields& fields) {
    fields.ref("itemName", itemName);
    fields.ref("itemDesc", itemDesc);
    fields.optional("epicEffectTitle", epicEffectTitle);
    fields.ref("epicEffect", epicEffect);
    fields.ref("rarityText", rarityText);
    fields.ref("resourceCell", resourceCell);
    fields.ref("propertyCells", propertyCells);
    fields.ref("rebuildOrder", rebuildOrder);
    fields.optional("tinted", tinted);
    fields.ref("frame", frame);
    fields.optional("shine", shine);
}

bool ItemCard::IsOwned(const EquipmentRef& itemRef) { return player().GetItemByRef(itemRef).item != nullptr; }

bool ItemCard::Fill(const Shared<EquipmentRef>& itemRef, const ItemPropertyCell::ItemCallback& onPropertyUpdate) const {
    const auto [item, index] = player().GetItemByRef(*itemRef);
    // Leaves before anything is changed, so the card keeps what it showed last.
    if (!item) return false;
    const auto& kind = resources().GetCurrencyResource(itemRef->currency);
    resourceCell->SetCurrencyResource(itemRef->currency, itemRef->level);
    resourceCell->SetInventory(index, itemRef->equippedByHeroId);
    itemName->setText(translate(kind.nameKey));
    itemDesc->setText("<color=#1ED7BE>" + translate(kind.descriptionKey) + "</color>" +
                      kind.GetAdditionToHint(itemRef->level, true));
    rarityText->setText(ItemLines::Rarity(kind));
    ItemLines::ShowSpecialEffect(kind, *epicEffect, epicEffectTitle.get());
    ShowRarity(kind);
    InitProperties(itemRef, kind.GetAttributesDescriptions(itemRef->level, true), onPropertyUpdate);
    return true;
}

void ItemCard::ShowRarity(const Resources::Items::Currency::CurrencyResource& kind) const {
    // The style is named like the rarity in lower case, so EPIC looks for "epic". Without such a
    // style the colours stay as they are.
    const auto color = Runtime::Style::find(Runtime::toLower(Runtime::nameOf(kind.rarity)));
    if (color) {
        // Each image keeps its own alpha and takes only the hue.
        for (const auto& image : tinted) image->setColor({color->r, color->g, color->b, image->alpha()});
        frame->surface.borderColor = Runtime::Style::lighter(*color, 0.25f);
    }
    if (shine) shine->setActive(kind.rarity >= ResourceRarity::EPIC);
}

// Attributes come first. Lines for which there is no cell aren't shown.
void ItemCard::InitProperties(const Shared<EquipmentRef>& itemRef, const std::vector<std::string>& attributes,
                              const ItemPropertyCell::ItemCallback& onPropertyUpdate) const {
    // All cells are cleared first, as the last item may have had more lines than this one.
    for (const auto& cell : propertyCells) {
        cell->Rest();
        cell->object().setActive(false);
    }
    const auto item = player().GetItemByRef(*itemRef).item;
    const size_t properties = item ? item->props.size() : 0;
    // Hides the whole block when there is nothing to list. There has to be at least one cell for
    // this.
    propertyCells.front()->object().parent()->setActive(properties + attributes.size() > 0);

    const size_t lines = std::min(attributes.size() + properties, propertyCells.size());
    for (size_t i = 0; i < lines; ++i) {
        ItemPropertyCell& cell = *propertyCells[i];
        const size_t place = i - attributes.size();
        if (i < attributes.size())
            cell.SetStaticProperty(attributes[i]);
        else if (const auto& property = item->props[place])
            cell.SetProperty(itemRef, property->id, property->value, static_cast<int32_t>(place),
                             bool(onPropertyUpdate), onPropertyUpdate);
        // A cell that got no text, as with a null property, stays hidden.
        cell.object().setActive(!cell.Label->text().empty());
    }
}

// A card with more to say than there is room for becomes smaller.
void ItemCard::Rebuild() const {
    // The qualified name is needed, since the member hides the free function. The layouts come
    // first because the height is read next.
    Equipment::Rebuild(rebuildOrder);
    const Runtime::Rectangle& card = frame->rectangle();
    // The cell that stands out above counts as part of the card. A parent of 700 and a card of 800
    // give 676 / 866, a scale of about 0.78.
    const float fits = (card.parent()->height() - 2 * MARGIN) / (card.height() + ITEM_ABOVE);
    frame->object().setLocalScale(Runtime::Vector3::ONE * std::min(1.0f, fits));
}

void Rebuild(const std::vector<Runtime::Ref<Runtime::Rectangle>>& layouts) {
    for (const auto& layout : layouts) Runtime::rebuildNow(*layout);
}

}  // namespace Korvath::GUI::Equipment
