/*
 * Checks against the test server that chests, quick battles, the treasure and the merchants hand
 * out gear that suits the chosen hero. The requests for chests, battles and goods name the hero
 * themselves, and wearers reduces the awards to the heroes who can use them. Gear for everybody
 * counts as 0 and suits both. The heroes are 1 and 2, so 3 - hero is always the other one.
 */
#include <set>

#include "../gui/HomeSession.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/ProductReceivingService.h"
#include "features/rewards/TimeRewardController.h"
#include "protocol/Rewards.h"
#include "protocol/Shop.h"

using namespace Korvath::Network::Controllers;
using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::MerchantType;
using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Messages::Structures::GenericAwardStructure;

namespace {

// To choose a hero sends nothing. What the player gets from there on suits that one all the same.
struct ChosenHero : HomeSession {
    using Awards = Korvath::List<Korvath::Shared<GenericAwardStructure>>;

    // Whose gear that is; 0 for what everybody can wear.
    static std::set<int32_t> wearers(const Awards& awards) {
        std::set<int32_t> found;
        for (const auto& award : awards)
            if (award->awardKind == AwardKindEnum::EQUIPMENT)
                found.insert(the<Korvath::Resources::ResourceManager>().GetCurrencyResource(award->itemId).heroId);
        return found;
    }
    // The response comes through a callback, so this plays on until it is there. EXPECT is used
    // because a failing ASSERT returns without a value, which only a void function can do.
    template <class Response>
    Korvath::Shared<Response> ask(const Korvath::Shared<AbstractRequest>& request) {
        Korvath::Shared<Response> answer;
        Ask<Response>(request, [&](const auto& response) { answer = response; }, {});
        EXPECT_TRUE(until([&] { return answer != nullptr; }));
        return answer;
    }
    // So that others come in their place.
    void meetMerchants() {
        // A run that met both merchants is sent to the server, which renews their goods. The
        // timepoint counts up so that no two runs carry the same one.
        const auto run = Quorvane::makeShared<Generated::Korvath::Messages::Structures::ChapterRun>();
        run->metMerchants = {MerchantType::EQUIPMENT, MerchantType::SCROLL};
        run->timepoint = ++met;
        the<Korvath::Dao::ChapterRunDao>().Append(run);
        sync();
    }
    Awards openChests(int16_t hero) {
        const auto request = Quorvane::makeShared<Generated::Korvath::Messages::Client::PurchaseRequest>();
        request->purchaseKey = "chest.epic.10";
        request->withdrawKind = WithdrawKindEnum::CREDITS;
        request->currentHeroId = hero;
        return ask<Generated::Korvath::Messages::Server::PurchaseResponse>(request)->awards;
    }
    Awards fightFast(int32_t hero) {
        const auto request = Quorvane::makeShared<Generated::Korvath::Messages::Client::FastBattleRequest>();
        request->chapterNumber = 1;
        request->amount = 10;
        request->heroId = hero;
        request->withdrawKind = WithdrawKindEnum::FAST_BATTLE_TOKEN;
        Awards all = Quorvane::Empty{};
        const auto response = ask<Generated::Korvath::Messages::Server::FastBattleResponse>(request);
        for (const auto& battle : response->loots) all.insert(all.end(), battle->loot.begin(), battle->loot.end());
        return all;
    }

    int32_t met = 0;
};

TEST_F(ChosenHero, GetsHisOwnGearFromChestsAndQuickFights) {
    play(1, 10);
    // Four cases with three rounds of 10 battles each make 120 battles, as many as there are
    // tokens.
    give("CREDITS:40000; FAST_BATTLE_TOKEN:120; ENERGY:900");
    const std::set<int32_t> his{0, 1}, hers{0, 2};
    // The order matters: 99 and 0 come after hero 2 and still get hers, so a request without a
    // known hero is expected to stay with the last known one.
    const struct {
        const char* name;
        int16_t asked;
        std::set<int32_t> wearers;
    } CASES[] = {
        {"the second hero", 2, hers},
        {"an unknown hero", 99, hers},
        {"nobody", 0, hers},
        {"the first hero again", 1, his},
    };
    for (const auto& [name, asked, expected] : CASES) {
        Awards chests = openChests(asked), fights = fightFast(asked);
        for (int i = 0; i < 2; ++i) {  // some twenty or thirty items of each
            std::ranges::copy(openChests(asked), std::back_inserter(chests));
            std::ranges::copy(fightFast(asked), std::back_inserter(fights));
        }
        // The sets have to be equal, so the hero's own gear and gear for everybody must both turn
        // up. A single round might hold too few items for that.
        EXPECT_EQ(wearers(chests), expected) << name;
        EXPECT_EQ(wearers(fights), expected) << name;
    }
}

// Most of it was drawn for another hero, when the game started.
TEST_F(ChosenHero, GetsHisOwnGearFromTheTreasure) {
    // The heroes alternate, and each switch comes after the reward was fetched, so its gear has to
    // be right again when the window opens. Only the other hero's gear is ruled out; a treasure
    // with nothing special for this hero passes too.
    for (int32_t hero : {2, 1, 2, 1, 2, 1, 2, 1}) {
        server.tell("ahead 43200");
        auto& treasure = the<TimeRewardController>();
        bool told = false;
        treasure.GetTimeReward([&] { told = true; });
        ASSERT_TRUE(until([&] { return told; }));

        profile().SetCurrentHero(hero);
        tap("Menu/Tabs/Map/Content/Sides/Left/Treasure");
        ASSERT_TRUE(until([&] { return shown("Menu/IdleReward"); }));
        probe->run(0.5f);
        EXPECT_FALSE(wearers(treasure.GetState()->awards).contains(3 - hero));
        tap("Menu/IdleReward/Panel/Take");
        closeRewards();
    }
    expectSameAsServer("the treasures");
}

TEST_F(ChosenHero, HasAShelfOfHisOwnAtEachMerchant) {
    std::set<int32_t> shelves;
    // Looks through the goods eight times, with new ones after each round, because a single draw
    // could be right by chance.
    for (int renewed = 0; renewed < 8; ++renewed) {
        for (const auto& merchant : profile().GetMerchants())
            for (const auto& shelf : merchant->slotsByChapter) {
                shelves.insert(shelf->heroId);
                std::set<int16_t> goods;
                for (const auto& good : shelf->slots) {
                    EXPECT_FALSE(wearers(good->awards).contains(3 - shelf->heroId)) << "hero " << shelf->heroId;
                    EXPECT_TRUE(goods.insert(good->awards[0]->itemId).second) << "it lies there twice";
                }
            }
        meetMerchants();
    }
    EXPECT_EQ(shelves, (std::set<int32_t>{1, 2}));

    give("COINS:100000; CREDITS:10000");
    for (int16_t hero : {2, 1}) {
        const auto request = Quorvane::makeShared<Generated::Korvath::Messages::Client::MerchantPurchaseRequest>();
        request->merchantType = MerchantType::EQUIPMENT;
        request->heroId = hero;
        request->slotNum = 1;
        // Slots count from 1 in the request and from 0 in the profile, and the shelf of hero 1 has
        // the index 0. The first merchant in the profile is taken to be the one for equipment.
        const auto& shelf = profile().GetMerchants().front()->slotsByChapter[static_cast<size_t>(hero) - 1];
        const auto sold = ask<Generated::Korvath::Messages::Server::MerchantPurchaseResponse>(request)->awards;
        ASSERT_EQ(sold.size(), 1u);
        EXPECT_EQ(sold[0]->itemId, shelf->slots[0]->awards[0]->itemId) << "what hero " << hero << " was shown";
    }
}

}  // namespace
