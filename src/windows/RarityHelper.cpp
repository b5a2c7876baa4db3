/*
 * Turns rarities and other words into rich text with tags for colour, weight and size.
 * TranslateWithColoredRarity joins the steps: it translates the message, then has the placeholder
 * replaced by the coloured name.
 */
#include "windows/RarityHelper.h"

#include "runtime/base/Enum.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Localisation.h"

namespace Korvath::GUI::Utils {

using Runtime::Localisation::translate;

std::string RarityHelper::Localize(::Korvath::Common::ResourceRarity rarity) {
    return translate(Runtime::toLower(Runtime::nameOf(rarity)));
}

std::string RarityHelper::Colored(std::string_view text, Runtime::Color color) {
    std::string hex;
    // Parts are expected from 0 to 1, which gives two digits each: 0.4 becomes 102 and then "66".
    // Alpha comes last.
    for (const float part : {color.r, color.g, color.b, color.a})
        hex += Runtime::format("{0:X2}", Runtime::toInt(Runtime::roundEven(part * 255)));
    return "<color=#" + hex + ">" + std::string(text) + "</color>";
}

std::string RarityHelper::ReplaceByColoredBoldText(std::string_view msg, std::string_view sourceText,
                                                   std::string_view targetText, Runtime::Color color, int32_t size) {
    std::string shown(targetText);
    // The size tag is innermost, inside bold and colour.
    if (size != -1) shown = Runtime::format("<size={0}>{1}</size>", size, shown);
    return Runtime::replaceAll(msg, sourceText, Colored("<b>" + shown + "</b>", color));
}

std::string RarityHelper::TranslateWithColoredRarity(::Korvath::Common::ResourceRarity rarity, std::string_view msgKey,
                                                     int32_t size) {
    // The placeholder uses the enum's own spelling, while Localize looks up the lower-case name.
    return ReplaceByColoredBoldText(translate(msgKey), "{" + std::string(Runtime::nameOf(rarity)) + "}",
                                    Localize(rarity), GetTextColor(rarity), size);
}

}  // namespace Korvath::GUI::Utils
