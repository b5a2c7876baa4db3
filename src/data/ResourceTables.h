/*
 * Defines the storage behind ResourceManager and a helper for searching it. Many tables map a key
 * to a row that lives elsewhere, while placeholders, difficulties and plain numbers are held by
 * value. Starting over goes through clear, which carries over just what has to survive.
 */
#pragma once

#include "data/Items.h"
#include "data/Loot.h"
#include "data/Products.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "protocol/Handshake.h"

// What the resource manager's sources share: its indexes.
namespace Korvath::Resources {

// Gives null for a key that isn't there. K is deduced from both arguments, so the key must have
// exactly the index's key type: an int32_t doesn't compile for an index by int16_t.
template <class K, class Row>
Row* find(const Runtime::OrderedMap<K, Row*>& index, const K& key) {
    return index.valueOr(key, nullptr);
}

struct ResourceManager::Tables {
    Runtime::OrderedMap<int32_t, int32_t> adventureLevelExp;
    Runtime::OrderedMap<int32_t, SceneResource*> chapterSceneByNumber;  // the server changes some of their values
    Runtime::OrderedMap<int16_t, CurrencyResource*> currenciesResources;
    // A deque, because adding at its end leaves the earlier elements where they are. A vector
    // would move them as it grows and break references already handed out.
    std::deque<Items::Currency::UnknownCurrencyResource> placeholders;
    Index<EquipmentLevelResource> equipmentResourceByLevel;
    std::vector<const FortuneWheelResource*> fortuneWheelResources;
    Runtime::OrderedMap<std::string, const Runtime::Picture*> guiSpriteSheet;
    Index<HeroResource> heroResources;
    Index<LevelExpResource> levelExp;
    Runtime::OrderedMap<int32_t, std::vector<const Loot::ChapterLootResource*>> lootByChapter;
    Runtime::OrderedMap<int32_t, std::vector<const Loot::ChapterReplayLootResource*>> replayLootByChapter;
    Runtime::OrderedMap<int32_t, ChapterDifficultyResource> chapterDifficulties;
    Runtime::OrderedMap<std::string, Shared<PaymentResource>> paymentResources;
    Runtime::OrderedMap<std::string, const Loot::PossibleDropResource*> possibleDrops;
    Index<SceneResource> sceneById;
    Runtime::OrderedMap<std::string, const SceneResource*> sceneByName;
    Index<TalentLevelResource> talentLevelResources;
    Index<TalentResource> talentsById;
    List<Slot<Disassembling>> disassembleConfig;
    std::vector<Shared<const SandboxSettingsResource>> sandboxSettings;
    std::vector<const Loot::FastBattleResource*> fastBattleByChapter;
    Index<ItemPropertyResource> itemPropertyResources;
    Index<ItemPropertiesPriceResource> itemPropertyPriceByRarity;
    Runtime::OrderedMap<int32_t, float> currencyCategoryFactors;

    // What the server sent stays, and so do placeholders, since others may hold them.
    void clear() {
        // Everything starts empty unless it is moved across below, so a new table is cleared
        // without being named here, and one that must survive needs its own line.
        Tables fresh;
        // Must be a move: it hands over the deque's storage and keeps the elements' addresses,
        // where a copy would leave holders with dangling references.
        fresh.placeholders = std::move(placeholders);
        fresh.disassembleConfig = std::move(disassembleConfig);
        *this = std::move(fresh);
    }
};

}  // namespace Korvath::Resources
