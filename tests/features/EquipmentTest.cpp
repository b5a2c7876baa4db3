/*
 * Plays fusing, disassembling, upgrading, rerolling and learning talents through the controllers
 * and a test server. A test is given items, names them by EquipmentRef, waits for the callback and
 * looks at the profile; expectSameAsServer then demands that both sides agree. A reference
 * describes kind, level and properties, so it no longer fits once the item has changed. With
 * server.tell a test decides how coming requests fare: "drop" loses them, "half" lets the server
 * act but loses its answer, and "refuse" turns them down.
 */
#include "../network/GameSession.h"
#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/economy/SpendMoneyController.h"
#include "features/equipment/EquipmentController.h"
#include "features/equipment/FuseEquipmentController.h"
#include "protocol/Equipment.h"
#include "protocol/Handshake.h"

using Generated::Korvath::Messages::ErrorEnum;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::EquipmentRef;
using Korvath::makeShared;
using Korvath::Shared;
using Korvath::Common::BonusType;
using Korvath::Common::CurrencyType;
using Korvath::Common::EquipmentType;
using Korvath::Network::Controllers::EquipmentController;
using Korvath::Network::Controllers::FuseEquipmentController;
using Korvath::Network::Controllers::SpendMoneyController;
using Korvath::Resources::ResourceManager;

namespace {

constexpr int32_t HERO = 1;

class Equipment : public GameSession {
protected:
    static ResourceManager& resources() { return *GameRegister::Get<ResourceManager>(); }
    static FuseEquipmentController& fuses() { return *GameRegister::Get<FuseEquipmentController>(); }

    // Describes an item in the backpack, hence no slot. The hash tells items of the same kind and
    // level apart by their properties.
    static EquipmentRef refTo(const Shared<EquipmentItem>& item) {
        EquipmentRef ref;
        ref.currency = item->currency;
        ref.level = item->level;
        ref.propsHash = item->GetPropsHash();
        ref.equippedAt = EquipmentType::NONE;
        return ref;
    }
    // Returns the first match and throws if there is none, so a missing item ends the test here
    // instead of going on as null.
    static Shared<EquipmentItem> owned(CurrencyType kind, int32_t level = 1) {
        for (const auto& item : profile().GetBackpack())
            if (item->currency == kind && item->level == level) return item;
        throw Runtime::KeyNotFoundError("The backpack has no " + std::string(Runtime::nameOf(kind)));
    }
    static int32_t countOf(CurrencyType kind) {
        return static_cast<int32_t>(
            std::ranges::count(profile().GetBackpack(), kind, [](const auto& item) { return item->currency; }));
    }
    // Moves an item from the backpack into the slot of its kind and returns a reference that names
    // hero and slot. Without the erase the player would have it twice. An item from elsewhere is
    // simply put on. What the slot held before is not put back by this method.
    EquipmentRef wear(const Shared<EquipmentItem>& item, int32_t hero = HERO) {
        const EquipmentType slot = resources().GetCurrencyResource(item->currency).inventoryType;
        std::erase(profile().GetBackpack(), item);
        profile().SetEquipment(hero, slot, item);
        EquipmentRef ref = refTo(item);
        ref.equippedByHeroId = hero;
        ref.equippedAt = slot;
        return ref;
    }

