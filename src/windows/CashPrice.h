#pragma once

#include <string>
#include <string_view>

#include "runtime/base/Decimal.h"

namespace Korvath::GUI::Utils {

// "5.1" as one writes it in the game's language.
std::string WithDecimalMark(std::string_view number);

// "5.1%" likewise; without a number, what follows one.
std::string WithPercentSign(std::string_view number);

// "4,99 $", with the decimal mark of the game's language.
std::string CashPrice(const Runtime::Decimal& price);

}  // namespace Korvath::GUI::Utils
