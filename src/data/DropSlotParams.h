#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/ProbabilisticValue.h"
#include "protocol/Enums.h"
#include "runtime/base/Ordered.h"

namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Resources::Loot {

using Common::CurrencyType;

// How many items of one category a run drops, and which. A slot never changes: what adjusts it gives the slot itself
// when nothing is different and a copy otherwise.
class DropSlotParams : public std::enable_shared_from_this<DropSlotParams> {
public:
    using Pointer = std::shared_ptr<const DropSlotParams>;
    using Amounts = ProbabilisticValue<int32_t>;
    using Chances = ProbabilisticValue<CurrencyType>;
    using Kinds = Runtime::OrderedSet<CurrencyType>;

    DropSlotParams() = default;
    DropSlotParams(Amounts::Pointer amountChances, Chances::Pointer dropChances)
        : amountChances(std::move(amountChances)), dropChances(std::move(dropChances)) {}

    int32_t amount = 0;
    Amounts::Pointer amountChances;  // decides the amount when there is one
    Chances::Pointer dropChances;

    void SetParam(std::string_view param, std::string_view value, const Kinds& excludes, ResourceManager& manager);

    static Chances::Pointer ParseDropChances(std::string_view chances, const Kinds& excludes,
                                             const ResourceManager& manager);
    // A rarity stands for all its kinds but the excluded ones, a kind for itself.
    static std::vector<CurrencyType> ParseChanceItem(std::string_view chanceItem, const Kinds& excludes,
                                                     const ResourceManager& manager);
    static std::vector<int32_t> ParseIntRange(std::string_view range);  // "3-5", or one number

    // Kinds that the predicate picks share one weight, the others the other one.
    Pointer AdjustChancesByPartition(const std::function<bool(CurrencyType)>& partitionBy, float trueWeight,
                                     float falseWeight) const;
    Pointer TransformChances(const std::function<Chances::Pointer(const Chances::Pointer&)>& mapper) const;
    Pointer CapAmount(int32_t amountCap) const;

    int32_t GetMaxPossibleAmount() const;
    int32_t GetMinPossibleAmount() const;
    int32_t DiceDropAmount() const { return amountChances ? amountChances->Dice() : amount; }
    std::string ToString() const;
};

// Slot texts: "Amount:2; PossibleDrop:WEAPON_SCROLL:1".
struct LootConfigParser {
    static DropSlotParams::Pointer ParseDropSlot(std::string_view slotConfig, ResourceManager& manager);
    static void ParseExcludes(std::string_view excludesKey, DropSlotParams::Kinds& excludes,
                              const ResourceManager& resourceManager);
};

}  // namespace Korvath::Resources::Loot
