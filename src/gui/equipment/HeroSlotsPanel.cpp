/*
 * Keeps six equipment cells in step with what the current hero wears. Init has to come first: it
 * fills the array that the other methods index and stores the listener that UpdateSlots gives to
 * occupied cells. UpdateSlots and GetItemsReadyForUpgrade each read the profile afresh, so a
 * change there shows up with the next call.
 */
#include "gui/equipment/HeroSlotsPanel.h"

#include <algorithm>
#include <utility>

#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "gui/economy/ResourceCell.h"
#include "protocol/Items.h"
#include "runtime/base/Factory.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "windows/EquipmentHelper.h"

namespace Korvath::GUI::Equipment {

using Runtime::Vector3;
using Utils::EquipmentHelper;

void HeroSlotsPanel::describe(Runtime::Fields& fields) {
    fields.ref("weaponCell", weaponCell);
    fields.ref("ringCell", ringCell);
    fields.ref("petCell", petCell);
    fields.ref("armorCell", armorCell);
    fields.ref("ring2Cell", ring2Cell);
    fields.ref("amuletCell", amuletCell);
}

void HeroSlotsPanel::Init(Listener listener) {
    // The order must match that of the profile's equipment, as UpdateSlots puts worn[i] into
    // cells[i]. Index 1 is ringCell and index 2 is petCell.
    cells = {weaponCell, ringCell, petCell, armorCell, ring2Cell, amuletCell};
    onCellClick = std::move(listener);
}

void HeroSlotsPanel::UpdateSlots() {
    const auto& profile = player();
    const auto& worn = profile.GetCurrentEquipments();
    for (size_t i = 0; i < cells.size(); ++i) {
        ResourceCell& cell = *cells[i];
        const auto& item = worn[i];
        // The cell may still show an item that has since been taken off, so its state, its picture
        // and its listener all have to go.
        if (!item) {
            cell.ResetState();
            cell.HideItem();
            cell.RemoveListener();
            continue;
        }
        cell.SetEquipItem(*item, static_cast<int32_t>(i), profile.GetCurrentHeroId());
        cell.SetItemSelectedListener(onCellClick, false);
        cell.ShowUpgradeArrow(EquipmentHelper::IsUpdateAvailable(item->currency, item->level));
    }
}

void HeroSlotsPanel::AnimateCell(int32_t index) {
    // Indices 0 to 5 are valid; -1 and 6 do nothing.
    if (index < 0 || index >= static_cast<int32_t>(cells.size())) return;
    Runtime::SceneObject& cell = cells[static_cast<size_t>(index)]->object();
    // A bounce cut short leaves the cell at some scale in between. Without the reset to ONE, quick
    // repeats would start from a distorted size.
    Runtime::killTweens(cell);
    cell.setLocalScale(Vector3::ONE);
    Runtime::punchScale(cell, Vector3::ONE * 0.15f, 2, {.vibrato = 5, .elasticity = 0.5f})
        .onComplete([&cell] { cell.setLocalScale(Vector3::ONE); })
        .play();
}

int32_t HeroSlotsPanel::GetItemsReadyForUpgrade() const {
    const auto& worn = player().GetCurrentEquipments();
    return static_cast<int32_t>(std::ranges::count_if(worn, [](const auto& item) {
        return item && EquipmentHelper::IsUpdateAvailable(item->currency, item->level);
    }));
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::HeroSlotsPanel>;
