/*
 * Loses answers at awkward moments and checks that purchases, gifts and runs still count once. The
 * server takes its orders ahead: "half" makes it carry out a request and lose the answer, "drop"
 * loses the request before anything is done, and each order is used up by one request. So a test
 * first gives what is needed and syncs, then queues the losses and acts; a sync in between would
 * use up an order. Settling lets the check-in behind a lost answer bring the real profile, which
 * is then compared with the server's.
 */
#include "HomeSession.h"
#include "data/SceneData.h"
#include "features/economy/EnergyAccount.h"
#include "features/economy/EnergyController.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/ProductReceivingService.h"
#include "features/economy/SpendMoneyController.h"
#include "features/equipment/EquipmentController.h"
#include "features/equipment/FuseEquipmentController.h"
#include "features/rewards/BattlePassController.h"
#include "features/rewards/StageRewardController.h"
#include "features/rewards/TimeRewardController.h"
#include "features/run/SavePointService.h"
#include "protocol/Rewards.h"

using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::EquipmentRef;
using Korvath::GameRegister;
using Korvath::Common::BonusType;
using Korvath::Common::CurrencyType;
using namespace Korvath::Network::Controllers;

namespace {

// Finds an untouched item, at level 1 and never rerolled, and describes it as the requests need
// it. The number counts down on matching items alone, as the other conditions are tested before
// it: for 2, two matches are skipped and the third is returned. With too few of them it throws, so
// a deed that lacks its items fails loudly.
EquipmentRef owned(CurrencyType kind, size_t number = 0) {
    for (const auto& item : GameRegister::Get<Korvath::Model::UserProfile>()->GetBackpack()) {
        if (item->currency != kind || item->level != 1 || item->rollCount != 0 || number-- > 0) continue;
        EquipmentRef ref;
        ref.currency = item->currency;
        ref.level = item->level;
        ref.propsHash = item->GetPropsHash();
        ref.equippedAt = Korvath::Common::EquipmentType::NONE;
        return ref;
    }
    throw Runtime::KeyNotFoundError("The backpack has no such item.");
}

// Starts the purchase with empty callbacks and returns before it is answered, so the caller has to
// settle or wait before looking at the profile.
void buy(const char* product, WithdrawKindEnum kind) {
    GameRegister::Get<Korvath::GUI::Bank::ProductReceivingService>()->ReceiveProduct(
        Korvath::GUI::Bank::FindProduct(product), kind, {}, {});
}

// One thing to ask the server for, with what it takes to afford it and the name of the request by
// which it is recognised at the server. The function is a plain pointer, so these lambdas can't
// capture anything and look up what they need when they are called.
struct Deed {
    const char* name;
    const char* needs;
    const char* request;
    void (*ask)();
};
const Deed DEEDS[] = {
    {"an upgrade", "AXE:1; COINS:1000; WEAPON_SCROLL:10", "UpgradeEquipRequest",
     [] { GameRegister::Get<SpendMoneyController>()->BuyItemUpgrade(owned(CurrencyType::AXE), {}); }},
    {"a fuse", "KNIFE:1; KNIFE:1; KNIFE:1", "FuseEquipRequest",
     [] {
         // Three different knives are needed, so each reference skips those before it; the same
         // number three times would name one knife three times.
         const auto kind = CurrencyType::KNIFE;
         GameRegister::Get<FuseEquipmentController>()->FuseItems({owned(kind), owned(kind, 1), owned(kind, 2)}, {});
     }},
    {"a disassembly", "AXE:1", "DisassembleEquipRequest",
     [] { GameRegister::Get<FuseEquipmentController>()->DisassembleEquip(owned(CurrencyType::AXE), {}); }},
    {"a reroll", "BULL_RING_LEGENDARY:1; EQUIP_REROLL_RUNE:5", "RerollItemPropertiesRequest",
     [] {
         // The reference doesn't hold the properties, so the item itself is looked up for the id
         // of its first one. The ring must have at least one.
         const auto ring = owned(CurrencyType::BULL_RING_LEGENDARY);
         const auto item = GameRegister::Get<Korvath::Model::UserProfile>()->GetItemByRef(ring).item;
         GameRegister::Get<EquipmentController>()->RerollItemProperty(ring, item->props[0]->id, {});
     }},
    {"a chest", "CREDITS:60", "PurchaseRequest", [] { buy("chest.gold.1", WithdrawKindEnum::CREDITS); }},
    {"a chest for a key", "EPIC_CHEST_KEY:1", "PurchaseRequest",
     [] { buy("chest.epic.1", WithdrawKindEnum::EPIC_CHEST_KEY); }},
    {"energy", "CREDITS:40", "PurchaseRequest", [] { buy("energy.20", WithdrawKindEnum::CREDITS); }},
    {"a tier", "CREDITS:500", "PurchaseRequest",
     [] { GameRegister::Get<SpendMoneyController>()->BuyBattlePassTierByCredits(1, {}, {}); }},
};

// Whether an answer comes, is lost, or finds the game gone: what was asked for is done once and paid once.
class LostAnswers : public HomeSession {
protected:
    // Everything a deed may change, as plain numbers by name, so that two moments can be compared
    // without knowing what was asked for. Scrolls of all kinds are added up, as are the levels and
    // rerolls of the items. Names such as "items" are missing while there is nothing to count.
    static std::map<std::string, int32_t> wealth() {
        std::map<std::string, int32_t> values{{"coins", profile().GetCoins()},
                                              {"credits", profile().GetCredits()},
                                              {"energy", profile().GetEnergy()},
                                              {"runes", profile().GetBonusCount(BonusType::EQUIP_REROLL_RUNE)},
                                              {"keys", profile().GetBonusCount(BonusType::EPIC_CHEST_KEY)}};
        for (const auto& [scroll, count] : profile().GetScrolls()) values["scrolls"] += count;
        for (const auto& item : profile().AllObtainedItems()) {
            ++values["items"];
            values["levels"] += item->level;
            values["rolls"] += item->rollCount;
        }
        values["season"] = the<BattlePassController>().GetUnlockedTiersCount();
        return values;
    }
    void settleAll() {
        settle();
        settle();  // behind the check-in that follows a lost answer
    }
    // Each reading empties the server's record, so the pieces are collected until the name turns
    // up. It doesn't fail when the time runs out; the comparison that follows has to notice.
    void awaitAtServer(std::string_view request) {
        std::string received;
        until([&] { return (received += server.tell("received")).find(request) != received.npos; });
    }
    // What it changed.
    std::string does(const Deed& deed, std::string_view way) {
        // The order matters: the gifts are synced before the wealth is noted, so they don't count
        // as changes, and the loss is ordered after that sync, so that it hits the deed and not
        // the check-in.
        give(deed.needs);
        sync();
        server.tell("received");
        const auto before = wealth();
        if (way != "usual") server.tell("half");
        deed.ask();
        if (way == "killed") {
            // The game may end only once the request has reached the server, or nothing would have
            // been asked for. The new start knows of the deed from the server's profile alone.
            awaitAtServer(deed.request);
            start();
            awaitCheckIn();
        }
        settleAll();
        expectSameAsServer(std::string(deed.name) + " " + std::string(way));
        std::string changes;
        // With credits down by 40 and energy up by 20 this gives "credits -40, energy 20, ". A
        // name that wasn't there before counts from 0, and the map keeps the names sorted, so
        // equal changes give equal text.
        for (const auto& [name, value] : wealth())
            if (const auto was = before.find(name); was == before.end() || value != was->second)
                changes += Runtime::format("{0} {1}, ", name, value - (was == before.end() ? 0 : was->second));
        return changes;
    }
};

TEST_F(LostAnswers, LeaveWhatWasAskedForDoneOnce) {
    for (const Deed& deed : DEEDS) {
        // The undisturbed way sets the measure, and it must change something, or the other two
        // would agree with it for nothing. Each way gets its needs anew, and since differences are
        // compared, what the earlier ones left behind doesn't matter.
        const std::string usual = does(deed, "usual");
        EXPECT_NE(usual, "") << deed.name;
        EXPECT_EQ(does(deed, "lost"), usual) << deed.name;
        EXPECT_EQ(does(deed, "killed"), usual) << deed.name;
    }
}

// Whoever loses an answer mostly loses the profile behind it as well.
TEST_F(LostAnswers, AreMadeUpForWhenTheServerIsBack) {
    give("CREDITS:100");
    const int32_t credits = profile().GetCredits(), energy = profile().GetEnergy();
    // The purchase is carried out, but its answer and the next two check-ins are lost, so the
    // credits can't be right before a third one gets through. The energy is compared with "at
    // least", as more may grow during the wait.
    for (const char* lost : {"half", "drop", "drop"}) server.tell(lost);
    buy("energy.20", WithdrawKindEnum::CREDITS);
    EXPECT_TRUE(until([&] { return profile().GetCredits() == credits - 40; }));
    EXPECT_GE(profile().GetEnergy(), energy + 20);
}

// It can't be kept for later.
TEST_F(LostAnswers, LeaveASpinThatWasPaidFor) {
    give("CREDITS:100; ABILITY_TOKEN:1");
    auto& purchases = the<SpendMoneyController>();
    const int32_t credits = profile().GetCredits();
    int spins = 0, refusals = 0;
    const auto spin = [&](const auto&, const auto&) { ++spins; };
    const auto refused = [&](auto) { ++refusals; };
    // The first spin was paid for at the server, so it is given although its answer is lost. The
    // second never got there and is refused. Together they cost the price of one, 20 credits.
    for (const char* answer : {"half", "drop"}) {
        server.tell(answer);
        purchases.BuyAbilitySpinByCredits(spin, refused);
        settleAll();
    }
    EXPECT_EQ(spins, 1);
    EXPECT_EQ(refusals, 1) << "nobody has paid";
    EXPECT_EQ(credits - profile().GetCredits(), 20);
    server.tell("half");
    purchases.BuyAbilitySpinByToken(spin, refused);
    settleAll();
    EXPECT_EQ(spins, 2);
    expectSameAsServer("the spins");
}

// With the profile behind it lost as well nobody knows whether he has paid, until the next one comes.
TEST_F(LostAnswers, LeaveAnAbilityThatIsPaidOnceByWhoTriesAgain) {
    // What the server did with the first try, what happens before the second, and how many credits
    // that alone brings or takes.
    const struct {
        const char* name;
        const char* answer;
        std::function<void()> meanwhile;
        int32_t changes;
    } cases[] = {
        {"booked", "half", [] {}, 0},
        {"not booked", "drop", [] {}, 0},
        {"booked, and richer meanwhile", "half", [this] { give("CREDITS:500"); }, 500},
        {"not booked, and poorer meanwhile", "drop", [] { buy("energy.20", WithdrawKindEnum::CREDITS); }, -40},
        {"booked, and seen by another check-in", "half", [this] { sync(); }, 0},
        {"not booked, and seen by another check-in", "drop", [this] { sync(); }, 0},
    };
    auto& purchases = the<SpendMoneyController>();
    int given = 0, refused = 0;
    const auto learn = [&] {
        // The call may end in either callback, so the sum of both is watched; one of them has to
        // come before the test goes on.
        const int ends = given + refused;
        purchases.BuyNpcAbilityByCredits([&](const auto&, const auto&) { ++given; }, [&](auto) { ++refused; });
        ASSERT_TRUE(until([&] { return given + refused > ends; }));
    };
    for (const auto& [name, answer, meanwhile, changes] : cases) {
        give("CREDITS:100");
        const int32_t credits = profile().GetCredits();
        given = refused = 0;
        // The second loss hits the check-in behind the request. Without it the game would learn
        // from the profile whether the credits are gone, and there would be no doubt to test.
        for (const char* lost : {answer, "drop"}) server.tell(lost);
        learn();
        EXPECT_EQ(given, 0) << name;
        EXPECT_EQ(refused, 1) << name;
        meanwhile();
        settleAll();
        // Whether the server booked the first try or not, after this one the ability has cost 30
        // credits in total. When 500 came in meanwhile, the balance is 470 higher; when 40 were
        // spent, it is 70 lower. Comparing balances alone would mistake either for a payment or
        // for the lack of one.
        learn();
        EXPECT_EQ(given, 1) << name;
        expectSameAsServer(name);
        EXPECT_EQ(profile().GetCredits() - credits, changes - 30) << name;
        // What was paid for is used up now, so another ability costs another 30.
        learn();
        EXPECT_EQ(given, 2) << name;
        EXPECT_EQ(profile().GetCredits() - credits, changes - 60) << name << ": the next one has its own price";
    }
}

// It waits for the next trainer; a life waits in the profile, and the next one isn't for nothing.
TEST_F(LostAnswers, KeepWhatWasPaidForWhenNobodyTriesAgain) {
    give("CREDITS:100");
    auto& purchases = the<SpendMoneyController>();
    int given = 0, refused = 0;
    const auto count = [&](const auto&, const auto&) { ++given; };
    const auto countRefusal = [&](auto) { ++refused; };
    // Pays for something and loses both the answer and the profile behind it, so the purchase ends
    // in a refusal. The count is cleared for the next use, and the sync then shows the game what
    // the server has booked.
    const auto lose = [&](auto buyIt) {
        for (const char* lost : {"half", "drop"}) server.tell(lost);
        buyIt();
        ASSERT_TRUE(until([&] { return refused > 0; }));
        refused = 0;
        sync();
    };
    const auto buyLife = [&] { purchases.BuyOneLifeByCredits(1, count, countRefusal); };
    const int32_t credits = profile().GetCredits();
    lose(buyLife);
    EXPECT_EQ(profile().GetBonusCount(BonusType::LIFE), 1);
    // The first life is already in the profile, so this is a new purchase: two lives, 60 credits.
    buyLife();
    settleAll();
    EXPECT_EQ(profile().GetBonusCount(BonusType::LIFE), 2);
    EXPECT_EQ(profile().GetCredits(), credits - 60);

    const auto learn = [&] { purchases.BuyNpcAbilityByCredits(count, countRefusal); };
    lose(learn);
    // A credit buys 20 coins, so this leaves none. The first trainer can then teach only what was
    // paid for before, and the second must refuse. Both results are checked without waiting, so
    // they have to be there when the calls return.
    purchases.BuyCoins(profile().GetCredits() * 20, {});  // all that is left
    settleAll();
    ASSERT_EQ(profile().GetCredits(), 0);
    given = 0;
    for (int trainer = 0; trainer < 2; ++trainer) learn();
    EXPECT_EQ(given, 1);
    EXPECT_EQ(refused, 1);
    expectSameAsServer("all of it");
}

TEST_F(LostAnswers, LeaveGiftsThatAreGivenOnce) {
    play(1, 0, 0, 100'000);  // a whole season
    server.tell("ahead 60000");
    bool told = false;
    // The treasure can't be taken before the game knows of it, hence the wait. The letter likewise
    // reaches the game with the sync below.
    the<TimeRewardController>().GetTimeReward([&] { told = true; });
    ASSERT_TRUE(until([&] { return told; }));
    server.tell(R"(letter {"awardsString":"COINS:500"})");
    sync();
    // The milestone is looked up once, while this list is built. Both tries thus ask for the same
    // one; a lookup at each try could find the next milestone and take that.
    const std::pair<const char*, std::function<void()>> gifts[] = {
        {"a letter", [] { the<InboxController>().CollectReward(InboxController::ALL_LETTERS); }},
        {"a milestone",
         [first = the<StageRewardController>().GetAvailableReward()] {
             the<StageRewardController>().TakeReward(*first, {}, false);
         }},
        {"a treasure", [] { the<TimeRewardController>().TakeReward(WithdrawKindEnum::NONE, {}); }},
        {"a season's award", [] { the<BattlePassController>().SendBattlePassRewardRequest(0, 0, {}, {}); }},
    };
    for (const auto& [name, take] : gifts) {
        const auto before = wealth();
        server.tell("half");
        take();
        settleAll();
        const auto taken = wealth();
        EXPECT_NE(taken, before) << name;
        // The first try was booked although its answer was lost. This one gets its answer, and
        // must change nothing any more.
        take();
        settleAll();
        EXPECT_EQ(wealth(), taken) << name;
        expectSameAsServer(name);
    }
}

TEST_F(LostAnswers, CountEnergyOnce) {
    give("CREDITS:100");
    sync();
    const int32_t energy = profile().GetEnergy();
    const auto spendAndLoseTheCheckIn = [&] {
        the<EnergyController>().SpendEnergy(5);
        server.tell("half");
        the<CheckInController>().BackgroundSyncProgress();
        settle();
    };
    // One settle ends the purchase but leaves the check-in behind it under way, and the energy is
    // spent just then. The profile that arrives doesn't know of those 5 yet, so they must be taken
    // off it: 15 more than at first, neither 20 nor 10.
    server.tell("half");
    buy("energy.20", WithdrawKindEnum::CREDITS);
    settle();
    the<EnergyController>().SpendEnergy(5);  // while the check-in behind it is under way
    settle();
    EXPECT_EQ(profile().GetEnergy(), energy + 20 - 5);
    // Each lost check-in has told the server of 5 energy without the game hearing of it. If the
    // next one told them again, they would be taken twice. After the free purchase the sum is 20 -
    // 15 + 5 = 10 more than at the beginning.
    for (int i = 0; i < 2; ++i) spendAndLoseTheCheckIn();
    buy("energy.5", WithdrawKindEnum::ADS_PER_DAY);
    settle();
    expectSameAsServer("two lost check-ins");
    EXPECT_EQ(profile().GetEnergy(), energy + 20 - 15 + 5);

    // The energy for a run is paid, but the game is restarted without a run to go on with, so the
    // 5 have to come back.
    the<Korvath::EnergyAccount>().SpendOnRun(5);
    sync();
    start();
    awaitCheckIn();
    EXPECT_EQ(profile().GetEnergy(), energy + 20 - 15 + 5) << "the run never began";
    expectSameAsServer("the start");
}

// The player learns of it after the run that he began meanwhile.
TEST_F(LostAnswers, OfEnergyOutlastARunAndTwoStarts) {
    receive("CREDITS:100; FAST_BATTLE_TOKEN:1");
    play(1, 10);  // through the first chapter, so that it can be swept
    const struct {
        const char* name;
        std::function<void()> ask;
        int32_t brings;
    } CHANGES[] = {
        {"bought energy", [] { buy("energy.20", WithdrawKindEnum::CREDITS); }, 20},
        {"a quick fight",
         [] {
             // The request is sent directly, without the window and its own booking, so the energy
             // can change through the profile alone.
             const auto request = Quorvane::makeShared<Generated::Korvath::Messages::Client::FastBattleRequest>();
             request->chapterNumber = request->amount = 1;
             request->withdrawKind = WithdrawKindEnum::FAST_BATTLE_TOKEN;
             Ask<Generated::Korvath::Messages::Server::FastBattleResponse>(request, [](const auto&) {}, {});
         },
         -5},
    };
    for (const auto& change : CHANGES) {
        const int32_t energy = profile().GetEnergy();
        server.tell("received");
        // One for the request and one for the check-in behind it. The server has booked the
        // change, and the game still shows the old energy.
        for (int lost = 0; lost < 2; ++lost) server.tell("half");
        change.ask();
        awaitAtServer("CheckInRequest");
        settle();
        EXPECT_EQ(profile().GetEnergy(), energy) << change.name;
        tap("Menu/Tabs/Map/Content/Play");
        // Once the save point is filled, the run outlives the restarts below.
        ASSERT_TRUE(until([] { return !the<Korvath::Services::SavePointService>().IsEmpty(); }));
        for (int starts = 0; starts < 2; ++starts) {
            start();
            awaitCheckIn();
        }
        // Declined after the second start, the run still costs its 5. The bought energy thus ends
        // at 15 more than before, the quick fight at 10 less.
        tap("Dialogs/MessageBox/Panel/Buttons/Cancel");
        settle();
        EXPECT_EQ(profile().GetEnergy(), energy - 5 + change.brings) << change.name;
        expectSameAsServer(change.name);
    }
}

// Before the next run, and without a storm.
TEST_F(LostAnswers, OfARunAreAskedForAgainInTheMenu) {
    // A finished run, put straight into the store of those that the server hasn't confirmed. Its
    // 500 coins show whether it is counted.
    const auto run = Quorvane::makeShared<Generated::Korvath::Messages::Structures::ChapterRun>();
    run->heroId = run->chapter = 1;
    run->coins = {500};
    auto& runs = the<Korvath::Dao::ChapterRunDao>();
    runs.Append(run);
    // Counts the check-ins that are sent within this time. Splitting gives one piece more than
    // there are names, so 1 is taken off; what came before is emptied out first.
    const auto askedWithin = [&](float seconds) {
        server.tell("received");
        probe->run(seconds, 0.05f);
        settle();
        return Runtime::split(server.tell("received"), "CheckInRequest").size() - 1;
    };
    const int32_t coins = profile().GetCoins();
    // The server books the run here, but its answer is lost, so the run stays in the store and has
    // to be sent again.
    server.tell("half");
    the<CheckInController>().BackgroundSyncProgress();
    settle();
    const auto atMenu = profile().GetSceneData();
    // Makes the game believe that it is in a run, where it must not ask. The scene of the menu is
    // put back afterwards.
    profile().SetSceneData(std::make_shared<Korvath::Model::SceneData>(int16_t{2}));
    EXPECT_EQ(askedWithin(12), 0u) << "another run isn't disturbed";
    profile().SetSceneData(atMenu);
    // More refusals than a patient game can use up: within 58 seconds it may ask once. The rest
    // are then forgotten, so that the next try succeeds, empties the store and shows the 500 coins
    // once, though the server has been told of the run twice.
    for (int i = 0; i < 9; ++i) server.tell("refuse 16");
    EXPECT_EQ(askedWithin(58), 1u);
    server.tell("forget");
    EXPECT_EQ(runs.RowCount(), 1);
    EXPECT_EQ(askedWithin(70), 1u);
    EXPECT_EQ(runs.RowCount(), 0);
    EXPECT_EQ(profile().GetCoins(), coins + 500);

    // The same run once more. Nothing is sent in the first 9 seconds and one check-in by the
    // eleventh, and the server must recognise the run and add no coins.
    runs.Append(run);
    EXPECT_EQ(askedWithin(9), 0u) << "its own check-in may be on the way";
    EXPECT_EQ(askedWithin(2), 1u);
    EXPECT_EQ(profile().GetCoins(), coins + 500) << "it counts once";
}

}  // namespace
