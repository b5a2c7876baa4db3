#pragma once

#include <string>
#include <string_view>

#include "runtime/widgets/Localisation.h"

namespace Korvath::Utils::LocalizationHelper {

// The term in the player's language.
inline std::string Localize(std::string_view key) { return Runtime::Localisation::translate(key); }

}  // namespace Korvath::Utils::LocalizationHelper
