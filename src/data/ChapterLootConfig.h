#pragma once

#include "data/DropSlotParams.h"

namespace Korvath::Resources::Loot {

// What a run of a chapter may drop. Slots and chances are shared; they never change.
class ChapterLootConfig {
public:
    DropSlotParams::Pointer scrollDropSlot;
    DropSlotParams::Pointer equipDropSlot;
    DropSlotParams::Pointer premiumEquipDropSlot;
    DropSlotParams::Pointer rerollRuneDropSlot;
    DropSlotParams::Pointer finalBossDropSlot;
    ProbabilisticValue<int32_t>::Pointer stageChances;

    std::shared_ptr<ChapterLootConfig> Clone() const { return std::make_shared<ChapterLootConfig>(*this); }
};

}  // namespace Korvath::Resources::Loot
