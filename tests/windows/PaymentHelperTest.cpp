/*
 * Checks how payment texts are read and how prices are written. Rewards are parsed from
 * semicolon-separated entries, coin amounts grow with the chapter and convert to credits and back,
 * and the number format is learned from a price the store has already localized. That format is
 * static state, so the order of calls matters.
 */
#include "windows/PaymentHelper.h"

#include <gtest/gtest.h>

#include "../data/GameData.h"
#include "runtime/base/Enum.h"

namespace {

using Korvath::Common::ResourceRarity;
using Korvath::GUI::Utils::PaymentHelper;

class PaymentTexts : public GameData {};

// Flattens the rewards into key, value, rarity and hero, so that a case can be compared as one
// string.
std::string read(std::string_view text, int32_t chapter = 1) {
    std::string all;
    for (const auto& reward : PaymentHelper::ExtractPaymentParams(text, chapter))
        all += reward.Key + " " + reward.Value + " " + std::string(Runtime::nameOf(reward.MinRarityChance)) + " " +
               std::to_string(reward.HeroId) + ";";
    return all;
}

TEST_F(PaymentTexts, SayWhatIsGiven) {
    struct Case {
        const char* text;
        const char* rewards;
    };
    // A single category narrows the key, as WEAPON does to RANDOM_WEAPON, while two leave it
    // general. A bare number counts for scrolls but not for equipment, and of a repeated setting
    // the last one holds.
    for (const Case& c : {
             Case{"COINS:500;RANDOM_EQUIP:{count:2, categories:[WEAPON], chances:[RARE:70,EPIC:30]}",
                  "COINS 500 COMMON 0;RANDOM_WEAPON 2 RARE 0;"},
             Case{"RANDOM_EQUIP:3", "RANDOM_EQUIP 1 COMMON 0;"},
             Case{"RANDOM_SCROLL:3", "RANDOM_SCROLL 3 COMMON 0;"},
             Case{"RANDOM_EQUIP:{chances:[EPIC], hero:2}", "RANDOM_EQUIP 1 EPIC 2;"},
             Case{"RANDOM_EQUIP:{categories:[RING,PET], chances:[GREAT]}", "RANDOM_EQUIP 1 GREAT 0;"},
             Case{"RANDOM_EQUIP:{categories:[WEAPON]}", "RANDOM_WEAPON 1 COMMON 0;"},
             Case{"RANDOM_EQUIP:{xcount:4}", "RANDOM_EQUIP 4 COMMON 0;"},
             Case{"RANDOM_EQUIP:{count:4,count:5}", "RANDOM_EQUIP 5 COMMON 0;"},
             Case{" LIFE : 2 ;\n;CREDITS:5;", "LIFE 2 COMMON 0;CREDITS 5 COMMON 0;"},
             Case{"FOO:1", "FOO 1 COMMON 0;"},
             Case{"", ""},
         })
        EXPECT_EQ(read(c.text), c.rewards) << c.text;
    EXPECT_ANY_THROW(read("COINS"));
    // The count doesn't fit into 32 bits and must throw instead of wrapping around.
    EXPECT_ANY_THROW(read("RANDOM_EQUIP:{count:99999999999}"));
    EXPECT_EQ(PaymentHelper::ExtractChestRarities("COINS:1;RANDOM_EQUIP:{chances:[RARE:70,EPIC:30,RARE:1]}"),
              (std::vector{ResourceRarity::RARE, ResourceRarity::EPIC}));
}

TEST_F(PaymentTexts, CoinsGrowWithTheChapter) {
    const std::string text = "COINS_BY_CHAPTER:{start:1000, growPc:[10,15,20]}";
    // Each amount grows from the rounded one before it and is rounded up to tens: 1100 plus 15
    // percent is 1265 and becomes 1270, which plus 20 percent is 1524 and becomes 1530. The last
    // percentage serves all later chapters.
    const char* coins[] = {"1000", "1100", "1270", "1530", "1840", "2210"};
    for (int32_t chapter = 1; chapter <= 6; ++chapter)
        EXPECT_EQ(PaymentHelper::ExtractPaymentParams(text, chapter)[0].Value, coins[chapter - 1]);
    // Chapter 3 is worth 1270 coins for 100 credits, so 15 credits give 190.5, cut to 190, and 500
    // coins give 39.37, cut to 39.
    EXPECT_EQ(PaymentHelper::CreditsToCoins(text, 3, 15, 100), 190);
    EXPECT_EQ(PaymentHelper::CoinsToCredits(text, 3, 500, 100), 39);
    EXPECT_EQ(PaymentHelper::CoinsToCredits(text, 3, 500, 0), 0);
    EXPECT_EQ(PaymentHelper::CreditsToCoins("FOO:1;" + text, 3, 15, 100), 0);
}

TEST_F(PaymentTexts, PricesAreWrittenAsTheStoreDoes) {
    const auto price = [](const char* text) { return *Runtime::Decimal::parse(text); };
    const auto triple = [&](const char* one, const char* localized) {
        PaymentHelper::InitCurrentCulture(price(one), localized);
        return PaymentHelper::GetPriceFormattedByCurrentCulture(price("1234.5"));
    };
    EXPECT_EQ(triple("4.99", "4.99 somethings"), "1234.50") << "nothing is known yet";
    EXPECT_EQ(triple("4.99", "$4.99"), "$1,234.50");
    EXPECT_EQ(triple("4.99", ""), "$1,234.50");
    EXPECT_EQ(triple("4.99", "4,99\u00A0€"), "1.234,50 €");
    // The yen has no decimals, so 1234.5 is rounded to 1,235.
    EXPECT_EQ(triple("600", "¥600"), "¥1,235");
    // The culture outlives this test and would change the prices of later ones.
    PaymentHelper::CurrentCulture = nullptr;
}

}  // namespace
