#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/ItemsNames.h"
#include "data/ProgressNames.h"
#include "gui/menu/MainMenuTab.h"
#include "protocol/ItemsNames.h"
#include "runtime/base/Names.h"

namespace Korvath::Model::Agents {
struct HeroParams;
}
namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::GUI {
class ResourceCell;
}
namespace Korvath::GUI::Equipment {

class EquipmentsSection;
class HeroEquipmentMenuView;
class HeroInfoPanel;
class HeroInfoPopup;
class HeroSlotsPanel;
class HeroesScrollPanel;
class PetEquipmentMenuView;
class ScrollsSection;
class SupplySection;

// The tab in which the hero is dressed. What he wears changes here at once and reaches the server with the next
// check-in.
class EquipmentMenu : public Main::MainMenuTab {
public:
    using EquipmentRef = Generated::Korvath::Model::EquipmentRef;
    using CurrencyResource = Resources::Items::Currency::CurrencyResource;

    static constexpr const char* SORT_PREF = "EQUIPMENT_SORT_BY_TYPE";
    static constexpr float HERO_PANEL_SIZE_DEFAULT = 1108;
    static constexpr float HERO_PANEL_SIZE_WITHOUT_HERO_SCROLL = 840;

    void Init(::Korvath::Utils::ObjectPool& resourceCells);
    // After any change of what the player owns. While nobody sees the tab it is only marked, and filled when it comes
    // into view.
    void UpdateMenu();

    // For the tab's badge; both look at the profile, not at the cells.
    bool CanDressSomething() const;
    bool HasItemsToFuse() const;
    static bool IsEquipmentSlotAvailable(const CurrencyResource& item);  // an empty slot that waits for it

    void SelectHero(const Resources::HeroResource& hero);
    // What the item card calls: put on an item of the backpack, take off a worn one.
    void OnEquipBtnClick(const EquipmentRef& ref);
    void OnUnEquipBtnClick(const EquipmentRef& ref);

    void OnSortBtnClick();
    void OnFuseBtnClick();
    void OnInfoBtnClick();
    void OnSelectHeroBtnClick();
    void OnNewTabSelected(Runtime::SceneObject* selected) override;

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;

    Runtime::Ref<HeroSlotsPanel> heroSlotsPanel;
    Runtime::Ref<EquipmentsSection> backpackSection;
    Runtime::Signal<> OnFilled;  // each cell may now stand for another item

private:
    using HeroParams = Model::Agents::HeroParams;

    bool IsSeen() const;
    bool IsInFront() const;
    void Fill();
    void UpdateBackpack();
    void UpdateHeroInfo();
    void UpdateHeroModel();
    void UpdatePetModel();
    void UpdateSortBtnText();
    void ShowHeroesScroll(bool show);
    void OnBackpackItemClick(ResourceCell& cell);
    void OnEquipmentItemClick(ResourceCell& cell);
    void ShowChangeLater(std::shared_ptr<const HeroParams> before);

    Runtime::Ref<::Korvath::Utils::ObjectPool> scrollCellsPool, supplyCellsPool;
    Runtime::Ref<Runtime::SceneObject> heroObject;
    Runtime::Ref<Runtime::LayoutElement> equipPanelLayout;
    Runtime::Ref<HeroesScrollPanel> heroesScrollPanel;
    Runtime::Ref<HeroInfoPanel> heroInfoPanel;
    Runtime::Ref<HeroInfoPopup> heroInfoPopup;
    Runtime::Ref<ScrollsSection> scrollsSection;
    Runtime::Ref<SupplySection> supplySection;
    Runtime::Ref<Runtime::Text> inventoryIsEmptyText, sortBtnText;
    Runtime::Ref<Runtime::Button> infoBtn, sortBtn, fuseBtn;
    Runtime::Ref<Runtime::SceneObject> canFuseInformer;
    std::vector<Runtime::Ref<HeroEquipmentMenuView>> heroViews;
    std::vector<Runtime::Ref<PetEquipmentMenuView>> petViews;

    bool sortByType = true;
    bool stale = false;   // changed since it was last filled
    std::string dressed;  // what the figure wears
};

}  // namespace Korvath::GUI::Equipment
