/*
 * Puts the manager through indexing, lookups, the choice of loot and changes sent by the server.
 * Tests that need special rows alter data before initialize(), which builds the index that lookups
 * use. Depending on the lookup, a miss gives null, a placeholder or an exception. Faulty award
 * texts and product changes are mostly logged and skipped, which problems() makes visible.
 */
#include "data/ResourceManager.h"

#include <algorithm>

#include "GameData.h"
#include "data/ChapterLootConfig.h"
#include "protocol/Awards.h"
#include "protocol/Handshake.h"
#include "protocol/Items.h"
#include "runtime/base/Threads.h"
#include "services/DebugUtils.h"
#include "services/GameSettings.h"

using namespace Korvath::Common;
using namespace Korvath::Resources;
using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Messages::Structures::PaymentStructure;
using Generated::Korvath::Messages::Structures::SceneStructure;
using Korvath::Empty;
using Korvath::makeShared;
using Korvath::Utils::DebugUtils;
using Texts = std::vector<std::string>;

class ResourceManagerTest : public GameData {};

TEST_F(ResourceManagerTest, IndexesAllDesignData) {
    EXPECT_FALSE(manager.IsInitialized());
    EXPECT_EQ(manager.GetHeroResource(1), nullptr);
    initialize();
    EXPECT_TRUE(manager.IsInitialized());
    EXPECT_EQ(manager.GetCurrencyResource(CurrencyType::DRAGON_SKIN_ARMOR_GREAT).family, "DRAGON_SKIN_ARMOR");
    EXPECT_EQ(manager.GetCurrencyResource("SPEAR", ResourceRarity::EPIC)->rarity, ResourceRarity::EPIC);
    EXPECT_EQ(manager.GetCurrencyResource("SPEAR ", ResourceRarity::EPIC), nullptr);
    EXPECT_GE(manager.GetMaxProfileLvl(), 60);
    EXPECT_EQ(manager.GetChapterSceneByNumber(2)->prevChapterFinishRatio,
              manager.GetChapterSceneByNumber(1)->finishRatio);
    EXPECT_FALSE(manager.GetPossibleItemProperties(static_cast<int32_t>(CurrencyType::SPEAR) + 3).empty());
    // An unknown scene throws where an unknown hero or family gives null, so callers can't treat
    // these lookups alike.
    EXPECT_THROW(manager.GetSceneById(999), Runtime::KeyNotFoundError);
    EXPECT_EQ(manager.CreateDefaultWeapon(1)->currency, CurrencyType::SPEAR);
    EXPECT_EQ(manager.CreateDefaultWeapon(77), nullptr);
}

TEST_F(ResourceManagerTest, AnItemAskedForTooEarlyIsThereLater) {
    // Before the index exists the answer is false, and nothing remembered from that early miss may
    // hide the real row later.
    EXPECT_FALSE(manager.CanEquip(CurrencyType::SPEAR, 1));
    initialize();
    EXPECT_TRUE(manager.CanEquip(CurrencyType::SPEAR, 1));
}

TEST_F(ResourceManagerTest, SumsWhatAnItemCostsUpToALevel) {
    data.EquipmentLevelResources.clear();
    for (int level = 1; level <= 4; ++level) {
        auto& row = data.EquipmentLevelResources.emplace_back();
        row.level = level;
        row.coins = 10 * level;
    }
    initialize();
    // A level's total is the sum of the coins in the rows below it: level 3 has 10 + 20 = 30. The
    // last row, which would come to 60, keeps 0.
    const int totals[] = {0, 10, 30, 0};
    for (int level = 1; level <= 4; ++level)
        EXPECT_EQ(manager.GetEquipmentLevelResource(level)->totalCoinsToReach, totals[level - 1]) << level;
}

TEST_F(ResourceManagerTest, UnknownItemsGetOnePlaceholder) {
    initialize();
    const auto& first = manager.GetCurrencyResource(int16_t{29999});
    // Addresses are compared: the placeholder is made at the first request and then kept, so its
    // warning comes once.
    EXPECT_EQ(&first, &manager.GetCurrencyResource(int16_t{29999}));
    const Texts told = problems();  // beside the log file's first line, if it begins only now
    EXPECT_EQ(std::ranges::count(told, "Created unknown currency resource 29999"), 1);
    EXPECT_FALSE(manager.CanEquip(static_cast<CurrencyType>(29999), 1));
}

