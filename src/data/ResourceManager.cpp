#include "data/ResourceManager.h"

#include <algorithm>

#include "app/DebugUtils.h"
#include "app/GameRegister.h"
#include "app/GameSettings.h"
#include "battle/SoundGroupEx.h"
#include "common/Compatibility.h"
#include "common/MobileLogger.h"
#include "data/ABTestGroup.h"
#include "data/ChapterLootConfig.h"
#include "data/DataProvider.h"
#include "data/DesignText.h"
#include "data/ItemEnumsX.h"
#include "data/UserProfile.h"
#include "game/config/JsonConfigLoader.h"
#include "protocol/Session.h"
#include "runtime/Console.h"
#include "runtime/Picture.h"
#include "runtime/Resources.h"

namespace Korvath::Resources {

using Common::CurrencyCategory;
using Common::CurrencyType;
using Common::ResourceRarity;
using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Messages::Structures::GenericAwardStructure;
using Generated::Korvath::Messages::Structures::PaymentStructure;
using Generated::Korvath::Messages::Structures::SceneStructure;
using Generated::Korvath::Model::EquipmentItem;
using Items::Currency::ArmorResource;
using Items::Currency::UnknownCurrencyResource;
using Items::Currency::WeaponResource;
using Runtime::format;
namespace Console = Runtime::Console;
namespace Compatibility = Quorvane::Common::Compatibility;

namespace {

constexpr const char* SPRITE_FOLDERS[] = {"Sprites/GUI/UsedIngame",    "Sprites/Icons",      "Sprites/GUI/Bank",
                                          "Sprites/GUI/Talents/Icons", "Sprites/GUI/Common", "Sprites/GUI/Main/Icons",
                                          "Sprites/GUI/Map/Zones"};
constexpr std::string_view TUTORIAL_PREFIX = "tutorial_";

template <class K, class Row>
Row* find(const Runtime::OrderedMap<K, Row*>& index, const K& key) {
    const auto* row = index.get(key);
    return row ? *row : nullptr;
}

template <class K, class T>
void addNew(Runtime::OrderedMap<K, const T*>& index, const K& key, const T& row, std::string_view sheet) {
    if (index.contains(key)) throw Runtime::ArgumentError(format("{0}: two rows have the key {1}.", sheet, key));
    index[key] = &row;
}

// The rows stay where they are; only the holder looks like one that shares them.
template <class T>
Shared<T> unowned(T& row) {
    return std::shared_ptr<T>(std::shared_ptr<void>(), &row);
}

std::string modelKey(std::string_view currencyTypeKey) {
    const std::string key = Runtime::toLower(currencyTypeKey);
    return key.starts_with(TUTORIAL_PREFIX) ? key.substr(TUTORIAL_PREFIX.size()) : key;
}

std::string armorMesh(std::string_view currencyTypeKey) {
    const std::string key = modelKey(currencyTypeKey);
    const size_t last = key.rfind('_');
    return last == std::string::npos ? key : key.substr(0, last);
}

// Rows with the highest value first; equal ones keep their order.
template <class T, class Value>
std::vector<const T*> highestFirst(std::vector<const T*> rows, Value T::*value) {
    std::stable_sort(rows.begin(), rows.end(), [value](const T* a, const T* b) { return a->*value > b->*value; });
    return rows;
}

}  // namespace

struct ResourceManager::Tables {
    Runtime::OrderedMap<int32_t, int32_t> adventureLevelExp;
    Runtime::OrderedMap<int32_t, SceneResource*> chapterSceneByNumber;  // the server changes some of their values
    Runtime::OrderedMap<int16_t, CurrencyResource*> currenciesResources;
    std::vector<std::unique_ptr<UnknownCurrencyResource>> placeholders;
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
};

ResourceManager::ResourceManager() : tables(std::make_unique<Tables>()) {}
ResourceManager::~ResourceManager() = default;

void ResourceManager::Initialize(DataProvider& data, const std::vector<const Runtime::Picture*>& sprites) {
    LoadSprites(sprites);
    for (const auto& row : data.SandboxSettingsResources) tables->sandboxSettings.push_back(unowned(row));
    for (const auto& row : data.FortuneWheelResources) tables->fortuneWheelResources.push_back(&row);
    for (const auto& row : data.FastBattleResources) tables->fastBattleByChapter.push_back(&row);
    IndexCurrencies(data);
    IndexScenes(data);
    IndexProperties(data);
    IndexProgress(data);
    IndexProducts(data);
    IndexHeroes(data);
    IndexLoot(data);
    tables->currencyCategoryFactors = {{static_cast<int32_t>(CurrencyCategory::AMULET), 0.5f},
                                       {static_cast<int32_t>(CurrencyCategory::RING), 1.5f}};
    initialized = true;
}

void ResourceManager::LoadSprites(const std::vector<const Runtime::Picture*>& sprites) {
    auto& sheet = tables->guiSpriteSheet;
    const auto add = [&sheet](const std::string& name, const Runtime::Picture* sprite) {
        if (sheet.contains(name))
            Console::error("Sprite " + name + " already exist in ResourceManager!");
        else
            sheet[name] = sprite;
    };
    for (const char* folder : SPRITE_FOLDERS) {
        const auto found = Runtime::Resources::pictures(folder);
        Console::info(format("Loaded {0} sprites from {1}", found.size(), folder));
        for (const auto& [name, sprite] : found) add(name, sprite);
    }
    for (const Runtime::Picture* sprite : sprites)
        if (sprite) add(sprite->name(), sprite);
}

void ResourceManager::IndexCurrencies(DataProvider& data) {
    const auto registerAll = [this](auto& rows) {
        for (auto& row : rows) RegisterCurrency(row);
    };
    registerAll(data.CurrenciesResources);
    registerAll(data.ArmorResources);
    for (auto& row : data.ArmorResources) row.meshName = armorMesh(row.currencyTypeKey);
    registerAll(data.WeaponResources);
    for (auto& row : data.WeaponResources) row.meshName = "Hero/weapons/meshes/" + modelKey(row.currencyTypeKey);
    registerAll(data.RingResources);
    registerAll(data.AmuletResources);
    registerAll(data.PetResources);
}

void ResourceManager::RegisterCurrency(CurrencyResource& resource) {
    resource.PreInit();
    auto& known = tables->currenciesResources;
    if (known.contains(resource.id))
        Console::error(format(" An element with the same key[{0}] already exists in the dictionary.", resource.id));
    else
        known[resource.id] = &resource;

    if (!resource.iconKey.empty()) {
        const auto* icon = tables->guiSpriteSheet.get(resource.iconKey);
        if (!icon) throw Runtime::KeyNotFoundError("Not found res.iconKey=" + resource.iconKey);
        resource.icon = *icon;
    }
    if (resource.id != static_cast<int16_t>(resource.type))
        throw Runtime::ArgumentError(format("CurrencyResource {0} has desynch between id ({1}) and type ({2} == {3})",
                                            resource.nameKey, resource.id, Compatibility::name(resource.type),
                                            static_cast<int32_t>(resource.type)));
}

void ResourceManager::IndexScenes(DataProvider& data) {
    int32_t finishedBefore = 0;
    for (SceneResource& row : data.SceneResources) {
        addNew(tables->sceneById, int32_t{row.id}, row, "Scenes");
        if (!tables->sceneByName.contains(row.sceneName)) tables->sceneByName[row.sceneName] = &row;
        auto& chapters = tables->chapterSceneByNumber;
        if (!chapters.contains(row.chapterNumber)) chapters[row.chapterNumber] = &row;
        row.prevChapterFinishRatio = std::exchange(finishedBefore, row.finishRatio);
    }
}

void ResourceManager::IndexProperties(DataProvider& data) {
    for (ItemPropertyResource& row : data.ItemProperties) {
        row.Init();
        addNew(tables->itemPropertyResources, row.id, row, "ItemProperties");
    }
    for (const auto& row : data.ItemPropertiesPrice)
        addNew(tables->itemPropertyPriceByRarity, static_cast<int32_t>(row.rarity), row, "ItemPropertiesPrice");
}

void ResourceManager::IndexProgress(DataProvider& data) {
    for (LevelExpResource& row : data.LevelExpResources) {
        row.awards = ParseAwards(row.awardStr);
        addNew(tables->levelExp, row.level, row, "LevelExp");
    }
    for (const auto& row : data.AdventureLevelExpResources) {
        if (tables->adventureLevelExp.contains(row.level))
            throw Runtime::ArgumentError(format("AdventureLevelExp: two rows have the key {0}.", row.level));
        tables->adventureLevelExp[row.level] = row.experience;
    }
    for (const auto& row : data.TalentLevelResources)
        addNew(tables->talentLevelResources, row.level, row, "TalentLevels");
    for (TalentResource& row : data.TalentResources) {
        row.Init();
        addNew(tables->talentsById, int32_t{row.id}, row, "Talents");
    }
    for (const auto& row : data.EquipmentLevelResources)
        addNew(tables->equipmentResourceByLevel, row.level, row, "EquipmentLevels");
    SumEquipmentLevels(data.EquipmentLevelResources);
    for (AbilityResource& row : data.AbilityResources) {
        addNew(abilities, row.id, row, "Abilities");
        row.Init();
    }
    for (StageRewardResource& row : data.StageRewardResources) {
        row.Init();
        addNew(stageRewardResources, row.id, row, "StageRewards");
    }
}

// What it takes from level 1 to reach each level. The last row gets no total: it lies above the highest level.
void ResourceManager::SumEquipmentLevels(std::deque<EquipmentLevelResource>& rows) {
    std::unordered_map<int32_t, EquipmentLevelResource*> byLevel;
    for (auto& row : rows) byLevel[row.level] = &row;
    for (int32_t level = 2; level < static_cast<int32_t>(rows.size()) && byLevel.contains(level); ++level) {
        const auto before = byLevel.find(level - 1);
        if (before == byLevel.end()) continue;
        byLevel[level]->totalCoinsToReach = before->second->coins + before->second->totalCoinsToReach;
        byLevel[level]->totalScrollsToReach = before->second->scrolls + before->second->totalScrollsToReach;
    }
}

bool ResourceManager::IsNewProduct(const std::string& key) const {
    if (!tables->paymentResources.contains(key)) return true;
    Console::error("An element with the same key[" + key + "] already exists in the dictionary.");
    return false;
}

void ResourceManager::IndexProducts(DataProvider& data) {
    for (const PaymentResource& row : data.PaymentResources) {
        const std::string key = row.namePayment + "." + row.codePayment;
        if (!IsNewProduct(key)) continue;
        const auto product = PaymentResource::Create(row);
        product->paymentKey = key;
        product->code = row.codePayment;
        product->isActive = row.isActive;
        tables->paymentResources[key] = product;
    }
    for (auto& offer : data.SpecialOfferResources) {
        if (!IsNewProduct(offer.paymentKey)) continue;
        offer.InitDefaultParams();
        offer.InitProductsByParams();
        if (offer.IsPayment()) tables->paymentResources[offer.paymentKey] = unowned<PaymentResource>(offer);
    }
}

void ResourceManager::IndexHeroes(DataProvider& data) {
    for (HeroResource& hero : data.Heroes) {
        addNew(tables->heroResources, hero.id, hero, "Heroes");
        try {
            hero.sounds = Model::Common::SoundGroupEx::ParseSounds(
                Game::Config::JsonConfigLoader().LoadRecFromString(hero.soundsJson));
        } catch (const std::exception& error) {
            Quorvane::Logging::MobileLogger::logError(
                format("Error while parsing sounds of Hero #{0} ({1})", hero.id, hero.name), error, true);
            Utils::DebugUtils::reportBug(error, false);
        }
    }
}

void ResourceManager::IndexLoot(DataProvider& data) {
    for (const auto& row : data.PossibleDropResources)
        addNew(tables->possibleDrops, std::string(Runtime::trim(row.dropKey)), row, "PossibleDrop");
    for (auto& row : data.ChapterLootResources) row.Init(*this);
    for (auto& row : data.ChapterReplayLootResources) row.Init(*this);
    InitLootByChapter(data);
    for (const auto& row : data.ChapterReplayLootResources)
        tables->replayLootByChapter[row.chapterNumber].push_back(&row);
}

void ResourceManager::InitLootByChapter(DataProvider& data) {
    const int16_t variant = Settings::GameSettings::ChapterLootBoosted ? 1 : 0;
    tables->lootByChapter.clear();
    for (const auto& row : data.ChapterLootResources)
        if (row.variant == variant) tables->lootByChapter[row.chapterNumber].push_back(&row);
}

Shared<EquipmentItem> ResourceManager::CreateDefaultWeapon(int32_t heroId) {
    const HeroResource* hero = GetHeroResource(heroId);
    if (!hero) return nullptr;
    const auto* weapon = dynamic_cast<WeaponResource*>(&GetCurrencyResource(static_cast<int16_t>(hero->startWeaponId)));
    return weapon ? makeShared<EquipmentItem>(weapon->type, int16_t{1}) : nullptr;
}

ResourceManager::CurrencyResource& ResourceManager::GetCurrencyResource(int16_t id) {
    if (auto* const* known = tables->currenciesResources.get(id)) return **known;
    auto& placeholder = *tables->placeholders.emplace_back(std::make_unique<UnknownCurrencyResource>(id));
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

const ResourceManager::CurrencyResource* ResourceManager::GetCurrencyResource(std::string_view family,
                                                                              ResourceRarity rarity) const {
    for (const auto& [id, resource] : tables->currenciesResources)
        if (resource->family == family && resource->rarity == rarity) return resource;
    return nullptr;
}

std::vector<const ResourceManager::CurrencyResource*> ResourceManager::FindCurrencies(
    const std::function<bool(const CurrencyResource&)>& predicate) const {
    std::vector<const CurrencyResource*> found;
    for (const auto& [id, resource] : tables->currenciesResources)
        if (Common::CurrencyTypeX::IsEnabled(resource->type) && predicate(*resource)) found.push_back(resource);
    return found;
}

std::vector<const ResourceManager::CurrencyResource*> ResourceManager::FindEquipmentByRarity(
    ResourceRarity rarity) const {
    return FindCurrencies([rarity](const CurrencyResource& item) { return !item.IsScroll() && item.rarity == rarity; });
}

bool ResourceManager::CanEquip(CurrencyType type, int32_t targetHeroId) {
    return GetCurrencyResource(type).CanEquip(targetHeroId);
}

const Runtime::Picture* ResourceManager::GetSprite(std::string_view key) const {
    if (const auto* sprite = tables->guiSpriteSheet.get(std::string(key))) return *sprite;
    Console::warning(format("there is no sprite by key: {0} found", key));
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

int32_t ResourceManager::GetExperience(int32_t level) const {
    const LevelExpResource* row = GetExpResource(level);
    return row ? row->experience : 0;
}

int32_t ResourceManager::GetMaxProfileLvl() const {
    if (tables->levelExp.empty())
        throw Runtime::InvalidOperationError("There are no profile levels: the sheet LevelExp is empty.");
    int32_t highest = tables->levelExp.begin()->first;
    for (const auto& [level, row] : tables->levelExp) highest = std::max(highest, level);
    return highest;
}

int32_t ResourceManager::GetAdventureExperience(int32_t level) const {
    const int32_t* experience = tables->adventureLevelExp.get(level);
    return experience ? *experience : 0;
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

Shared<ResourceManager::PaymentResource> ResourceManager::GetPaymentResource(std::string_view key) const {
    if (const auto* product = tables->paymentResources.get(std::string(key))) return *product;
    Console::error(format("Not found payment key - {0} !", key));
    return nullptr;
}

const Runtime::OrderedMap<std::string, Shared<ResourceManager::PaymentResource>>& ResourceManager::GetPaymentResources()
    const {
    return tables->paymentResources;
}

void ResourceManager::Register(const Shared<PaymentResource>& resource) {
    const std::string& key = resource->paymentKey;
    if (tables->paymentResources.contains(key))
        throw Runtime::ArgumentError("An element with the same key[" + key + "] already exists in the dictionary.");
    tables->paymentResources[key] = resource;
}

const Loot::PossibleDropResource& ResourceManager::GetPossibleDrop(std::string_view dropKey) const {
    if (const auto* drop = find(tables->possibleDrops, std::string(dropKey))) return *drop;
    throw Runtime::ArgumentError("No possible drop with given key", "dropKey", dropKey);
}

const Loot::ChapterLootResource* ResourceManager::GetLootByChapterAndUserLevel(int32_t chapterNumber,
                                                                               int32_t userLevel) const {
    const auto* rows = tables->lootByChapter.get(chapterNumber);
    if (!rows) return nullptr;
    for (const auto* row : highestFirst(*rows, &Loot::ChapterLootResource::minPlayerLevel))
        if (row->minPlayerLevel <= userLevel) return row;
    return nullptr;
}

std::shared_ptr<const Loot::ChapterLootConfig> ResourceManager::GetLootConfig(int32_t chapterNumber, int32_t userLevel,
                                                                              int32_t chapterReplayCount) const {
    const auto* main = GetLootByChapterAndUserLevel(chapterNumber, userLevel);
    if (!main) {
        Console::error(format("Couldn't find drop config for chapter {0} and level {1}!", chapterNumber, userLevel));
        return nullptr;
    }
    const auto& replays = tables->replayLootByChapter.at(chapterNumber);
    for (const auto* row : highestFirst(replays, &Loot::ChapterReplayLootResource::replayCount))
        if (row->replayCount == 0 || row->replayCount == chapterReplayCount) {
            auto config = row->lootConfig->Clone();
            config->stageChances = main->lootConfig->stageChances;
            return config;
        }
    return main->lootConfig;
}

float ResourceManager::GetCurrencyCategoryFactor(CurrencyCategory category) const {
    const float* factor = tables->currencyCategoryFactors.get(static_cast<int32_t>(category));
    return factor ? *factor : 1;
}

const ChapterDifficultyResource* ResourceManager::GetChapterDifficulty(int32_t chapter) const {
    return tables->chapterDifficulties.get(chapter);
}

std::vector<Shared<FortuneWheelResource>> ResourceManager::GetFortuneWheelResourcesByType(
    Services::FortuneWheelType type) const {
    std::vector<Shared<FortuneWheelResource>> sectors;
    for (const auto* sector : tables->fortuneWheelResources)
        if (sector->type == type) sectors.push_back(sector->Clone());
    return sectors;
}

Shared<const SandboxSettingsResource> ResourceManager::GetSandboxSettings(int32_t maxChapter,
                                                                          int32_t maxProgress) const {
    Shared<const SandboxSettingsResource> best;
    for (const auto& row : tables->sandboxSettings) {
        if (row->chapter != maxChapter || row->sinceStageProgress > maxProgress) continue;
        if (!best || row->sinceStageProgress > best->sinceStageProgress) best = row;
    }
    return best;
}

const Loot::FastBattleResource* ResourceManager::GetFastBattleByChapter(int32_t number) const {
    for (const auto* row : tables->fastBattleByChapter)
        if (row->chapter == number) return row;
    return nullptr;
}

void ResourceManager::InitChapterDifficulties(const std::vector<ChapterDifficultyResource>& difficulties) {
    for (const auto& row : difficulties) {
        if (tables->chapterDifficulties.contains(row.chapter))
            throw Runtime::ArgumentError(format("Repeated chapter {0}", row.chapter));
        tables->chapterDifficulties[row.chapter] = row;
    }
}

void ResourceManager::InitDisassembling(List<Slot<Disassembling>> config) {
    tables->disassembleConfig = std::move(config);
}
bool ResourceManager::IsDisassemblingEnabled() const { return !tables->disassembleConfig.empty(); }

const ResourceManager::Disassembling* ResourceManager::GetDisassemblingResource(ResourceRarity rarity) const {
    for (const auto& row : tables->disassembleConfig)
        if (row.has_value() && row->rarity == rarity) return &*row;
    return nullptr;
}

void ResourceManager::InitPaymentsDiffResources(const List<Shared<PaymentStructure>>& payments) {
    for (const auto& change : payments) {
        if (!change) continue;
        const auto* product = tables->paymentResources.get(change->paymentKey);
        if (!product) {
            Console::error("An element with the key[" + change->paymentKey + "] NOT exists in the dictionary.");
            continue;
        }
        // Tried on a copy first: a row that can't be read leaves the product as it was and stops no other.
        try {
            PaymentResource changed = **product;
            changed.priceString = change->priceString;
            changed.paymentParams = change->paymentParams;
            changed.isActive = change->isActive;
            changed.InitProductsByParams();
            changed.ResetSortedPricesByPriority();
            **product = std::move(changed);
        } catch (const std::exception& error) {
            Console::error("The server's change of the product " + change->paymentKey + " can't be read.");
            Utils::DebugUtils::reportBug(error, true);
        }
    }
}

void ResourceManager::ApplyScenes(const List<Shared<SceneStructure>>& scenes) {
    if (scenes.empty()) return;
    Console::info(format("Applying {0} scene difficulty settings", scenes.size()));
    const auto& group = GameRegister::Get<Model::UserProfile>()->abGroup;
    Console::info(format("{0} UpdateDifficultyParamsFromServer: ChapterLootBoosted={1} abGroup={2}",
                         Runtime::typeName<ResourceManager>(), Settings::GameSettings::ChapterLootBoosted,
                         group ? group->ToString() : ""));
    for (const auto& change : scenes) {
        SceneResource* scene = find(tables->chapterSceneByNumber, change->chapterNumber);
        if (!scene) continue;
        scene->coinsPerMinute = change->coinsPerMinute;
        scene->expBonus = change->expBonus;
        scene->timeRewardBonusAllowed = change->timeRewardBonusAllowed;
        scene->enemyHpSettings = change->enemyHpSettings;
        scene->enemyDamageSettings = change->enemyDamageSettings;
        scene->enemyAttackSpeedSettings = change->enemyAttackSpeedSettings;
        scene->enemyMissileSpeedSettings = change->enemyMissileSpeedSettings;
        scene->coinDropSettings = change->coinDropSettings;
    }
}

void ResourceManager::UpdateDifficultyParamsFromServer(
    const List<Shared<SceneStructure>>& scenes,
    const List<Slot<Generated::Korvath::Resources::SandboxSettingsResource>>& sandbox,
    const Map<int32_t, float>& categoryFactors) {
    try {
        ApplyScenes(scenes);
        if (!(categoryFactors == nullptr)) tables->currencyCategoryFactors = categoryFactors;
        if (sandbox.empty()) return;
        Console::info(format("Applying {0} sandbox settings", sandbox.size()));
        std::vector<Shared<const SandboxSettingsResource>> rows;
        for (const auto& row : sandbox) rows.push_back(SandboxSettingsResource::FromStructure(*row));
        tables->sandboxSettings = std::move(rows);
    } catch (const std::exception& error) {
        Console::exception(error);
        Utils::DebugUtils::reportBug(error, true);
    }
}

void ResourceManager::ReinitForChapterLootBoosted() {
    if (auto* data = DataProvider::Instance()) InitLootByChapter(*data);
}

List<Shared<GenericAwardStructure>> ResourceManager::ParseAwards(std::string_view text) {
    List<Shared<GenericAwardStructure>> awards = Empty{};
    for (const std::string_view piece : Runtime::split(Runtime::trim(text), ';'))
        if (!piece.empty())
            if (auto award = ParseAward(Runtime::trim(piece))) awards.push_back(std::move(award));
    return awards;
}

Shared<GenericAwardStructure> ResourceManager::ParseAward(std::string_view piece) {
    const size_t colon = piece.find(':');
    const auto refuse = [piece](std::string_view why) {
        Console::error(format("{0} {1}", why, piece));
        return nullptr;
    };
    if (colon == std::string_view::npos || colon == 0) return refuse("No award type prefix in");
    const std::string_view kindText = piece.substr(0, colon), countText = piece.substr(colon + 1);

    auto award = makeShared<GenericAwardStructure>();
    if (const auto kind = Runtime::parseEnum<AwardKindEnum>(kindText, {.caseBlind = true, .numbersToo = true})) {
        constexpr AwardKindEnum COUNTED[] = {AwardKindEnum::CREDITS,        AwardKindEnum::COINS,
                                             AwardKindEnum::ENERGY,         AwardKindEnum::LIFE,
                                             AwardKindEnum::GOLD_CHEST_KEY, AwardKindEnum::EPIC_CHEST_KEY,
                                             AwardKindEnum::EXPERIENCE,     AwardKindEnum::EQUIP_REROLL_RUNE};
        if (std::find(std::begin(COUNTED), std::end(COUNTED), *kind) == std::end(COUNTED))
            return refuse("Invalid award kind in");
        award->awardKind = *kind;
    } else if (const auto currency = Runtime::parseEnum<CurrencyType>(kindText, {.caseBlind = true})) {
        const bool scroll = GetCurrencyResource(*currency).category == CurrencyCategory::SCROLL;
        award->awardKind = scroll ? AwardKindEnum::SCROLL : AwardKindEnum::EQUIPMENT;
        award->itemId = static_cast<int16_t>(*currency);
    } else {
        return refuse("Can not parse award");
    }
    award->count = readWhole(countText, piece);
    return award;
}

}  // namespace Korvath::Resources
