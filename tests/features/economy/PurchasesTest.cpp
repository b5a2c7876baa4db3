#include "../../network/GameSession.h"
#include "data/Items.h"
#include "data/Products.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/dao/ChapterRunDao.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/EnergyController.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/ProductReceivingService.h"
#include "features/economy/SpendMoneyController.h"
#include "features/run/Boosters.h"
#include "protocol/ChapterRuns.h"
#include "protocol/Rewards.h"
#include "protocol/Shop.h"
#include "runtime/base/Files.h"

using namespace Korvath::GUI::Bank;
using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Messages::ErrorEnum;
using Generated::Korvath::Messages::Structures::ChapterRun;
using Generated::Korvath::Model::EquipmentRef;
using Korvath::makeShared;
using Korvath::Shared;
using Korvath::Common::BonusType;
using Korvath::Network::Controllers::SpendMoneyController;
using enum WithdrawKindEnum;

namespace {

class Purchases : public GameSession {
protected:
    ProductReceivingService& service() { return *GameRegister::Get<ProductReceivingService>(); }

    // How a purchase ended; `key` is what the client made up, if anything.
    ErrorEnum buy(const std::string& product, WithdrawKindEnum kind, const std::string& key = {}) {
        std::optional<ErrorEnum> ended;
        service().ReceiveProduct(
            FindProduct(product), kind,
            [&](const auto& response, const auto&) {
                awards = response->awards;
                ended = ErrorEnum::OK;
            },
            [&](ErrorEnum error) { ended = error; }, key);
        EXPECT_TRUE(until([&] { return ended.has_value(); }));
        return ended.value_or(ErrorEnum::ERROR);
    }
    void play(int32_t coins, int32_t experience) {
        const auto run = makeShared<ChapterRun>();
        run->chapter = 1;
        run->heroId = 1;
        run->stages = {1, 2};
        run->coins = {static_cast<int16_t>(coins)};
        run->expDelta = experience;
        GameRegister::Get<Korvath::Dao::ChapterRunDao>()->Append(run);
        sync();
    }