    // Plays on until the controller has answered, be it with success or an error. The first item
    // is the main one, whose level the result keeps.
    FuseEquipmentController::FusingResult fuse(const std::vector<EquipmentRef>& items) {
        std::optional<FuseEquipmentController::FusingResult> result;
        fuses().FuseItems(items, [&](const auto& ended) { result = ended; });
        EXPECT_TRUE(until([&] { return result.has_value(); }));
        return *result;
    }
    ErrorEnum upgrade(const Shared<EquipmentItem>& item) {
        std::optional<ErrorEnum> result;
        GameRegister::Get<SpendMoneyController>()->BuyItemUpgrade(refTo(item),
                                                                  [&](ErrorEnum error, bool) { result = error; });
        EXPECT_TRUE(until([&] { return result.has_value(); }));
        return *result;
    }
};

TEST_F(Equipment, ThreeEqualItemsBecomeABetterOne) {
    awaitCheckIn();
    give("KNIFE_GREAT:6; KNIFE_GREAT:4; KNIFE_GREAT:1");
    EXPECT_TRUE(fuses().HasItemsToFuse());
    const int32_t coins = profile().GetCoins();
    const auto main = wear(owned(CurrencyType::KNIFE_GREAT, 6));
    const auto result =
        fuse({main, refTo(owned(CurrencyType::KNIFE_GREAT, 1)), refTo(owned(CurrencyType::KNIFE_GREAT, 4))});

    ASSERT_TRUE(result.IsOk());
    EXPECT_EQ(result.prevItem->currency, CurrencyType::KNIFE_GREAT);
    EXPECT_EQ(result.nextItem->currency, CurrencyType::KNIFE_RARE);
    EXPECT_EQ(result.nextItem->props.size(), 1u);
    EXPECT_EQ(result.resultLevel, 6);
    const auto worn = profile().GetEquipmentItem(HERO, EquipmentType::WEAPON);
    EXPECT_EQ(textOf(worn), textOf(result.nextItem)) << "where the main item was";
    EXPECT_EQ(worn->level, 6);
    EXPECT_EQ(countOf(CurrencyType::KNIFE_GREAT), 0);
    EXPECT_FALSE(fuses().HasItemsToFuse());
    // The result keeps level 6 of the main item, and what the other two had cost is paid back: the
    // coins for level 4, while level 1 adds nothing. The next line rules out that the sum is 0.
    EXPECT_EQ(profile().GetCoins() - coins, resources().GetEquipmentLevelResource(4)->totalCoinsToReach);
    EXPECT_GT(profile().GetCoins(), coins);

    give("KNIFE_RARE:1; KNIFE_RARE:2; KNIFE_RARE:3");
    std::vector<EquipmentRef> rare;
    for (int32_t level = 1; level <= 3; ++level) rare.push_back(refTo(owned(CurrencyType::KNIFE_RARE, level)));
    const auto epic = fuse(rare);
    ASSERT_TRUE(epic.IsOk());
    // The property of the main item stays, with a higher value, and a second one joins it.
    EXPECT_EQ(epic.nextItem->props.size(), 2u);
    EXPECT_EQ(epic.nextItem->props[0]->id, epic.prevItem->props[0]->id);
    EXPECT_GT(epic.nextItem->props[0]->value, epic.prevItem->props[0]->value);
    expectSameAsServer("the fuses");
}

TEST_F(Equipment, WhatThreeItemsBecomeLiesWhereThePlayerLooksForIt) {
    struct Case {
        std::string kind;
        EquipmentType slot;
        std::array<int32_t, 3> wearers;  // 0: it lies in the backpack
        // The hero who is being played, and the one who must wear the result; 0 if it has to lie
        // in the backpack.
        int32_t played, dressed;
    };
    const auto rings = [](std::array<int32_t, 3> wearers, int32_t played, int32_t dressed) {
        return Case{"EAGLE_RING", EquipmentType::RING2, wearers, played, dressed};
    };
    // A ring goes to the played hero if he wore any of the three: {1, 2, 0} played by 2 dresses
    // hero 2, although hero 1 wore the main item. If only the other hero wore one, as in {2, 0, 0}
    // played by 1, it lies in the backpack. The weapon in the last case goes to its wearer 2
    // although 1 is played.
    const std::vector<Case> cases{rings({0, 1, 0}, 1, 1),
                                  rings({0, 0, 2}, 1, 0),
                                  rings({2, 0, 0}, 1, 0),
                                  rings({0, 2, 1}, 1, 1),
                                  rings({1, 2, 0}, 2, 2),
                                  rings({0, 0, 0}, 1, 0),
                                  {"NAGINATA", EquipmentType::WEAPON, {0, 0, 2}, 1, 2}};
    awaitCheckIn();
    for (const auto& [kind, slot, wearers, played, dressed] : cases) {
        SCOPED_TRACE(kind + testing::PrintToString(wearers) + " " + std::to_string(played));
        give(Runtime::format("{0}:1; {0}:2; {0}:3", kind));
        profile().SetCurrentHero(played);
        std::vector<EquipmentRef> items;
        for (int32_t i = 0; i < 3; ++i) {
            // Item i has the level i + 1, so owned can tell the three apart. Results of earlier
            // cases are of another kind and don't get in the way.
            const auto item = owned(*Runtime::parseEnum<CurrencyType>(kind), i + 1);
            const int32_t wearer = wearers[static_cast<size_t>(i)];
            items.push_back(wearer > 0 ? wear(item, wearer) : refTo(item));
        }
        ASSERT_TRUE(fuse(items).IsOk());
        start();  // before the server has heard who wears it
        awaitCheckIn();
        const std::string result = kind + "_GREAT:1";
        for (const int32_t hero : {1, 2}) {
            const auto worn = profile().GetEquipmentItem(hero, slot);
            EXPECT_EQ(worn && textOf(worn) == result, hero == dressed) << hero;
        }
        expectSameAsServer("the fuse");
        // Empties the slot, as the next case would otherwise start with this result worn.
        if (dressed > 0) profile().SetEquipment(dressed, slot, nullptr);
    }
}

TEST_F(Equipment, ARefusedFuseShowsWhatThePlayerReallyHas) {
    awaitCheckIn();
    give("AXE_LEGENDARY:1; AXE_LEGENDARY:2; AXE_LEGENDARY:3; KNIFE:1");
    std::vector<EquipmentRef> best;
    for (int32_t level = 1; level <= 3; ++level) best.push_back(refTo(owned(CurrencyType::AXE_LEGENDARY, level)));
    const auto knife = refTo(owned(CurrencyType::KNIFE));

    // Four refusals for four reasons: a legendary item can't become better, the kinds differ, two
    // items are too few, and a single knife is named three times.
    EXPECT_EQ(fuse(best).result, ErrorEnum::MAX_UPGRADE_REACHED);
    EXPECT_EQ(fuse({best[0], best[1], knife}).result, ErrorEnum::ITEMS_MISMATCH);
    EXPECT_EQ(fuse({best[0], best[1]}).result, ErrorEnum::WRONG_FUSE_COUNT);
    EXPECT_EQ(fuse({knife, knife, knife}).result, ErrorEnum::THERE_IS_NO_ITEM);
    expectSameAsServer("the refusals");

    // Something that the server never gave is gone after its refusal; one that says nothing changes nothing.
    profile().AddBackpack(makeShared<EquipmentItem>(CurrencyType::AXE, 1));
    // This refusal leaves the axe that only the client knows of. The one after it, from the
    // server's own rules, takes the axe away.
    server.tell("refuse 2");
    EXPECT_EQ(fuse(best).result, ErrorEnum::UNAUTHORIZED);
    EXPECT_EQ(countOf(CurrencyType::AXE), 1);
    EXPECT_EQ(fuse(best).result, ErrorEnum::MAX_UPGRADE_REACHED);
    EXPECT_EQ(countOf(CurrencyType::AXE), 0);
    server.tell("drop");
    EXPECT_EQ(fuse(best).result, ErrorEnum::NET_CONNECT_ERROR);
}

TEST_F(Equipment, ASecondTapTakesNoSecondItemApart) {
    awaitCheckIn();
    give("AXE:3; AXE:3; AXE:3");
    const int32_t coins = profile().GetCoins();
    const int32_t scrolls = profile().GetScrollsCount(CurrencyType::WEAPON_SCROLL);
    int answers = 0;
    const auto count = [&](const auto&) { ++answers; };
    // The three axes are equal, so this reference fits each of them, and it still fits when one is
    // gone. That is why a second tap could take another axe apart.
    const auto axe = refTo(owned(CurrencyType::AXE, 3));
    fuses().DisassembleEquip(axe, count);
    fuses().DisassembleEquip(axe, count);
    ASSERT_TRUE(until([&] { return answers == 1; }));
    // Leaves time for a second answer, which must not come.
    settle();
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(countOf(CurrencyType::AXE), 2);
    const auto* parts = resources().GetDisassemblingResource(Korvath::Common::ResourceRarity::COMMON);
    const auto* level = resources().GetEquipmentLevelResource(3);
    EXPECT_EQ(profile().GetCoins() - coins, parts->coins + level->totalCoinsToReach);
    EXPECT_EQ(profile().GetScrollsCount(CurrencyType::WEAPON_SCROLL) - scrolls,
              parts->scrollsCount + level->totalScrollsToReach);
    expectSameAsServer("one disassembly");

    // What can't be reached can be tried again.
    server.tell("drop");
    fuses().DisassembleEquip(axe, count);
    settle();
    // The dropped attempt doesn't call back, so the repeated one brings the answers to 2.
    settle();  // behind the profile that is looked at then
    fuses().DisassembleEquip(axe, count);
    ASSERT_TRUE(until([&] { return answers == 2; }));
    EXPECT_EQ(countOf(CurrencyType::AXE), 1);
}

TEST_F(Equipment, AnAttemptThatNeverArrivedIsForgottenWithTheNextProfile) {
    awaitCheckIn();
    give("AXE:1; AXE:1; AXE:1; COINS:5000; WEAPON_SCROLL:50");
    for (int lost = 0; lost < 2; ++lost) server.tell("drop");
    fuses().DisassembleEquip(refTo(owned(CurrencyType::AXE)), {});
    probe->run(1);
    settle();
    settle();
    ASSERT_EQ(upgrade(owned(CurrencyType::AXE)), ErrorEnum::OK);  // one of the three is another item now
    // The lost attempt named the same kind and level. This one must be carried out and not be
    // taken for a second tap on it: of three axes, one of them now at level 2, two are left.
    bool answered = false;
    fuses().DisassembleEquip(refTo(owned(CurrencyType::AXE)), [&](const auto&) { answered = true; });
    ASSERT_TRUE(until([&] { return answered; }));
    EXPECT_EQ(countOf(CurrencyType::AXE), 2);
    expectSameAsServer("a disassembly at last");
}

// The server has done what was asked, and nobody heard of it.
TEST_F(Equipment, ALostAnswerDoublesNothingThatAHeroWears) {
    awaitCheckIn();
    give("AXE:3; COINS:5000; WEAPON_SCROLL:50");
    const auto axe = wear(owned(CurrencyType::AXE, 3));
    // The server has to know who wears the axe before an answer gets lost. The snapshot taken next
    // is what the backpack is compared with.
    sync();
    const auto before = belongings();
    server.tell("half");
    GameRegister::Get<SpendMoneyController>()->BuyItemUpgrade(axe, {});
    settle();
    sync();
    EXPECT_EQ(textOf(profile().GetEquipmentItem(HERO, EquipmentType::WEAPON)), "AXE:4");
    // The axe grew on the hero. If it had been doubled, a copy would lie in the backpack.
    EXPECT_EQ(belongings()["backpack"], before.at("backpack"));

    server.tell("half");
    // The reference from wear still says level 3, so the grown axe needs a new one.
    fuses().DisassembleEquip(*axe.NewWithLevel(4), {});
    settle();
    sync();
    EXPECT_FALSE(profile().GetEquipmentItem(HERO, EquipmentType::WEAPON)) << "it was taken apart";
    EXPECT_EQ(belongings()["backpack"], before.at("backpack"));
}

TEST_F(Equipment, EachRerollCostsMoreRunes) {
    awaitCheckIn();
    give("BULL_RING_LEGENDARY:1; EQUIP_REROLL_RUNE:12");
    auto& controller = *GameRegister::Get<EquipmentController>();
    // Rolls once and returns the item from the answer, which is null when the roll failed. The
    // ring is looked up anew each time, since a roll changes its properties and an older reference
    // would no longer fit.
    const auto roll = [&](int32_t propertyId) {
        const auto ring = owned(CurrencyType::BULL_RING_LEGENDARY);
        std::optional<Shared<EquipmentItem>> changed;
        controller.RerollItemProperty(refTo(ring), propertyId, [&](const auto& item) { changed = item; });
        EXPECT_TRUE(controller.IsItemChanging());
        EXPECT_TRUE(until([&] { return changed.has_value(); }));
        EXPECT_FALSE(controller.IsItemChanging());
        return *changed;
    };
    const auto ring = owned(CurrencyType::BULL_RING_LEGENDARY);
    ASSERT_EQ(ring->props.size(), 4u);
    const int16_t property = ring->props[1]->id;
    std::vector<int32_t> runes;
    // The price starts at 5 and rises by 1 with each roll: 12 - 5 = 7, then 7 - 6 = 1. The third
    // roll would cost 7, so it takes nothing and answers with the ring as it is, and the texts
    // still agree.
    for (int i = 0; i < 3; ++i) {
        const std::string rolled = textOf(roll(property));
        EXPECT_EQ(rolled, textOf(owned(CurrencyType::BULL_RING_LEGENDARY)));
        runes.push_back(profile().GetBonusCount(BonusType::EQUIP_REROLL_RUNE));
    }
    EXPECT_EQ(runes, (std::vector{7, 1, 1})) << "5 and 6; 7 are too many";
    EXPECT_EQ(owned(CurrencyType::BULL_RING_LEGENDARY)->rollCount, 2);
    roll(999);
    // With the 1 that is left these make 21 runes, enough for the roll whose answer gets lost (7)
    // and for the one that succeeds later (8).
    give("EQUIP_REROLL_RUNE:20");
    for (const char* answer : {"half", "drop"}) server.tell(answer);
    EXPECT_FALSE(roll(property)) << "its answer is lost";
    EXPECT_FALSE(roll(property)) << "the server's ring is another one";
    EXPECT_TRUE(roll(property));
    server.tell("refuse 2");
    EXPECT_FALSE(roll(property));
    expectSameAsServer("the rerolls");
}

TEST_F(Equipment, ItemsAndTalentsGrowAsFarAsTheyCanBePaid) {
    awaitCheckIn();
    give("AXE:9");
    EXPECT_EQ(upgrade(owned(CurrencyType::AXE, 9)), ErrorEnum::NOT_ENOUGH_SCROLLS);
    give("COINS:5000; WEAPON_SCROLL:5");
    EXPECT_EQ(upgrade(owned(CurrencyType::AXE, 9)), ErrorEnum::OK);
    EXPECT_EQ(upgrade(owned(CurrencyType::AXE, 10)), ErrorEnum::MAX_UPGRADE_REACHED) << "of a common item";
    expectSameAsServer("the upgrades");

    int32_t learned = 0;
    // Buys one talent and waits for the answer. The loop below ends at the first refusal, and 50
    // is only there to bound it.
    const auto learn = [&] {
        std::optional<ErrorEnum> result;
        GameRegister::Get<SpendMoneyController>()->BuyTalent([&](ErrorEnum error, int32_t talent) {
            result = error;
            if (talent > 0) ++learned;
        });
        EXPECT_TRUE(until([&] { return result.has_value(); }));
        return *result;
    };
    while (learn() == ErrorEnum::OK && learned < 50) continue;
    EXPECT_EQ(profile().GetTalentUpgrade(), learned);
    EXPECT_GT(learned, 0);
    expectSameAsServer("the talents");
}

// An older game ended the run. The hero wears what it found, and its twin lies in the backpack.
TEST_F(Equipment, AFindWhosePropertiesNobodyKnewStaysOn) {
    awaitCheckIn();
    give("SPEAR_EPIC:1");
    const auto twin = owned(CurrencyType::SPEAR_EPIC);
    wear(twin);
    sync();
    const std::string before = textOf(profile().GetWeapon());

    const auto run = makeShared<Generated::Korvath::Messages::Structures::ChapterRun>();
    run->heroId = run->chapter = 1;
    // The drop tells kind and level but no properties, so those can only come from the server.
    Generated::Korvath::Messages::Structures::ChapterRunDrop drop;
    drop.currency = static_cast<int16_t>(CurrencyType::SPEAR_EPIC);
    drop.level = 1;
    run->drops.push_back(drop);
    GameRegister::Get<Korvath::Dao::ChapterRunDao>()->Append(run);
    // The old spear has to go back by hand, as wear puts nothing back. The new one starts without
    // properties.
    profile().AddBackpack(profile().GetWeapon());
    wear(makeShared<EquipmentItem>(CurrencyType::SPEAR_EPIC, int16_t{1}));
    server.tell("half");
    GameRegister::Get<Korvath::Network::Controllers::CheckInController>()->BackgroundSyncProgress();
    settle();
    sync();
    // Kind and level of the two spears are equal, so they could be mixed up. The worn one must
    // have got properties of its own, and the twin must have kept its old ones.
    EXPECT_FALSE(profile().GetWeapon()->props.empty());
    EXPECT_NE(textOf(profile().GetWeapon()), before);
    EXPECT_EQ(textOf(owned(CurrencyType::SPEAR_EPIC)), before);
    expectSameAsServer("the run");
}

}  // namespace
