/*
 * Works through the menu by tapping its buttons by path, letting the probe run after each step so
 * that the screens can follow. Nearly all of it goes through tap() and press(), which first clear
 * away results, dialogs and popups lying in front, so the chores don't have to close those
 * themselves. Prices, tokens and worn items are read straight from the profile and the resources
 * to decide whether a step is worth taking. What succeeded is counted by name in the shared map of
 * deeds.
 */
#include "MenuPlayer.h"

#include <algorithm>

#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "gui/economy/ResourceCell.h"
#include "gui/items/ItemSpecificationMenu.h"
#include "gui/menu/MainMenu.h"
#include "gui/talents/TalentsMenu.h"
#include "protocol/Items.h"
#include "runtime/base/Text.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

using Korvath::GameRegister;
using Korvath::GUI::Equipment::ItemSpecificationMenu;
using Korvath::Resources::ResourceManager;
using Korvath::Resources::Items::Currency::CurrencyResource;

namespace {

constexpr float MOMENT = 0.5f;  // until something has opened or closed
constexpr float PATIENCE = 20;  // with a server
constexpr int HIGHEST_LEVEL = 60;

const std::string GEAR = "Menu/Tabs/Equipment/Content/List/All/", CARD = "Menu/ItemCard/Panel/Card/";
const std::string BACKPACK = GEAR + "Inventory/Frame/Items/Cells", SLOTS = GEAR + "Hero/In/Slots";
const std::string SIDES = "Menu/Tabs/Map/Content/Sides/";
const std::string CHESTS = "Menu/Tabs/Bank/Content/List/Shelves/Chests/";

Korvath::Model::UserProfile& profile() { return *GameRegister::Get<Korvath::Model::UserProfile>(); }
ResourceManager& resources() { return *GameRegister::Get<ResourceManager>(); }

// Levels come back when an item is taken apart, so the rarer one is always better.
bool isBetterThanWorn(const Korvath::GUI::ResourceCell& cell) {
    // press() has already skipped cells without an item, so the resource can be dereferenced here.
    const CurrencyResource& kind = *cell.GetItemResource();
    if (!kind.CanEquip(profile().GetCurrentHeroId())) return false;
    const auto* worn = profile().GetEquipmentResource(kind.inventoryType);
    // An empty slot takes whatever the hero can wear. Equal rarity must not count as better, or
    // wearTheBest() would swap two equal items back and forth without end.
    return !worn || kind.rarity > worn->rarity;
}

bool canUpgrade(const Korvath::GUI::ResourceCell& cell) {
    const auto* kind = cell.GetItemResource();
    // The entry for the present level holds the price of leaving it: coins and scrolls must both
    // suffice. Without an entry there is no upgrade.
    const auto* next = resources().GetEquipmentLevelResource(cell.GetLevel());
    return kind && next && ItemSpecificationMenu::IsUpgradeAvailable(*kind, cell.GetLevel()) &&
           profile().GetCoins() >= next->coins && profile().GetScrollsCount(kind->resourceToUpgrade) >= next->scrolls;
}

}  // namespace

// Taps at most one closer per call, the first in the list that can be tapped, and returns false
// once there is none. Callers let time pass and ask again, as one window may hide another.
bool MenuPlayer::closeWhatIsInFront() {
    static const std::string CLOSERS[] = {
        "Screens/Results/Popup/Panel/Foot/TapToClose",
        "Screens/Results/Popup/Panel/Foot/NoThanks",
        "Dialogs/MessageBox/Panel/Buttons/Cancel",
        "Dialogs/MessageBox/Panel/Buttons/Ok",
        "Dialogs/Rewards/Panel/TapToClose",
        "Dialogs/LevelUp/Panel/TapToClose",
        "Dialogs/LevelUp/Panel/Buttons/Ok",
        "Menu/NewChapter/Panel/Column/Go",
        "Menu/Chapters/Panel/Close",
        "Menu/FuseResult/Everywhere",
        "Menu/TalentUpgrade/Everywhere",
        "Menu/RatePrompt/In/Panel/Never",
    };
    return std::ranges::any_of(CLOSERS, [this](const std::string& closer) { return probe.tap(closer); });
}

bool MenuPlayer::comeHome() {
    for (float waited = 0; waited < PATIENCE; waited += MOMENT) {
        // The Play button alone isn't enough: in the same round there must have been nothing left
        // to close.
        if (!closeWhatIsInFront() && probe.visible("Menu/Tabs/Map/Content/Play")) return true;
        probe.run(MOMENT);
    }
    return false;
}

