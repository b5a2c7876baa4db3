/*
 * Turns the drop texts of chapter loot rows into a ChapterLootConfig when the rows are
 * initialised. First runs and replays share the reading of the five drop slots, and only first
 * runs add stage chances.
 */
#include "data/Loot.h"

#include "data/ChapterLootConfig.h"
#include "data/ResourceManager.h"

namespace Korvath::Resources::Loot {
namespace {

// A template because the two row types need only have the same column names.
template <class Row>
std::shared_ptr<ChapterLootConfig> readSlots(const Row& row, ResourceManager& manager) {
    auto config = std::make_shared<ChapterLootConfig>();
    config->scrollDropSlot = LootConfigParser::ParseDropSlot(row.scrollDropSlotParams, manager);
    config->equipDropSlot = LootConfigParser::ParseDropSlot(row.equipDropSlotParams, manager);
    config->premiumEquipDropSlot = LootConfigParser::ParseDropSlot(row.premiumEquipDropSlotParams, manager);
    config->rerollRuneDropSlot = LootConfigParser::ParseDropSlot(row.rerollRuneSlotParams, manager);
    config->finalBossDropSlot = LootConfigParser::ParseDropSlot(row.finalBossDropSlotParams, manager);
    return config;
}

}  // namespace

void ChapterLootResource::Init(ResourceManager& manager) {
    lootConfig = readSlots(*this, manager);
    // A blank column is read as "0:1", one key 0 that carries all the weight, so a roll has an
    // entry to land on.
    const bool blank = Runtime::trim(stageChanceParams).empty();
    lootConfig->stageChances = std::make_shared<const ProbabilisticValue<int32_t>>(
        blank ? std::string_view("0:1") : std::string_view(stageChanceParams), DropSlotParams::ParseIntRange);
}

void ChapterReplayLootResource::Init(ResourceManager& manager) { lootConfig = readSlots(*this, manager); }

}  // namespace Korvath::Resources::Loot
