#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "features/equipment/FuseEquipmentController.h"
#include "runtime/base/Names.h"
#include "windows/TweenableWindow.h"

namespace Korvath::Utils {
class ObjectPool;
}
namespace Korvath::GUI {
class ResourceCell;
}

namespace Korvath::GUI::Equipment {

// Where three items of one kind become a better one. The first that is placed is the one that grows.
class FuseEquipmentMenu : public Common::TweenableWindow<> {
public:
    void Init(::Korvath::Utils::ObjectPool& pool);
    void Show();
    void Hide();

    void Rebuild();  // empty slots, and the list from its top, as the profile is now
    void ClearSelected();
    void UpdateBackpack();

    void OnFuseClick();
    void AutoPutClick();

    Utils::WindowTweenType TweenType() const override { return Utils::WindowTweenType::DownUpBounce; }
    void describe(Runtime::Fields& fields) override;

private:
    using Cell = Runtime::Ref<ResourceCell>;
    using Item = Shared<Generated::Korvath::Model::EquipmentItem>;
    using FusingResult = Network::Controllers::FuseEquipmentController::FusingResult;

    struct Slot {
        Cell cell;    // in the slot, on its way there or on its way back
        Cell source;  // that it came from in the list
        bool leaving = false;

        bool IsFilled() const { return cell && !leaving; }
    };
    struct Listing;  // while the list is filled

    void AddCellsByBackpack(const std::vector<Item>& items, int32_t heroId, Listing& listing);
    Cell SpawnResourceCell(Listing& listing);  // one of the last list's, as long as there are any
    void InitResourceCell(ResourceCell& cell, const Item& item, int32_t heroId, int32_t index, bool canFuse);
    void UpdateCellCount(ResourceCell& cell) const;
    int32_t CountSelected(const ResourceCell& cell) const;
    Slot* FindEmptySlot();
    bool AreAllFilled() const;

    void OnSelectClick(ResourceCell& cell);
    void SelectCell(ResourceCell& cell);
    void OnUnselectClick(ResourceCell& slotCell);
    void Unselect(Slot& slot);
    void OnUnselected(Slot& slot);
    void SetTemplateCells(const ResourceCell& cell);
    void ShowFilling();
    static void ShowNotEnoughItems(std::string_view term);

    void OnFused(const FusingResult& result, const std::vector<int32_t>& levels);
    void SetWaiting(bool waiting);

    Runtime::Ref<Runtime::ScrollArea> list;
    Runtime::Ref<Runtime::Rectangle> cellsContainer;
    Runtime::Ref<Runtime::Image> banner;
    Runtime::Ref<Runtime::Button> fuseBtn, autoPutBtn;
    std::vector<Cell> fusingCellsTemplates;  // where each slot is, and what it still needs
    std::vector<Runtime::Ref<Runtime::Rectangle>> layout;
    std::vector<Runtime::Ref<Runtime::SceneObject>> lights;  // of the filled slots
    Runtime::Ref<Runtime::CanvasGroup> fuseLook;             // pale until there is something to fuse

    std::vector<Cell> resourceCells;  // in the order of the list
    std::array<Slot, 3> fusingCells;
    Runtime::Ref<::Korvath::Utils::ObjectPool> resourceCellsPool;
    Runtime::Ref<Common::TouchShield> shield;  // until the server has answered
};

}  // namespace Korvath::GUI::Equipment
