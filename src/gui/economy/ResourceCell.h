#pragma once

#include <cstdint>
#include <string_view>

#include "data/ItemsNames.h"
#include "data/ProgressNames.h"
#include "protocol/Enums.h"
#include "protocol/ItemsNames.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI {

namespace Common {
class NotificationLabel;
}

// The square cell of an item or a currency. It remembers which of the player's items it stands for.
class ResourceCell : public Runtime::Component {
public:
    using CurrencyResource = Resources::Items::Currency::CurrencyResource;
    using EquipmentItem = Generated::Korvath::Model::EquipmentItem;
    using Listener = Runtime::Action<ResourceCell&>;

    // Starts from a clean state: one piece, not worn, no marks.
    virtual void SetCurrencyResource(Korvath::Common::CurrencyType type, int32_t level);
    virtual void SetLevel(int32_t value);
    void SetEquipItem(const EquipmentItem& item, int32_t invIx, int32_t heroId);
    void SetInventory(int32_t index, int32_t heroId);
    void SetCount(int32_t value);
    void IncrementCount() { SetCount(count + 1); }
    void SetCountText(std::string_view text);
    void SetPropsHash(int32_t value) { propsHash = value; }

    void ResetState();
    void SetLocked(bool value, bool lockIcon);
    void SetInteractable(bool value) { interactable = value; }
    void SetCatchesTouches(bool value);  // else they reach what lies behind it
    void ShowShaded(bool value);
    void ShowEquipped(bool value);
    void ShowWearer(const Resources::HeroResource& hero);  // his face in place of the shirt
    void SetCanFuse(bool value);
    void ShowUpgradeArrow(bool value);
    void ShowUpdateMark(bool value);
    void ShowDressability(bool value);
    void ShowItem() { ToggleItem(true); }
    void HideItem() { ToggleItem(false); }

    // The listener is called when the cell's punch is over, or at once.
    void SetItemSelectedListener(Listener listener, bool isInstantCallback);
    void RemoveListener() { onSelected = {}; }

    int32_t GetInventoryIndex() const { return inventoryIndex; }
    const CurrencyResource* GetItemResource() const { return resource; }
    const Runtime::Picture* GetIcon() const;
    int32_t GetLevel() const { return level; }
    int32_t GetCount() const { return count; }
    int32_t GetEquippedByHeroId() const { return equippedByHeroId; }
    int32_t GetPropsHash() const { return propsHash; }
    bool CanFuse() const { return canFuse; }
    bool IsLocked() const { return !interactable; }
    bool IsSameItemType(const ResourceCell& cell) const;
    bool IsSameItemType(int32_t id) const;
    bool HasSameAttributes(const ResourceCell& cell) const;
    bool IsSameItem(const EquipmentItem& item) const;  // one with properties equals none
    Generated::Korvath::Model::EquipmentRef AsItemRef() const;

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;

private:
    void OnCellBtnClick();
    void ToggleItem(bool shown);

    Runtime::Ref<Runtime::Button> cellBtn;
    Runtime::Ref<Runtime::Image> icon, cellBg, upgradeMark, wearerFace;
    Runtime::Ref<Runtime::Text> levelText, countText;
    Runtime::Ref<Runtime::SceneObject> shaded, equipped, wearer, check, locked, exclamation, goldFrame, upgradeArrow;
    Runtime::Ref<Common::NotificationLabel> notificationLabel;
    int32_t level = 0;
    const CurrencyResource* resource = nullptr;
    Listener onSelected;
    int32_t inventoryIndex = 0;
    int32_t equippedByHeroId = 0;  // below 1: nobody wears it
    int32_t count = 0;
    int32_t propsHash = 0;  // 0 for an item without properties
    bool canFuse = false;
    bool interactable = false;
    bool isInstantClickAction = false;
    Runtime::Vector3 originalScale = Runtime::Vector3::ONE;
};

}  // namespace Korvath::GUI