// Each round either closes one thing in front or tries the button, never both. A patience of 3
// gives six rounds of half a second, the default of 20 gives forty.
bool MenuPlayer::tap(const std::string& button, float patience) {
    for (float waited = 0; waited < patience; waited += MOMENT) {
        const bool tapped = !closeWhatIsInFront() && probe.tap(button);
        // Time passes after a successful tap too, so that what it opened can be there when the
        // caller goes on.
        probe.run(MOMENT);
        if (tapped) return true;
    }
    return false;
}

// Closes nothing while it waits, unlike tap(). Some of the awaited buttons, such as the one of the
// fuse result, are closers themselves and would be tapped away before they were seen. The next
// tap() or press() closes them.
bool MenuPlayer::waitFor(const std::string& button) {
    return probe.runUntil([&] { return probe.visible(button); }, PATIENCE);
}

// Presses the first matching cell through its button instead of with a finger, so the cell needn't
// be in view. It handles one cell per call and looks the list up afresh each time, since the press
// may change it. False means that no cell matches, which is what ends the callers' loops.
bool MenuPlayer::press(const std::string& list, const std::function<bool(const Cell&)>& wanted) {
    while (closeWhatIsInFront()) probe.run(MOMENT);
    for (auto* cell : probe.object(list)->allBelow<Cell>()) {
        if (!cell->object().active() || !cell->GetItemResource() || !wanted(*cell)) continue;
        cell->object().below<Runtime::Button>()->press();
        probe.run(2 * MOMENT);
        return true;
    }
    return false;
}

// The order matters: gifts, quick fights and chests come first because they bring items and coins
// for the rest. Fusing goes before dressing so that its results can be worn, and dressing before
// taking apart so that replaced items are in the backpack by then. Upgrades come last, when what
// the old items gave back can be spent.
void MenuPlayer::useEverything() {
    takeGifts();
    fightQuickly();
    openChests();
    if (openTab("Equipment")) {
        fuse();
        wearTheBest();
        takeOldItemsApart();
    }
    learnTalents();
    upgradeItems();
    openTab("Map");
}

// One that isn't open yet is locked until the player has come far enough.
bool MenuPlayer::openTab(const std::string& name) {
    const std::string button = "Menu/Bottom/Buttons/" + name;
    // Each tab has two buttons, and the big one is active while the tab is open.
    const auto isOpen = [&] { return probe.object(button + "Big")->active(); };
    return isOpen() || (tap(button + "Small", 3) && probe.runUntil(isOpen, 2));
}

void MenuPlayer::takeGifts() {
    static const struct {
        std::string button, take, close;
    } GIFTS[] = {
        {"Right/Letters", "Menu/Letters/Panel/Buttons/TakeAll", "Menu/Letters/Panel/Close"},
        {"Left/Rewards/Button", "Menu/Milestones/Panel/Buttons/Take", "Menu/Milestones/Panel/Close"},
        {"Left/Season", "Menu/BattlePass/Panel/Head/Middle/TakeAll", "Menu/BattlePass/Panel/Head/Middle/Close"},
        {"Left/Treasure", "Menu/IdleReward/Panel/Take", "Menu/IdleReward/Panel/Close"},
    };
    for (const auto& gift : GIFTS) {
        const std::string button = SIDES + gift.button;
        const auto calls = [&] { return probe.object(button + "/Badge")->active(); };
        // The badge tells whether there is something to take. Nine tries are the limit, in case it
        // stays on.
        for (int tries = 0; calls() && tries < 9; ++tries) {
            tap(button);
            if (tap(gift.take)) ++done["gifts"];
            tap(gift.close, 3);  // some close by themselves
        }
    }
}

// For the tokens that the game gives away, as long as there is energy: crystals buy better things.
void MenuPlayer::fightQuickly() {
    constexpr int ENERGY = 5;
    const std::string fights = "Menu/FastBattle/Panel/Buttons/";
    const auto tokens = [] { return profile().GetBonusCount(Korvath::Common::BonusType::FAST_BATTLE_TOKEN); };
    // The icon on the button shows what the next fight costs. Once it is no longer the token, the
    // loop stops before anything else is spent.
    const auto takesTokens = [&](const std::string& button) {
        return profile().GetEnergy() >= ENERGY &&
               probe.object(button + "/Money/Icon")->get<Runtime::Image>()->picture() ==
                   resources().GetSprite("fastBattleToken");
    };
    if (tokens() == 0 || profile().GetEnergy() < ENERGY || !tap(SIDES + "Right/FastBattle", 3)) return;
    for (const std::string& button : {fights + "Many", fights + "One"})
        while (takesTokens(button)) {
            const int owned = tokens();
            // A fight counts only when the tokens have really become fewer. If they don't within
            // the time limit, this button is given up instead of being tapped forever.
            if (!tap(button) || !probe.runUntil([&] { return tokens() < owned; }, PATIENCE)) break;
            done["quick fights"] += owned - tokens();
            probe.run(2 * MOMENT);  // the next price is there before it can be paid
        }
    tap("Menu/FastBattle/Panel/Close");
}

