/*
 * Opens items of the backpack on their card and upgrades, rerolls, equips and takes them apart,
 * checking the profile and what the card then says. Much of it is about timing: taps are placed at
 * fixed points with exact pauses, because the same spot may hold another button, or another
 * screen, a moment later. To look at the time between a tap and its answer, a test tells the
 * server to hold and later to release. Prices are read from the level table, so they follow the
 * data, and where the server had a part several tests end by comparing both sides.
 */
#include "ItemsSession.h"
#include "data/Progress.h"
#include "features/equipment/EquipmentController.h"
#include "runtime/drawing/Font.h"
#include "runtime/widgets/Pointer.h"

namespace {

struct ItemCards : ItemsSession {
    bool opened() { return probe->object("Menu/ItemCard")->active(); }
    // The row of a level holds the price of leaving it: levelRow(3) is what the step from 3 to 4
    // costs. The level must exist in the table, since the result is dereferenced unchecked.
    static const Korvath::Resources::EquipmentLevelResource& levelRow(int32_t level) {
        return *GameRegister::Get<Korvath::Resources::ResourceManager>()->GetEquipmentLevelResource(level);
    }
    // Finds the first item of the kind whatever its level, so a test should own one of each kind
    // it asks for. An item that is worn isn't in the backpack; those are read through GetWeapon().
    static Korvath::Shared<EquipmentItem> owned(CurrencyType kind) {
        for (const auto& item : profile().GetBackpack())
            if (item->currency == kind) return item;
        return nullptr;
    }
};

TEST_F(ItemCards, AnItemIsUpgradedAndPutOn) {
    receive("KNIFE:3; WEAPON_SCROLL:50; COINS:5000");
    tapCell(BACKPACK, CurrencyType::KNIFE, 3);
    EXPECT_EQ(text(CARD + "Name"), say("{KnifeName}"));
    EXPECT_EQ(text(CARD + "Rarity"), say("<color=#ADADADFF>{common}</color>"));
    EXPECT_EQ(text(CARD + "Buttons/Upgrade/Coins/Price"), std::to_string(levelRow(3).coins));
    EXPECT_EQ(text(CARD + "Scrolls/Text"), say("{WeaponScrollName}: 50/") + std::to_string(levelRow(3).scrolls));
    EXPECT_FALSE(probe->object(CARD + "Info")->active()) << "nothing rolls on it";

    // Read before the tap, since the price is checked as the difference.
    const int32_t coins = profile().GetCoins();
    tap(CARD + "Buttons/Upgrade");
    ASSERT_TRUE(until([&] { return owned(CurrencyType::KNIFE)->level == 4; }));
    EXPECT_EQ(profile().GetCoins(), coins - levelRow(3).coins);
    EXPECT_EQ(text(CARD + "Buttons/Upgrade/Coins/Price"), std::to_string(levelRow(4).coins));
    probe->run(3);
    tap(CARD + "Buttons/Equip");
    probe->run(1);
    EXPECT_FALSE(opened());
    EXPECT_TRUE(menu().itemSpecificationMenu->IsEquipped());
    EXPECT_EQ(textOf(profile().GetWeapon()), "KNIFE:4");
    expectSameAsServer("the upgrade");
}

// One run of clicks on the upgrade button: {{0.1, 1}, 1} is two clicks a tenth of a second apart
// that buy one level together. The long last pause separates a run from the next.
struct Series {
    std::vector<float> pauses;  // behind each click
    int32_t levels;             // that they buy
};

// Many click twice for one level. Whoever clicks on wants more.
TEST_F(ItemCards, ADoubleClickBuysOneLevelAndEachFurtherClickAnother) {
    // The seven runs buy 13 levels and the end of the test two more, from 1 to 16. The scrolls and
    // coins have to last that far, or a click would lead to the shop instead.
    receive("AXE_LEGENDARY:1; WEAPON_SCROLL:900; COINS:90000");
    tapCell(BACKPACK, CurrencyType::AXE_LEGENDARY);
    // Kept as a point on the screen, so that the clicks land there without looking the button up
    // again.
    const auto upgrade = Runtime::Touch::reach(*probe->object(CARD + "Buttons/Upgrade")).value();
    constexpr float FRAME = Runtime::Probe::FRAME;
    const auto answered = [] { return !the<Korvath::Network::Controllers::EquipmentController>().IsItemChanging(); };
    // A second click after 0.1 or 0.35 seconds counts as part of a double click and buys nothing,
    // while after 0.45 it is a click of its own. So five clicks 0.35 apart buy four levels, and
    // two double clicks 0.45 apart buy two.
    for (const auto& [pauses, levels] :
         {Series{{1}, 1}, Series{{0.1f, 1}, 1}, Series{{0.35f, 1}, 1}, Series{{0.1f, 0.1f, 1}, 2},
          Series{{0.35f, 0.35f, 0.35f, 0.35f, 1}, 4}, Series{{0.45f, 1}, 2}, Series{{0.1f, 0.45f, 0.1f, 1}, 2}}) {
        const int32_t before = owned(CurrencyType::AXE_LEGENDARY)->level;
        for (const float pause : pauses) {
            tapAt(upgrade, FRAME);
            ASSERT_TRUE(atOnce(answered));
            // tapAt() has already let one frame pass, so it is taken off to keep the clicks as far
            // apart as the list says.
            probe->run(pause - FRAME);
        }
        EXPECT_EQ(owned(CurrencyType::AXE_LEGENDARY)->level, before + levels) << testing::PrintToString(pauses);
    }

    // Also those count that the server hasn't answered in time.
    const int32_t before = owned(CurrencyType::AXE_LEGENDARY)->level;
    server.tell("hold");
    // The second click falls into the double click and buys nothing, but it is remembered: the one
    // after the release is then the third of its run and buys a level at once.
    for (int click = 0; click < 2; ++click) tapAt(upgrade, 0.05f);
    server.tell("release");
    ASSERT_TRUE(atOnce([&] { return owned(CurrencyType::AXE_LEGENDARY)->level == before + 1; }));
    tapAt(upgrade, FRAME);
    ASSERT_TRUE(atOnce(answered));
    EXPECT_EQ(owned(CurrencyType::AXE_LEGENDARY)->level, before + 2);
    expectSameAsServer("the upgrades");
}

TEST_F(ItemCards, ADoubleClickLeadsNowhereElse) {
    // The scrolls suffice for exactly one step, from 9 to 10, which is also the highest level of
    // this axe. After it the upgrade button goes and "Equip" takes its place.
    receive("AXE:9; KNIFE:1; COINS:90000; WEAPON_SCROLL:" + std::to_string(levelRow(9).scrolls));
    tapCell(BACKPACK, CurrencyType::AXE, 9);
    // A point near the corner of the button, taken now because the button is gone after the first
    // click.
    const Runtime::Box2 upgrade = Runtime::rectangle(*probe->object(CARD + "Buttons/Upgrade")).pixels();
    for (int click = 0; click < 4; ++click) tapAt({upgrade.x + 40, upgrade.y + 40}, 0.2f);
    EXPECT_EQ(owned(CurrencyType::AXE)->level, 10);
    EXPECT_TRUE(opened()) << "\"Equip\" has moved there, and nobody has seen it yet";
    // Together with the pause of the last click this makes half a second without a tap, after
    // which "Equip" has to work.
    probe->run(0.3f);
    tap(CARD + "Buttons/Equip", 1);
    EXPECT_EQ(textOf(profile().GetWeapon()), "AXE:10");

    // He has scrolls for one more.
    give("WEAPON_SCROLL:" + std::to_string(levelRow(1).scrolls));
    closeRewards();
    tapCell(BACKPACK, CurrencyType::KNIFE);
    // The first click uses up the scrolls for the step from 1 to 2. The second must not be taken
    // as a wish for another level, which would lead to the shop.
    for (int click = 0; click < 2; ++click) tap(CARD + "Buttons/Upgrade", 0.2f);
    probe->run(1);
    EXPECT_EQ(owned(CurrencyType::KNIFE)->level, 2);
    EXPECT_TRUE(opened());
    EXPECT_EQ(menu().GetSelectedIndex(), Screen::EQUIPMENTS);
}

TEST_F(ItemCards, WhoClicksWhileTheLastLevelIsAwaitedPutsNothingOn) {
    receive("AXE:9; COINS:90000; WEAPON_SCROLL:" + std::to_string(levelRow(9).scrolls));
    tapCell(BACKPACK, CurrencyType::AXE, 9);
    const Runtime::Box2 upgrade = Runtime::rectangle(*probe->object(CARD + "Buttons/Upgrade")).pixels();
    const Runtime::Vector2 place{upgrade.x + 40, upgrade.y + 40};
    server.tell("hold");
    // These clicks are half a second apart, too slow for a double click, and the second one comes
    // while the first is still unanswered.
    for (int click = 0; click < 2; ++click) tapAt(place, 0.5f);
    server.tell("release");
    ASSERT_TRUE(until([&] { return owned(CurrencyType::AXE)->level == 10; }));
    for (int click = 0; click < 2; ++click) tapAt(place, 0.5f);
    EXPECT_TRUE(opened()) << "\"Equip\" has moved there, and he clicks on";
    // With the half second of the last click he has now paused for 0.8 seconds, so the next tap is
    // meant for "Equip" and closes the card.
    probe->run(0.3f);
    tapAt(place, 0.5f);
    EXPECT_FALSE(opened());
}

// The first items of the backpack lie where the card has its button.
TEST_F(ItemCards, WhoFindsEquipUnderTheMouseIsntKeptWaiting) {
    receive("AXE:1");
    const auto place = Runtime::Touch::reach(cell(BACKPACK, CurrencyType::AXE, 1).object()).value();
    // The first tap opens the card and the second, 0.55 seconds later at the same point, has to
    // put the axe on. The guard against clicking on applies after an upgrade, not after opening.
    for (const float pause : {0.55f, 1.0f}) tapAt(place, pause);
    EXPECT_EQ(textOf(profile().GetWeapon()), "AXE:1");
}

TEST_F(ItemCards, TheNextItemTakesItsFirstClickAtOnce) {
    receive("AXE:1; KNIFE:1; COINS:90000; WEAPON_SCROLL:90");
    tapCell(BACKPACK, CurrencyType::AXE);
    tap(CARD + "Buttons/Upgrade", 0);
    menu().itemSpecificationMenu->Show(cell(BACKPACK, CurrencyType::KNIFE, 1).AsItemRef(), {});
    // Within 0.3 seconds a second click on the same item would be part of a double click. It
    // counts here because the card has changed to the knife in between.
    probe->run(0.3f);
    tap(CARD + "Buttons/Upgrade");
    EXPECT_EQ(owned(CurrencyType::KNIFE)->level, 2);
}

TEST_F(ItemCards, WhoLacksMaterialsIsLedToTheShop) {
    receive("KNIFE:8; COINS:5000; AXE_RARE:1");
    tapCell(BACKPACK, CurrencyType::KNIFE, 8);
    EXPECT_NE(text(CARD + "Scrolls/Text").find("<color=#FF4A4A>0</color>/"), std::string::npos);
    tap(CARD + "Buttons/Upgrade");
    ASSERT_TRUE(until([&] { return !opened(); }));
    EXPECT_TRUE(until([&] { return menu().GetSelectedIndex() == Screen::BANK; }));

    menu().GoToScreen(Screen::EQUIPMENTS, true);
    probe->run(1);
    tapCell(BACKPACK, CurrencyType::AXE_RARE);
    // Line3 carries the first property. He owns no runes, so the reroll leads to the shop just as
    // the missing scrolls did.
    tap(CARD + "Lines/Line3/Reroll");
    EXPECT_TRUE(until([&] { return !opened() && menu().GetSelectedIndex() == Screen::BANK; }));

    menu().GoToScreen(Screen::EQUIPMENTS, true);
    probe->run(1);
    // One coin less than the price. The scrolls are still missing as well, yet the coins are asked
    // for first.
    profile().SetCoins(levelRow(8).coins - 1);
    tapCell(BACKPACK, CurrencyType::KNIFE, 8);
    tap(CARD + "Buttons/Upgrade");
    EXPECT_EQ(text("Dialogs/CoinsBox/Panel/Buttons/Buy/Label"), "x1") << "for the one coin that is missing";
}

// The price of one of the day's offers comes to lie where the button was.
TEST_F(ItemCards, WhoTapsOnAfterHisLastScrollBuysNothing) {
    receive("BULL_RING:1");
    tapCell(BACKPACK, CurrencyType::BULL_RING);
    // The point is kept because the card closes on the first click, and the later ones fall on
    // whatever the shop shows there.
    const auto place = Runtime::Touch::reach(*probe->object(CARD + "Buttons/Upgrade")).value();
    for (int click = 0; click < 5; ++click) {
        tapAt(place, 0.2f);
        EXPECT_FALSE(shown("Dialogs/MessageBox")) << "after click " << click;
    }
    EXPECT_FALSE(opened());
    EXPECT_EQ(menu().GetSelectedIndex(), Screen::BANK);
    // He goes on ever more slowly, with up to 1.1 seconds between two of these taps, and still
    // none of them may open the purchase.
    for (const float pause : {0.6f, 1.1f, 1.6f}) {
        tapAt(place, pause);
        EXPECT_FALSE(shown("Dialogs/MessageBox")) << "many upgrade as slowly";
    }
    // With the last pause of 1.6 this makes 3.6 seconds of rest, enough for the tap to count as a
    // new decision.
    probe->run(2);
    tapAt(place, 1);
    EXPECT_TRUE(shown("Dialogs/MessageBox")) << "now he means it";
    tap("Dialogs/MessageBox/Panel/Buttons/Cancel");

    // A tap on the offer itself, by its path, shows that buying works normally after all that.
    tap("Menu/Tabs/Bank/Content/List/Shelves/Specials/Cells/Offer/Get");
    closeRewards();
    EXPECT_FALSE(profile().GetScrolls().empty()) << "what he came for";
}

TEST_F(ItemCards, AdviseWhoCantGetScrollsInTheShop) {
    receive("AXE_LEGENDARY:40; COINS:90000");
    tapCell(BACKPACK, CurrencyType::AXE_LEGENDARY, 40);
    // The first time he is led to the shop, where there is still an offer to take.
    tap(CARD + "Buttons/Upgrade", 1.5f);
    tap("Menu/Tabs/Bank/Content/List/Shelves/Specials/Cells/Offer/Get");  // all that there is for today
    closeRewards();
    tap("Menu/Bottom/Buttons/EquipmentSmall", 1);
    tapCell(BACKPACK, CurrencyType::AXE_LEGENDARY, 40);
    // What he got there doesn't suffice for level 40 and there is no more to be had, so the card
    // stays open and gives advice instead of sending him back in vain.
    for (int click = 0; click < 4; ++click) tap(CARD + "Buttons/Upgrade", 0.3f);
    EXPECT_TRUE(opened());
    EXPECT_EQ(menu().GetSelectedIndex(), Screen::EQUIPMENTS);
    EXPECT_EQ(text(CARD + "Scrolls/Highest"), say("{NotEnoughScrollsOfKind}"));
    EXPECT_FALSE(shown(CARD + "Scrolls/Text"));
    picture("card-advice");
    tap(CARD + "Close", 1);
    profile().SetCoins(0);
    tapCell(BACKPACK, CurrencyType::AXE_LEGENDARY, 40);
    // The advice doesn't outlast the card: after reopening it appears again once he tries to
    // upgrade.
    EXPECT_FALSE(shown(CARD + "Scrolls/Highest"));
    tap(CARD + "Buttons/Upgrade", 1);
    EXPECT_TRUE(shown(CARD + "Scrolls/Highest")) << "before he pays for coins";
    tap("Dialogs/CoinsBox/Panel/Close", 1);
    tap(CARD + "Buttons/Equip", 1);
    EXPECT_EQ(profile().GetWeapon()->level, 40) << "all else goes on";
}

TEST_F(ItemCards, TellWhatARuneDoesWhereOneCanBeUsed) {
    receive("AXE_LEGENDARY:1; KNIFE:1; AXE_RARE:1");
    for (const auto& [kind, rolls] :
         {std::pair(CurrencyType::AXE_LEGENDARY, true), {CurrencyType::KNIFE, false}, {CurrencyType::AXE_RARE, true}}) {
        // The knife has no properties that could be rolled, so a note about runes would be of no
        // use on its card.
        tapCell(BACKPACK, kind);
        EXPECT_EQ(shown(CARD + "RuneNote"), rolls) << Runtime::nameOf(kind);
        tap(CARD + "Close", 1);
    }
}

TEST_F(ItemCards, OfferWhatIsPossible) {
    receive("AXE:9; AXE:10; AXE_RARE:1; AXE_LEGENDARY:60; KNIFE:5");
    // Answers "possible" while the button is there and otherwise the sentence that stands in its
    // place. The card is hidden again so that the next cell can be tapped.
    const auto upgrade = [&](CurrencyType kind, int32_t level) {
        tapCell(BACKPACK, kind, level);
        const bool upgradable = probe->object(CARD + "Buttons/Upgrade")->active();
        const std::string highest = text(CARD + "Scrolls/Highest");
        menu().itemSpecificationMenu->Hide();
        probe->run(1);
        return upgradable ? "possible" : highest;
    };
    EXPECT_EQ(upgrade(CurrencyType::AXE, 9), "possible");
    // Two different limits: this axe ends at its own level 10, the legendary one at 60, where no
    // further upgrade exists. Each has its own sentence.
    EXPECT_EQ(upgrade(CurrencyType::AXE, 10), say("{ItemMaxLevelReached}"));
    EXPECT_EQ(upgrade(CurrencyType::AXE_LEGENDARY, 60), say("{MaximumUpgradeReached}"));

    tapCell(BACKPACK, CurrencyType::AXE_RARE);
    tap(CARD + "Info");
    EXPECT_EQ(text("Menu/ItemProperties/Panel/Lines/Line1/Text"),
              say("{AttackSpeedPropDesc}: <color=#00ff00>2-6%</color>"));
    probe->run(1);
    tap("Menu/ItemProperties/Panel/Close");
    probe->run(1);
    tap(CARD + "Close");
    probe->run(1);

    const int32_t coins = profile().GetCoins();
    // Taken while the knife still exists, so that the end of the test can ask for the card of an
    // item that is gone.
    const auto knife = cell(BACKPACK, CurrencyType::KNIFE, 5).AsItemRef();
    tapCell(BACKPACK, CurrencyType::KNIFE, 5);
    tap(CARD + "TakeApart");
    probe->run(1);
    const std::string promised = text("Menu/TakeApart/Panel/Refund/Coins/Count");
    tap("Menu/TakeApart/Panel/Buttons/Ok");
    ASSERT_TRUE(until([&] { return !owned(CurrencyType::KNIFE); }));
    // The window's promise has to match what was really paid out, so both are compared as the text
    // "x" and the number.
    EXPECT_EQ("x" + std::to_string(profile().GetCoins() - coins), promised);
    closeRewards();
    menu().itemSpecificationMenu->Show(knife, {});
    EXPECT_FALSE(opened()) << "for an item that is gone";
}

TEST_F(ItemCards, TellOfTheHighestLevelInLettersAsLargeAsTheOthers) {
    receive("AXE:10; AXE_LEGENDARY:60");
    for (const std::string& language : Runtime::Localisation::languages()) {
        Runtime::Localisation::setLanguage(language);
        menu().UpdateAllParameters(true, true);
        probe->step();  // cells change places
        for (const auto& [kind, level] : {std::pair(CurrencyType::AXE, 10), {CurrencyType::AXE_LEGENDARY, 60}}) {
            tapCell(BACKPACK, kind, level);
            const auto& line = *probe->object(CARD + "Scrolls/Highest")->get<Runtime::Text>();
            // Text that had been shrunk to fit its box would be lower than one line at the full
            // font size. The factor leaves five percent for rounding.
            EXPECT_GT(line.textSize().y, 0.95f * line.fontSize() * Runtime::Font::LINE) << line.text();
            tap(CARD + "Close", 1);
        }
    }
}

TEST_F(ItemCards, WriteAllPercentagesAlike) {
    receive("AXE_EPIC:1");
    // In English the sign follows the digit directly, as in "2-6%". In German something has to
    // stand between them, so there a digit right before the sign is the mistake.
    for (const auto& [language, joined] : {std::pair("English", true), std::pair("German", false)}) {
        Runtime::Localisation::setLanguage(language);
        menu().UpdateAllParameters(true, true);
        probe->step();  // cells change places
        tapCell(BACKPACK, CurrencyType::AXE_EPIC);
        tap(CARD + "Info", 1);
        for (const auto* shown : probe->object("Menu")->allBelow<Runtime::Text>()) {
            const std::string& words = shown->text();
            // A text may hold several percentages, so the search goes on behind each sign it
            // finds.
            for (size_t at = words.find('%'); at != words.npos; at = words.find('%', at + 1))
                EXPECT_EQ(words[at - 1] >= '0' && words[at - 1] <= '9', joined) << language << ": " << words;
        }
        tap("Menu/ItemProperties/Panel/Close", 1);
        tap(CARD + "Close", 1);
    }
}

TEST_F(ItemCards, APropertyKeepsAwayFromItsReroll) {
    receive("AXE_LEGENDARY:1; EQUIP_REROLL_RUNE:120");
    tapCell(BACKPACK, CurrencyType::AXE_LEGENDARY);
    auto& line = *probe->object(CARD + "Lines/Line3/Text")->get<Runtime::Text>();
    // The text has to end at least 20 units before the edge of its line, behind which the reroll
    // button lies.
    const float room = line.rectangle().width() - 20;
    for (const std::string& language : Runtime::Localisation::languages()) {
        Runtime::Localisation::setLanguage(language);
        for (const auto& [id, name] : Runtime::valuesOf<Korvath::Common::ItemProperty>()) {
            // The text is put straight into the line, so the properties need no item that bears
            // them. The three digits of 199 make for a long number.
            line.setText(Korvath::GUI::Equipment::ItemLines::Property({static_cast<int16_t>(id), 199}));
            EXPECT_LT(line.textSize().x, room) << line.text();
        }
    }
}

TEST_F(ItemCards, ARerollChangesOnePropertyAndEveryPrice) {
    receive("AXE_LEGENDARY:1; EQUIP_REROLL_RUNE:12; WEAPON_SCROLL:50; COINS:5000");
    tapCell(BACKPACK, CurrencyType::AXE_LEGENDARY);
    // The price reads "owned/needed". The first reroll takes 5 of the 12 runes and the next one
    // costs 6, hence "7/6" further down.
    EXPECT_EQ(text(CARD + "Lines/Line4/Reroll/Price"), "12/5");
    // A copy is needed because a reroll changes the item in place, as the wait for a second roll
    // on the same pointer below shows.
    const auto before = owned(CurrencyType::AXE_LEGENDARY)->Clone();
    server.tell("hold");
    tap(CARD + "Lines/Line4/Reroll");
    probe->run(0.5f);
    EXPECT_TRUE(probe->object(CARD + "Lines/Line4/Busy")->active());
    for (const char* other : {"Buttons/Equip", "Buttons/Upgrade", "TakeApart", "Lines/Line5/Reroll"}) {
        EXPECT_FALSE(probe->visible(CARD + other));
        // Pressed directly, past the touch, since a hidden button could not be tapped. Even so it
        // must have no effect while the answer is awaited.
        probe->object(CARD + other)->get<Runtime::Button>()->press();
    }
    probe->run(0.5f);
    EXPECT_TRUE(opened()) << "while an item changes nothing else happens to it";
    EXPECT_FALSE(probe->object("Menu/TakeApart")->active());

    server.tell("release");
    ASSERT_TRUE(until([&] { return owned(CurrencyType::AXE_LEGENDARY)->rollCount == 1; }));
    const auto after = owned(CurrencyType::AXE_LEGENDARY);
    // Line4 shows the second property, index 1. The other three have to be the same as in the
    // copy.
    for (const size_t kept : {0, 2, 3}) EXPECT_TRUE(after->props[kept]->Equals(*before->props[kept]));
    // The price depends on how often the item was rolled, so it changes on each of the four lines
    // and not just on the one that was tapped.
    for (const int number : {3, 4, 5, 6})
        EXPECT_EQ(text(CARD + "Lines/Line" + std::to_string(number) + "/Reroll/Price"), "7/6");
    probe->run(1);
    tap(CARD + "Lines/Line5/Reroll");
    ASSERT_TRUE(until([&] { return after->rollCount == 2; })) << "the card still finds its item";
    probe->run(1);
    tap(CARD + "Buttons/Equip");
    EXPECT_EQ(profile().GetWeapon()->rollCount, 2);
    expectSameAsServer("two rerolls");
}

TEST_F(ItemCards, WhoTapsTwicePaysForOneReroll) {
    receive("AXE_LEGENDARY:1; EQUIP_REROLL_RUNE:50");
    tapCell(BACKPACK, CurrencyType::AXE_LEGENDARY);
    for (const int16_t rerolls : {1, 2}) {
        // Three quick taps make one reroll, and the last pause ends the run, so the second round
        // buys another. With 50 runes it isn't a lack of them that stops the surplus taps.
        for (const float pause : {0.1f, 0.2f, 1.0f}) tap(CARD + "Lines/Line4/Reroll", pause);
        EXPECT_EQ(owned(CurrencyType::AXE_LEGENDARY)->rollCount, rerolls);
    }
    expectSameAsServer("two rerolls");
}

TEST_F(ItemCards, ATapBesideItClosesItAlsoAfterAnUpgradeThatWasLeftInHaste) {
    receive("KNIFE:3; WEAPON_SCROLL:50; COINS:5000");
    tapCell(BACKPACK, CurrencyType::KNIFE, 3);
    tap(CARD + "Buttons/Upgrade", 0);
    ASSERT_TRUE(until([&] { return owned(CurrencyType::KNIFE)->level == 4; }));
    // Hidden as soon as the level has arrived, while the card may still be showing the upgrade.
    // Nothing of that may keep the card from closing the next time.
    menu().itemSpecificationMenu->Hide();
    probe->run(1);
    tapCell(BACKPACK, CurrencyType::KNIFE, 4);
    probe->object("Menu/ItemCard/Dim")->get<Runtime::Button>()->press();
    probe->run(1);
    EXPECT_FALSE(opened());
}

// The answer belongs to the item that was asked about, not to the one that is looked at by then.
TEST_F(ItemCards, ALateAnswerLeavesTheNextItemAlone) {
    receive("KNIFE:3; AXE_RARE:1; WEAPON_SCROLL:50; COINS:5000; EQUIP_REROLL_RUNE:9");
    tapCell(BACKPACK, CurrencyType::KNIFE, 3);
    server.tell("hold");
    tap(CARD + "Buttons/Upgrade", 0);
    menu().itemSpecificationMenu->Hide();
    probe->run(1);
    // The card now shows the axe while the knife's upgrade is still held back by the server.
    menu().itemSpecificationMenu->Show(cell(BACKPACK, CurrencyType::AXE_RARE, 1).AsItemRef(), {});
    server.tell("release");
    ASSERT_TRUE(until([&] { return owned(CurrencyType::KNIFE)->level == 4; }));
    // The knife has just reached level 4, but the card has to go on showing the axe's level.
    EXPECT_EQ(text(CARD + "Item/Stand/Cell/Thing/Level/Text"), "1");
    // The knife's late answer must not leave the card blocked either, so a reroll of the axe has
    // to go through.
    tap(CARD + "Lines/Line3/Reroll");
    ASSERT_TRUE(until([&] { return owned(CurrencyType::AXE_RARE)->rollCount == 1; }));
    EXPECT_TRUE(opened());
    expectSameAsServer("both");
}

}  // namespace
