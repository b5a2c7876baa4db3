/*
 * Rolls items onto numbered stages and hands them out by stage. The rolling methods draw a stage,
 * and where needed a currency, and append one shared item per draw to that stage's list in
 * dropByStage, which the reads and the text form walk later. Results add up over calls, since
 * nothing here clears the map.
 */
#include "data/DropLayout.h"

#include "common/ArrayUtils.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "protocol/Items.h"
#include "runtime/base/Console.h"
#include "services/GameRegister.h"

namespace Korvath::Resources::Loot {

using Generated::Korvath::Model::BonusItem;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::ScrollItem;

const DropLayout::Drops DropLayout::NoItems;

// Gives a reference into the map, or the shared empty list for a stage without drops, so asking
// never creates a stage.
const DropLayout::Drops& DropLayout::GetDropByStage(int32_t stage) const {
    const Drops* drops = dropByStage.get(stage);
    return drops ? *drops : NoItems;
}

void DropLayout::PreDistributeItems(int32_t amount, const ProbabilisticValue<Common::CurrencyType>& itemChances,
                                    const ProbabilisticValue<int32_t>& stageChances) {
    for (int32_t i = 0; i < amount; ++i) {
        // Drawn in a statement of its own because C++ leaves the order of argument evaluation
        // open; this keeps the stage draw ahead of the currency draw.
        const int32_t stage = stageChances.Dice();
        PreDistributeItem(itemChances.Dice(), stage);
    }
}

void DropLayout::PreDistributeItemsForStage(int32_t amount, const ProbabilisticValue<Common::CurrencyType>& itemChances,
                                            int32_t stageNumber) {
    for (int32_t i = 0; i < amount; ++i) PreDistributeItem(itemChances.Dice(), stageNumber);
}

void DropLayout::PreDistributeItem(Common::CurrencyType currency, int32_t stageNumber) {
    const auto& resource = GameRegister::Get<ResourceManager>()->GetCurrencyResource(currency);
    // Nobody could wear or spend it, and it would follow the player into the profile.
    if (!resource.IsKnown())
        return Runtime::Console::error("PreDistributeItem error: resource {0} doesn't exist!",
                                       Quorvane::Common::Compatibility::name(currency));
    // Indexing creates the stage on its first drop, so an unknown resource, which returned above,
    // leaves no empty stage behind.
    if (resource.IsScroll())
        dropByStage[stageNumber].push_back(makeShared<ScrollItem>(currency, 1));
    else
        dropByStage[stageNumber].push_back(makeShared<EquipmentItem>(currency, int16_t{1}));
}

void DropLayout::PreDistributeItems(int32_t amount, Common::BonusType bonusType,
                                    const ProbabilisticValue<int32_t>& stageChances) {
    for (int32_t i = 0; i < amount; ++i)
        dropByStage[stageChances.Dice()].push_back(makeShared<BonusItem>(bonusType, 1));
}

std::string DropLayout::ToString() const {
    std::vector<std::string> stages;
    for (const auto& [stage, drops] : dropByStage) {
        std::vector<Shared<Quorvane::Serialization::Record>> items;
        for (const auto& drop : drops) items.push_back(drop.as<Quorvane::Serialization::Record>());
        stages.push_back(
            Runtime::format("stage {0} => {1}", stage, Quorvane::Collections::ArrayUtils::toString(items)));
    }
    return "DropLayout{" + Runtime::join(", ", stages) + "}";
}

}  // namespace Korvath::Resources::Loot