// With keys, and an epic one for crystals whenever there are enough of them.
void MenuPlayer::openChests() {
    openTab("Bank");
    const auto affordable = [this](const std::string& price) {
        const auto* text = probe.object(price + "/Text")->get<Runtime::Text>();
        // A price that can't be read as a whole number becomes INT32_MAX, so that it looks too
        // high rather than free.
        return profile().GetCredits() >= Runtime::parseWhole<int32_t>(text->text()).value_or(INT32_MAX);
    };
    // What needs no crystals goes first: the video button, then the keys. The epic price is
    // considered only when none of those is visible, and an empty path ends the loop.
    const auto next = [&]() -> std::string {
        for (const char* chest : {"Free/Video/Button", "Gold/Key", "Epic/Key"})
            if (probe.visible(CHESTS + chest)) return CHESTS + chest;
        const std::string price = CHESTS + "Epic/Price";
        return probe.visible(price) && affordable(price) ? price : "";
    };
    for (std::string chest = next(); !chest.empty() && tap(chest); chest = next()) {
        if (waitFor("Menu/ChestWindow/Next/Get")) ++done["chests"];
        tap("Menu/ChestWindow/Close/Note");
    }
}

void MenuPlayer::fuse() {
    tap(GEAR + "Inventory/Frame/Head/Fuse");
    while (press("Menu/Fuse/Body/List/View/Cells", [](const Cell& cell) { return cell.CanFuse(); })) {
        probe.tap("Menu/ItemInfo/Panel/Card/Buttons/Ok");  // asks about one with properties
        probe.run(MOMENT);
        tap("Menu/Fuse/Body/Buttons/FillUp");
        tap("Menu/Fuse/Body/Buttons/Fuse");
        // Without a result the same cells might be offered again and again, so the loop ends here.
        // A result that did appear is closed by the next press().
        if (!waitFor("Menu/FuseResult/Everywhere")) break;
        ++done["fused"];
    }
    tap("Menu/Fuse/Body/Close");
}

void MenuPlayer::wearTheBest() {
    // Both halves must succeed: press() opens the item's card, and the tap equips it from there.
    while (press(BACKPACK, isBetterThanWorn) && tap(CARD + "Buttons/Equip")) {
        ++done["put on"];
        probe.run(MOMENT);
    }
}

void MenuPlayer::takeOldItemsApart() {
    // Items of level 1 are left alone. The rewards dialog proves that the item is gone, and the
    // next press() closes it.
    while (press(BACKPACK, [](const Cell& cell) { return cell.GetLevel() > 1; }) && tap(CARD + "TakeApart") &&
           tap("Menu/TakeApart/Panel/Buttons/Ok") && waitFor("Dialogs/Rewards/Panel/TapToClose"))
        ++done["taken apart"];
}

void MenuPlayer::learnTalents() {
    const auto& talents = *GameRegister::Get<Korvath::GUI::AppMenu>()->mainMenu->talentsMenu;
    // Readiness is asked before the tab is opened, so there is no needless visit.
    if (!talents.IsTalentsReadyForUpgrade() || !openTab("Talents")) return;
    while (talents.IsTalentsReadyForUpgrade() && tap("Menu/Tabs/Talents/Content/Buy/Upgrade") &&
           waitFor("Menu/TalentUpgrade/Everywhere"))
        ++done["talents"];
}

// The lowest one first.
void MenuPlayer::upgradeItems() {
    if (!openTab("Equipment")) return;
    int level = 1;
    // Holds level by reference and so follows the loop below. With items at 3 and 5, the first is
    // raised to 4, then from 4 to 5, and only then do both have their turn at 5.
    const auto isNext = [&](const Cell& cell) { return cell.GetLevel() == level && canUpgrade(cell); };
    for (; level < HIGHEST_LEVEL; ++level)
        while (press(SLOTS, isNext)) {
            // Gives up altogether, not just for this level: the same cell would match again at
            // once.
            if (!tap(CARD + "Buttons/Upgrade")) return;
            ++done["upgrades"];
            probe.run(2 * MOMENT);
            tap(CARD + "Close");
        }
}

void MenuPlayer::chooseHero(int id) {
    if (profile().GetCurrentHeroId() == id || !openTab("Equipment")) return;
    tap(GEAR + "Hero/In/Choose");
    // Any id other than 1 picks the second cell.
    tap(std::string("Menu/HeroSelection/Panel/Cells/") + (id == 1 ? "First" : "Second"));
    tap("Menu/HeroSelection/Panel/Select");
    openTab("Map");
}