    Korvath::List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>> awards;
};

TEST_F(Purchases, WhatIsBoughtIsThereTomorrow) {
    awaitCheckIn();
    give("CREDITS:20000; GOLD_CHEST_KEY:2; EPIC_CHEST_KEY:2; ABILITY_TOKEN:2");
    const struct {
        const char* product;
        WithdrawKindEnum kind;
        const char* key = "";
    } cases[] = {
        {"chest.free.1", ADVERTISING},
        {"chest.gold.1", GOLD_CHEST_KEY},
        {"chest.gold.1", CREDITS},
        {"chest.epic.1", ADVERTISING},
        {"chest.epic.1", EPIC_CHEST_KEY},
        {"chest.epic.10", CREDITS},
        {"chest.key.epic.10", CREDITS},
        {"coins.growing.1", ADS_PER_DAY},
        {"coins.growing.3", CREDITS},
        {"reroll.runes.5", CREDITS},
        {"energy.20", CREDITS},
        {"energy.5", ADS_PER_DAY},
        {"life.2", CREDITS},
        {"life.advertising.1", ADVERTISING},
        {"credits.advertising.10", ADVERTISING},
        {"ability.spin.1", ABILITY_TOKEN},
        {"ability.spin.1", ADS_PER_DAY},
        {"npc.ability.1", CREDITS},
        {"wheel.advertising.1", ADS_PER_DAY, "wheel.advertising.3"},
        {"wheel.advertising.1", CREDITS, "wheel.advertising.1"},
        {"battle.pass.tier.2", CREDITS},
        {"rate.app.reward.1", FREE},
    };
    for (const auto& [product, kind, key] : cases) {
        SCOPED_TRACE(Runtime::format("{0} for {1}", product, Runtime::nameOf(kind)));
        EXPECT_EQ(buy(product, kind, key), ErrorEnum::OK);
        EXPECT_FALSE(awards.empty());
        expectSameAsServer(product);
    }
    EXPECT_FALSE(IsRateAppAvailable(profile()));
    EXPECT_EQ(GetBuyByAdWheelAttempts(profile().GetAdvertisingCountPurchases()), 2);
    EXPECT_EQ(profile().GetBuyByAdEnergyAttempts(), 3);

    std::optional<bool> exchanged;
    const int32_t coins = profile().GetCoins();
    GameRegister::Get<SpendMoneyController>()->BuyCoins(95, [&](bool bought) { exchanged = bought; });
    ASSERT_TRUE(until([&] { return exchanged.has_value(); }));
    EXPECT_TRUE(*exchanged);
    EXPECT_EQ(profile().GetCoins() - coins, 100);
    expectSameAsServer("the exchange");
}

TEST_F(Purchases, ARefusalCostsNothing) {
    awaitCheckIn();
    EXPECT_EQ(buy("rate.app.reward.1", FREE), ErrorEnum::OK);
    EXPECT_EQ(buy("chest.gold.1", ADVERTISING), ErrorEnum::OK);
    for (int i = 0; i < 4; ++i) EXPECT_EQ(buy("energy.5", ADS_PER_DAY), ErrorEnum::OK);
    const auto before = belongings();
    const struct {
        const char* product;
        WithdrawKindEnum kind;
        ErrorEnum error;
        const char* key = "";
    } cases[] = {
        {"coins.growing.3", CREDITS, ErrorEnum::NOT_ENOUGH_CREDITS},
        {"chest.gold.1", GOLD_CHEST_KEY, ErrorEnum::NOT_ENOUGH_GOLD_CHEST_KEYS},
        {"chest.epic.1", EPIC_CHEST_KEY, ErrorEnum::NOT_ENOUGH_EPIC_CHEST_KEY},
        {"ability.spin.1", ABILITY_TOKEN, ErrorEnum::NOT_ENOUGH_ABILITY_TOKEN},
        {"chest.gold.1", ADVERTISING, ErrorEnum::ADVERTISING_LIMIT_REACHED},
        {"energy.5", ADS_PER_DAY, ErrorEnum::ADVERTISING_LIMIT_REACHED},
        {"rate.app.reward.1", FREE, ErrorEnum::ALREADY_PURCHASED},
        {"first.payment.reward.1", FREE, ErrorEnum::FIRST_PAYMENT_REWARD_ERROR},
        {"energy.5", FREE, ErrorEnum::INVALID_ARGUMENT},
        {"energy.5", CREDITS, ErrorEnum::INVALID_ARGUMENT},
        {"energy.5", CREDITS, ErrorEnum::INVALID_ARGUMENT, "coin_exchange.0"},
        {"energy.5", CREDITS, ErrorEnum::INVALID_ARGUMENT, "coin_exchange.-5"},
        {"energy.5", CREDITS, ErrorEnum::INVALID_ARGUMENT, "wheel.advertising.99"},
        {"energy.5", CREDITS, ErrorEnum::INVALID_ARGUMENT, "moon.1"},
        {"energy.5", ADVERTISING, ErrorEnum::PURCHASE_ERROR, "qel.credits.6"},
        {"energy.5", CREDITS, ErrorEnum::PURCHASE_ERROR, "qel.battle.pass.3"},
        {"repeat.chapter.award.ads.1", ADVERTISING, ErrorEnum::REPEAT_AWARDS_ERROR},
    };
    for (const auto& [product, kind, error, key] : cases)
        EXPECT_EQ(buy(product, kind, key), error) << product << " " << key << " for " << Runtime::nameOf(kind);
    EXPECT_EQ(belongings(), before);
    expectSameAsServer("all refusals");
    server.tell("ahead 90000");
    EXPECT_EQ(buy("chest.gold.1", ADVERTISING), ErrorEnum::OK) << "a day later";
}

TEST_F(Purchases, AClockThatWasWrongOnceDelaysNoFreeChest) {
    awaitCheckIn();
    const std::string years = "94608000";
    server.tell("ahead " + years);
    EXPECT_EQ(buy("chest.gold.1", ADVERTISING), ErrorEnum::OK);
    server.tell("ahead -" + years);
    sync();
    EXPECT_TRUE(IsAdsAttemptAvailable(profile(), FindProduct("chest.gold.1"))) << "the player is told";
    EXPECT_EQ(buy("chest.gold.1", ADVERTISING), ErrorEnum::OK);
    sync();
    EXPECT_FALSE(IsAdsAttemptAvailable(profile(), FindProduct("chest.gold.1"))) << "its usual rest";
}

TEST_F(Purchases, ChestsAtALowerPriceCountTowardsTheSureOne) {
    awaitCheckIn();
    EXPECT_EQ(profile().GetGuaranteedEpicAwardCountsLeft("chest.gold"), 12) << "the shop tells it before the first one";
    give("CREDITS:20000");
    EXPECT_EQ(buy("chest.gold.1", CREDITS), ErrorEnum::OK);
    EXPECT_EQ(buy("chest.gold.discount.2", CREDITS), ErrorEnum::OK);
    EXPECT_EQ(profile().GetGuaranteedEpicAwardCountsLeft("chest.gold"), 10);
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(buy("chest.epic.10.discount.1", CREDITS), ErrorEnum::OK);
        const auto isEpic = [](const auto& award) {
            auto& items = *GameRegister::Get<Korvath::Resources::ResourceManager>();
            return items.GetCurrencyResource(award->itemId).rarity >= Korvath::Common::ResourceRarity::EPIC;
        };
        EXPECT_GE(std::ranges::count_if(awards, isEpic), 2) << "as the shop says of ten";
    }
}

