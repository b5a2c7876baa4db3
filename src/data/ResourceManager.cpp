/*
 * Answers lookups in the tables that Initialize fills, and picks the loot, sandbox and wheel rows
 * that suit a player's progress. A miss is handled differently from method to method: many return
 * null, some return a neutral number, some throw, and GetCurrencyResource makes a placeholder.
 * Most results point into the tables or the design rows, so they must not be kept across another
 * Initialize.
 */
#include "data/ResourceManager.h"

#include <algorithm>

#include "common/MobileLogger.h"
#include "data/ChapterLootConfig.h"
#include "data/ItemEnumsX.h"
#include "data/ResourceTables.h"
#include "protocol/Items.h"
#include "runtime/base/Console.h"

namespace Korvath::Resources {

using Common::CurrencyCategory;
using Common::CurrencyType;
using Common::ResourceRarity;
using Generated::Korvath::Model::EquipmentItem;
using Items::Currency::WeaponResource;
using Runtime::format;
namespace Console = Runtime::Console;

namespace {

// Rows with the highest value first; equal ones keep their order.
template <class T, class Value>
std::vector<const T*> highestFirst(std::vector<const T*> rows, Value T::*value) {
    // Works on its own copy of the vector, so the index keeps its order and const methods can use
    // it.
    std::stable_sort(rows.begin(), rows.end(), [value](const T* a, const T* b) { return a->*value > b->*value; });
    return rows;
}

}  // namespace

ResourceManager::ResourceManager() : tables(std::make_unique<Tables>()) {}
// Defaulted here, where Tables is a complete type, as unique_ptr needs that to delete it.
ResourceManager::~ResourceManager() = default;

// Returns null for an unknown hero, and also when the start weapon's id leads to a currency that
// is not a WeaponResource.
Shared<EquipmentItem> ResourceManager::CreateDefaultWeapon(int32_t heroId) {
    const HeroResource* hero = GetHeroResource(heroId);
    if (!hero) return nullptr;
    const auto* weapon = dynamic_cast<WeaponResource*>(&GetCurrencyResource(static_cast<int16_t>(hero->startWeaponId)));
    return weapon ? makeShared<EquipmentItem>(weapon->type, int16_t{1}) : nullptr;
}

// Does not report a miss: an unknown id gets a placeholder. Once registered, the placeholder is
// found by later calls with the same id. The index keeps its address, so the container of
// placeholders must not move its elements.
ResourceManager::CurrencyResource& ResourceManager::GetCurrencyResource(int16_t id) {
    if (auto* const* known = tables->currenciesResources.get(id)) return **known;
    auto& placeholder = tables->placeholders.emplace_back(id);
    // Asked for before the design data is there: it must not take the place of the real row.
    if (tables->guiSpriteSheet.empty()) return placeholder;
    RegisterCurrency(placeholder);
    Quorvane::Logging::MobileLogger::logWarning(format("Created unknown currency resource {0}", id), true);
    return placeholder;
}

ResourceManager::CurrencyResource& ResourceManager::GetCurrencyResource(CurrencyType type) {
    return GetCurrencyResource(static_cast<int16_t>(type));
}

std::vector<ResourceManager::CurrencyResource*> ResourceManager::GetCurrencyResources(const std::vector<int16_t>& ids) {
    std::vector<CurrencyResource*> found;
    for (const int16_t id : ids) found.push_back(&GetCurrencyResource(id));
    return found;
}

// Returns the first match in index order, or null. Unlike FindCurrencies it does not leave out
// disabled types.
const ResourceManager::CurrencyResource* ResourceManager::GetCurrencyResource(std::string_view family,
                                                                              ResourceRarity rarity) const {
    for (const auto& [id, resource] : tables->currenciesResources)
        if (resource->family == family && resource->rarity == rarity) return resource;
    return nullptr;
}

std::vector<const ResourceManager::CurrencyResource*> ResourceManager::FindCurrencies(
    const std::function<bool(const CurrencyResource&)>& predicate) const {
    std::vector<const CurrencyResource*> found;
    // IsEnabled is tested first, so the predicate sees only currencies that are switched on.
    for (const auto& [id, resource] : tables->currenciesResources)
        if (Common::CurrencyTypeX::IsEnabled(resource->type) && predicate(*resource)) found.push_back(resource);
    return found;
}

std::vector<const ResourceManager::CurrencyResource*> ResourceManager::FindEquipmentByRarity(
    ResourceRarity rarity) const {
    return FindCurrencies([rarity](const CurrencyResource& item) { return !item.IsScroll() && item.rarity == rarity; });
}

// Cannot be const, because looking up an unknown type may add a placeholder.
bool ResourceManager::CanEquip(CurrencyType type, int32_t targetHeroId) {
    return GetCurrencyResource(type).CanEquip(targetHeroId);
}

// A missing sprite is logged as a warning and returned as null, so callers must check before
// drawing.
const Runtime::Picture* ResourceManager::GetSprite(std::string_view key) const {
    if (const auto* sprite = tables->guiSpriteSheet.get(std::string(key))) return *sprite;
    Console::warning("there is no sprite by key: {0} found", key);
    return nullptr;
}

const SceneResource& ResourceManager::GetSceneById(int32_t id) const {
    return *tables->sceneById.at(static_cast<int16_t>(id));
}
const SceneResource& ResourceManager::GetSceneByName(std::string_view name) const {
    return *tables->sceneByName.at(std::string(name));
}
const SceneResource* ResourceManager::GetChapterSceneByNumber(int32_t number) const {
    return find(tables->chapterSceneByNumber, number);
}

std::vector<const SceneResource*> ResourceManager::GetScenes() const {
    std::vector<const SceneResource*> scenes;
    for (const auto& [id, scene] : tables->sceneById) scenes.push_back(scene);
    return scenes;
}

const LevelExpResource* ResourceManager::GetExpResource(int32_t level) const { return find(tables->levelExp, level); }

// A level without a row counts as 0 experience, which callers cannot tell apart from a row that
// holds 0.
int32_t ResourceManager::GetExperience(int32_t level) const {
    const LevelExpResource* row = GetExpResource(level);
    return row ? row->experience : 0;
}

int32_t ResourceManager::GetMaxProfileLvl() const {
    // Thrown before begin() is read, since an empty index has no first entry to start from.
    if (tables->levelExp.empty())
        throw Runtime::InvalidOperationError("There are no profile levels: the sheet LevelExp is empty.");
    int32_t highest = tables->levelExp.begin()->first;
    // Looks at each entry, so the result does not depend on the order of the rows in the sheet.
    for (const auto& [level, row] : tables->levelExp) highest = std::max(highest, level);
    return highest;
}

int32_t ResourceManager::GetAdventureExperience(int32_t level) const {
    return tables->adventureLevelExp.valueOr(level, 0);
}

const TalentResource* ResourceManager::GetTalentResource(Common::TalentType talent) const {
    return find(tables->talentsById, static_cast<int32_t>(talent));
}
const TalentLevelResource* ResourceManager::GetTalentLevelResource(int32_t level) const {
    return find(tables->talentLevelResources, level);
}
const EquipmentLevelResource* ResourceManager::GetEquipmentLevelResource(int32_t level) const {
    return find(tables->equipmentResourceByLevel, level);
}
const ResourceManager::ItemPropertyResource* ResourceManager::GetItemPropertyResource(int32_t id) const {
    return find(tables->itemPropertyResources, id);
}

// A property qualifies when it lists the item's slot, has a range for the item's rarity and
// matches the item's hero. An empty range means that the property does not occur at that rarity.
std::vector<const ResourceManager::ItemPropertyResource*> ResourceManager::GetPossibleItemProperties(int32_t itemId) {
    const CurrencyResource& item = GetCurrencyResource(static_cast<int16_t>(itemId));
    std::vector<const ItemPropertyResource*> possible;
    for (const auto& [id, property] : tables->itemPropertyResources) {
        const auto& slots = property->slotCategories;
        if (std::find(slots.begin(), slots.end(), item.inventoryType) != slots.end() &&
            !property->GetRangeByRarity(item.rarity).empty() && property->IsMatchHero(item.heroId))
            possible.push_back(property);
    }
    return possible;
}

const ItemPropertiesPriceResource* ResourceManager::GetItemPropertyPriceResource(ResourceRarity rarity) const {
    return find(tables->itemPropertyPriceByRarity, static_cast<int32_t>(rarity));
}
const AbilityResource* ResourceManager::GetAbility(int32_t id) const { return find(abilities, id); }
const HeroResource* ResourceManager::GetHeroResource(int32_t id) const { return find(tables->heroResources, id); }

std::vector<const HeroResource*> ResourceManager::GetHeroes() const {
    std::vector<const HeroResource*> heroes;
    for (const auto& [id, hero] : tables->heroResources) heroes.push_back(hero);
    return heroes;
}

// Logs and returns null for an unknown key. For special offers the returned pointer does not own
// the product, so holding it does not keep the offer alive.
Shared<ResourceManager::PaymentResource> ResourceManager::GetPaymentResource(std::string_view key) const {
    if (const auto* product = tables->paymentResources.get(std::string(key))) return *product;
    Console::error("Not found payment key - {0} !", key);
    return nullptr;
}

const Runtime::OrderedMap<std::string, Shared<ResourceManager::PaymentResource>>& ResourceManager::GetPaymentResources()
    const {
    return tables->paymentResources;
}

// paymentKey must be set before the call, as it becomes the index key. The index then shares
// ownership with the caller.
void ResourceManager::Register(const Shared<PaymentResource>& resource) {
    const std::string& key = resource->paymentKey;
    if (tables->paymentResources.contains(key))
        throw Runtime::ArgumentError("An element with the same key[" + key + "] already exists in the dictionary.");
    tables->paymentResources[key] = resource;
}

// Throws instead of returning null, so callers can use the reference without a check.
const Loot::PossibleDropResource& ResourceManager::GetPossibleDrop(std::string_view dropKey) const {
    if (const auto* drop = find(tables->possibleDrops, std::string(dropKey))) return *drop;
    throw Runtime::ArgumentError("No possible drop with given key", "dropKey", dropKey);
}

// Takes the row with the highest minimum level the player has reached: with minimums 1, 10 and 20,
// level 15 gets the row for 10. Returns null when the chapter has no rows or the player is below
// each minimum.
const Loot::ChapterLootResource* ResourceManager::GetLootByChapterAndUserLevel(int32_t chapterNumber,
                                                                               int32_t userLevel) const {
    const auto* rows = tables->lootByChapter.get(chapterNumber);
    if (!rows) return nullptr;
    for (const auto* row : highestFirst(*rows, &Loot::ChapterLootResource::minPlayerLevel))
        if (row->minPlayerLevel <= userLevel) return row;
    return nullptr;
}

// The main row for chapter and level must exist, otherwise an error is logged and null returned. A
// fitting replay row then replaces its loot but keeps its stage chances; without one, the main
// configuration itself is returned, not a copy.
std::shared_ptr<const Loot::ChapterLootConfig> ResourceManager::GetLootConfig(int32_t chapterNumber, int32_t userLevel,
                                                                              int32_t chapterReplayCount) const {
    const auto* main = GetLootByChapterAndUserLevel(chapterNumber, userLevel);
    if (!main) {
        Console::error("Couldn't find drop config for chapter {0} and level {1}!", chapterNumber, userLevel);
        return nullptr;
    }
    const auto& replays = tables->replayLootByChapter.at(chapterNumber);
    // A replayCount of 0 fits any number of replays. Sorting highest first puts it behind the
    // positive counts, so an exact match wins: with rows 0, 1 and 3, count 3 takes row 3 and count
    // 2 falls through to row 0.
    for (const auto* row : highestFirst(replays, &Loot::ChapterReplayLootResource::replayCount))
        if (row->replayCount == 0 || row->replayCount == chapterReplayCount) {
            // Cloned because the stage chances are overwritten next, and the row's own
            // configuration is used again by later calls.
            auto config = row->lootConfig->Clone();
            config->stageChances = main->lootConfig->stageChances;
            return config;
        }
    return main->lootConfig;
}

float ResourceManager::GetCurrencyCategoryFactor(CurrencyCategory category) const {
    return tables->currencyCategoryFactors.valueOr(static_cast<int32_t>(category), 1);
}

const ChapterDifficultyResource* ResourceManager::GetChapterDifficulty(int32_t chapter) const {
    return tables->chapterDifficulties.get(chapter);
}

// Hands out copies, so callers can change a sector without touching the design data.
std::vector<Shared<FortuneWheelResource>> ResourceManager::GetFortuneWheelResourcesByType(
    Services::FortuneWheelType type) const {
    std::vector<Shared<FortuneWheelResource>> sectors;
    for (const auto* sector : tables->fortuneWheelResources)
        if (sector->type == type) sectors.push_back(sector->Clone());
    return sectors;
}

// Only rows of exactly this chapter count, and among those the latest start not beyond the
// progress wins: starts 0, 5 and 10 with progress 7 give the row for 5. The rows may stand in any
// order; on equal starts the first stays. Returns null when none fits.
Shared<const SandboxSettingsResource> ResourceManager::GetSandboxSettings(int32_t maxChapter,
                                                                          int32_t maxProgress) const {
    Shared<const SandboxSettingsResource> best;
    for (const auto& row : tables->sandboxSettings) {
        if (row->chapter != maxChapter || row->sinceStageProgress > maxProgress) continue;
        if (!best || row->sinceStageProgress > best->sinceStageProgress) best = row;
    }
    return best;
}

// The table is a plain list, so this scans it and returns the first row of the chapter, or null.
const Loot::FastBattleResource* ResourceManager::GetFastBattleByChapter(int32_t number) const {
    for (const auto* row : tables->fastBattleByChapter)
        if (row->chapter == number) return row;
    return nullptr;
}

// Stores copies, so the list passed in may be discarded afterwards. A chapter already in the table
// throws, even if it came from an earlier call, and the rows added before it stay.
void ResourceManager::InitChapterDifficulties(const std::vector<ChapterDifficultyResource>& difficulties) {
    for (const auto& row : difficulties) {
        if (tables->chapterDifficulties.contains(row.chapter))
            throw Runtime::ArgumentError(format("Repeated chapter {0}", row.chapter));
        tables->chapterDifficulties[row.chapter] = row;
    }
}

}  // namespace Korvath::Resources
