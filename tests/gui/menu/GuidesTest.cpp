/*
 * Plays a newcomer's way through the menu and checks which tabs have opened, where the guiding
 * arrow points and when putting something on counts as learned. The tests write into the profile,
 * call OnProfileUpdated so that the guides look at it, and let the probe run until tabs and arrow
 * have settled. The arrow is handed on from the bottom bar to the tab and from there to the item's
 * card, so pointsAt takes the arrow's owner as well as its target.
 */
#include "MenuTest.h"
#include "gui/equipment/EquipmentMenu.h"
#include "protocol/Items.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Rectangle.h"
#include "runtime/widgets/SnappingView.h"

namespace {

struct GuidesTest : MenuTest {
    // In the order in which the scroll view holds them. A locked tab is missing here, although its
    // button with the lock stays in the bar.
    std::vector<std::string> tabs() const {
        std::vector<std::string> names;
        for (const auto* tab : menu().screenMenuScrollView->elements()) names.push_back(tab->object().name());
        return names;
    }
    // What the arrow that belongs to the object points at, as far as the eye can tell.
    bool pointsAt(const std::string& owner, const std::string& target) const {
        for (const auto* child : probe->object(owner)->children()) {
            if (child->name() != "ArrowPointer" || !child->active()) continue;
            const auto way = child->child("Container")->position() - probe->object(target)->position();
            // Only x is compared, as the arrow may hang above or below its target. Two objects in
            // one column can't be told apart this way, so targets that a test wants to distinguish
            // have to stand side by side.
            if (std::abs(way.x) >= 1) continue;
            const auto ring = Runtime::rectangle(*child->child("Container")->child("Ring")).pixels();
            const auto shape = Runtime::rectangle(*probe->object(target)).pixels();
            // A ring that is too small is reported without ending the search: the arrow still
            // counts as pointing there, and the caller gets true.
            EXPECT_TRUE(ring.width > shape.width && ring.height > shape.height) << "it crosses " << target;
            return true;
        }
        return false;
    }
};

TEST_F(GuidesTest, LeadOnceToTheFirstItemAndTheFirstTalent) {
    auto& guides = the<Guides>();
    int told = 0;
    guides.GuiTutorialComplete.add([&] { ++told; });
    EXPECT_EQ(tabs(), (std::vector<std::string>{"Bank", "Map", "Settings"}));
    EXPECT_TRUE(shown(BAR + "EquipmentSmall/Lock"));
    for (const char* locked : {"EquipmentSmall", "EquipmentSmall", "TalentsSmall", "EquipmentSmall"}) tap(BAR + locked);
    const auto notices = probe->object("Dialogs/Toasts")->allBelow<Runtime::Text>();
    EXPECT_EQ(std::ranges::count(notices, say("{TabLocked}"), &Runtime::Text::text), 1) << "for all these clicks";
    picture("guide-locked");
    EXPECT_FALSE(guides.IsTutorialPassed());
    menu().GoToScreen(Screen::EQUIPMENTS, true);
    EXPECT_EQ(menu().GetSelectedIndex(), Screen::MAP);

    using Item = Generated::Korvath::Model::EquipmentItem;
    // The first item unlocks Equipment, which takes its place before Map. Map moves from the
    // second place to the third, so a selection kept as a bare position would now show the wrong
    // tab.
    profile().AddBackpack(Korvath::makeShared<Item>(Korvath::Common::CurrencyType::BULL_RING, int16_t{1}));
    guides.OnProfileUpdated();
    probe->run(0.5f);
    EXPECT_EQ(tabs(), (std::vector<std::string>{"Bank", "Equipment", "Map", "Settings"}));
    EXPECT_EQ(menu().GetSelectedIndex(), Screen::MAP) << "the open tab stays in view";
    EXPECT_TRUE(pointsAt("Menu/Bottom", BAR + "EquipmentSmall"));

    const std::string item = "Menu/Tabs/Equipment/Content/List/All/Inventory/Frame/Items/Cells/Item";
    tap(BAR + "EquipmentSmall");
    probe->run(0.5f);
    EXPECT_TRUE(pointsAt("Menu/Tabs/Equipment", item));
    tap(item);
    EXPECT_TRUE(pointsAt("Menu", "Menu/ItemCard/Panel/Card/Buttons/Equip"));
    picture("guide-equip");
    tap("Menu/ItemCard/Panel/Card/Buttons/Equip");
    probe->run(1);
    EXPECT_EQ(Runtime::Preferences::whole(Guides::EQUIP_TUTORIAL_PASSED), 1);
    EXPECT_EQ(told, 0);

    profile().SetCoins(100'000);
    guides.OnProfileUpdated();
    probe->run(0.5f);
    EXPECT_EQ(tabs(), (std::vector<std::string>{"Bank", "Equipment", "Map", "Talents", "Settings"}));
    EXPECT_TRUE(pointsAt("Menu/Bottom", BAR + "TalentsSmall"));
    // No talent has been bought yet, so the lesson is only interrupted: without the coins the tab
    // is locked and its arrow goes, and once he has them again the arrow returns.
    profile().SetCoins(0);  // an item was dearer to him
    guides.OnProfileUpdated();
    probe->run(0.5f);
    EXPECT_TRUE(shown(BAR + "TalentsSmall/Lock"));
    EXPECT_FALSE(pointsAt("Menu/Bottom", BAR + "TalentsSmall"));
    profile().SetCoins(100'000);
    guides.OnProfileUpdated();
    probe->run(0.5f);
    EXPECT_TRUE(pointsAt("Menu/Bottom", BAR + "TalentsSmall"));
    tap(BAR + "TalentsSmall");
    probe->run(0.5f);
    EXPECT_TRUE(pointsAt("Menu/Tabs/Talents", "Menu/Tabs/Talents/Content/Buy/Upgrade"));
    picture("guide-talent");
    // Written into the profile without pressing the button, so the coins stay at 100'000. The
    // arrow must then go because the upgrade is there, not because the money is gone.
    profile().SetTalentUpgrade(1);
    guides.OnProfileUpdated();
    EXPECT_TRUE(guides.IsTutorialPassed());
    EXPECT_EQ(told, 1);
    EXPECT_FALSE(pointsAt("Menu/Bottom", BAR + "TalentsSmall"));

    guides.FinishTutorial();
    EXPECT_EQ(told, 2) << "another player's profile tells it anew";
}

// Whoever looks at what he wears, or takes it off, has still to learn how to put something on.
TEST_F(GuidesTest, TellNobodyToTakeOffWhatHeWears) {
    const std::string tab = "Menu/Tabs/Equipment", list = tab + "/Content/List/All/";
    const std::string worn = list + "Hero/In/Slots/Weapon/Item", cells = list + "Inventory/Frame/Items/Cells/";
    const std::string item = cells + "Ring";
    const std::string button = "Menu/ItemCard/Panel/Card/Buttons/Equip";
    using Item = Generated::Korvath::Model::EquipmentItem;
    profile().SetEquipment(1, Korvath::Common::EquipmentType::WEAPON,
                           Korvath::makeShared<Item>(Korvath::Common::CurrencyType::AXE, int16_t{1}));
    profile().AddBackpack(Korvath::makeShared<Item>(Korvath::Common::CurrencyType::BULL_RING, int16_t{1}));
    the<Guides>().OnProfileUpdated();
    probe->run(0.5f);
    tap(BAR + "EquipmentSmall");
    probe->run(0.5f);
    // New cells are called Item. The ring's gets a name of its own, so that the path ending in
    // Item is free for the axe, which needs a cell once it is taken off.
    probe->object(cells + "Item")->setName("Ring");
    const auto open = [&](const std::string& cell, bool guided) {
        tap(cell, 1);
        ASSERT_TRUE(shown("Menu/ItemCard"));
        EXPECT_EQ(pointsAt("Menu", button), guided) << cell;
    };
    const auto close = [&] { probe->object("Menu/ItemCard/Dim")->get<Runtime::Button>()->press(); };
    const auto expectNothingLearned = [&](const std::string& next) {
        probe->run(1);
        EXPECT_FALSE(shown("Menu/ItemCard"));
        EXPECT_TRUE(pointsAt(tab, next));
        // The 7 is the answer for a missing entry, so a 0 shows that the lesson is really stored
        // as open.
        EXPECT_EQ(Runtime::Preferences::whole(Guides::EQUIP_TUTORIAL_PASSED, 7), 0);
    };
    open(worn, false);
    close();
    expectNothingLearned(item);
    open(item, true);
    close();
    expectNothingLearned(item);
    open(worn, false);
    // On the card of something worn the same button takes it off. That empties the weapon's slot,
    // so the arrow in the list now goes to the axe, while the ring's card is still guided.
    tap(button);
    expectNothingLearned(cells + "Item");  // the weapon that he has just taken off
    open(item, true);
    tap(button, 1);
    EXPECT_EQ(Runtime::Preferences::whole(Guides::EQUIP_TUTORIAL_PASSED), 1);
}

// He has seen the tab only on his way to the chests.
TEST_F(GuidesTest, PointAtTheFirstItemOfWhoHasJustFoundMore) {
    using enum Korvath::Common::CurrencyType;
    // Refreshes the list but doesn't call OnProfileUpdated. The test does that for the ring alone,
    // so the arrow has to fit the longer list that the two later finds leave behind.
    const auto find = [](Korvath::Common::CurrencyType kind) {
        using Item = Generated::Korvath::Model::EquipmentItem;
        profile().AddBackpack(Korvath::makeShared<Item>(kind, int16_t{1}));
        menu().equipmentMenu->UpdateMenu();
    };
    find(BULL_RING);
    the<Guides>().OnProfileUpdated();
    probe->run(0.5f);
    tap(BAR + "BankSmall", 1);
    for (const auto kind : {WOLF_HUNTER_ARMOR, AXE_GREAT}) find(kind);
    tap(BAR + "EquipmentSmall", 1);
    EXPECT_TRUE(
        pointsAt("Menu/Tabs/Equipment", "Menu/Tabs/Equipment/Content/List/All/Inventory/Frame/Items/Cells/Item"));
}

// A spare weapon stands first, but is of no use to him.
TEST_F(GuidesTest, PointAtWhatMakesHimStronger) {
    using enum Korvath::Common::CurrencyType;
    const auto item = [](Korvath::Common::CurrencyType kind) {
        return Korvath::makeShared<Generated::Korvath::Model::EquipmentItem>(kind, int16_t{1});
    };
    const std::string cells = "Menu/Tabs/Equipment/Content/List/All/Inventory/Frame/Items/Cells";
    // Refreshes the list, then demands that the arrow fits the cell at this place and none of the
    // others. The cells are renamed by their place on each call, since they may hold other items
    // after a refresh.
    const auto expectArrowAt = [&](size_t place) {
        menu().equipmentMenu->UpdateMenu();
        probe->run(0.1f);
        const auto& shown = probe->object(cells)->children();
        for (size_t i = 0; i < shown.size(); ++i) {
            shown[i]->setName("Item" + std::to_string(i));
            EXPECT_EQ(pointsAt("Menu/Tabs/Equipment", cells + "/" + shown[i]->name()), i == place) << i;
        }
    };
    profile().SetEquipment(1, Korvath::Common::EquipmentType::WEAPON, item(SPEAR));
    // The spare spear equals the worn one in kind and level, so the arrow passes over place 0 and
    // goes to place 1.
    for (const auto kind : {BULL_RING, SPEAR, WOLF_HUNTER_ARMOR}) profile().AddBackpack(item(kind));
    the<Guides>().OnProfileUpdated();
    probe->run(0.5f);
    tap(BAR + "EquipmentSmall", 1);
    for (int time = 0; time < 2; ++time) expectArrowAt(1);  // though the cells change their items
    profile().AddBackpack(item(SPEAR_GREAT));
    expectArrowAt(0);
    // Now the spare spear is alone. Nothing in the list would make him stronger, yet the arrow
    // stays on the first cell and doesn't vanish.
    std::erase_if(profile().GetBackpack(), [](const auto& owned) { return owned->currency != SPEAR; });
    expectArrowAt(0);
}

TEST_F(GuidesTest, GoOnWhileSomethingBetterWaitsThanWhatHePutsOn) {
    using enum Korvath::Common::CurrencyType;
    const auto item = [](Korvath::Common::CurrencyType kind, int16_t level) {
        return Korvath::makeShared<Generated::Korvath::Model::EquipmentItem>(kind, level);
    };
    const std::string tab = "Menu/Tabs/Equipment", cells = tab + "/Content/List/All/Inventory/Frame/Items/Cells";
    const std::string button = "Menu/ItemCard/Panel/Card/Buttons/Equip";
    profile().SetEquipment(1, Korvath::Common::EquipmentType::WEAPON, item(SPEAR, 1));
    for (const auto& found : {item(SPEAR, 2), item(WOLF_HUNTER_ARMOR, 1)}) profile().AddBackpack(found);
    the<Guides>().OnProfileUpdated();
    probe->run(0.5f);
    tap(BAR + "EquipmentSmall", 1);
    // The flag guided says two things at once: whether the arrow points at the card's button, and
    // whether the lesson counts as learned afterwards, since false compares as 0 and true as 1.
    const auto putOn = [&](size_t place, bool guided) {
        probe->object(cells)->children()[place]->setName("Chosen");
        tap(cells + "/Chosen", 1);
        EXPECT_EQ(pointsAt("Menu", button), guided);
        tap(button, 1);
        EXPECT_EQ(Runtime::Preferences::whole(Guides::EQUIP_TUTORIAL_PASSED, 7), guided);
    };
    // What lies at place 0 isn't what he needs most, so its card gets no arrow and putting it on
    // leaves 0 stored. The arrow waits at place 1, and that item ends the lesson.
    putOn(0, false);
    probe->object(cells)->children()[1]->setName("Shirt");
    EXPECT_TRUE(pointsAt(tab, cells + "/Shirt"));
    putOn(1, true);
}

// Its cell waits elsewhere for the next item.
TEST_F(GuidesTest, PointAtNothingWhenTheItemIsGone) {
    using Item = Generated::Korvath::Model::EquipmentItem;
    const auto find = [] {
        profile().AddBackpack(Korvath::makeShared<Item>(Korvath::Common::CurrencyType::BULL_RING, int16_t{1}));
    };
    find();
    the<Guides>().OnProfileUpdated();
    probe->run(0.5f);
    tap(BAR + "EquipmentSmall", 1);
    EXPECT_TRUE(shown("Menu/Tabs/Equipment/ArrowPointer/Container"));
    profile().GetBackpack().clear();  // taken apart
    menu().equipmentMenu->UpdateMenu();
    probe->run(0.1f);
    EXPECT_FALSE(shown("Menu/Tabs/Equipment/ArrowPointer/Container"));
    // Hiding the arrow must not be final: the next item brings it back.
    find();
    menu().equipmentMenu->UpdateMenu();
    probe->run(0.1f);
    EXPECT_TRUE(shown("Menu/Tabs/Equipment/ArrowPointer/Container"));
}

}  // namespace
