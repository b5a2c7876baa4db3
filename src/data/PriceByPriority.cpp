/*
 * Builds one way to pay from design text or from a kind and an amount. The name of the kind is
 * looked up in two enumerations, once for what is paid and once for its place in the order, so a
 * usable kind needs the same name in both.
 */
#include "data/PriceByPriority.h"

#include "data/DesignText.h"
#include "data/Enums.h"
#include "runtime/base/Text.h"

using Generated::Korvath::Common::WithdrawKindEnum;
using Korvath::Model::Price::PricePriorityType;
using Korvath::Resources::readName;
using Korvath::Resources::readWhole;

namespace Korvath::GUI::Bank {

// Value depends on PriorityType, which must stay declared before it in the struct. For ADVERTISING
// the amount is 1 and the text isn't read, so it may be empty.
PriceByPriority::PriceByPriority(std::string_view kind, std::string_view value)
    : PriceKind(readName<WithdrawKindEnum>(kind, "a price")),
      PriorityType(readName<PricePriorityType>(kind, "a price")),
      Value(PriorityType == PricePriorityType::ADVERTISING ? 1
                                                           : readWhole(value, "the price in " + std::string(kind))) {}

PriceByPriority::PriceByPriority(WithdrawKindEnum kind, int32_t value)
    : PriceKind(kind), PriorityType(readName<PricePriorityType>(Runtime::nameOf(kind), "a price")), Value(value) {}

std::string PriceByPriority::ToString() const {
    return Runtime::format("PriceByPriority [PriceType: {0}, PriorityType: {1}, Value: {2}]",
                           Runtime::nameOf(PriceKind), Runtime::nameOf(PriorityType), Value);
}

// These are built during static initialisation, where nothing can catch an error from a kind
// without a priority.
const PriceByPriority PriceByPriority::None(WithdrawKindEnum::NONE, 0);
const PriceByPriority PriceByPriority::Advertising(WithdrawKindEnum::ADVERTISING, 1);
const PriceByPriority PriceByPriority::AdsPerDay(WithdrawKindEnum::ADS_PER_DAY, 1);

}  // namespace Korvath::GUI::Bank
