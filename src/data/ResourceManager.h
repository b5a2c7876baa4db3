/*
 * Answers lookups of design data by id, name, key, level or rarity from tables that Initialize
 * fills from a data provider and the sprites. The tables sit behind a private pointer, so users of
 * this header see the lookups and not the storage. After each handshake the server's values go
 * into the same tables, so a lookup can give other values than before. References and pointers
 * from here lead to shared rows, and a caller that needs a value to stay fixed should copy it.
 */
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/EnumsNames.h"
#include "data/ItemsNames.h"
#include "data/LootNames.h"
#include "data/ProductsNames.h"
#include "data/ProgressNames.h"
#include "protocol/AwardsNames.h"
#include "protocol/Enums.h"
#include "protocol/HandshakeNames.h"
#include "protocol/ItemsNames.h"
#include "protocol/Values.h"
#include "runtime/base/Names.h"
#include "runtime/base/Ordered.h"

// Declared in the global namespace on purpose: the same line inside Korvath::Resources would
// declare a different type, and the signatures below would no longer match.
class DataProvider;

namespace Korvath::Resources {

namespace Loot {
// The declaration is enough here, since a shared_ptr to an incomplete type can be returned and
// copied. Code that looks inside needs the full definition.
class ChapterLootConfig;
}

// All design data by id, name or level. It is empty until Initialize has run and then changes only where the server
// overrides it. The rows are shared with everybody and only read.
class ResourceManager {
public:
    using CurrencyResource = Items::Currency::CurrencyResource;
    using ItemPropertyResource = Items::ItemPropertyResource;
    using PaymentResource = Payments::PaymentResource;
    // Holds pointers and doesn't own the rows, so their storage must outlive the index and must
    // not move them. The const keeps readers from changing a shared row.
    template <class T>
    using Index = Runtime::OrderedMap<int32_t, const T*>;

    ResourceManager();
    // Defined out of line because Tables is incomplete here and unique_ptr needs the full type to
    // delete it. Defaulting it in this header would fail to compile where it is used.
    ~ResourceManager();

    // A row that can't be indexed ends it with an error.
    void Initialize(DataProvider& data, const std::vector<const Runtime::Picture*>& sprites);
    bool IsInitialized() const { return initialized; }

    Shared<Generated::Korvath::Model::EquipmentItem> CreateDefaultWeapon(int32_t heroId);

    // An id that no row has gets a placeholder, which stays.
    CurrencyResource& GetCurrencyResource(int16_t id);
    CurrencyResource& GetCurrencyResource(Common::CurrencyType type);
    std::vector<CurrencyResource*> GetCurrencyResources(const std::vector<int16_t>& ids);
    const CurrencyResource* GetCurrencyResource(std::string_view family, Common::ResourceRarity rarity) const;
    std::vector<const CurrencyResource*> FindCurrencies(
        const std::function<bool(const CurrencyResource&)>& predicate) const;
    std::vector<const CurrencyResource*> FindEquipmentByRarity(Common::ResourceRarity rarity) const;
    bool CanEquip(Common::CurrencyType type, int32_t targetHeroId);
    const Runtime::Picture* GetSprite(std::string_view key) const;

    // Unknown ids and names raise KeyNotFoundError.
    const SceneResource& GetSceneById(int32_t id) const;
    const SceneResource& GetSceneByName(std::string_view name) const;
    const SceneResource* GetChapterSceneByNumber(int32_t number) const;
    std::vector<const SceneResource*> GetScenes() const;

    const LevelExpResource* GetExpResource(int32_t level) const;
    int32_t GetExperience(int32_t level) const;
    int32_t GetMaxProfileLvl() const;
    int32_t GetAdventureExperience(int32_t level) const;
    const TalentResource* GetTalentResource(Common::TalentType talent) const;
    const TalentLevelResource* GetTalentLevelResource(int32_t level) const;
    const EquipmentLevelResource* GetEquipmentLevelResource(int32_t level) const;
    const ItemPropertyResource* GetItemPropertyResource(int32_t id) const;
    std::vector<const ItemPropertyResource*> GetPossibleItemProperties(int32_t itemId);
    const ItemPropertiesPriceResource* GetItemPropertyPriceResource(Common::ResourceRarity rarity) const;
    const AbilityResource* GetAbility(int32_t id) const;
    // Gives the live index and not a copy, so don't refill the tables while a caller iterates over
    // it.
    const Index<AbilityResource>& GetAbilities() const { return abilities; }
    const Index<StageRewardResource>& GetStageRewardResources() const { return stageRewardResources; }
    const HeroResource* GetHeroResource(int32_t id) const;
    std::vector<const HeroResource*> GetHeroes() const;

