#pragma once

#include <vector>

#include "protocol/ItemsNames.h"
#include "windows/BaseUIWindow.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Equipment {

class ItemPropertyCell;

// Lists what can roll on an item, from the lowest to the highest value.
class ItemPropertiesPopup : public Common::TweenableWindow<Common::BaseUIWindow> {
public:
    void Show(const Generated::Korvath::Model::EquipmentRef& itemRef);
    void Hide() override;

    void describe(Runtime::Fields& fields) override;

private:
    using BaseUIWindow::Show;

    std::vector<Runtime::Ref<ItemPropertyCell>> propertyCells;
    std::vector<Runtime::Ref<Runtime::Rectangle>> rebuildOrder;
};

}  // namespace Korvath::GUI::Equipment
