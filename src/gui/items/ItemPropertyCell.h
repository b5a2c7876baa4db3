#pragma once

#include <cstdint>
#include <string_view>

#include "common/CommonCell.h"
#include "protocol/ItemsNames.h"
#include "protocol/Values.h"
#include "runtime/base/Names.h"

namespace Korvath::GUI::Equipment {

// One line about an item: an attribute, or a rolled property with the button that rolls it anew for runes.
class ItemPropertyCell : public ::Korvath::Common::CommonCell {
public:
    using EquipmentItem = Generated::Korvath::Model::EquipmentItem;
    using EquipmentRef = Generated::Korvath::Model::EquipmentRef;
    using ItemCallback = Runtime::Action<const Shared<EquipmentItem>&>;

    void SetStaticProperty(std::string_view text);
    // The reference is shared with whoever shows the item: a reroll changes it for all.
    void SetProperty(const Shared<EquipmentRef>& itemRef, int16_t id, int16_t value, int32_t index, bool enableBtn,
                     ItemCallback onPropertyUpdate);
    void UpdateItem(const EquipmentItem& item);
    void Rest();  // no reroll under way, no motion
    bool CanBeRolled() const;

    void describe(Runtime::Fields& fields) override;

private:
    void OnBtnClick();
    void OnItemUpdate(const Shared<EquipmentItem>& item);
    void ToggleBtn(bool enable);
    void ShowBusy(bool busy);
    bool ShowPrice(const EquipmentItem& item);  // false when there is none

    Runtime::Ref<Runtime::SceneObject> screener, foreground;
    Runtime::Ref<Runtime::Rectangle> textRT, btnRT;
    Runtime::Ref<Runtime::Text> price;
    Shared<EquipmentRef> itemRef;
    int32_t index = -1;  // of the property within the item; −1 for a plain line
    int32_t rerollPrice = 0;
    int16_t propertyId = 0;
    ItemCallback onPropertyUpdate;
};

}  // namespace Korvath::GUI::Equipment
