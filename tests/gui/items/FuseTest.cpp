/*
 * Plays through the fuse screen with taps on scene paths and checks the slots, the counters of the
 * list and the profile. The usual way is to receive items, open the screen from the equipment tab,
 * tap a cell to make it the main item, fill up the other two slots and press the button, whose
 * outcome the result window shows. Where a test changes the profile directly, the list has to be
 * built anew before its cells are tapped. Several tests act while cells still fly, so the short
 * pauses between their steps are part of what they check.
 */
#include "ItemsSession.h"
#include "common/ObjectPool.h"
#include "gui/items/FuseResultWindow.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/ScrollArea.h"

namespace {

using Korvath::makeShared;

struct Fuses : ItemsSession {
    static constexpr const char* BUTTON = "Menu/Fuse/Body/Buttons/Fuse";
    static constexpr const char* FILL_UP = "Menu/Fuse/Body/Buttons/FillUp";

    // Takes items as "KIND:level" separated by semicolons. It goes through the button of the
    // equipment tab as a player would, and the second at the end lets the screen finish opening
    // before cells are looked up.
    void open(const std::string& items) {
        receive(items);
        picture("gear");
        tap("Menu/Tabs/Equipment/Content/List/All/Inventory/Frame/Head/Fuse");
        probe->run(1);
    }
    // Brings the list in line with a profile that was changed directly. The slots are empty
    // afterwards, which the tests below rely on when they choose a new main item.
    void rebuild() {
        menu().fuseEquipmentMenu->Rebuild();
        probe->step();  // cells change places
    }
    // The counter reads "free / owned": with four knives, two of them in the slots, it is "2 / 4".
    // A hidden counter gives an empty text, as for an item that is there once.
    std::string count(CurrencyType kind, int32_t level = 1) {
        auto* text = cell(FUSE_LIST, kind, level).object().child("Count")->below<Runtime::Text>(true);
        return text->object().parent()->activeSelf() ? text->text() : "";
    }
    // Counts by name, so a cell that is still flying to its slot is included, and one that a test
    // has renamed is not.
    int placed() {  // cells that lie in the slots
        int cells = 0;
        for (auto* child : probe->object("Menu/Fuse/Body/Slots")->children()) cells += child->name() == "Item";
        return cells;
    }
    using GameTest::toasts;
    // Waits for a toast that reads exactly like the translated term with 3, the number of items a
    // fuse takes, put in. This overload would hide the inherited toasts() without arguments, hence
    // the using declaration above.
    bool toasts(std::string_view term) {
        const std::string wanted = Runtime::format(Runtime::Localisation::translate(term), 3);
        return until([&] {
            for (auto* shown : probe->object("Dialogs/Toasts")->allBelow<Runtime::Text>())
                if (shown->text() == wanted) return true;
            return false;
        });
    }
};

TEST_F(Fuses, ThreeItemsBecomeABetterOne) {
    open("KNIFE_GREAT:6; KNIFE_GREAT:4; KNIFE_GREAT:1; KNIFE_GREAT:1; KNIFE_GREAT:1; AXE:1; AXE_LEGENDARY:1");
    EXPECT_THROW(cell(FUSE_LIST, CurrencyType::AXE_LEGENDARY, 1), Runtime::KeyNotFoundError) << "it is the best";
    EXPECT_EQ(probe->object(FUSE_LIST)->children()[0]->get<Korvath::GUI::ResourceCell>()->GetLevel(), 6);
    EXPECT_EQ(count(CurrencyType::KNIFE_GREAT), "3 / 3");
    EXPECT_EQ(count(CurrencyType::KNIFE_GREAT, 6), "");

    tap(BUTTON);
    EXPECT_TRUE(toasts("FuseNotEnoughItems"));
    // The knife of level 6 becomes the main item, and from then on its kind decides what may join
    // it: the axe is locked although it lies in the list.
    tapCell(FUSE_LIST, CurrencyType::KNIFE_GREAT, 6);
    EXPECT_TRUE(cell(FUSE_LIST, CurrencyType::AXE, 1).IsLocked());
    EXPECT_TRUE(cell(FUSE_LIST, CurrencyType::KNIFE_GREAT, 6).IsLocked()) << "there is no second one";
    EXPECT_EQ(heardWhile([&] { tapTwice(FILL_UP); }), "Click ");
    EXPECT_EQ(placed(), 3);
    // Behind the main one of level 6 go the single knife of level 4 and one of the three of level
    // 1, which leaves two of those.
    EXPECT_EQ(count(CurrencyType::KNIFE_GREAT), "2 / 3") << "the highest level first";
    EXPECT_FALSE(probe->object(FILL_UP)->active());
    picture("fuse");

    // The answer is held back so that the state in between lasts long enough to be looked at.
    server.tell("hold");
    tap(BUTTON);
    probe->run(0.3f);
    EXPECT_FALSE(probe->visible("Menu/Fuse/Body/Close")) << "until the server has answered";
    server.tell("release");
    closeRewards();  // what the second knife had cost
    EXPECT_FALSE(probe->object("Menu/Fuse")->active());
    EXPECT_FALSE(probe->object("Menu/Top")->active());
    ASSERT_TRUE(until([&] { return shown("Menu/FuseResult/Everywhere"); }));
    for (const float pause : {0.45f, 1.0f}) tapAt({540, 90}, pause);  // where the screen behind has its cross
    EXPECT_TRUE(shown("Menu/Fuse")) << "a slow double click closes the result alone";
    EXPECT_EQ(placed(), 0);
    EXPECT_EQ(count(CurrencyType::KNIFE_GREAT), "2 / 2");
    // The better knife keeps the level of the main one, 6, not that of the two used up with it.
    EXPECT_EQ(cell(FUSE_LIST, CurrencyType::KNIFE_RARE, 6).GetCount(), 1);
    tap("Menu/Fuse/Body/Close");
    probe->run(1);
    EXPECT_TRUE(probe->visible("Menu/Bottom/Buttons/MapSmall"));
    expectSameAsServer("the fuse");
}

// What he spent before locks it with the next profile, what comes back unlocks it again.
TEST_F(Fuses, TheWayBackStaysWhenTheTalentsAreLockedOrUnlocked) {
    // Set before start(), so that the game comes up with this tutorial still open.
    Runtime::Preferences::set(Korvath::GUI::Helpers::GuiInstructorController::TALENTS_TUTORIAL_PASSED, 0);
    start();
    tap("Menu/Bottom/Buttons/EquipmentSmall", 1);
    receive("AXE:9; WEAPON_SCROLL:20; KNIFE:1; KNIFE:1; KNIFE:1; BULL_RING:1; BULL_RING:9; BULL_RING:9");
    ASSERT_TRUE(menu().IsTabActive(Screen::TALENTS));
    tapCell(BACKPACK, CurrencyType::AXE, 9);
    tap(CARD + "Buttons/Upgrade");
    menu().itemSpecificationMenu->Hide();
    probe->run(1);
    // The first round fuses three knives of level 1, on which nothing was spent. In the second at
    // least one ring of level 9 is used up, whichever is the main one, so its cost comes back and
    // the rewards have to be closed before the result can be tapped.
    for (const bool refund : {false, true}) {
        SCOPED_TRACE(refund);
        tap("Menu/Tabs/Equipment/Content/List/All/Inventory/Frame/Head/Fuse", 1);
        tapCell(FUSE_LIST, refund ? CurrencyType::BULL_RING : CurrencyType::KNIFE);
        tap(FILL_UP, 1);
        tap(BUTTON);
        if (refund) closeRewards();
        tap("Menu/FuseResult/Everywhere", 0.45f);
        EXPECT_EQ(menu().IsTabActive(Screen::TALENTS), refund);
        EXPECT_TRUE(probe->tap("Menu/Fuse/Body/Close")) << "whoever goes on at another place isn't kept waiting";
        probe->run(1);
    }
    tap("Menu/Bottom/Buttons/MapSmall");
}

TEST_F(Fuses, TheListShowsWhatBecameOfItemsWhoseAnswerGotLost) {
    open("KNIFE:1; KNIFE:1; KNIFE:1");
    tapCell(FUSE_LIST, CurrencyType::KNIFE);
    tap(FILL_UP);
    server.tell("half");
    tap(BUTTON);
    // Empty slots are the sign that the screen has taken over the server's state. Until then the
    // three knives still lie there.
    ASSERT_TRUE(until([&] { return placed() == 0; }));
    EXPECT_EQ(cell(FUSE_LIST, CurrencyType::KNIFE_GREAT, 1).GetCount(), 1);
    EXPECT_THROW(cell(FUSE_LIST, CurrencyType::KNIFE, 1), Runtime::KeyNotFoundError);
}

TEST_F(Fuses, WhatWasPlacedGoesBack) {
    open("KNIFE:1; KNIFE:1; KNIFE:1; KNIFE:1; AXE:1; AXE:2");
    tapCell(FUSE_LIST, CurrencyType::KNIFE);
    tapCell(FUSE_LIST, CurrencyType::KNIFE);
    EXPECT_EQ(count(CurrencyType::KNIFE), "2 / 4");
    tap("Menu/Fuse/Body/Slots/Item");  // the main one takes the other along
    probe->run(1);
    EXPECT_EQ(placed(), 0);
    EXPECT_EQ(count(CurrencyType::KNIFE), "4 / 4");
    EXPECT_FALSE(probe->object("Menu/Fuse/Body/Slots/Left")->active());
    tapCell(FUSE_LIST, CurrencyType::AXE, 2);  // other kinds are free again
    // There are two axes in all, levels 1 and 2. With one as the main item a third is missing, so
    // the other isn't placed either.
    tap(FILL_UP);
    EXPECT_TRUE(toasts("NotEnoughItems"));
    EXPECT_EQ(placed(), 1) << "all or nothing";

    // Filled up while the main one is on its way back.
    rebuild();
    tapCell(FUSE_LIST, CurrencyType::KNIFE);
    ASSERT_TRUE(probe->tap("Menu/Fuse/Body/Slots/Item"));
    // The main item has already been sent back at this point, so filling up must find nothing to
    // add to.
    ASSERT_TRUE(probe->tap(FILL_UP));
    probe->run(1);
    EXPECT_EQ(placed(), 0);
    EXPECT_EQ(count(CurrencyType::KNIFE), "4 / 4");

    // Nobody gets a cell that still flies, and no flight returns it a second time.
    rebuild();
    // A name of its own lets the path below reach this very cell.
    cell(FUSE_LIST, CurrencyType::KNIFE, 1).object().setName("Knife");
    ASSERT_TRUE(probe->tap(FUSE_LIST + std::string("/Knife")));
    probe->run(0.1f);
    EXPECT_EQ(placed(), 1);
    // The flight has lasted a tenth of a second when the list is rebuilt. If the flying cell went
    // back to the pool now, the next line would be handed that cell, and the end of its flight
    // would switch it off while somebody else uses it.
    menu().fuseEquipmentMenu->Rebuild();
    auto* reused = menu().resourceCellsPool->GetObject();
    probe->run(1);
    EXPECT_TRUE(reused->active());
    // The borrowed cell belongs to the pool, so it is given back once the check is done.
    menu().resourceCellsPool->ReturnObject(reused);
}

TEST_F(Fuses, TheButtonIsBrightOnlyWhileThreeItemsLieThere) {
    const auto bright = [this] { return probe->read(BUTTON, "Runtime.CanvasGroup.alpha").toReal() == 1; };
    open("KNIFE:1; KNIFE:1; KNIFE:1");
    tapCell(FUSE_LIST, CurrencyType::KNIFE);
    EXPECT_FALSE(bright());
    // The second round starts with two knives in the slots and one in the list, so filling up has
    // to work for a single gap as well.
    for (int time = 0; time < 2; ++time) {
        tap(FILL_UP);
        EXPECT_TRUE(bright());
        // The placed cells share the name "Item", and a path needs a different one to reach the
        // last of them.
        probe->object("Menu/Fuse/Body/Slots")->children().back()->setName("Last");
        ASSERT_TRUE(probe->tap("Menu/Fuse/Body/Slots/Last"));
        EXPECT_FALSE(bright()) << "it is on its way back";
        probe->run(0.5f);
        EXPECT_FALSE(bright());
    }
}

TEST_F(Fuses, WhatFliesIsSeenOverTheListAndInNobodysWay) {
    open("KNIFE:1; KNIFE:1; KNIFE:1; KNIFE:1");
    Runtime::SceneObject& source = cell(FUSE_LIST, CurrencyType::KNIFE, 1).object();
    source.setName("Knives");
    const std::string knives = FUSE_LIST + std::string("/Knives");
    ASSERT_TRUE(probe->tap(knives));
    // Short enough that the cell is still under way when its place is read.
    probe->run(0.05f);
    Runtime::SceneObject& flying = *probe->object("Menu/Fuse/Body/Slots/Item");
    const Runtime::Vector2 place{flying.position().x, flying.position().y};
    EXPECT_TRUE(seen(flying, place));
    EXPECT_FALSE(Runtime::Touch::hit(place)->isBelow(flying)) << "a hurried finger means what lies behind it";
    // The second tap on the same stack comes while the first knife flies, and both have to arrive.
    ASSERT_TRUE(probe->tap(knives));
    probe->run(1);
    EXPECT_EQ(placed(), 2);
    tap("Menu/Fuse/Body/Slots/Item");  // at rest it can be taken back
    probe->run(1);
    EXPECT_EQ(placed(), 0);
}

TEST_F(Fuses, OpenAtWhatCanBeFusedAndTakeTheirNoticesAlong) {
    std::string items = "KNIFE:1; KNIFE:1; KNIFE:1";
    // One item of each great kind makes the list long, yet none of them can be fused, since that
    // takes three. The three knives are the ones that must come first.
    for (const auto& [kind, name] : Runtime::valuesOf<CurrencyType>())
        if (name.ends_with("_GREAT")) items += Runtime::format("; {0}:1", name);
    open(items);
    auto& list = *probe->object("Menu/Fuse/Body/List/View")->get<Runtime::ScrollArea>();
    // Scrolled away from the start, whose position is 1, so that the check after reopening can
    // tell whether the list went back.
    list.setVertical(0);
    for (int click = 0; click < 3; ++click) tap(BUTTON, 0.2f);
    EXPECT_FALSE(toasts().empty());
    tap("Menu/Fuse/Body/Close", 1);
    EXPECT_EQ(toasts(), std::vector<std::string>{});
    tap("Menu/Tabs/Equipment/Content/List/All/Inventory/Frame/Head/Fuse", 1);
    EXPECT_EQ(list.position().y, 1);
    EXPECT_TRUE(probe->object(FUSE_LIST)->children().front()->get<Korvath::GUI::ResourceCell>()->CanFuse());
}

// In the list the highest level stands first.
TEST_F(Fuses, FillingUpSparesWhatIsWornAndWhatHasProperties) {
    const auto knife = [](int16_t level) { return makeShared<EquipmentItem>(CurrencyType::KNIFE, level); };
    // Returns the levels in the slots in their order, one digit each: "532" is a main knife of
    // level 5 with those of level 3 and 2 behind it.
    const auto fill = [this](int32_t main) {
        rebuild();
        tapCell(FUSE_LIST, CurrencyType::KNIFE, main);
        tap(FILL_UP);
        std::string levels;
        for (auto* child : probe->object("Menu/Fuse/Body/Slots")->children())
            if (child->name() == "Item") levels += std::to_string(child->get<Korvath::GUI::ResourceCell>()->GetLevel());
        return levels;
    };
    const auto rolled = knife(4);
    rolled->props.push_back(ItemProperty(21, 5));
    // This knife is worn by hero 2 while hero 1 is the one being looked at.
    profile().SetEquipment(2, Korvath::Common::EquipmentType::WEAPON, knife(5));
    for (const auto& spare : {knife(1), rolled, knife(2), knife(3)}) profile().AddBackpack(spare);
    menu().fuseEquipmentMenu->Show();
    probe->run(1);
    // Plain knives from the backpack go first, the highest level leading, so the rolled one of
    // level 4 is passed over for 3 and 2. The steps below take the plain ones away one by one:
    // then the rolled 4 has to serve, and after it the worn 5.
    EXPECT_EQ(fill(5), "532");
    EXPECT_EQ(fill(1), "132");
    std::erase_if(profile().GetBackpack(), [](const auto& item) { return item->level == 3; });
    EXPECT_EQ(fill(1), "124");
    std::erase_if(profile().GetBackpack(), [](const auto& item) { return item->level == 2; });
    EXPECT_EQ(fill(1), "145");

    std::erase(profile().GetBackpack(), rolled);
    profile().SetEquipment(1, Korvath::Common::EquipmentType::WEAPON, knife(2));
    EXPECT_EQ(fill(1), "125") << "the other hero's comes last";
    const auto bearsAFace = [this](int32_t level) {
        return cell(FUSE_LIST, CurrencyType::KNIFE, level).object().child("Worn")->child("Wearer")->active();
    };
    // The face marks what another hero wears. The knife of level 2 belongs to the hero in view and
    // needs none.
    EXPECT_FALSE(bearsAFace(2));
    EXPECT_TRUE(bearsAFace(5)) << "whom he doesn't see";
}

TEST_F(Fuses, AnItemWithPropertiesIsLookedAtFirst) {
    auto item = makeShared<EquipmentItem>(CurrencyType::KNIFE_ANCIENT, 1);
    // The loop after this changes the roll count and the first value until the hash turns
    // negative, because the cell must be found and placed with such a hash too.
    for (const int16_t id : {21, 22, 23}) item->props.push_back(ItemProperty(id, 32000));
    while (item->GetPropsHash() >= 0) ++item->rollCount, item->props[0]->value -= 7;
    profile().AddBackpack(item);
    menu().fuseEquipmentMenu->Show();
    probe->run(1);
    // The tap opens the item's properties instead of placing it, and the item goes into its slot
    // when that window is confirmed.
    tapCell(FUSE_LIST, CurrencyType::KNIFE_ANCIENT);  // its hash is negative
    EXPECT_EQ(placed(), 0);
    tap("Menu/ItemInfo/Panel/Card/Buttons/Ok");
    probe->run(1);
    EXPECT_EQ(placed(), 1);
    EXPECT_FALSE(probe->object("Menu/ItemInfo")->active());
}

TEST_F(Fuses, ARefusalShowsWhatThePlayerReallyHas) {
    open("KNIFE:1; KNIFE:1");
    // The profile now counts three knives where the server knows two, so the screen lets him try
    // and the server has to refuse.
    profile().AddBackpack(makeShared<EquipmentItem>(CurrencyType::KNIFE, 1));  // the server never gave it
    rebuild();
    tapCell(FUSE_LIST, CurrencyType::KNIFE);
    tap(FILL_UP);
    probe->run(1);
    tap(BUTTON);
    // The list counted three before, so "2 / 2" shows that the server's number has replaced the
    // wrong one.
    ASSERT_TRUE(until([&] { return count(CurrencyType::KNIFE) == "2 / 2"; }));
    EXPECT_EQ(placed(), 0);
    tap("Menu/Fuse/Body/Close");
}

TEST_F(Fuses, TheResultListsWhatGrew) {
    const auto item = [](CurrencyType kind, std::vector<std::pair<int16_t, int16_t>> properties) {
        auto made = makeShared<EquipmentItem>(kind, 12);
        for (const auto& [id, value] : properties) made->props.push_back(ItemProperty(id, value));
        return made;
    };
    // Property 1 grows from 20 to 25, property 2 stays at 50 and property 5 is new. The unchanged
    // one gets no row.
    menu().fuseResultWindow->Show(item(CurrencyType::KNIFE_EPIC, {{1, 20}, {2, 50}}),
                                  item(CurrencyType::KNIFE_ANCIENT, {{1, 25}, {2, 50}, {5, 30}}), {12, 1, 1}, 12,
                                  nullptr);
    std::vector<std::string> rows;
    for (auto* row : probe->object("Menu/FuseResult/Panel/All/Features")->children()) {
        const auto text = [&](const char* part) { return row->child(part)->get<Runtime::Text>()->text(); };
        // Children without a "New" text aren't comparisons and are skipped. A hidden "Old" marks
        // something the item didn't have before, so its row has no range.
        if (row->child("New"))
            rows.push_back(text("Name") + " " + (row->child("Old")->activeSelf() ? text("Old") + "-" : "") +
                           text("New"));
    }
    const auto* from = dynamic_cast<const Korvath::Resources::Items::Currency::WeaponResource*>(
        &GameRegister::Get<Korvath::Resources::ResourceManager>()->GetCurrencyResource(CurrencyType::KNIFE_EPIC));
    // The checks below reach for the second row and the last but one, so a shorter list has to end
    // the test here.
    ASSERT_GE(rows.size(), 4u);
    EXPECT_EQ(rows.front(), say("{LevelCap} 40-50"));
    EXPECT_EQ(rows[1].find(say("{Attack} ") + std::to_string(from->attack) + "-"), 0u) << rows[1];
    // These values are in tenths of a percent: 20 and 25 read "2-2.5%", and the new 30 below reads
    // "3%".
    EXPECT_EQ(rows[rows.size() - 2], say("{AttackSpeedPropDesc} 2-2.5%"));
    EXPECT_EQ(rows.back(), say("{MoreBossDamage} 3%"));

    probe->run(0.3f);
    EXPECT_EQ(probe->object("Menu/FuseResult/Panel/All/Features")->localScale().x, 0) << "the items still melt";
    ASSERT_TRUE(until([&] { return probe->visible("Menu/FuseResult/Everywhere"); }));
    probe->run(1);
    EXPECT_FALSE(probe->visible("Dialogs/Rewards")) << "nothing came back";
}

}  // namespace
