/*
 * Reads numbers and lists out of design text. The readers trim the text and parse it, and report a
 * failure through throwUnreadable, with the text as it was given.
 */
#include "data/DesignText.h"

#include "runtime/base/Text.h"

namespace Korvath::Resources {

// Apart from the throwing, so that readName can put the same sentence into another type of error.
std::string unreadable(std::string_view place, std::string_view expected, std::string_view text) {
    return Runtime::format("{0}: expected {1}, found \"{2}\".", place, expected, text);
}

void throwUnreadable(std::string_view place, std::string_view expected, std::string_view text) {
    throw Runtime::FormatError(unreadable(place, expected, text));
}

int32_t readWhole(std::string_view text, std::string_view place) {
    if (const auto value = Runtime::parseWhole<int32_t>(Runtime::trim(text))) return *value;
    throwUnreadable(place, "a whole number", text);
}

float readReal(std::string_view text, std::string_view place) {
    if (const auto value = Runtime::parseFloat(Runtime::trim(text))) return *value;
    throwUnreadable(place, "a number", text);
}

// Any single character of separators ends a piece. With "," the text " a,, b " gives "a" and " b":
// blanks inside stay.
std::vector<std::string> splitList(std::string_view text, std::string_view separators) {
    text = Runtime::trim(text);
    std::vector<std::string> pieces;
    while (!text.empty()) {
        // Without a further separator the search gives npos, and the minimum turns that into the
        // rest of the text.
        const size_t end = std::min(text.find_first_of(separators), text.size());
        if (end > 0) pieces.emplace_back(text.substr(0, end));
        // Skips the separator too; after the last piece there is none, and removing more than the
        // size is undefined.
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return pieces;
}

}  // namespace Korvath::Resources
