#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/EnumsNames.h"
#include "protocol/Enums.h"

namespace Korvath::GUI::Bank {

// One way to pay for a product. Shops offer the first one that the player can afford.
struct PriceByPriority {
    ::Generated::Korvath::Common::WithdrawKindEnum PriceKind{};
    Model::Price::PricePriorityType PriorityType{};
    int32_t Value = 0;

    // A kind without a place in the order, or an amount that is no number, raises an error.
    PriceByPriority(std::string_view kind, std::string_view value);
    PriceByPriority(::Generated::Korvath::Common::WithdrawKindEnum kind, int32_t value);

    std::string ToString() const;
    friend bool operator==(const PriceByPriority&, const PriceByPriority&) = default;

    static const PriceByPriority None;
    static const PriceByPriority Advertising;
    static const PriceByPriority AdsPerDay;
};

}  // namespace Korvath::GUI::Bank
