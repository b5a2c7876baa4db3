/*
 * Opens the main menu at the equipment tab with hero 1 chosen, and lets tests find an item by its
 * kind and level, tap it and read the lines on its card. The list to search is handed in as a
 * path, such as BACKPACK or FUSE_LIST. Finding works on the components, tapping on paths, and
 * tapCell joins the two.
 */
#pragma once

#include "../HomeSession.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "gui/economy/ResourceCell.h"
#include "gui/items/FuseEquipmentMenu.h"
#include "gui/items/ItemLines.h"
#include "gui/items/ItemSpecificationMenu.h"
#include "protocol/Enums.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"

// A player in the equipment tab, whose items are tapped by name.
struct ItemsSession : HomeSession {
    using CurrencyType = Korvath::Common::CurrencyType;
    using BonusType = Korvath::Common::BonusType;
    using EquipmentItem = Generated::Korvath::Model::EquipmentItem;
    using ItemProperty = Generated::Korvath::Model::ItemProperty;
    using Screen = Korvath::GUI::Common::MainMenuScreenIndex;

    static constexpr const char* BACKPACK = "Menu/Tabs/Equipment/Content/List/All/Inventory/Frame/Items/Cells";
    static constexpr const char* FUSE_LIST = "Menu/Fuse/Body/List/View/Cells";

    ItemsSession() {
        profile().SetCurrentHero(1);
        menu().GoToScreen(Screen::EQUIPMENTS, true);
        probe->run(0.5f);
    }
    Korvath::GUI::ResourceCell& cell(const std::string& list, CurrencyType kind, int32_t level) {
        for (auto* found : probe->object(list)->allBelow<Korvath::GUI::ResourceCell>())
            if (found->GetItemResource()->type == kind && found->GetLevel() == level) return *found;
        // A cell of the right kind but another level ends here too, though the message names just
        // the kind.
        throw Runtime::KeyNotFoundError("The list shows no " + std::string(Runtime::nameOf(kind)));
    }
    void tapCell(const std::string& list, CurrencyType kind, int32_t level = 1) {
        auto& object = cell(list, kind, level).object();
        // tap takes a path, so the cell gets a name of its own while it is tapped, and is called
        // Item afterwards.
        object.setName("Tapped");
        tap(list + "/Tapped");
        object.setName("Item");
        probe->run(0.5f);
    }
    std::string line(int number) { return text(CARD + "Lines/Line" + std::to_string(number) + "/Text"); }
    bool lineShown(int number) { return probe->object(CARD + "Lines/Line" + std::to_string(number))->activeSelf(); }

    const std::string CARD = "Menu/ItemCard/Panel/Card/";
};
