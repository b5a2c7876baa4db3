#pragma once

#include <string>
#include <string_view>

#include "runtime/base/Bytes.h"

namespace Quorvane::Common::StringUtils {

// The text's own bytes, not a copy: they last as long as the text.
inline Runtime::BytesView GetBytes(std::string_view text) { return Runtime::asBytes(text); }
std::string GetString(Runtime::BytesView bytes);

bool EqualsIgnoreCase(std::string_view a, std::string_view b);

// At most that many characters; a text that was cut ends in "...".
std::string Ellispsize(std::string_view fullString, int maxLength);

}  // namespace Quorvane::Common::StringUtils
