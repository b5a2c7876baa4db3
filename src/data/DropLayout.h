/*
 * Keeps rolled items under their stage number and copies them in and out by item class. The
 * rolling methods and AddDrops fill dropByStage, GetDropByStage reads one stage, and GetDrops
 * picks out one class across the stages. Items are held by shared pointer, so an extracted list
 * and the layout refer to the same objects.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/ProbabilisticValue.h"
#include "protocol/EnumsNames.h"
#include "protocol/ILootItem.h"
#include "runtime/base/Ordered.h"

namespace Korvath::Resources::Loot {

using Network::Transport::NonGenerated::ILootItem;

// What lies ready on each stage of a run, rolled when the run begins.
class DropLayout {
public:
    using Drops = std::vector<Shared<ILootItem>>;

    static const Drops NoItems;

    const Drops& GetDropByStage(int32_t stage) const;

    void PreDistributeItems(int32_t amount, const ProbabilisticValue<Common::CurrencyType>& itemChances,
                            const ProbabilisticValue<int32_t>& stageChances);
    void PreDistributeItemsForStage(int32_t amount, const ProbabilisticValue<Common::CurrencyType>& itemChances,
                                    int32_t stageNumber);
    void PreDistributeItem(Common::CurrencyType currency, int32_t stageNumber);
    void PreDistributeItems(int32_t amount, Common::BonusType bonusType,
                            const ProbabilisticValue<int32_t>& stageChances);

    // The drops of one class, as the save point keeps them; stages without any are left out.
    template <class Item>
    Runtime::OrderedMap<int32_t, std::vector<Shared<Item>>> GetDrops() const {
        Runtime::OrderedMap<int32_t, std::vector<Shared<Item>>> found;
        for (const auto& [stage, drops] : dropByStage)
            for (const auto& drop : drops)
                if (const auto item = drop.template as<Item>()) found[stage].push_back(item);
        return found;
    }
    template <class Item>
    void AddDrops(const Runtime::OrderedMap<int32_t, std::vector<Shared<Item>>>& drops, bool clear) {
        // When a layout is restored with one call per class, only the first may clear, or it would
        // drop the classes added before.
        if (clear) dropByStage.clear();
        // Null items are passed over, and a stage with nothing else gets no entry.
        for (const auto& [stage, items] : drops)
            for (const auto& item : items)
                if (item) dropByStage[stage].push_back(item);
    }

    std::string ToString() const;

private:
    Runtime::OrderedMap<int32_t, Drops> dropByStage;
};

}  // namespace Korvath::Resources::Loot