    // Products are handed out as shared objects and the server's changes are written into them, so
    // a holder sees a new price without asking again.
    Shared<PaymentResource> GetPaymentResource(std::string_view key) const;
    const Runtime::OrderedMap<std::string, Shared<PaymentResource>>& GetPaymentResources() const;
    void Register(const Shared<PaymentResource>& resource);

    const Loot::PossibleDropResource& GetPossibleDrop(std::string_view dropKey) const;
    const Loot::ChapterLootResource* GetLootByChapterAndUserLevel(int32_t chapterNumber, int32_t userLevel) const;
    std::shared_ptr<const Loot::ChapterLootConfig> GetLootConfig(int32_t chapterNumber, int32_t userLevel,
                                                                 int32_t chapterReplayCount) const;
    float GetCurrencyCategoryFactor(Common::CurrencyCategory category) const;
    const ChapterDifficultyResource* GetChapterDifficulty(int32_t chapter) const;
    std::vector<Shared<FortuneWheelResource>> GetFortuneWheelResourcesByType(Services::FortuneWheelType type) const;
    // A server update swaps the whole list of settings. A caller that still holds a row of the old
    // list keeps that row alive through the shared pointer.
    Shared<const SandboxSettingsResource> GetSandboxSettings(int32_t maxChapter, int32_t maxProgress) const;
    const Loot::FastBattleResource* GetFastBattleByChapter(int32_t number) const;
    void InitChapterDifficulties(const std::vector<ChapterDifficultyResource>& difficulties);

    // What the server sends in place of design data.
    using Disassembling = Generated::Korvath::Resources::DisassemblingResource;
    // Replaces the whole list. An empty one switches disassembling off, since
    // IsDisassemblingEnabled only asks whether the list has entries.
    void InitDisassembling(List<Slot<Disassembling>> config);
    bool IsDisassemblingEnabled() const;
    // Null when no entry has the rarity. The pointer leads into the stored list, so don't keep it
    // across a call of InitDisassembling.
    const Disassembling* GetDisassemblingResource(Common::ResourceRarity rarity) const;
    // Needs the products to be registered first: a change whose key isn't known is logged and
    // skipped, never added as a new product.
    void InitPaymentsDiffResources(
        const List<Shared<Generated::Korvath::Messages::Structures::PaymentStructure>>& payments);
    // What the server leaves out stays as it was: empty scenes, empty sandbox and null factors
    // each change nothing.
    void UpdateDifficultyParamsFromServer(
        const List<Shared<Generated::Korvath::Messages::Structures::SceneStructure>>& scenes,
        const List<Slot<Generated::Korvath::Resources::SandboxSettingsResource>>& sandbox,
        const Map<int32_t, float>& categoryFactors);
    void ReinitForChapterLootBoosted();

    // "COINS:100;ARMOR_SCROLL:2"
    List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>> ParseAwards(std::string_view text);

private:
    void LoadSprites(const std::vector<const Runtime::Picture*>& sprites);
    void IndexCurrencies(DataProvider& data);
    void IndexScenes(DataProvider& data);
    void IndexProperties(DataProvider& data);
    void IndexProgress(DataProvider& data);
    static void SumEquipmentLevels(std::deque<EquipmentLevelResource>& rows);
    void IndexProducts(DataProvider& data);
    void IndexHeroes(DataProvider& data);
    void IndexLoot(DataProvider& data);
    // Also run on its own by ReinitForChapterLootBoosted, so it has to cope with tables that are
    // already filled.
    void InitLootByChapter(DataProvider& data);
    void RegisterCurrency(CurrencyResource& resource);
    bool IsNewProduct(const std::string& key) const;
    Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure> ParseAward(std::string_view piece);
    // Lets its errors through to UpdateDifficultyParamsFromServer, which logs them and then skips
    // the factors and the sandbox settings.
    void ApplyScenes(const List<Shared<Generated::Korvath::Messages::Structures::SceneStructure>>& scenes);

    // Only declared here, so that a table can be added or changed without recompiling everything
    // that includes this header.
    struct Tables;

    bool initialized = false;
    // This index and the next one stay outside Tables because their getters are inline and Tables
    // is incomplete here. Clearing Tables therefore doesn't empty them.
    Index<AbilityResource> abilities;
    Index<StageRewardResource> stageRewardResources;
    // The methods use it without a null check, so it has to be set for as long as the manager is
    // in use.
    std::unique_ptr<Tables> tables;
};

}  // namespace Korvath::Resources
