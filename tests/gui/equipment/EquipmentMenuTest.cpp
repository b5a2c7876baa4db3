/*
 * Drives the equipment tab of the main menu by taps, drags and changes of the window's size, and
 * compares what it shows with the profile behind it. Tests put items into the profile first and
 * then open the tab or call UpdateMenu, before they read cells, texts and toasts. The seconds
 * given to run matter: they let a card open or a message fall due, or catch either halfway. Paths
 * are built from the fixture's prefixes, and a path to a list's cell without further choice is
 * used where the first cell is the wanted one.
 */
#include "WardrobeTest.h"
#include "data/HeroParams.h"
#include "data/Items.h"
#include "gui/equipment/HeroSelectionMenu.h"
#include "gui/equipment/HeroSlotsPanel.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Screen.h"

namespace {

using enum Korvath::Common::CurrencyType;
using Korvath::Common::BonusType;
using Strings = std::vector<std::string>;

TEST_F(WardrobeTest, TheBackpackStacksAndSortsWhatTheHeroCanWear) {
    for (const Item& each :
         {item(BULL_RING, 2), item(AXE, 1), rolled(AXE, 1), item(AXE, 1), item(DRAGON_LEGENDARY, 1), item(AXE, 4),
          item(SPEAR_RARE, 1), item(WOLF_HUNTER_ARMOR, 1), item(BROAD_SWORD, 1), item(EAGLE_RING, 1), item(AXE, 1)})
        profile().AddBackpack(each);
    tab().UpdateMenu();
    EXPECT_TRUE(cells().empty()) << "nobody looks";
    open();
    // Eleven items become eight cells: the three equal axes of level 1 share one, the rolled axe
    // keeps its own, and BROAD_SWORD is left out as this hero can't wear it. Within the weapons
    // the rare spear comes first, then the axe of level 4 before those of level 1.
    const Strings byType{"SPEAR_RARE:1",        "AXE:4",       "AXE:1 x3",     "AXE:1",
                         "WOLF_HUNTER_ARMOR:1", "BULL_RING:2", "EAGLE_RING:1", "DRAGON_LEGENDARY:1"};
    EXPECT_EQ(cells(), byType) << "a first start sorts by type";
    // The button names the order a tap would switch to, not the one in use.
    EXPECT_EQ(text(BACKPACK + "Head/Sort/Label"), say("{ByRarity}"));

    ASSERT_TRUE(probe->tap(BACKPACK + "Head/Sort"));
    probe->step();
    // Only the legendary dragon moves, from the last place to the first. The rest keep the order
    // they had by type, which therefore decides between items of equal rarity.
    const Strings byRarity{"DRAGON_LEGENDARY:1",  "SPEAR_RARE:1", "AXE:4",       "AXE:1 x3", "AXE:1",
                           "WOLF_HUNTER_ARMOR:1", "BULL_RING:2",  "EAGLE_RING:1"};
    EXPECT_EQ(cells(), byRarity);
    EXPECT_EQ(text(BACKPACK + "Head/Sort/Label"), say("{ByType}"));
    // The default of 7 would come back if nothing had been stored, so the 0 proves that the tap
    // saved the choice.
    EXPECT_EQ(Runtime::Preferences::whole("EQUIPMENT_SORT_BY_TYPE", 7), 0);

    // Cuts the backpack down to the item that was added first, the ring of level 2.
    profile().GetBackpack().resize(1);
    tab().UpdateMenu();
    EXPECT_EQ(cells(), Strings{"BULL_RING:2"});
}

TEST_F(WardrobeTest, TheHeroKeepsHisPictureWhenTheWindowChangesItsSize) {
    open();
    auto* view = probe->object(TAB + "Hero/View");
    // The address is kept for comparison: after each resize the image must still hold the same
    // picture object, with its width adapted to within a pixel of the view.
    const auto* picture = view->get<Runtime::Image>()->picture();
    for (const int side : {700, 1300}) {
        Runtime::Screen::resize(side, side);
        probe->step();
        EXPECT_EQ(view->get<Runtime::Image>()->picture(), picture) << "each further one takes memory for ever";
        EXPECT_NEAR(static_cast<float>(picture->width()), Runtime::rectangle(*view).pixels().width, 1);
    }
}

// One that is a pixel larger than its place, or lies between the pixels, would be blurred.
TEST_F(WardrobeTest, HisPictureIsSharpWhateverSizeTheWindowHas) {
    open();
    const auto& picture = *probe->object(TAB + "Hero/View")->get<Runtime::Image>()->picture();
    for (const auto& [width, height] :
         {std::pair(562, 970), {585, 1040}, {800, 1340}, {1280, 1118}, {1920, 859}, {3840, 1266}}) {
        Runtime::Screen::resize(width, height);
        probe->step();
        const auto& shown = Runtime::paintCanvases();
        // The quad is found by the address of the picture it draws, so no other image on the
        // canvases can be mistaken for it.
        const auto quad = std::ranges::find(shown, &picture, &Runtime::Quad2D::picture);
        ASSERT_NE(quad, shown.end());
        EXPECT_EQ(picture.width(), width);
        // These are exact comparisons. The quad must span as many screen pixels as the picture
        // has, without any slant, and its corner must lie on whole pixels. Corner plus up ends
        // exactly at the window's height, for example at 970 in the first window.
        EXPECT_EQ(quad->across, Runtime::Vector2(width, 0));
        EXPECT_EQ(quad->up, Runtime::Vector2(0, picture.height()));
        EXPECT_EQ(quad->corner, Runtime::Vector2(0, height - picture.height()));
    }
}

TEST_F(WardrobeTest, HisFigureIsAwakeWhileAPixelShowsIt) {
    const auto* figure = probe->object("Wardrobe");
    for (const auto& [width, height] : {std::pair(562, 1000), std::pair(1920, 1003), std::pair(360, 640)}) {
        Runtime::Screen::resize(width, height);  // the tab beside the shop reaches in by a hair at most
        menu().GoToScreen(Screen::BANK, true);
        probe->run(0.1f);
        EXPECT_FALSE(figure->active()) << width;
        menu().GoToScreen(Screen::EQUIPMENTS, false);
        // The way back to the tab is watched frame by frame. In each frame the figure is active or
        // the view's left edge still lies beyond the last column of pixels, which is 561 in a
        // window 562 wide. Waking early is allowed, waking late is not.
        for (int frame = 0; frame < 60; ++frame) {
            probe->step();
            const float left = Runtime::rectangle(*probe->object(TAB + "Hero/View")).pixels().x;
            ASSERT_TRUE(figure->active() || left > static_cast<float>(width - 1)) << left;
        }
        EXPECT_TRUE(figure->active()) << width;
    }
}

TEST_F(WardrobeTest, NothingIsListedWhileTheShopIsOpen) {
    menu().GoToScreen(Screen::BANK, true);
    // Runs through 25 heights from 600 to 1488, since rounding of the layout differs between them.
    for (int height = 600; height < 1500; height += 37) {
        Runtime::Screen::resize(1366, height);  // in some the tab reaches in by a hair
        probe->run(0.1f);
        // The height serves as the level, so each round adds an axe unlike those before it and the
        // backpack never runs out of something to list.
        profile().AddBackpack(item(AXE, height));
        tab().UpdateMenu();
        EXPECT_TRUE(cells().empty()) << height;
    }
}

TEST_F(WardrobeTest, TheFiguresPictureIsCalmUnlessItTurnsOrACompanionFliesThere) {
    const auto& camera = *probe->object("Wardrobe/Camera")->get<Runtime::Camera>();
    // The only item in the backpack, so the first cell tapped below is the companion's.
    profile().AddBackpack(item(DRAGON_LEGENDARY, 1));
    open();
    EXPECT_TRUE(camera.calm);
    ASSERT_TRUE(probe->drag(TAB + "Hero/Turn", {180, 0}));
    probe->run(0.5f);
    EXPECT_FALSE(camera.calm) << "he swings back";
    // Makes 1.1 seconds since the finger let go, after which the swing must be over.
    probe->run(0.6f);
    EXPECT_TRUE(camera.calm);
    // First the dragon is put on from the backpack and the camera may not be calm; then it is
    // taken off through its slot and the camera must be calm again. The order matters, as the slot
    // has no item before the first round.
    for (const auto& [cell, calm] :
         {std::pair(BACKPACK + "Items/Cells/Item", false), {HERO + "Slots/Pet/Item", true}}) {
        ASSERT_TRUE(probe->tap(cell));
        probe->run(0.6f);
        ASSERT_TRUE(probe->tap("Menu/ItemCard/Panel/Card/Buttons/Equip"));
        probe->step();
        EXPECT_EQ(camera.calm, calm);
        probe->run(3);
    }
}

TEST_F(WardrobeTest, WhatIsPutOnShowsAtOnceAndTellsOneChange) {
    profile().SetEquipment(1, EquipmentType::WEAPON, item(SPEAR, 1));
    // Added before the ring, so it fills the first cell, which is the one tapped.
    profile().AddBackpack(item(AXE_EPIC, 9));
    profile().AddBackpack(item(BULL_RING, 1));
    open();
    Runtime::Screen::resize(1706, 720);  // the tab lies a hair beside its place then
    probe->step();
    ASSERT_TRUE(probe->tap(BACKPACK + "Items/Cells/Item"));
    probe->run(0.6f);
    ASSERT_TRUE(probe->tap("Menu/ItemCard/Panel/Card/Buttons/Equip"));
    EXPECT_EQ(nameOf(profile().GetWeapon()), "AXE_EPIC:9");
    // The axe has left the backpack, the ring has moved up, and the spear that was worn is
    // appended behind it.
    EXPECT_EQ(backpack(), (Strings{"BULL_RING:1", "SPEAR:1"})) << "the old one goes to the end";
    EXPECT_TRUE(shown("Wardrobe/Hero/Pivot/Halvard/Model/Armature/Hips/Spine/RightArm/RightHand/Axe"));
    const auto attack = std::to_string(profile().heroParams->GetTotalDamage());
    EXPECT_EQ(text(HERO + "Stats/Attack/Value"), attack);
    EXPECT_EQ(text(HERO + "Stats/Speed/Value"), "80%");

    // The change is not told at once; it must have come up within the next 1.2 seconds.
    EXPECT_TRUE(toasts().empty());
    probe->run(1.2f);
    ASSERT_EQ(toasts().size(), 1u) << "attack changed, so health isn't told";
    // Searching backwards from position 0 only finds a match at the very start, so this checks the
    // beginning of the message and leaves the amount open.
    EXPECT_EQ(toasts()[0].rfind(say("{Attack} +"), 0), 0u) << toasts()[0];

    probe->run(3);
    ASSERT_TRUE(probe->tap(HERO + "Slots/Weapon/Item"));
    probe->run(0.6f);
    // The same button takes an item off when the card was opened from a slot.
    ASSERT_TRUE(probe->tap("Menu/ItemCard/Panel/Card/Buttons/Equip"));
    EXPECT_FALSE(profile().GetWeapon());
    EXPECT_EQ(backpack(), (Strings{"BULL_RING:1", "SPEAR:1", "AXE_EPIC:9"}));
    EXPECT_EQ(text(HERO + "Stats/Speed/Value"), "100%") << "bare hands";
    probe->run(1.2f);
    EXPECT_EQ(toasts().back().rfind(say("{Attack} -"), 0), 0u) << toasts().back();
    // The result of this tap is left unchecked, because the slot is empty by now; what counts is
    // that no card follows.
    probe->tap(HERO + "Slots/Weapon/Item");
    probe->run(0.5f);
    EXPECT_FALSE(shown("Menu/ItemCard")) << "an empty slot opens nothing";
}

TEST_F(WardrobeTest, WhoeverLeavesAtOnceIsToldNoChangeInHisRun) {
    profile().AddBackpack(item(AXE_EPIC, 9));
    open();
    ASSERT_TRUE(probe->tap(BACKPACK + "Items/Cells/Item"));
    probe->run(0.6f);
    ASSERT_TRUE(probe->tap("Menu/ItemCard/Panel/Card/Buttons/Equip"));
    probe->run(0.5f);
    // The menu is hidden half a second after the item was put on, before the message is due. By
    // the end 1.5 seconds have passed, enough for it to have appeared if hiding had not cancelled
    // it.
    menu().Hide();
    probe->run(1);
    EXPECT_TRUE(toasts().empty());
}

TEST_F(WardrobeTest, NoChangeIsToldInFrontOfWhatOpens) {
    const struct {
        std::string button, close;
        // Seconds between putting the axe on and tapping the other button, in the second round for
        // each entry. With 1.5 the message is already up and has to go; with 0.7 or 0.93 it would
        // fall due while the other window is still on its way.
        float late = 1.5f;
    } OTHERS[] = {{HERO + "Choose", "Menu/HeroSelection/Panel/Close"},
                  {BACKPACK + "Head/Fuse", "Menu/Fuse/Body/Close"},
                  {BACKPACK + "Scrolls/Cells/Scroll", "Menu/CurrencyInfo/Panel/Close"},
                  {HERO + "Name/Info", "Menu/Tabs/Equipment/Content/About/Panel/Close"},
                  {TOP + "Energy", "Menu/EnergyBox/Panel/Close", 0.7f},
                  {BAR + "BankSmall", BAR + "EquipmentSmall", 0.93f}};  // still on its way after a second
    // Without a scroll in the profile there would be no cell for the third entry to tap.
    profile().AddScroll(RING_SCROLL, 1);
    open();
    for (const auto& other : OTHERS)
        for (const float before : {0.6f, other.late}) {  // it is told after a second
            profile().AddBackpack(item(AXE_EPIC, 9));
            tab().UpdateMenu();
            probe->step();
            ASSERT_TRUE(probe->tap(BACKPACK + "Items/Cells/Item"));
            probe->run(0.6f);
            ASSERT_TRUE(probe->tap("Menu/ItemCard/Panel/Card/Buttons/Equip"));
            probe->run(before);
            // Proves the starting point of the round: no message yet before a second has passed,
            // and a visible one after it.
            EXPECT_EQ(toasts().empty(), before < 1);
            ASSERT_TRUE(probe->tap(other.button));
            probe->run(1);
            EXPECT_TRUE(toasts().empty()) << other.button << ", " << before;
            ASSERT_TRUE(probe->tap(other.close));
            probe->run(1);
            // Empties the slot directly in the profile, so that the axe of the next round is a
            // change again and would be told.
            profile().SetEquipment(1, EquipmentType::WEAPON, nullptr);
        }
}

TEST_F(WardrobeTest, AReferenceThatFitsNothingChangesNothing) {
    profile().SetEquipment(2, EquipmentType::ARMOR, item(QUEEN_ARMOR, 3));
    profile().AddBackpack(item(AXE, 1));
    open();
    // A knife that this test has given to nobody. Without a hero's id the reference counts as one
    // to the backpack, so equipping searches there in vain and un-equipping refuses. Once the id
    // is set to 1 the roles swap, which gives four different messages, each logged once.
    EquipmentRef gone;
    gone.currency = KNIFE;
    gone.level = 1;
    tab().OnEquipBtnClick(gone);
    EXPECT_EQ(lines("Item to equip not found in backpack: " + gone.ToString()), 1);
    tab().OnUnEquipBtnClick(gone);
    EXPECT_EQ(lines("Trying to un-equip not equipped item: " + gone.ToString()), 1);
    gone.equippedByHeroId = 1;
    tab().OnEquipBtnClick(gone);
    EXPECT_EQ(lines("Trying to equip already equipped item: " + gone.ToString()), 1);
    tab().OnUnEquipBtnClick(gone);
    EXPECT_EQ(lines("Item to un-equip not found in equipment: " + gone.ToString()), 1);
    EXPECT_EQ(backpack(), Strings{"AXE:1"});

    // What the other hero wears comes off him.
    profile().SetEquipment(1, EquipmentType::ARMOR, item(DRAGON_SKIN_ARMOR, 2));
    // Points to the armour of hero 2 while hero 1 is the current one. It must go to the end of the
    // backpack, and the armour of hero 1 must stay where it is.
    EquipmentRef others;
    others.currency = QUEEN_ARMOR;
    others.level = 3;
    others.equippedByHeroId = 2;
    others.equippedAt = EquipmentType::ARMOR;
    tab().OnUnEquipBtnClick(others);
    EXPECT_EQ(backpack(), (Strings{"AXE:1", "QUEEN_ARMOR:3"}));
    EXPECT_EQ(nameOf(profile().GetArmor()), "DRAGON_SKIN_ARMOR:2");
    EXPECT_FALSE(profile().GetEquipmentItem(2, EquipmentType::ARMOR));
}

TEST_F(WardrobeTest, TheHerosCardClosesWhereAnotherMayBeChosen) {
    open();
    // Once shortly after the card was asked for and once a full second later: opening the choice
    // of heroes must close the card in both cases.
    for (const float opening : {0.1f, 1.0f}) {
        ASSERT_TRUE(probe->tap(HERO + "Name/Info"));
        probe->run(opening);
        ASSERT_TRUE(probe->tap(HERO + "Choose"));
        probe->run(1);
        EXPECT_TRUE(shown("Menu/HeroSelection"));
        EXPECT_FALSE(shown("Menu/Tabs/Equipment/Content/About"));
        menu().heroSelectionMenu->Hide();
    }
}

TEST_F(WardrobeTest, AClickBesideTheHerosCardOnlyClosesIt) {
    // Fifteen levels make fifteen separate cells, as equal axes would share one. This way there
    // are items around the card that a click could hit.
    for (int level = 1; level <= 15; ++level) profile().AddBackpack(item(AXE, level));
    open();
    for (const Runtime::Vector2 beside : {Runtime::Vector2{134, 250}, {126, 1490}, {540, 1740}}) {
        ASSERT_TRUE(probe->tap(HERO + "Name/Info"));
        probe->run(0.5f);
        picture("hero-card");
        // A tap on the panel itself must leave the card open.
        tap("Menu/Tabs/Equipment/Content/About/Panel/Heading");
        EXPECT_TRUE(shown("Menu/Tabs/Equipment/Content/About"));
        // Two clicks on the same spot: the first closes the card, and the second must not reach an
        // item that lies beneath.
        tapAt(beside, 0.2f);
        tapAt(beside, 0.8f);
        EXPECT_FALSE(shown("Menu/Tabs/Equipment/Content/About")) << beside.x << ", " << beside.y;
        EXPECT_FALSE(shown("Menu/ItemCard"));
    }
}

TEST_F(WardrobeTest, NoItemOfOneHeroOpensBesideTheChoiceOfAnother) {
    profile().AddBackpack(item(AXE, 1));
    open();
    ASSERT_TRUE(probe->tap(BACKPACK + "Items/Cells/Item"));
    // Follows the tap on the item without the 0.6 seconds that other tests leave its card for
    // opening. Whichever card was on its way must give way to the choice of heroes.
    ASSERT_TRUE(probe->tap(HERO + "Choose"));
    probe->run(1);
    EXPECT_TRUE(shown("Menu/HeroSelection"));
    EXPECT_FALSE(shown("Menu/ItemCard"));
}

TEST_F(WardrobeTest, TheEnergysCountdownLeavesTheHerosNameFree) {
    leaveEnergy(3);
    open();
    // The y of a rectangle is its lower edge here, so the check below says that the countdown
    // doesn't hang out under the top bar, where the hero's name begins.
    const auto lowest = [&](const std::string& path) { return Runtime::rectangle(*probe->object(path)).pixels().y; };
    ASSERT_TRUE(shown(TOP + "Energy/Timer"));
    EXPECT_GE(lowest(TOP + "Energy/Timer"), lowest("Menu/Top"));
}

TEST_F(WardrobeTest, ScrollsAndSuppliesTellWhatTheyAreGoodFor) {
    open();
    EXPECT_TRUE(probe->object(BACKPACK + "Empty")->get<Runtime::Text>()->enabled());
    EXPECT_FALSE(shown(BACKPACK + "Scrolls"));

    // Both sections get one entry with a count of zero, and they treat it differently: the scroll
    // keeps a cell that says x0, while the LIFE bonus gets none, so the supplies list only the two
    // keys.
    profile().AddScroll(WEAPON_SCROLL, 0);
    profile().AddScroll(PET_SCROLL, 7);
    profile().AddBonus(BonusType::LIFE, 0);
    profile().AddBonus(BonusType::GOLD_CHEST_KEY, 2);
    tab().UpdateMenu();
    EXPECT_FALSE(probe->object(BACKPACK + "Empty")->get<Runtime::Text>()->enabled());
    // Collects the first text found below each cell, in the order of the cells.
    const auto counts = [&](const std::string& section) {
        Strings found;
        for (const auto* cell : probe->object(BACKPACK + section + "/Cells")->children())
            found.push_back(cell->below<Runtime::Text>()->text());
        return found;
    };
    EXPECT_EQ(counts("Scrolls"), (Strings{"x0", "x7"})) << "a scroll that ran out keeps its cell";
    EXPECT_EQ(counts("Supplies"), Strings{"x2"});
    EXPECT_EQ(text(BACKPACK + "Supplies/Title/Text"), say("{Supplies}"));
    probe->step();

    const std::string popup = "Menu/CurrencyInfo";
    // Pushes the list up by 700, since scrolls and supplies have to be within reach of a tap.
    ASSERT_TRUE(probe->drag(BACKPACK + "Head", {0, 700}));
    probe->run(1);
    ASSERT_TRUE(probe->tap(BACKPACK + "Scrolls/Cells/Scroll"));
    probe->run(0.5f);
    // The window is shared by scrolls and supplies. It hides the quantity for a scroll and must
    // bring it back for the supply that is opened next.
    EXPECT_FALSE(probe->object(popup + "/Panel/Quantity")->get<Runtime::Text>()->enabled());
    ASSERT_TRUE(probe->tap(popup + "/Panel/Close"));
    probe->run(0.6f);
    EXPECT_FALSE(shown(popup));
    ASSERT_TRUE(probe->tap(BACKPACK + "Supplies/Cells/Supply"));
    probe->run(0.5f);
    EXPECT_EQ(text(popup + "/Panel/Quantity"), say("{Quantity}: 2"));
    EXPECT_EQ(text(popup + "/Panel/Name"), say("{GOLD_CHEST_KEY}"));
    EXPECT_EQ(text(popup + "/Panel/Description"), say("{GOLD_CHEST_KEY_Description}"));
}

TEST_F(WardrobeTest, BadgesAreCountedFromTheProfile) {
    // The tab is never opened in this test, so the answers can't depend on cells that were built
    // for display.
    EXPECT_FALSE(tab().CanDressSomething());
    profile().AddBackpack(item(BULL_RING, 1));
    EXPECT_FALSE(tab().CanDressSomething()) << "items for any hero never count";
    profile().AddBackpack(item(QUEEN_ARMOR, 1));
    EXPECT_FALSE(tab().CanDressSomething()) << "made for the other hero";
    profile().AddBackpack(item(DRAGON_SKIN_ARMOR, 1));
    EXPECT_TRUE(tab().CanDressSomething());
    profile().SetEquipment(1, EquipmentType::ARMOR, item(WOLF_HUNTER_ARMOR, 1));
    // The better-known case of an occupied slot: the dragon skin still lies in the backpack, but
    // with armour already worn it no longer counts.
    EXPECT_FALSE(tab().CanDressSomething());

    profile().SetCoins(1000000);
    // Coins alone are not enough for an upgrade; the worn armour counts only once scrolls for
    // armour are there, too.
    EXPECT_EQ(tab().heroSlotsPanel->GetItemsReadyForUpgrade(), 0);
    profile().AddScroll(ARMOR_SCROLL, 100);
    EXPECT_EQ(tab().heroSlotsPanel->GetItemsReadyForUpgrade(), 1);
}

TEST_F(WardrobeTest, EachHeroHasGearOfHisOwn) {
    profile().SetEquipment(2, EquipmentType::ARMOR, item(QUEEN_ARMOR_RARE, 3));
    profile().AddBackpack(item(HUGE_AXE, 1));
    profile().AddBackpack(item(AXE, 1));
    open();
    // Looked up anew at each call, so no pointer is kept across a change of hero.
    const auto portrait = [&] { return probe->object(HERO + "Heroes/View/Hero"); };
    const auto chosen = [&] { return portrait()->child("Chosen")->get<Runtime::Image>()->enabled(); };
    EXPECT_EQ(probe->object(HERO + "Heroes/View")->children().size(), 1u);
    EXPECT_TRUE(chosen());

    const std::string window = "Menu/HeroSelection";
    ASSERT_TRUE(probe->tap(HERO + "Choose"));
    probe->run(0.1f);
    EXPECT_TRUE(shown("Heroes/Hero/Pivot/Halvard"));
    ASSERT_TRUE(probe->tap(window + "/Panel/Cells/Second"));
    EXPECT_TRUE(shown("Heroes/Hero/Pivot/Runa"));
    EXPECT_FALSE(shown("Heroes/Hero/Pivot/Halvard"));
    // Looking at the second hero changes the figure shown but not the profile; only the Select
    // button does that.
    EXPECT_EQ(profile().GetCurrentHeroId(), 1) << "he only looks";
    ASSERT_TRUE(probe->tap(window + "/Panel/Select"));
    probe->step();
    EXPECT_FALSE(shown(window));
    EXPECT_FALSE(shown("Heroes"));
    EXPECT_EQ(profile().GetCurrentHeroId(), 2);
    // The backpack holds both axes all along. Each hero sees just the one he can wear, so the list
    // changes with the choice.
    EXPECT_EQ(cells(), Strings{"HUGE_AXE:1"});
    EXPECT_EQ(text(HERO + "Name/Text"), say("{HeroName2}"));
    EXPECT_TRUE(shown("Wardrobe/Hero/Pivot/Runa"));
    EXPECT_FALSE(chosen()) << "the carousel holds the first hero only";

    // A tap on the portrait chooses the hero directly, without the window and its button.
    tap(HERO + "Heroes/View/Hero");
    EXPECT_EQ(profile().GetCurrentHeroId(), 1);
    EXPECT_TRUE(chosen());
    EXPECT_EQ(cells(), Strings{"AXE:1"});
}

TEST_F(WardrobeTest, ASecondTapOnTheChosenHeroOpensNoItem) {
    for (int level = 1; level <= 15; ++level) profile().AddBackpack(item(AXE, level));
    open();
    tap(HERO + "Choose");
    // The first tap closes the window, so the second could fall through to the list behind it. The
    // offset moves both taps to a spot where an item lies.
    tapTwice("Menu/HeroSelection/Panel/Select", {0, 25});  // not between two rows of items
    EXPECT_FALSE(shown("Menu/HeroSelection"));
    EXPECT_FALSE(shown("Menu/ItemCard"));

    tap(HERO + "Choose");
    picture("hero-selection");
    tapTwice("Menu/HeroSelection/Dim", {-492, -400});
    EXPECT_FALSE(shown("Menu/HeroSelection")) << "beside it";
    EXPECT_FALSE(shown("Menu/ItemCard"));
}

TEST_F(WardrobeTest, OpensForAPlayerWhoHasLostTheHeroHeChose) {
    profile().SetCurrentHero(1);
    open();
    const auto other = profile().GetHeroStructure(2);
    // Only hero 2 is put back, although hero 1 was the chosen one. The tab must then show an empty
    // list until a hero who exists is chosen.
    profile().ClearHeroes();
    profile().SetHeroById(2, other);
    tab().UpdateMenu();
    EXPECT_TRUE(cells().empty());
    profile().SetCurrentHero(2);
    tab().UpdateMenu();
    EXPECT_EQ(text(HERO + "Name/Text"), say("{HeroName2}"));
}

TEST_F(WardrobeTest, AFingerTurnsTheFigureWhichSwingsBack) {
    open();
    const auto* pivot = probe->object("Wardrobe/Hero/Pivot");
    ASSERT_TRUE(probe->drag(TAB + "Hero/Turn", {180, 0}));
    // 180 units at half a degree each are 90 degrees, and turning against the clock from 0 gives
    // 360 - 90 = 270.
    EXPECT_NEAR(pivot->localAngles().y, 270, 10) << "half a degree a unit, against the clock";
    probe->run(1.1f);
    // The remainder measures the distance to the nearest full turn, so 359.95 counts as -0.05 and
    // not as far away from 0.
    EXPECT_LT(std::abs(std::remainder(pivot->localAngles().y, 360.0f)), 0.1f);
    // The sideways drag belongs to the figure and must not switch the menu to a neighbouring tab.
    EXPECT_EQ(menu().GetSelectedIndex(), Korvath::GUI::MainMenu::MainMenuScreenIndex::EQUIPMENTS);

    // Sixty different levels make sixty cells, which gives the list enough length to scroll.
    for (int i = 0; i < 60; ++i) profile().AddBackpack(item(AXE, 1 + i));
    tab().UpdateMenu();
    probe->step();
    const float before = probe->object(TAB + "Hero")->position().y;
    ASSERT_TRUE(probe->drag(TAB + "Hero/Turn", {0, 200}));
    EXPECT_GT(probe->object(TAB + "Hero")->position().y, before + 150) << "upwards it moves the list";
}

TEST_F(WardrobeTest, TheFigureTurnsAsFarInEveryWindow) {
    open();
    const auto* pivot = probe->object("Wardrobe/Hero/Pivot");
    for (const auto& [width, height] : {std::pair{540, 960}, {1920, 1080}, {540, 1200}}) {
        Runtime::Screen::resize(width, height);
        probe->step();
        // The drag is given in pixels, so it is multiplied by the canvas scale to stay 180 units
        // long. At a scale of 0.5 that would be 90 pixels, and the figure would still turn by 90
        // degrees.
        ASSERT_TRUE(probe->drag(TAB + "Hero/Turn", {180 * Runtime::Canvas::screenScale(), 0}));
        EXPECT_NEAR(pivot->localAngles().y, 270, 10) << width << " x " << height;
        probe->run(1.1f);
    }
}

TEST_F(WardrobeTest, TheInformationGoesWithTheTab) {
    const std::string about = "Menu/Tabs/Equipment/Content/About";
    for (const float opened : {0.5f, 0.02f})
        for (const auto tab : {Screen::MAP, Screen::TALENTS, Screen::BANK}) {
            open();
            ASSERT_TRUE(probe->tap(HERO + "Name/Info"));
            // With 0.02 seconds the information has barely begun to open when the tab is left; it
            // must end up closed all the same.
            probe->run(opened);
            EXPECT_EQ(text(about + "/Panel/Stats/Attack/Value"), "125");
            EXPECT_EQ(text(about + "/Panel/Stats/Health/Value"), "500");
            menu().GoToScreen(tab, false);
            probe->run(1.5f);
            ASSERT_FALSE(probe->object(about)->activeSelf()) << static_cast<int>(tab) << " after " << opened;
        }
}

}  // namespace