TEST_F(ResourceManagerTest, ReadsAwardTexts) {
    initialize();
    // Kinds are trimmed and read without regard to case, and empty parts are passed over in
    // silence. Three faulty parts are logged and dropped, the other three give awards. A bare
    // number is refused even though 6000 is the very id that ARMOR_SCROLL leads to.
    const auto awards = manager.ParseAwards(" coins:5 ;;BADKIND:1;NOPREFIX;6000:1;ARMOR_SCROLL:2;SPEAR:1");
    ASSERT_EQ(awards.size(), 3u);
    EXPECT_EQ(awards[0]->awardKind, AwardKindEnum::COINS);
    EXPECT_EQ(awards[0]->count, 5);
    EXPECT_EQ(awards[1]->awardKind, AwardKindEnum::SCROLL);
    EXPECT_EQ(awards[1]->itemId, 6000);
    EXPECT_EQ(awards[2]->awardKind, AwardKindEnum::EQUIPMENT);
    EXPECT_EQ(problems(), (Texts{"Can not parse award BADKIND:1", "No award type prefix in NOPREFIX",
                                 "Invalid award kind in 6000:1"}));
    EXPECT_THROW(manager.ParseAwards("COINS:many"), Runtime::FormatError);
}

TEST_F(ResourceManagerTest, ChoosesLootByLevelAndReplay) {
    data.ChapterLootResources.clear();
    data.ChapterReplayLootResources.clear();
    for (const int level : {1, 5, 10}) {
        auto& row = data.ChapterLootResources.emplace_back();
        row.chapterNumber = 1;
        row.minPlayerLevel = level;
        row.stageChanceParams = std::to_string(level) + ":1";
        row.scrollDropSlotParams = "Amount:" + std::to_string(level);
    }
    // The row for replay 2 stands before the one for 0, so the choice can't rest on their order.
    for (const uint8_t count : {2, 0}) {
        auto& row = data.ChapterReplayLootResources.emplace_back();
        row.chapterNumber = 1;
        row.replayCount = count;
        row.scrollDropSlotParams = "Amount:10" + std::to_string(count);
    }
    initialize();
    // Of the rows for levels 1, 5 and 10, a player of level 7 gets the highest one reached.
    EXPECT_EQ(manager.GetLootByChapterAndUserLevel(1, 7)->minPlayerLevel, 5);
    for (const int count : {0, 1, 2, 3}) {
        const auto loot = manager.GetLootConfig(1, 7, count);
        // A replay row needs its exact count: 1 and 3 have none and fall back to the row for 0.
        // Its scroll slot replaces the level row's "Amount:5", while the stage chances still come
        // from the level row.
        EXPECT_EQ(loot->scrollDropSlot->amount, count == 2 ? 102 : 100) << count;
        EXPECT_EQ(loot->stageChances->Dice(), 5);
    }
    EXPECT_EQ(manager.GetLootConfig(1, 0, 0), nullptr);
    EXPECT_EQ(problems(), Texts{"Couldn't find drop config for chapter 1 and level 0!"});
}

TEST_F(ResourceManagerTest, ARowThatCannotBeIndexedEndsIt) {
    data.SceneResources.push_back(data.SceneResources.front());
    EXPECT_THROW(initialize(), Runtime::ArgumentError);
    EXPECT_FALSE(manager.IsInitialized());

    data.SceneResources.pop_back();
    initialize();
    EXPECT_TRUE(manager.IsInitialized()) << "the next try begins anew";
    const auto& reward = *manager.GetStageRewardResources().begin()->second;
    const size_t awards = reward.awards.size();
    initialize();
    EXPECT_EQ(manager.GetScenes().size(), data.SceneResources.size());
    // A repeated run must not append to the awards parsed before.
    EXPECT_EQ(reward.awards.size(), awards);
}

