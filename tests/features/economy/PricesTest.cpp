#include "../../data/GameData.h"
#include "data/Price.h"
#include "data/Products.h"
#include "data/ServerTimeSynchronization.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/ProductReceivingService.h"
#include "protocol/Awards.h"
#include "runtime/base/Console.h"
#include "runtime/base/Time.h"
#include "services/GameSettings.h"

using namespace Korvath::GUI::Bank;
using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Messages::Structures::GenericAwardStructure;
using Korvath::GameRegister;
using Korvath::makeShared;
using Korvath::Common::BonusType;
using Korvath::Resources::Payments::PaymentResource;
using Korvath::Settings::GameSettings;
using enum WithdrawKindEnum;

namespace {

constexpr int32_t SERVER_TIME = 1'700'000'000;

class Economy : public GameData {
protected:
    Economy() {
        initialize();
        GameSettings::reset();
        GameRegister::Get<Korvath::Dao::UserProfileDao>()->Wipe(false);
        GameRegister::Get<Korvath::Model::ServerTimeSynchronization>()->Init(SERVER_TIME);
    }
    static Product product(const std::string& key, const std::string& price) {
        const auto made = makeShared<PaymentResource>();
        made->namePayment = key.substr(0, key.rfind('.'));
        made->codePayment = key.substr(key.rfind('.') + 1);
        made->paymentKey = key;
        made->priceString = price;
        return made;
    }
    static std::string keyOf(const Product& found) { return found ? std::string(found->paymentKey) : ""; }
    static Korvath::Shared<GenericAwardStructure> award(AwardKindEnum kind, int32_t count) {
        const auto made = makeShared<GenericAwardStructure>();
        made->awardKind = kind;
        made->count = count;
        return made;
    }