// He had opened his last one when it took longer.
TEST_F(Purchases, NobodyWaitsLongerForTheSureOneThanANewcomer) {
    namespace Files = Runtime::Files;
    awaitCheckIn();
    give("CREDITS:150");
    EXPECT_EQ(buy("chest.epic.1", CREDITS), ErrorEnum::OK);
    const auto left = [] { return std::to_string(profile().GetGuaranteedEpicAwardCountsLeft("chest.epic")); };
    const auto file = data / "server" / "1.json";
    const std::string kept = Files::readText(file), counter = R"(countsLeft\":)";
    ASSERT_NE(kept.find(counter + left()), kept.npos);
    Files::replace(file, Runtime::replaceAll(kept, counter + left(), counter + "9"));
    sync();
    EXPECT_EQ(left(), "5");
}

// Whoever lacks some pays by the crystal what the smallest pack costs him.
TEST_F(Purchases, MissingCoinsAreNoDearerThanThoseInPacks) {
    awaitCheckIn();
    give("CREDITS:1000");
    for (int16_t chapter = 1; chapter < 4; ++chapter) {
        ASSERT_EQ(buy("coins.growing.1", CREDITS), ErrorEnum::OK);
        const int32_t packed = awards.at(0)->count, price = GetPriceByKind(FindProduct("coins.growing.1"), CREDITS);
        EXPECT_EQ(service().GetCoinExchangePrice(packed - packed % price), price) << "in chapter " << chapter;
        const int32_t coins = profile().GetCoins();
        std::optional<bool> exchanged;
        GameRegister::Get<SpendMoneyController>()->BuyCoins(95, [&](bool bought) { exchanged = bought; });
        ASSERT_TRUE(until([&] { return exchanged.has_value(); }));
        EXPECT_GE(profile().GetCoins() - coins, 95);
        EXPECT_LT(profile().GetCoins() - coins, 95 + packed / price);
        expectSameAsServer("the exchange");
        const auto& chapters = *GameRegister::Get<Korvath::Resources::ResourceManager>();
        GameSession::play(chapter, chapters.GetChapterSceneByNumber(chapter)->stages);
    }
}

TEST_F(Purchases, VideosAreReportedUnlessTheyWereSpared) {
    awaitCheckIn();
    const auto reports = [] {
        const auto entries = Runtime::Console::entries();
        return std::ranges::count_if(
            entries, [](const auto& entry) { return entry.message.find("SendAdWatchedEvent") != entry.message.npos; });
    };
    EXPECT_EQ(buy("life.advertising.1", ADVERTISING), ErrorEnum::OK);
    EXPECT_EQ(buy("npc.ability.1", ADS_PER_DAY), ErrorEnum::OK);
    EXPECT_EQ(reports(), 2);
    GameRegister::Get<Korvath::Services::Boosters::BoosterService>()->SetActiveBoosters({"DISABLE_ADS"});
    EXPECT_EQ(buy("life.advertising.1", ADVERTISING), ErrorEnum::OK);
    EXPECT_EQ(reports(), 2);
}

TEST_F(Purchases, EachKeepsItsOwnPriceAndCaller) {
    awaitCheckIn();
    give("GOLD_CHEST_KEY:1; CREDITS:1000");
    const int32_t credits = profile().GetCredits();
    const int32_t keys = profile().GetBonusCount(BonusType::GOLD_CHEST_KEY);
    std::string answered;
    const auto note = [&](const auto&, const Product& product) { answered += product->paymentKey + " "; };
    const auto fail = [&](ErrorEnum error) { answered += std::to_string(static_cast<int>(error)) + " "; };
    service().ReceiveProduct(FindProduct("chest.gold.1"), GOLD_CHEST_KEY, note, fail);
    service().ReceiveProduct(FindProduct("ability.spin.1"), ABILITY_TOKEN, note, fail);
    service().ReceiveProduct(FindProduct("life.1"), CREDITS, note, fail);
    settle();
    EXPECT_EQ(answered, "chest.gold.1 51 life.1 ");
    EXPECT_EQ(keys - profile().GetBonusCount(BonusType::GOLD_CHEST_KEY), 1);
    EXPECT_EQ(credits - profile().GetCredits(), 30);
    expectSameAsServer("three at a time");
}

