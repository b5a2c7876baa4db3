#pragma once

#include "gui/items/ItemCard.h"
#include "windows/BaseUIWindow.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Equipment {

// Shows an item for a decision about it.
class ItemInfoPopup : public Common::TweenableWindow<Common::BaseUIWindow> {
public:
    using EquipmentRef = Generated::Korvath::Model::EquipmentRef;

    // An item that is gone opens nothing.
    void Show(const EquipmentRef& itemRef, Runtime::Action<> onOkClick, std::string_view okTextKey,
              std::string_view cancelTextKey);
    void Hide() override;

    void describe(Runtime::Fields& fields) override;

private:
    using BaseUIWindow::Show;

    ItemCard card;
    Runtime::Ref<Runtime::Text> okBtnText, cancelBtnText;
    Runtime::Ref<Runtime::Button> okBtn;
};

}  // namespace Korvath::GUI::Equipment