TEST_F(ResourceManagerTest, TheServerChangesProductsOneByOne) {
    initialize();
    const auto& products = manager.GetPaymentResources();
    ASSERT_GE(products.size(), 2u);
    const auto first = products.begin()->second, second = std::next(products.begin())->second;
    const auto change = [](const std::string& key, const std::string& price) {
        auto row = makeShared<PaymentStructure>();
        row->paymentKey = key;
        row->priceString = price;
        row->paymentParams = "COINS:7";
        row->isActive = true;
        return row;
    };
    const std::string before = first->priceString;
    int reports = 0;
    // Tasks still waiting from elsewhere are dropped and the reporting state is reset, so that
    // just the reports caused below are counted.
    Runtime::dropPosted();
    DebugUtils::reset();
    DebugUtils::sendWith([&reports](const auto&) { ++reports; });
    for (const char* wrong : {"CASH:expensive", "CREDITS", "CREDITS:x", "CREDIT:5", "CREDITS:5;ADVERTISING"}) {
        // A row is taken whole or not at all: "CREDITS:5;ADVERTISING" begins with a good price and
        // still leaves the old one in place.
        manager.InitPaymentsDiffResources({change(first->paymentKey, wrong)});
        EXPECT_EQ(first->priceString, before) << "can't be read and changes nothing: " << wrong;
        EXPECT_EQ(problems().size(), 1u);
        Runtime::Console::clearEntries();
    }
    // Reports are posted and not sent at once, so the queue has to run before they are counted.
    // Each of the five bad rows was logged, but the reports stop at the limit.
    Runtime::runPosted();
    DebugUtils::reset();
    EXPECT_EQ(reports, DebugUtils::MaxSubsequentErrReportCount) << "the developers hear of it";
    // The unknown key comes first to show that it doesn't keep the next row from being applied.
    manager.InitPaymentsDiffResources({change("no.such", "CREDITS:1"), change(second->paymentKey, "CREDITS:42")});
    EXPECT_EQ(second->GetSortedPricesByPriority().front().Value, 42);
    EXPECT_FALSE(second->IsPayment());
}

TEST_F(ResourceManagerTest, TheServerChangesChaptersAndFactors) {
    initialize();
    auto early = makeShared<SceneStructure>(), late = makeShared<SceneStructure>(),
         unknown = makeShared<SceneStructure>();
    early->chapterNumber = late->chapterNumber = 3;
    unknown->chapterNumber = 333;
    late->coinsPerMinute = 99;
    late->enemyHpSettings = std::string("health");
    late->enemyDamageSettings = std::string("damage");
    EXPECT_EQ(manager.GetCurrencyCategoryFactor(CurrencyCategory::RING), 1.5f);
    // Null rows and the unknown chapter 333 are passed over in silence. The two rows for chapter 3
    // are applied in turn, so the values of the later one remain.
    manager.UpdateDifficultyParamsFromServer({nullptr, early, late, unknown}, {nullptr}, nullptr);
    EXPECT_EQ(manager.GetChapterSceneByNumber(3)->coinsPerMinute, 99);
    EXPECT_EQ(manager.GetChapterSceneByNumber(3)->enemyHpSettings, "health");
    EXPECT_EQ(manager.GetChapterSceneByNumber(3)->enemyDamageSettings, "damage");
    EXPECT_EQ(manager.GetCurrencyCategoryFactor(CurrencyCategory::RING), 1.5f) << "no map, no change";
    // An empty map is not the same as none: it replaces the factors, and a category without one
    // counts as 1.
    manager.UpdateDifficultyParamsFromServer({}, {}, Empty{});
    EXPECT_EQ(manager.GetCurrencyCategoryFactor(CurrencyCategory::RING), 1);
    EXPECT_TRUE(problems().empty());
}

TEST_F(ResourceManagerTest, BoostedLootTakesTheOtherRows) {
    initialize();
    const auto* plain = manager.GetLootByChapterAndUserLevel(1, 1);
    Korvath::Settings::GameSettings::ChapterLootBoosted = true;
    // The flag matters while the loot is indexed again, not at the later lookup, so it can be put
    // back at once. Being global, it would otherwise reach into other tests.
    manager.ReinitForChapterLootBoosted();
    Korvath::Settings::GameSettings::ChapterLootBoosted = false;
    EXPECT_EQ(manager.GetLootByChapterAndUserLevel(1, 1)->variant, 1);
    EXPECT_EQ(plain->variant, 0);
}
