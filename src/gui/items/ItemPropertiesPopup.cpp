/*
 * Fills a fixed set of cells with the properties an item of this kind can get, each with its range
 * for the item's rarity. Show takes the candidates by item type, RangeLine turns each into text,
 * and an empty text hides its cell.
 */
#include "gui/items/ItemPropertiesPopup.h"

#include "data/Items.h"
#include "data/ResourceManager.h"
#include "features/equipment/Finds.h"
#include "gui/Shortcuts.h"
#include "gui/items/ItemCard.h"
#include "gui/items/ItemLines.h"
#include "protocol/Items.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Localisation.h"
#include "windows/CashPrice.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Equipment {

using Resources::Items::ItemPropertyResource;

namespace {

// "25-80, and why": whatever stands behind the comma is for designers. Empty without a range.
std::string RangeLine(const ItemPropertyResource& property, ::Korvath::Common::ResourceRarity rarity) {
    const std::string_view text = Runtime::trim(property.GetRangeByRarity(rarity));
    // Without a comma the whole text is taken. "25-80, rare" is cut to "25-80" and split into 25
    // and 80.
    const auto ends = Runtime::split(text.substr(0, text.find(',')), '-');
    if (ends.size() < 2) return {};
    const auto lowest = Runtime::parseFloat(Runtime::trim(ends[0]));
    const auto highest = Runtime::parseFloat(Runtime::trim(ends[1]));
    // An end that is no number gives an empty line, just as a missing dash does, and so hides the
    // cell instead of showing half a range.
    if (!lowest || !highest) return {};
    // 25 and 80 are thousandths, so the line reads 2.5 to 8, with the percent sign on the upper
    // end alone.
    return Runtime::format("{0}: <color=#00ff00>{1}-{2}</color>",
                           Runtime::Localisation::translate(property.descriptionKey),
                           ItemLines::Number(ItemLines::Percent(*lowest)),
                           Utils::WithPercentSign(ItemLines::Number(ItemLines::Percent(*highest))));
}

}  // namespace

void ItemPropertiesPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("propertyCells", propertyCells);
    fields.ref("rebuildOrder", rebuildOrder);
    fields.call("Hide", &ItemPropertiesPopup::Hide);
}

void ItemPropertiesPopup::Show(const Generated::Korvath::Model::EquipmentRef& itemRef) {
    if (IsAnimating()) return;
    BaseUIWindow::Show();
    Utils::WindowTweenHelper::ReOpen(*this);
    const auto& kind = resources().GetCurrencyResource(itemRef.currency);
    const auto possible = Rewards::PossibleProperties(kind.type);
    for (size_t i = 0; i < propertyCells.size(); ++i) {
        // With six cells and four properties the last two cells get an empty line. Properties
        // beyond the last cell are not listed.
        const std::string line = i < possible.size() ? RangeLine(*possible[i], kind.rarity) : std::string();
        propertyCells[i]->SetStaticProperty(line);
        propertyCells[i]->object().setActive(!line.empty());
    }
    // Comes last, as the layout depends on which cells are visible and how long their text is.
    Rebuild(rebuildOrder);
}

void ItemPropertiesPopup::Hide() {
    Utils::WindowTweenHelper::Hide(*this);
    BaseUIWindow::Hide();
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::ItemPropertiesPopup>;