TEST_F(Purchases, ARunsCoinsAndALevelsAwardsCanBeHadOnceMore) {
    awaitCheckIn();
    give("CREDITS:500");
    const auto again = [&](bool video) {
        const int32_t coins = profile().GetCoins();
        bool received = false;
        const auto done = [&](const auto&, const auto& product) {
            received = true;
            if (!video) service().SubtractPrice(product, 8, CREDITS);  // what the screen had shown
        };
        if (video)
            service().RepeatLastChapterRunAwardByAdsRequest(done);
        else
            service().RepeatLastChapterRunAwardByCreditsRequest(done);
        settle();
        EXPECT_EQ(received, profile().GetCoins() > coins);
        return profile().GetCoins() - coins;
    };
    EXPECT_EQ(profile().GetRepeatChapterAwardAttempts(), 5);
    play(200, 0);
    EXPECT_EQ(again(true), 200);
    EXPECT_EQ(again(true), 0) << "once a run";
    play(900, 0);
    EXPECT_EQ(again(true), 370) << "as many as 15 credits buy";
    play(201, 0);
    EXPECT_EQ(again(false), 201);
    EXPECT_EQ(again(false), 0);
    EXPECT_EQ(profile().GetRepeatChapterAwardAttempts(), 2);
    expectSameAsServer("repeated runs");

    play(1, 200);
    ASSERT_EQ(profile().GetLevel(), 3);
    int answers = 0;
    const int32_t credits = profile().GetCredits();
    for (const std::vector<int32_t>& levels : {std::vector{2, 3}, {3}, {4}, {1}})
        service().RepeatLevelUpAwardRequest(levels, [&](const auto&) { ++answers; });
    settle();
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(profile().GetCredits() - credits, 20);
    expectSameAsServer("repeated levels");
}

TEST_F(Purchases, AnUpgradeFindsItsItemAgain) {
    awaitCheckIn();
    give("COINS:5000; WEAPON_SCROLL:50; AXE:1");
    auto& controller = *GameRegister::Get<SpendMoneyController>();
    const auto refTo = [](const auto& item, int32_t hero = 0) {
        EquipmentRef ref;
        ref.currency = item->currency;
        ref.level = item->level;
        ref.propsHash = item->GetPropsHash();
        ref.equippedByHeroId = hero;
        ref.equippedAt = hero ? Korvath::Common::EquipmentType::WEAPON : Korvath::Common::EquipmentType::NONE;
        return ref;
    };
    std::string ended;
    const auto note = [&](ErrorEnum error, bool changed) {
        ended += Runtime::format("{0}{1} ", static_cast<int>(error), changed ? "+" : "-");
    };
    controller.BuyItemUpgrade(refTo(profile().GetEquipmentItem(1, Korvath::Common::EquipmentType::WEAPON), 1), note);
    controller.BuyItemUpgrade(refTo(profile().GetBackpack().back()), note);
    settle();
    EXPECT_EQ(ended, "0+ 0+ ");
    EXPECT_EQ(profile().GetEquipmentItem(1, Korvath::Common::EquipmentType::WEAPON)->level, 2);
    EXPECT_EQ(profile().GetBackpack().back()->level, 2);
    expectSameAsServer("upgrades");

    ended.clear();
    const auto before = belongings();
    server.tell("refuse 2");  // without a word of what the player has
    controller.BuyItemUpgrade(refTo(profile().GetBackpack().back()), note);
    ASSERT_TRUE(until([&] { return !ended.empty(); }));
    EXPECT_EQ(ended, "2+ ");
    EXPECT_EQ(belongings(), before);
    controller.BuyItemUpgrade(EquipmentRef(), note);
    EXPECT_EQ(ended, "2+ 16- ");

    std::optional<int32_t> talent;
    controller.BuyTalent([&](ErrorEnum error, int32_t chosen) {
        EXPECT_EQ(error, ErrorEnum::OK);
        talent = chosen;
    });
    ASSERT_TRUE(until([&] { return talent.has_value(); }));
    EXPECT_EQ(profile().GetTalentLevelByType(static_cast<Korvath::Common::TalentType>(*talent)), 1);
    EXPECT_EQ(profile().GetTalentUpgrade(), 1);
    expectSameAsServer("a talent");
}

TEST_F(Purchases, EnergySpentWhileACheckInIsUnderWayStaysSpent) {
    server.tell("hold");
    start();
    until([] { return profile().GetEnergy() == 30; });
    server.tell("release");
    awaitCheckIn();
    EXPECT_EQ(profile().GetEnergy(), 30) << "the first run has begun";
    expectSameAsServer("the start");
}

}  // namespace
