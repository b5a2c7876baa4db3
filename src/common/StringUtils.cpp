/*
 * Wraps the runtime's text functions and shortens long text so that the dots count towards the
 * limit.
 */
#include "common/StringUtils.h"

#include "runtime/base/Text.h"

namespace Quorvane::Common::StringUtils {

std::string GetString(Runtime::BytesView bytes) { return Runtime::validUtf8(Runtime::asText(bytes)); }

bool EqualsIgnoreCase(std::string_view a, std::string_view b) { return Runtime::equalsCaseBlind(a, b); }

std::string Ellispsize(std::string_view fullString, int maxLength) {
    // The cast keeps the comparison signed, so a negative limit isn't taken for a huge one.
    if (static_cast<int>(Runtime::length(fullString)) <= maxLength || fullString.empty())
        return std::string(fullString);
    // There is no room for text here, and even a limit of 1 gives three dots.
    if (maxLength <= 3) return "...";
    // With a limit of 8, five characters and the dots remain.
    return Runtime::substring(fullString, 0, maxLength - 3) + "...";
}

}  // namespace Quorvane::Common::StringUtils
