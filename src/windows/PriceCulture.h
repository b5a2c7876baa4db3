#pragma once

#include <span>
#include <string>
#include <string_view>

#include "runtime/base/Decimal.h"

namespace Korvath::GUI::Utils {

// How a country writes prices.
struct PriceCulture {
    enum class Place { Before, BeforeApart, Behind, BehindApart };  // of the symbol, with a blank or without

    std::string_view name;
    std::string_view symbol;
    Place place;
    std::string_view decimalMark;
    std::string_view groupMark;
    int decimals = 2;

    std::string Format(const Runtime::Decimal& price) const;

    static std::span<const PriceCulture> All();  // by name
};

}  // namespace Korvath::GUI::Utils
