/*
 * Opens the equipment tab and turns both what it draws and what the profile holds into short texts
 * of the form KIND:level, so that a test can compare either with a plain list. Items are made here
 * by kind and level, with or without a property, and the scene is reached through paths that share
 * one beginning.
 */
#pragma once

#include "../menu/MenuTest.h"
#include "data/Items.h"
#include "data/UserProfile.h"
#include "gui/economy/ResourceCell.h"
#include "gui/equipment/EquipmentMenu.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "protocol/Items.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"

// The equipment tab of a player who has learnt what it is for. There is no server.
struct WardrobeTest : MenuTest {
    using CurrencyType = Korvath::Common::CurrencyType;
    using EquipmentType = Korvath::Common::EquipmentType;
    using EquipmentItem = Generated::Korvath::Model::EquipmentItem;
    using EquipmentRef = Generated::Korvath::Model::EquipmentRef;
    using Item = Korvath::Shared<EquipmentItem>;

    static inline const std::string TAB = "Menu/Tabs/Equipment/Content/List/All/";
    // TAB has to stay above the paths built from it, because these inline variables are
    // initialised in the order in which they are defined.
    static inline const std::string BACKPACK = TAB + "Inventory/Frame/";
    static inline const std::string HERO = TAB + "Hero/In/";

    WardrobeTest() : MenuTest(true) {}
    void open() {
        menu().GoToScreen(Korvath::GUI::MainMenu::MainMenuScreenIndex::EQUIPMENTS, true);
        probe->run(0.1f);
    }

    static Korvath::GUI::Equipment::EquipmentMenu& tab() { return *menu().equipmentMenu; }
    static Item item(CurrencyType kind, int level) {
        return Korvath::makeShared<EquipmentItem>(kind, static_cast<int16_t>(level));
    }
    // The one property is the sole difference from what item() makes for the same kind and level,
    // so nameOf() writes both alike.
    static Item rolled(CurrencyType kind, int level) {
        Item made = item(kind, level);
        made->props.emplace_back(Generated::Korvath::Model::ItemProperty(1, 25));
        return made;
    }
    // A null item becomes "-", so an empty place can be compared as text too.
    static std::string nameOf(const Item& item) {
        return item ? Runtime::format("{0}:{1}", Runtime::nameOf(item->currency), item->level) : "-";
    }

    // What the backpack shows, in order: "AXE:3", with " x2" for two of them.
    std::vector<std::string> cells() const {
        std::vector<std::string> found;
        for (const auto* object : probe->object(BACKPACK + "Items/Cells")->children()) {
            const auto* cell = object->get<Korvath::GUI::ResourceCell>();
            found.push_back(
                Runtime::format("{0}:{1}", Runtime::nameOf(cell->GetItemResource()->type), cell->GetLevel()));
            if (cell->GetCount() > 1) found.back() += Runtime::format(" x{0}", cell->GetCount());
        }
        return found;
    }
    // One entry for each item, in the profile's own order and without counts: two axes of level 3
    // are "AXE:3" twice here, where a cell that counts both is "AXE:3 x2" in cells().
    std::vector<std::string> backpack() const {
        std::vector<std::string> found;
        for (const Item& item : profile().GetBackpack()) found.push_back(nameOf(item));
        return found;
    }
};
