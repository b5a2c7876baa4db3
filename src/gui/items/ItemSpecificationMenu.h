#pragma once

#include "gui/items/ItemCard.h"
#include "protocol/EnumsNames.h"
#include "protocol/ItemsNames.h"
#include "runtime/base/Names.h"
#include "runtime/widgets/Pointer.h"
#include "windows/BaseUIWindow.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Equipment {

// The card of an item that the player owns: to put it on or take it off, upgrade it, roll its properties anew or take
// it apart.
class ItemSpecificationMenu : public Common::TweenableWindow<Common::BaseUIWindow>, public Runtime::DownHandler {
public:
    using EquipmentRef = Generated::Korvath::Model::EquipmentRef;
    using EquipmentItem = Generated::Korvath::Model::EquipmentItem;
    using CurrencyResource = Resources::Items::Currency::CurrencyResource;
    using EquipCallback = Runtime::Action<const EquipmentRef&>;

    // The callback puts the item on, or takes a worn one off. An item that is gone opens nothing.
    void Show(const EquipmentRef& itemRef, EquipCallback onEquipBtnClick);
    void Hide() override;

    bool IsEquipped() const { return isEquipped; }  // whether the equip button has closed it
    bool ShowsWornItem() const;
    const CurrencyResource& ShownKind() const;

    // Whether it can grow, not whether the player can pay.
    static bool IsUpgradeAvailable(const CurrencyResource& kind, int32_t level);
    void InfoBtnClick();

    void describe(Runtime::Fields& fields) override;
    void onPointerDown(Runtime::Pointer&) override;

    Runtime::Ref<Runtime::Button> equipBtn;

private:
    using ErrorEnum = Generated::Korvath::Messages::ErrorEnum;
    using BaseUIWindow::Show;

    bool Shows(const EquipmentRef& item) const;
    void ReInit();
    void InitUpgrade(const CurrencyResource& kind);
    void ShowUpgradePrice(bool show, const CurrencyResource& kind);
    void ShowScrolls(bool show);
    void InitEquipBtn(const CurrencyResource& kind);
    void InitDisassembleBtn(const CurrencyResource& kind);
    void ToggleBtns(bool clickable);

    int32_t CountClick(float pause);
    void OnEquipClick();
    void OnUpgradeClick();
    void UpgradeItem(int32_t price);
    void OnUpgraded(const EquipmentRef& upgraded, int32_t price);
    void OnUpgradeFailed(const EquipmentRef& refused, ErrorEnum error, bool profileReplaced);
    void TellToTakeApart();
    void Strike();
    void OnItemUpdate(const Shared<EquipmentItem>& item);
    void onDisassemble();

    ItemCard card;
    Runtime::Ref<Runtime::Button> bgButton, upgradeBtn, infoBtn, disassembleBtn;
    Runtime::Ref<Runtime::Image> scrollIcon;
    Runtime::Ref<Runtime::Text> scrollPrice, price, equipButtonText, itemMaxLevelReached;
    Runtime::Ref<Runtime::Particles> upgradeEffect;
    Runtime::Ref<Runtime::SceneObject> runeNote;  // what a rune may do
    bool isEquipped = false;
    int32_t clicks = 0;  // in a row, without a pause
    float lastClick = 0;
    Shared<EquipmentRef> itemRef;  // its lines and the disassemble popup share it
    EquipCallback onEquipBtnClick;
};

}  // namespace Korvath::GUI::Equipment
