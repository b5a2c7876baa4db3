/*
 * Fills the manager's tables from the rows of the data provider, adding derived fields such as
 * mesh names, icons, awards and running totals on the way. Most indexes hold plain pointers into
 * those rows, so the provider must outlive the manager's use of them and its rows must not move.
 * Initialize fixes the order, because later steps look things up in what earlier ones have filled:
 * currencies need sprites, and awards need currencies. Duplicates are treated in two ways: some
 * sheets throw, while sprites, currencies and products log an error and keep the first entry.
 */
#include <algorithm>

#include "battle/SoundGroupEx.h"
#include "common/Compatibility.h"
#include "common/MobileLogger.h"
#include "data/DataProvider.h"
#include "data/DesignText.h"
#include "data/JsonConfigLoader.h"
#include "data/ResourceTables.h"
#include "protocol/Awards.h"
#include "runtime/base/Console.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Pictures.h"
#include "services/DebugUtils.h"
#include "services/GameSettings.h"

// How the worksheets become the resource manager's indexes, once at each start.
namespace Korvath::Resources {

using Common::CurrencyCategory;
using Common::CurrencyType;
using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Messages::Structures::GenericAwardStructure;
using Runtime::format;
namespace Console = Runtime::Console;

namespace {

// The order counts: when two folders hold a sprite of the same name, the one from the earlier
// folder is kept.
constexpr const char* SPRITE_FOLDERS[] = {"Sprites/GUI/UsedIngame",    "Sprites/Icons",      "Sprites/GUI/Bank",
                                          "Sprites/GUI/Talents/Icons", "Sprites/GUI/Common", "Sprites/GUI/Main/Icons",
                                          "Sprites/GUI/Map/Zones"};
constexpr std::string_view TUTORIAL_PREFIX = "tutorial_";

template <class K, class T>
void addNew(Runtime::OrderedMap<K, const T*>& index, const K& key, const T& row, std::string_view sheet) {
    // Checked before the assignment, since index[key] would quietly replace the earlier row.
    if (index.contains(key)) throw Runtime::ArgumentError(format("{0}: two rows have the key {1}.", sheet, key));
    index[key] = &row;
}

// The rows stay where they are; only the holder looks like one that shares them.
template <class T>
Shared<T> unowned(T& row) {
    // The aliasing constructor with an empty owner gives a pointer that counts no references and
    // deletes nothing. The row must therefore outlive each copy of the holder.
    return std::shared_ptr<T>(std::shared_ptr<void>(), &row);
}

// Tutorial items share the model of the regular item: "TUTORIAL_SWORD_1" becomes "sword_1". The
// prefix is compared after lowering the case, so the key may come in capitals.
std::string modelKey(std::string_view currencyTypeKey) {
    const std::string key = Runtime::toLower(currencyTypeKey);
    return key.starts_with(TUTORIAL_PREFIX) ? key.substr(TUTORIAL_PREFIX.size()) : key;
}

// Drops the last underscore and what follows it, so that "PLATE_1" and "PLATE_2" both use the mesh
// "plate". A key without an underscore is kept whole.
std::string armorMesh(std::string_view currencyTypeKey) {
    const std::string key = modelKey(currencyTypeKey);
    const size_t last = key.rfind('_');
    return last == std::string::npos ? key : key.substr(0, last);
}

}  // namespace

// Starts by emptying the old indexes, which would otherwise report the same rows as duplicates on
// a second run. Chapter difficulties are not filled here but by InitChapterDifficulties.
void ResourceManager::Initialize(DataProvider& data, const std::vector<const Runtime::Picture*>& sprites) {
    tables->clear();
    abilities.clear();
    stageRewardResources.clear();
    // Has to come before IndexCurrencies, because RegisterCurrency throws when an icon is not in
    // the sprite sheet.
    LoadSprites(sprites);
    for (const auto& row : data.SandboxSettingsResources) tables->sandboxSettings.push_back(unowned(row));
    for (const auto& row : data.FortuneWheelResources) tables->fortuneWheelResources.push_back(&row);
    for (const auto& row : data.FastBattleResources) tables->fastBattleByChapter.push_back(&row);
    // Must precede IndexProgress. Parsing awards there asks for currencies, and an id not yet
    // indexed would be registered as a placeholder, after which the real row would be turned away
    // as a duplicate.
    IndexCurrencies(data);
    IndexScenes(data);
    IndexProperties(data);
    IndexProgress(data);
    IndexProducts(data);
    IndexHeroes(data);
    IndexLoot(data);
    // Categories not listed here count with factor 1, the fallback in GetCurrencyCategoryFactor.
    tables->currencyCategoryFactors = {{static_cast<int32_t>(CurrencyCategory::AMULET), 0.5f},
                                       {static_cast<int32_t>(CurrencyCategory::RING), 1.5f}};
    // Set last, so an exception in one of the steps does not mark the first start as finished.
    initialized = true;
}

// The folders are read before the sprites passed in, so on equal names the folder's sprite stays
// and the other is only logged. Null entries in the list are skipped.
void ResourceManager::LoadSprites(const std::vector<const Runtime::Picture*>& sprites) {
    auto& sheet = tables->guiSpriteSheet;
    const auto add = [&sheet](const std::string& name, const Runtime::Picture* sprite) {
        if (sheet.contains(name))
            Console::error("Sprite " + name + " already exist in ResourceManager!");
        else
            sheet[name] = sprite;
    };
    for (const char* folder : SPRITE_FOLDERS) {
        const auto found = Runtime::Pictures::in(folder);
        Console::info("Loaded {0} sprites from {1}", found.size(), folder);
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
    // Mesh names are derived per sheet because the rules differ: armor drops the last part of its
    // key, while weapons keep the whole key and get a folder in front.
    for (auto& row : data.ArmorResources) row.meshName = armorMesh(row.currencyTypeKey);
    registerAll(data.WeaponResources);
    for (auto& row : data.WeaponResources) row.meshName = "Hero/weapons/meshes/" + modelKey(row.currencyTypeKey);
    registerAll(data.RingResources);
    registerAll(data.AmuletResources);
    registerAll(data.PetResources);
}

// Serves both the sheet rows and the placeholders from GetCurrencyResource. A repeated id is
// logged and the first row stays in the index, yet the later row still gets its icon and is still
// checked.
void ResourceManager::RegisterCurrency(CurrencyResource& resource) {
    resource.PreInit();
    auto& known = tables->currenciesResources;
    if (known.contains(resource.id))
        Console::error(" An element with the same key[{0}] already exists in the dictionary.", resource.id);
    else
        known[resource.id] = &resource;

    // An empty icon key is allowed and leaves the icon as it was; a key that names no loaded
    // sprite stops the start.
    if (!resource.iconKey.empty()) {
        const auto* icon = tables->guiSpriteSheet.get(resource.iconKey);
        if (!icon) throw Runtime::KeyNotFoundError("Not found res.iconKey=" + resource.iconKey);
        resource.icon = *icon;
    }
    // Lookups by type cast the enum to the id, so a row whose id and type differ would be found
    // under the wrong currency.
    if (resource.id != static_cast<int16_t>(resource.type))
        throw Runtime::ArgumentError(format(
            "CurrencyResource {0} has desynch between id ({1}) and type ({2} == {3})", resource.nameKey, resource.id,
            Quorvane::Common::Compatibility::name(resource.type), static_cast<int32_t>(resource.type)));
}

// Ids must be unique, whereas a scene name or chapter number may repeat and then leads to its
// first row.
void ResourceManager::IndexScenes(DataProvider& data) {
    int32_t finishedBefore = 0;
    for (SceneResource& row : data.SceneResources) {
        addNew(tables->sceneById, int32_t{row.id}, row, "Scenes");
        if (!tables->sceneByName.contains(row.sceneName)) tables->sceneByName[row.sceneName] = &row;
        auto& chapters = tables->chapterSceneByNumber;
        if (!chapters.contains(row.chapterNumber)) chapters[row.chapterNumber] = &row;
        // Each row takes the ratio of the row before it: ratios 30, 55 and 80 give 0, 30 and 55.
        // The result depends on the order of the rows in the sheet.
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
        // This index stores the number itself and not a pointer to the row, which is why addNew
        // does not fit and the duplicate check is written out.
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
    // The totals are written into the rows already indexed above, so lookups see them without a
    // second pass.
    SumEquipmentLevels(data.EquipmentLevelResources);
    for (AbilityResource& row : data.AbilityResources) {
        // The ability is indexed before Init, so it can be found by id even when Init stops at an
        // undefined type.
        addNew(abilities, row.id, row, "Abilities");
        row.Init();
    }
    for (StageRewardResource& row : data.StageRewardResources) {
        row.awards = Empty{};  // Init adds to them
        row.Init();
        addNew(stageRewardResources, row.id, row, "StageRewards");
    }
}

// What it takes from level 1 to reach each level. The last row gets no total: it lies above the highest level.
void ResourceManager::SumEquipmentLevels(std::deque<EquipmentLevelResource>& rows) {
    std::unordered_map<int32_t, EquipmentLevelResource*> byLevel;
    for (auto& row : rows) byLevel[row.level] = &row;
    // Goes upward because each total builds on the one below. With four rows, coins of 10, 20 and
    // 30 on levels 1 to 3 and a total of 0 on level 1, level 2 gets 10 and level 3 gets 30. The
    // loop ends at the first absent level.
    for (int32_t level = 2; level < static_cast<int32_t>(rows.size()) && byLevel.contains(level); ++level) {
        const auto before = byLevel.find(level - 1);
        if (before == byLevel.end()) continue;
        byLevel[level]->totalCoinsToReach = before->second->coins + before->second->totalCoinsToReach;
        byLevel[level]->totalScrollsToReach = before->second->scrolls + before->second->totalScrollsToReach;
    }
}

// Only tests and logs; the caller does the insertion. Register, in contrast, throws on a repeated
// key.
bool ResourceManager::IsNewProduct(const std::string& key) const {
    if (!tables->paymentResources.contains(key)) return true;
    Console::error("An element with the same key[" + key + "] already exists in the dictionary.");
    return false;
}

// Payments come first, so an offer with the same key is the one that is skipped. Payment rows are
// copied into products the index owns, while offers are worked on in place and indexed through
// holders that do not own them.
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
        // An offer that is no payment still has its fields derived but stays out of the index.
        if (offer.IsPayment()) tables->paymentResources[offer.paymentKey] = unowned<PaymentResource>(offer);
    }
}

void ResourceManager::IndexHeroes(DataProvider& data) {
    for (HeroResource& hero : data.Heroes) {
        addNew(tables->heroResources, hero.id, hero, "Heroes");
        // Bad sound data is logged and reported without ending the start. The hero is already
        // indexed by then and keeps the sounds it had, because the assignment is not reached.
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

// The possible drops are indexed before any loot row receives this manager, so that lookups
// through it can find them. Their keys are trimmed here, which means GetPossibleDrop expects a key
// without surrounding blanks.
void ResourceManager::IndexLoot(DataProvider& data) {
    for (const auto& row : data.PossibleDropResources)
        addNew(tables->possibleDrops, std::string(Runtime::trim(row.dropKey)), row, "PossibleDrop");
    for (auto& row : data.ChapterLootResources) row.Init(*this);
    for (auto& row : data.ChapterReplayLootResources) row.Init(*this);
    InitLootByChapter(data);
    for (const auto& row : data.ChapterReplayLootResources)
        tables->replayLootByChapter[row.chapterNumber].push_back(&row);
}

// Picks the rows of variant 1 when boosted loot is on, otherwise those of variant 0. It empties
// its own index first and IndexLoot has initialized the rows of both variants, so it can run again
// after the setting changes.
void ResourceManager::InitLootByChapter(DataProvider& data) {
    const int16_t variant = Settings::GameSettings::ChapterLootBoosted ? 1 : 0;
    tables->lootByChapter.clear();
    for (const auto& row : data.ChapterLootResources)
        if (row.variant == variant) tables->lootByChapter[row.chapterNumber].push_back(&row);
}

List<Shared<GenericAwardStructure>> ResourceManager::ParseAwards(std::string_view text) {
    List<Shared<GenericAwardStructure>> awards = Empty{};
    // Empty pieces are passed over silently, so "CREDITS:100;;" gives one award. Pieces that
    // ParseAward refuses are left out and the remaining ones still count.
    for (const std::string_view piece : Runtime::split(Runtime::trim(text), ';'))
        if (!piece.empty())
            if (auto award = ParseAward(Runtime::trim(piece))) awards.push_back(std::move(award));
    return awards;
}

// Tries the prefix as an award kind first and as a currency name second, so a word known to both
// is taken as an award kind. Refused pieces are logged and return null.
Shared<GenericAwardStructure> ResourceManager::ParseAward(std::string_view piece) {
    const size_t colon = piece.find(':');
    const auto refuse = [piece](std::string_view why) {
        Console::error("{0} {1}", why, piece);
        return nullptr;
    };
    if (colon == std::string_view::npos || colon == 0) return refuse("No award type prefix in");
    const std::string_view kindText = piece.substr(0, colon), countText = piece.substr(colon + 1);

    auto award = makeShared<GenericAwardStructure>();
    // Numbers are accepted for award kinds only; a currency has to be given by name.
    if (const auto kind = Runtime::parseEnum<AwardKindEnum>(kindText, {.caseBlind = true, .numbersToo = true})) {
        constexpr AwardKindEnum COUNTED[] = {AwardKindEnum::CREDITS,        AwardKindEnum::COINS,
                                             AwardKindEnum::ENERGY,         AwardKindEnum::LIFE,
                                             AwardKindEnum::GOLD_CHEST_KEY, AwardKindEnum::EPIC_CHEST_KEY,
                                             AwardKindEnum::EXPERIENCE,     AwardKindEnum::EQUIP_REROLL_RUNE};
        // Kinds outside this list, such as EQUIPMENT and SCROLL, are refused, since they need the
        // itemId that only a currency name supplies below.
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
