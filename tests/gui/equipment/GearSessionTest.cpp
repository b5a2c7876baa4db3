/*
 * Plays what a player does with gear against a server, and compares the game with that server
 * after the steps that change something. Items come in through receive or give, are found in a
 * list by their kind and are then handled by taps on their cards. Answers of the server can be
 * spoilt in advance with tell, which shows what happens when the game doesn't learn the outcome.
 * Since answers take time, tests wait for a condition or let the exchange settle before they
 * check.
 */
#include "../HomeSession.h"
#include "data/Items.h"
#include "features/run/UserProgressController.h"
#include "gui/economy/ResourceCell.h"
#include "runtime/base/Files.h"

namespace {

using enum Korvath::Common::CurrencyType;
using Korvath::Common::CurrencyType;

// Everything that can happen to what a hero wears, by taps, with the server's answers.
struct GearSession : HomeSession {
    static inline const std::string ALL = "Menu/Tabs/Equipment/Content/List/All/";
    static inline const std::string CARD = "Menu/ItemCard/Panel/Card/";
    static inline const std::string QUESTION = "Menu/TakeApart";

    // The cell of the backpack that shows this kind.
    std::string cell(CurrencyType kind, const std::string& list) const {
        // Cells can't be told apart by their path, so the wanted one is renamed and its path
        // returned. All others get the common name back, which removes the mark of an earlier
        // call. The path is therefore good only until the next call for the same list.
        std::string found;
        for (auto* object : probe->object(list)->children()) {
            const bool wanted = object->get<Korvath::GUI::ResourceCell>()->GetItemResource()->type == kind;
            object->setName(wanted ? "Wanted" : "Item");
            if (wanted) found = list + "/Wanted";
        }
        EXPECT_NE(found, "") << "no cell shows " << Runtime::nameOf(kind);
        return found;
    }
    void openCard(const std::string& path) {
        tap(path);
        ASSERT_TRUE(until([&] { return probe->visible(CARD + "Buttons/Equip"); }));
        probe->run(0.5f);
    }
    void askToTakeApart(CurrencyType kind) {
        openCard(cell(kind, ALL + "Inventory/Frame/Items/Cells"));
        tap(CARD + "TakeApart");
        probe->run(1);
    }
    static int32_t owned(CurrencyType kind) {
        // Counts single items and not cells, so four equal axes in one stack give 4.
        return static_cast<int32_t>(
            std::ranges::count(profile().AllObtainedItems(), kind, [](const auto& item) { return item->currency; }));
    }
};

TEST_F(GearSession, AnItemIsWornMadeBetterAndStaysSo) {
    receive("SPEAR_EPIC:5; AXE:1; AXE:1; AXE:1; KNIFE:2; COINS:500000; WEAPON_SCROLL:90; EQUIP_REROLL_RUNE:500");
    tap("Menu/Bottom/Buttons/EquipmentSmall");
    probe->run(1);
    const std::string items = ALL + "Inventory/Frame/Items/Cells";

    openCard(cell(SPEAR_EPIC, items));
    tap(CARD + "Buttons/Equip");
    ASSERT_EQ(profile().GetWeapon()->currency, SPEAR_EPIC);
    expectSameAsServer("dressing");
    probe->run(3);

    openCard(ALL + "Hero/In/Slots/Weapon/Item");
    tap(CARD + "Buttons/Upgrade");
    ASSERT_TRUE(until([] { return profile().GetWeapon()->level == 6; }));
    probe->run(3);
    // Finds the first of the card's lines that offers a reroll. It is searched again before each
    // use, as a reroll may change the lines.
    const auto line = [&] {
        for (int i = 1; i <= 9; ++i) {
            const std::string path = CARD + "Lines/Line" + std::to_string(i) + "/Reroll";
            if (shown(path)) return path;
        }
        return std::string("none");
    };
    tap(line());
    ASSERT_TRUE(until([] { return profile().GetWeapon()->rollCount == 1; }));
    probe->run(1);
    tap(CARD + "Close");
    probe->run(1);
    expectSameAsServer("the upgrade and the reroll");

    openCard(ALL + "Hero/In/Slots/Weapon/Item");
    // The server carries out the reroll, but its answer gets lost. The card closes, and the count
    // still rises from 1 to 2, as the profile tells what was done.
    server.tell("half");
    tap(line());
    EXPECT_TRUE(until([&] { return !shown("Menu/ItemCard"); })) << "its item is another one now";
    EXPECT_EQ(profile().GetWeapon()->rollCount, 2);
    probe->run(1);

    tap(ALL + "Inventory/Frame/Head/Fuse");
    probe->run(1);
    const std::string axe = cell(AXE, "Menu/Fuse/Body/List/View/Cells");
    // Three equal axes are needed for one AXE_GREAT, and the same cell is tapped for each of them.
    for (int i = 0; i < 3; ++i) {
        tap(axe);
        probe->run(0.6f);
    }
    tap("Menu/Fuse/Body/Buttons/Fuse");
    ASSERT_TRUE(until([] { return owned(AXE_GREAT) == 1; }));
    EXPECT_EQ(owned(AXE), 0);
    // The tap is part of the condition, so it is repeated until the result has gone.
    ASSERT_TRUE(until([&] {
        probe->tap("Menu/FuseResult/Everywhere");
        return !shown("Menu/FuseResult");
    }));
    tap("Menu/Fuse/Body/Close");
    probe->run(1);
    expectSameAsServer("the fuse");

    openCard(cell(KNIFE, items));
    tap(CARD + "TakeApart");
    probe->run(1);
    tap("Menu/TakeApart/Panel/Buttons/Ok");
    ASSERT_TRUE(until([] { return owned(KNIFE) == 0; }));
    expectSameAsServer("taking apart");
    closeRewards();

    tap(ALL + "Hero/In/Choose");
    tap("Menu/HeroSelection/Panel/Cells/Second");
    tap("Menu/HeroSelection/Panel/Select");
    probe->run(0.5f);
    EXPECT_EQ(profile().GetCurrentHeroId(), 2);

    // Taken before the program starts again: gear and chosen hero must come back as they were
    // left.
    const auto left = belongings();
    start();
    probe->step();
    EXPECT_EQ(profile().GetCurrentHeroId(), 2);
    EXPECT_EQ(belongings(), left);
    EXPECT_EQ(errors(), std::vector<std::string>());
}

// Whoever hears nothing taps again. That must not cost him the next item like it.
TEST_F(GearSession, ALostAnswerTakesOneItemApart) {
    // Each case says which answers are spoilt, how many taps it takes until the question closes,
    // and how many of the four axes remain. In the second case the first tap already takes an axe,
    // but the game hears of nothing; the second tap must not take another, so the count goes from
    // 3 to 2.
    const struct {
        const char* name;
        std::vector<const char*> answers;
        int taps, left;
    } cases[] = {
        {"done, and the profile tells", {"half"}, 1, 3},
        {"done, but the profile is lost, too", {"half", "drop"}, 2, 2},
        {"never done", {"drop"}, 2, 1},
        {"never done, and the profile is lost, too", {"drop", "drop"}, 2, 0},
    };
    receive("AXE:1; AXE:1; AXE:1; AXE:1; KNIFE:1");
    tap("Menu/Bottom/Buttons/EquipmentSmall");
    probe->run(1);
    for (const auto& [name, answers, taps, left] : cases) {
        SCOPED_TRACE(name);
        askToTakeApart(AXE);
        for (const char* answer : answers) server.tell(answer);
        for (int tapped = 1; tapped <= taps; ++tapped) {
            tap(QUESTION + "/Panel/Buttons/Ok");
            // Settles twice, as a lost answer is followed by a request for the profile, which may
            // get lost as well.
            settle();
            settle();
            probe->run(1);
            EXPECT_EQ(shown(QUESTION), tapped < taps) << "after tap " << tapped;
        }
        EXPECT_EQ(owned(AXE), left);
        if (shown("Dialogs/Rewards")) closeRewards();
        expectSameAsServer(name);
    }
}

// The tab stays open for who has taken his only find apart.
TEST_F(GearSession, IsWithinReachFromTheFirstFindOn) {
    const auto& progress = the<Korvath::Network::Controllers::UserProgressController>();
    EXPECT_FALSE(progress.HasEquipmentUnlocked());
    give("BULL_RING:1");
    sync();
    // Nothing is owned any more, so the answer below can't come from the items at hand.
    profile().GetBackpack().clear();
    EXPECT_TRUE(progress.HasEquipmentUnlocked());
}

// Also when the server took no note of finds yet in his time.
TEST_F(GearSession, StaysWithinReachOfWhoFoundHisFirstItemLongAgo) {
    const auto& progress = the<Korvath::Network::Controllers::UserProgressController>();
    receive("COINS:1");  // the first letter of all holds a ring, too
    tap("Menu/Bottom/Buttons/EquipmentSmall");
    probe->run(1);
    const auto file = data / "server/1.json";
    const std::string kept = Runtime::Files::readText(file);
    // The profile is stored as text inside the server's JSON, so its quotes carry a backslash,
    // which the raw strings have to match.
    const std::string before =
        Runtime::replaceAll(kept, R"(inventoryBeenUnlocked\":true)", R"(inventoryBeenUnlocked\":false)");
    // If the text weren't found, nothing would be replaced and the rest would test an ordinary
    // profile.
    ASSERT_NE(before, kept);
    Runtime::Files::replace(file, before);
    sync();
    ASSERT_FALSE(profile().InventoryHasBeenUnlocked());

    askToTakeApart(BULL_RING);
    tap(QUESTION + "/Panel/Buttons/Ok");
    ASSERT_TRUE(until([] { return owned(BULL_RING) == 0; }));
    // The flag was off and the only ring is gone, so taking it apart must itself keep the tab
    // within reach, both now and after the next sync.
    EXPECT_TRUE(progress.HasEquipmentUnlocked()) << "before the next check-in";
    sync();
    EXPECT_TRUE(progress.HasEquipmentUnlocked());
}

}  // namespace
