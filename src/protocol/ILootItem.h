#pragma once

#include "protocol/EnumsNames.h"
#include "protocol/Values.h"

namespace Korvath::Network::Transport::NonGenerated {

// What can lie about in a stage.
struct ILootItem {
    virtual ~ILootItem() = default;
};

}  // namespace Korvath::Network::Transport::NonGenerated

namespace Generated::Korvath::Model {

struct ICurrencyItem : ::Korvath::Network::Transport::NonGenerated::ILootItem {
    virtual ::Korvath::Common::CurrencyType GetCurrency() const = 0;
};

struct ICurrencyItemX {
    static const List<Shared<ICurrencyItem>> NO_ITEMS;
};

}  // namespace Generated::Korvath::Model
