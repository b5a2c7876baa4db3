/*
 * Splits weighted text into parts and reads the weights for ProbabilisticValue.
 */
#include "data/ProbabilisticValue.h"

#include "data/DesignText.h"

namespace Korvath::Resources::Loot {

// Inner blanks go too: "a : 1, b:3" gives {"a", "1"} and {"b", "3"}.
std::vector<std::vector<std::string>> splitWeightedText(std::string_view config) {
    const std::string text = Runtime::replaceAll(Runtime::trim(config), " ", "");
    std::vector<std::vector<std::string>> items;
    for (const std::string_view item : Runtime::split(text, ',')) {
        const auto parts = Runtime::split(item, ':');
        items.emplace_back(parts.begin(), parts.end());
    }
    return items;
}

// Expects at least the key in parts, since the error message quotes it.
float readWeight(const std::vector<std::string>& parts) {
    if (parts.size() < 2) throw Runtime::IndexRangeError("\"" + parts[0] + "\" needs a weight: \"key:weight\".");
    return readReal(parts[1], "the weight of " + parts[0]);
}

}  // namespace Korvath::Resources::Loot
