#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/base/Enum.h"
#include "runtime/base/Error.h"
#include "runtime/base/TypeName.h"

// Small grammars inside design data. What doesn't read raises an error that says where it stands and what belongs
// there.
namespace Korvath::Resources {

std::string unreadable(std::string_view place, std::string_view expected, std::string_view text);
[[noreturn]] void throwUnreadable(std::string_view place, std::string_view expected, std::string_view text);

int32_t readWhole(std::string_view text, std::string_view place);
float readReal(std::string_view text, std::string_view place);

template <Runtime::NamedEnum E>
E readName(std::string_view text, std::string_view place, Runtime::EnumParsing how = {}) {
    if (const auto value = Runtime::parseEnum<E>(text, how)) return *value;
    throw Runtime::ArgumentError(unreadable(place, "a name of " + Runtime::simpleTypeName<E>(), text));
}

// The pieces between separators, without empty ones and without the text's own blanks at both ends.
std::vector<std::string> splitList(std::string_view text, std::string_view separators);

}  // namespace Korvath::Resources
