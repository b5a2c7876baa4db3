/*
 * Turns the data of an item into the text that its cards show. A rolled value goes through Percent
 * and then Number before it lands in a coloured line.
 */
#include "gui/items/ItemLines.h"

#include "data/Items.h"
#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "protocol/Items.h"
#include "runtime/base/Text.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "windows/CashPrice.h"
#include "windows/RarityHelper.h"

namespace Korvath::GUI::Equipment::ItemLines {

std::string Rarity(const Resources::Items::Currency::CurrencyResource& item) {
    return Utils::RarityHelper::Colored(Runtime::Localisation::translate(item.RarityNameKey()),
                                        Utils::RarityHelper::GetTextColor(item.rarity));
}

std::string Property(const Generated::Korvath::Model::ItemProperty& property) {
    const auto* resource = resources().GetItemPropertyResource(property.id);
    if (!resource) return {};
    return Runtime::format("{0}: <color=#00ff00>+{1}</color>",
                           Runtime::Localisation::translate(resource->descriptionKey),
                           Utils::WithPercentSign(Number(Percent(property.value))));
}

// 125 gives 0.125 and then 12.5.
float Percent(float thousandths) { return thousandths / 1000 * 100; }

// The pattern drops a decimal that is zero: 12.5 stays "12.5", while 12 becomes "12".
std::string Number(float value) { return Utils::WithDecimalMark(Runtime::format("{0:0.#}", value)); }

void ShowSpecialEffect(const Resources::Items::Currency::CurrencyResource& item, Runtime::Text& effect,
                       Runtime::Text* title) {
    const std::string hint = item.GetSpecialEffectHint();
    effect.setText(hint);
    // The frame is the parent of the text. It is switched both ways, so a frame hidden for one
    // item comes back for the next that has a hint.
    effect.object().parent()->setActive(!hint.empty());
    // A card without a title passes null.
    if (title) title->setText(item.GetSpecialEffectTitle() + ":");
}

}  // namespace Korvath::GUI::Equipment::ItemLines
