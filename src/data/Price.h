#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/Enums.h"
#include "protocol/Values.h"

// Prices as design data writes them: "CREDITS:50;COINS:1000&ENERGY:5" is 50 credits, or coins and energy together.
namespace Korvath::Model::Price {

using Generated::Korvath::Common::WithdrawKindEnum;

struct PriceComponent {
    WithdrawKindEnum priceKind = WithdrawKindEnum::NONE;
    int32_t amount = 0;

    PriceComponent& ParseText(std::string_view text);
    std::string ToString() const;
};

// What is paid together; each kind once.
class Price {
public:
    Price& ParseText(std::string_view text);  // adds to what is there
    void ParseComponents(std::string_view text) { ParseText(text); }
    void AddComponent(const PriceComponent& component);
    int32_t Count() const { return static_cast<int32_t>(components.size()); }
    const PriceComponent& Item(int32_t index) const;
    const std::vector<PriceComponent>& Components() const { return components; }
    std::string ToString() const;

private:
    std::vector<PriceComponent> components;
};

// Alternatives, any one of which will do. Asking for them before there are any is an error.
class PriceSet {
public:
    PriceSet& ParseText(std::string_view text);  // replaces what was there
    const std::vector<Price>& prices() const { return alternatives; }
    void SetPrices(std::vector<Price> value) { alternatives = std::move(value); }
    int32_t Count() const { return static_cast<int32_t>(Given().size()); }
    const Price& Item(int32_t index) const;
    std::string ToString() const;

private:
    const std::vector<Price>& Given() const;

    List<Price> alternatives;
};

}  // namespace Korvath::Model::Price
