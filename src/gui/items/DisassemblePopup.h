/*
 * Declares a window that works on one item at a time. The item is stored first, then shown with
 * its expected yield, and the same reference is used for the request when the player goes on.
 */
#pragma once

#include <vector>

#include "common/CommonCell.h"
#include "protocol/EquipmentNames.h"
#include "protocol/ItemsNames.h"
#include "protocol/Values.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI {
class ResourceCell;
}

namespace Korvath::GUI::Equipment {

// Asks before an item is taken apart, and shows what it will bring.
class DisassemblePopup : public Common::TweenableWindow<> {
public:
    using EquipmentRef = Generated::Korvath::Model::EquipmentRef;
    using DisassembleEquipResponse = Generated::Korvath::Messages::Server::DisassembleEquipResponse;

    // This doesn't redraw anything: a new item appears with the next Show or UpdateMenu.
    void Init(const Shared<EquipmentRef>& ref) { itemRef = ref; }
    void Show();
    void Hide();
    void UpdateMenu();
    void OnContinueClick();
    void OnDisassembleResult(const Shared<DisassembleEquipResponse>& response);

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<ResourceCell> resourceCell;
    // UpdateMenu addresses these by index, so the order counts.
    std::vector<Runtime::Ref<::Korvath::Common::CommonCell>> cells;  // coins, scrolls
    Runtime::Ref<Runtime::Button> continueButton;
    Shared<EquipmentRef> itemRef;
};

}  // namespace Korvath::GUI::Equipment
