/*
 * Gives each rarity its colours and level cap, and declares the helpers that write it as coloured
 * text. Both colour getters read one table through ColorsOf, which in turn asks GetLevelCap
 * whether the rarity is a known one.
 */
#pragma once

#include <string>
#include <string_view>

#include "protocol/Enums.h"
#include "runtime/base/Vectors.h"

namespace Korvath::GUI::Utils {

class RarityHelper {
public:
    static constexpr Runtime::Color GetTextColor(::Korvath::Common::ResourceRarity rarity) {
        return ColorsOf(rarity).text;
    }
    static constexpr Runtime::Color GetGlowColor(::Korvath::Common::ResourceRarity rarity) {
        return ColorsOf(rarity).glow;
    }
    // The highest level that an item of this rarity can reach; 0 for what is no rarity.
    static constexpr int32_t GetLevelCap(::Korvath::Common::ResourceRarity rarity) {
        const bool known = rarity >= ::Korvath::Common::ResourceRarity::COMMON &&
                           rarity <= ::Korvath::Common::ResourceRarity::LEGENDARY;
        // The cap follows from the enum's number, so a rarity with the value 3 reaches level 30.
        // Renumbering the enum would change caps and colours alike.
        return known ? 10 * static_cast<int32_t>(rarity) : 0;
    }

    static std::string Localize(::Korvath::Common::ResourceRarity rarity);
    static std::string Colored(std::string_view text, Runtime::Color color);
    // In the text's own size for −1.
    static std::string ReplaceByColoredBoldText(std::string_view msg, std::string_view sourceText,
                                                std::string_view targetText, Runtime::Color color, int32_t size);
    // The rarity's name in its colour stands where the text has "{EPIC}".
    static std::string TranslateWithColoredRarity(::Korvath::Common::ResourceRarity rarity, std::string_view msgKey,
                                                  int32_t size);

private:
    struct Colors {
        Runtime::Color text, glow;
    };
    static constexpr Colors ColorsOf(::Korvath::Common::ResourceRarity rarity) {
        // Rows stand in the order of the enum's values, starting with 1. A new rarity needs its
        // row at the matching place, or the index below points to a wrong one or past the end.
        constexpr Colors BY_RARITY[] = {
            {{0.68f, 0.68f, 0.68f}, {0.68f, 0.68f, 0.68f}},
            {{0.4f, 0.86f, 0.21f}, {0, 0.7019608f, 0.1647059f}},
            {{0.22f, 0.85f, 0.94f}, {0.172549f, 0.6588235f, 1}},
            {{0.7f, 0.2f, 0.87f}, {0.6392157f, 0.372549f, 1}},
            {{0.99f, 0.45f, 0.22f}, {0.9647059f, 0.01960784f, 0.2196078f}},
            {{1, 0.77f, 0}, {1, 0.6352941f, 0}},
        };
        // A cap above 0 doubles as the range check. It also keeps out the value 0, for which the
        // subtraction would wrap round to a huge index. Unknown rarities get default colours.
        const bool known = GetLevelCap(rarity) > 0;
        return known ? BY_RARITY[static_cast<size_t>(rarity) - 1] : Colors{};
    }
};

}  // namespace Korvath::GUI::Utils