    UserProfile& profile = *GameRegister::Get<UserProfile>();
    ProductReceivingService& service = *GameRegister::Get<ProductReceivingService>();
};

TEST_F(Economy, AChestLeadsToTheNextDiscount) {
    manager.Register(product("chest.gold.discount.3", "CREDITS:42"));
    const std::pair<const char*, const char*> cases[] = {
        {"chest.gold.1", "chest.gold.discount.1"},
        {"chest.gold.discount.2", "chest.gold.discount.3"},
        {"chest.gold.discount.3", "chest.gold.discount.3"},
        {"chest.epic.10", "chest.epic.10.discount.1"},
        {"chest.epic.10.discount.1", "chest.epic.10.discount.1"},
        {"chest.free.1", "chest.free.discount.1"},
        {"chest.epic.1", "chest.epic.discount.1"},
        {"energy.20", ""},
    };
    Runtime::Console::clearEntries();
    for (const auto& [key, next] : cases) EXPECT_EQ(keyOf(GetNextDiscountChestResource(FindProduct(key))), next) << key;
    EXPECT_TRUE(Runtime::Console::entries().empty()) << "the end of a chain is no error";
    EXPECT_FALSE(GetNextDiscountChestResource(nullptr));
    EXPECT_EQ(GetDefaultChestPriceInCredits(FindProduct("chest.epic.10.discount.1")),
              GetPriceByKind(FindProduct("chest.epic.10"), CREDITS));
    EXPECT_TRUE(IsDefaultEpicChestBunchResource(FindProduct("chest.epic.10")));
    GameSettings::IsEpicChestBunchEqualTenEpicChests = true;
    EXPECT_TRUE(IsDefaultEpicChestBunchResource(FindProduct("chest.key.epic.10")));
    GameSettings::IsEpicChestBunchEqualTenEpicChests = false;
}

TEST_F(Economy, TheShopShowsTheBestPrice) {
    const auto chest = product("chest.test.1", "CREDITS:50; GOLD_CHEST_KEY:1; ADVERTISING:3");
    const struct {
        int32_t dueIn;  // seconds until the next video
        int32_t keys;
        PriceByPriority price;
        double timeLeft;
    } cases[] = {
        {-1, 1, PriceByPriority::Advertising, -1},
        {0, 0, {CREDITS, 50}, 0},  // not yet
        {90, 0, {CREDITS, 50}, 90},
        {90, 2, {GOLD_CHEST_KEY, 1}, 90},
    };
    for (const auto& [dueIn, keys, price, timeLeft] : cases) {
        profile.SetAdvertisingPurchases({{"chest.test", SERVER_TIME + dueIn}});
        profile.GetBonuses()[BonusType::GOLD_CHEST_KEY] = keys;
        EXPECT_EQ(*GetPriceByPriority(profile, chest), price) << dueIn;
        EXPECT_EQ(GetAdsAvailableTimeLeft(profile, chest), timeLeft);
        EXPECT_EQ(GetTotalFreeChestAttempts(profile, chest), keys + (dueIn < 0 ? 1 : 0));
    }
    profile.SetAdvertisingPurchases({});
    EXPECT_EQ(*GetPriceByPriority(profile, chest), PriceByPriority::Advertising) << "never had for a video";
    EXPECT_EQ(GetAdsAvailableTimeLeft(profile, product("a.1", "CREDITS:1")), -1);
    EXPECT_FALSE(IsAdsAttemptAvailable(profile, product("a.1", "CREDITS:1")));
    EXPECT_EQ(*GetPriceByPriority(profile, product("a.1", "CREDITS:1;ADS_PER_DAY:0")), PriceByPriority::AdsPerDay);
    EXPECT_FALSE(GetPriceByPriority(profile, product("a.1", "EPIC_CHEST_KEY:1")).has_value());
}

TEST_F(Economy, TriesAreCountedByTheDay) {
    const auto pack = product("energy.5", "ADS_PER_DAY:5");
    const std::string today = getCurrentDateStamp();
    const std::pair<std::string, int32_t> cases[] = {{today + ",4", 1}, {today + ",5", 0},    {"2001-01-01,3", 5},
                                                     {today, 5},        {today + ",many", 5}, {"", 5}};
    for (const auto& [note, left] : cases) EXPECT_EQ(GetBuyByAdAttempts(pack, {{"energy", note}}), left) << note;
    EXPECT_EQ(GetBuyByAdAttempts(pack, nullptr), 5);

    profile.SetAdvertisingCountPurchases({{"energy", today + ",4"}});
    service.SubtractPrice(pack, ADS_PER_DAY);
    EXPECT_EQ(profile.GetAdvertisingCountPurchases().at("energy"), today + ",5");
    EXPECT_EQ(profile.GetBuyByAdEnergyAttempts(), 0);
    UpdateAdsPerDayCountRestrictions({{"energy", 9}, {"life", 9}});
    EXPECT_EQ(GetPriceByKind(FindProduct("energy.5"), ADS_PER_DAY), 9);
    EXPECT_EQ(FindProduct("energy.20")->priceString, "CREDITS:40") << "only where tries are a price";
}

TEST_F(Economy, TellsWhatIsMissing) {
    const auto price = Korvath::Model::Price::Price().ParseText("COINS:100&ENERGY:5");
    const std::tuple<int32_t, int32_t, WithdrawKindEnum> cases[] = {{80, 5, COINS}, {100, 3, ENERGY}, {100, 5, NONE}};
    for (const auto& [coins, energy, missing] : cases) {
        profile.SetCoins(coins);
        profile.SetEnergy(energy);
        EXPECT_EQ(GetMissingMoneyTypeInProfile(profile, price), missing);
    }
}

TEST_F(Economy, AfterAPurchaseSomeKindsWaitForTheServer) {
    profile.SetCoins(500);
    profile.SetCredits(500);
    profile.GetBonuses() = {{BonusType::GOLD_CHEST_KEY, 3}, {BonusType::EQUIP_REROLL_RUNE, 3}};
    const auto all = product("all.1", "COINS:5; CREDITS:5; GOLD_CHEST_KEY:2; EQUIP_REROLL_RUNE:2");
    for (const auto kind : {COINS, CREDITS, GOLD_CHEST_KEY, EQUIP_REROLL_RUNE}) service.SubtractPrice(all, kind);
    EXPECT_EQ(profile.GetCoins(), 500);
    EXPECT_EQ(profile.GetCredits(), 495);
    EXPECT_EQ(profile.GetBonusCount(BonusType::GOLD_CHEST_KEY), 1);
    EXPECT_EQ(profile.GetBonusCount(BonusType::EQUIP_REROLL_RUNE), 3);
    service.SubtractPrice(Korvath::Model::Price::Price().ParseText("COINS:5&EQUIP_REROLL_RUNE:2&LIFE:1"));
    EXPECT_EQ(profile.GetCoins(), 495);
    EXPECT_EQ(profile.GetBonusCount(BonusType::EQUIP_REROLL_RUNE), 1);
}

TEST_F(Economy, ExperienceOfManyAwardsCountsOnce) {
    const auto first = award(AwardKindEnum::EXPERIENCE, 30), second = award(AwardKindEnum::EXPERIENCE, 20);
    service.InitProfile({first, nullptr, award(AwardKindEnum::CREDITS, 7), second, award(AwardKindEnum::ABILITY, 1)},
                        nullptr, nullptr, false, false);
    EXPECT_EQ(profile.GetExperience(), 50);
    EXPECT_EQ(profile.GetCredits(), 107);
    EXPECT_EQ(first->count, 50);
    EXPECT_EQ(second->count, 20);
}

TEST_F(Economy, CoinsAreSoldInWholeCredits) {
    FindProduct("coin_exchange.1")->paymentParams = "COINS:10";
    const std::pair<int32_t, int32_t> cases[] = {{95, 10}, {100, 10}, {101, 11}, {1, 1}};
    for (const auto& [coins, credits] : cases) EXPECT_EQ(service.GetCoinExchangePrice(coins), credits);
    for (const char* rate : {"COINS:0", "COINS", ""}) {
        FindProduct("coin_exchange.1")->paymentParams = rate;
        int failures = 0;
        service.CoinExchange(95, {}, [&](auto error) {
            ++failures;
            EXPECT_EQ(error, ProductReceivingService::ErrorEnum::PURCHASE_ERROR);
        });
        EXPECT_EQ(failures, 1) << rate;
    }
}

TEST_F(Economy, WhatCantBePaidHereIsNeverSent) {
    for (const Product& bad : {FindProduct("qel.credits.1"), product("a.1", "CREDITS"), product("a.1", "CREDITS:x"),
                               product("a.1", "SHELLS:3"), Product()}) {
        int failures = 0;
        service.ReceiveProduct(bad, CREDITS, {}, [&](auto error) {
            ++failures;
            EXPECT_EQ(error, ProductReceivingService::ErrorEnum::PURCHASE_ERROR);
        });
        EXPECT_EQ(failures, 1);
    }
}

}  // namespace
