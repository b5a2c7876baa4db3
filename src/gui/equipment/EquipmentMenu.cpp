/*
 * Runs the tab in which a hero is dressed from the backpack. Equipping, taking off and choosing
 * another hero change the profile and then call UpdateMenu, which either refills everything
 * through Fill or marks the tab stale until onFrame finds it on screen. A click on a cell opens
 * the item card, whose action leads back to OnEquipBtnClick or OnUnEquipBtnClick; these also
 * schedule a message about the changed figures and persist the profile. Init has to run first, as
 * it gives the sections and slots their pools and handlers.
 */
#include "gui/equipment/EquipmentMenu.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>

#include "common/MobileLogger.h"
#include "common/ObjectPool.h"
#include "common/Wait.h"
#include "data/HeroParams.h"
#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/dao/UserProfileDao.h"
#include "features/equipment/EquipmentController.h"
#include "features/equipment/FuseEquipmentController.h"
#include "gui/Shortcuts.h"
#include "gui/economy/ResourceCell.h"
#include "gui/equipment/HeroInfo.h"
#include "gui/equipment/HeroSelectionMenu.h"
#include "gui/equipment/HeroSlotsPanel.h"
#include "gui/equipment/HeroesScrollPanel.h"
#include "gui/equipment/InventorySections.h"
#include "gui/equipment/MenuViews.h"
#include "gui/items/FuseEquipmentMenu.h"
#include "gui/items/ItemSpecificationMenu.h"
#include "gui/menu/BottomMenu.h"
#include "gui/menu/MainMenu.h"
#include "protocol/Items.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/sound/Audio.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Layout.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/Pointer.h"
#include "scene/hero/HeroMaker.h"
#include "services/GameRegister.h"
#include "windows/CashPrice.h"
#include "windows/LiveView.h"
#include "windows/PopupMessage.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Equipment {

using Korvath::Common::EquipmentType;
using Model::HeroStructureEx::Item;
using Quorvane::Logging::MobileLogger;
using Runtime::format;
using Runtime::Localisation::translate;

namespace {

constexpr float CHANGE_DELAY = 1;

void persist() { GameRegister::Get<Dao::UserProfileDao>()->Persist(); }

// Recalculates first, so the figures fit what is worn at this moment. The caller gets a share in
// the object, which keeps it alive for a comparison made later.
std::shared_ptr<const Model::Agents::HeroParams> currentParams() {
    player().RecalculateParameters();
    return player().heroParams;
}

// Going from 20 to 25 shows the translated term with "+5", and from 25 to 20 with "-5", where the
// minus comes from the number itself. The result tells whether there was a difference, so that the
// caller can try another figure when there was none.
bool showChange(std::string_view term, int32_t before, int32_t after) {
    if (before == after) return false;
    const int32_t change = after - before;
    GameRegister::Get<Popup::PopupMessage>()->Show(format("{0} {1}{2}", translate(term), change > 0 ? "+" : "", change),
                                                   change > 0 ? Popup::MessageColor::Green : Popup::MessageColor::Red,
                                                   Popup::PopupPriority::Low, Popup::Ends::WithPlace);
    return true;
}

// It would float over what opens.
void dismissChange() { GameRegister::Get<Popup::PopupMessage>()->Dismiss(); }

// Whether the choice of a hero or the fuse has opened while a cell bounced: its item may be somebody else's then.
bool isCovered() { return menu().heroSelectionMenu->object().active() || menu().fuseEquipmentMenu->object().active(); }

}  // namespace

void EquipmentMenu::describe(Runtime::Fields& fields) {
    MainMenuTab::describe(fields);
    fields.ref("scrollCellsPool", scrollCellsPool);
    fields.ref("supplyCellsPool", supplyCellsPool);
    fields.ref("heroObject", heroObject);
    fields.ref("equipPanelLayout", equipPanelLayout);
    fields.ref("heroesScrollPanel", heroesScrollPanel);
    fields.ref("heroInfoPanel", heroInfoPanel);
    fields.ref("heroInfoPopup", heroInfoPopup);
    fields.ref("heroSlotsPanel", heroSlotsPanel);
    fields.ref("backpackSection", backpackSection);
    fields.ref("scrollsSection", scrollsSection);
    fields.ref("supplySection", supplySection);
    fields.ref("inventoryIsEmptyText", inventoryIsEmptyText);
    fields.ref("sortBtnText", sortBtnText);
    fields.ref("infoBtn", infoBtn);
    fields.ref("sortBtn", sortBtn);
    fields.ref("fuseBtn", fuseBtn);
    fields.ref("canFuseInformer", canFuseInformer);
    fields.ref("heroViews", heroViews);
    fields.ref("petViews", petViews);
    fields.call("OnSelectHeroBtnClick", &EquipmentMenu::OnSelectHeroBtnClick);
}

void EquipmentMenu::Init(::Korvath::Utils::ObjectPool& resourceCells) {
    heroesScrollPanel->Init();
    sortBtn->object().setActive(true);
    sortBtn->addHandler({this, &EquipmentMenu::OnSortBtnClick});
    fuseBtn->object().setActive(true);
    fuseBtn->addHandler({this, &EquipmentMenu::OnFuseBtnClick});
    infoBtn->addHandler({this, &EquipmentMenu::OnInfoBtnClick});
    heroObject->setLocalScale(Runtime::Vector3::ONE);
    // Stored as 1 for sorting by type and 0 for sorting by rarity; 1 is also what is used when
    // nothing has been stored yet.
    sortByType = Runtime::Preferences::whole(SORT_PREF, 1) == 1;
    backpackSection->Init(resourceCells, {});
    scrollsSection->Init(*scrollCellsPool, translate("Scrolls"));
    supplySection->Init(*supplyCellsPool, translate("Supplies"));
    heroSlotsPanel->Init({this, &EquipmentMenu::OnEquipmentItemClick});
    GameRegister::Get<Network::Controllers::EquipmentController>()->OnItemRerolled.add(
        {this, &EquipmentMenu::UpdateMenu});
    UpdateSortBtnText();
    // Comes last because it may fill the sections and slots at once, and they need their pools and
    // handlers by then.
    UpdateMenu();
}

void EquipmentMenu::UpdateMenu() {
    // Done even for a hidden tab, and before Fill, because UpdateHeroInfo reads heroParams without
    // computing them.
    player().RecalculateParameters();
    stale = !IsSeen();
    if (!stale) {
        Fill();
        OnFilled.raise();
    }
    // Stands outside the condition because the counter sits in the bottom menu, not in this tab.
    menu().bottomMenu->UpdateEquipmentCellNotificationCounter();
}

void EquipmentMenu::onFrame() {
    // UpdateMenu clears the mark when the tab is seen, so this catches up once and not in every
    // frame.
    if (stale && IsSeen()) return UpdateMenu();
    backpackSection->Prepare(2 * player().GetBackpack().size());  // the fuse lists them once more
}

bool EquipmentMenu::IsSeen() const {
    return heroSlotsPanel->object().active() && Common::LiveView::IsOnScreen(object());
}

// Whether the player stays here: no other tab is on its way, and nothing has opened before the list.
bool EquipmentMenu::IsInFront() const {
    // Asks what a touch at the centre of the tab would hit. If that isn't something below the tab
    // in the scene tree, another window lies over it.
    const auto place = Runtime::findRectangle(object())->pixels();
    const auto* front = Runtime::Touch::hit({place.x + place.width / 2, place.y + place.height / 2});
    // A local x of 1 or more to either side means that the tab is still sliding or stands aside.
    return std::abs(object().localPosition().x) < 1 && front && front->isBelow(object()) &&
           !heroInfoPopup->object().active();
}

void EquipmentMenu::Fill() {
    UpdateBackpack();
    scrollsSection->UpdateSection();
    scrollsSection->SetTitle(translate("Scrolls"));
    supplySection->UpdateSection();
    supplySection->SetTitle(translate("Supplies"));
    heroSlotsPanel->UpdateSlots();
    // Decided after both sections are updated, because it reads whether they are active. It looks
    // at the whole backpack and not at the filtered list, so a backpack that holds only another
    // hero's items keeps this text hidden.
    inventoryIsEmptyText->setEnabled(!scrollsSection->object().activeSelf() && !supplySection->object().activeSelf() &&
                                     player().GetBackpack().empty());
    UpdateSortBtnText();
    UpdateHeroInfo();
    canFuseInformer->setActive(HasItemsToFuse());
    UpdateHeroModel();
    UpdatePetModel();
    ShowHeroesScroll(true);
}

void EquipmentMenu::UpdateBackpack() {
    auto& profile = player();
    const int32_t hero = profile.GetCurrentHeroId();
    std::vector<Item> wearable;
    // Keeps what anybody may wear (heroId 0) and what belongs to the current hero: with hero 3
    // chosen, an item of hero 5 is left out of the list but stays in the backpack. Empty entries
    // are dropped before they would be dereferenced.
    std::ranges::copy_if(profile.GetBackpack(), std::back_inserter(wearable), [&](const Item& item) {
        if (!item) return false;
        const int32_t wearer = resources().GetCurrencyResource(item->currency).heroId;
        return wearer == 0 || wearer == hero;
    });
    backpackSection->UpdateSection(wearable, {this, &EquipmentMenu::OnBackpackItemClick}, sortByType);
}

void EquipmentMenu::UpdateHeroInfo() {
    const auto& profile = player();
    const auto* hero = profile.GetHeroResource();
    // Without a resource for the current hero the panel keeps what it showed before.
    if (!hero) return;
    const auto* weapon = profile.GetWeaponResource();
    // The weapon's speed is a factor shown in percent: 1.5 becomes 150, and bare hands count as
    // 100.
    heroInfoPanel->SetHero(*hero, profile.heroParams->GetTotalDamage(), profile.heroParams->maxHp,
                           Utils::WithPercentSign(Runtime::toText(weapon ? weapon->attackSpeed * 100 : 100.0f)));
}

void EquipmentMenu::UpdateHeroModel() {
    const auto& profile = player();
    const int32_t hero = profile.GetCurrentHeroId();
    const auto* weapon = profile.GetWeaponResource();
    // The key joins hero, armour set and weapon family. While it stays the same the figure isn't
    // dressed again, so changing to another weapon of the same family leaves the model alone.
    // Anything else that should alter the figure's look must become part of this key.
    std::string wanted = format("{0} {1} {2}", hero, profile.GetArmorSetIndex(), weapon ? weapon->family : Text(""));
    if (wanted == dressed) return;
    dressed = std::move(wanted);
    for (const auto& view : heroViews) {
        // Views of the other heroes are switched off, and only the one that is shown gets the
        // equipment.
        view->object().setActive(view->heroId == hero);
        if (view->heroId == hero)
            Game::Scene::HeroMaker::ApplyEquipment(view->object(), profile.GetCurrentHeroStructure(), nullptr, true);
    }
}

void EquipmentMenu::UpdatePetModel() {
    const auto* pet = player().GetEquipmentResource(EquipmentType::PET);
    // With no pet worn every view is switched off; otherwise a view is shown if the name of its
    // type equals the pet's family.
    for (const auto& view : petViews) view->object().setActive(pet && Runtime::nameOf(view->type) == pet->family);
}

// The button names the order that a click would bring, not the one in use.
void EquipmentMenu::UpdateSortBtnText() { sortBtnText->setText(translate(sortByType ? "ByRarity" : "ByType")); }

void EquipmentMenu::ShowHeroesScroll(bool show) {
    heroesScrollPanel->object().setActive(show);
    // It would choose a hero who isn't owned again and again.
    if (show && player().GetCurrentHeroStructure()) heroesScrollPanel->ShowCurrentHero();
    // The panel's smallest height follows the hero list: 1108 with it and 840 without.
    equipPanelLayout->setSmallestHeight(show ? HERO_PANEL_SIZE_DEFAULT : HERO_PANEL_SIZE_WITHOUT_HERO_SCROLL);
}

// Stricter than the list in UpdateBackpack: the item's heroId has to equal the current hero's id,
// so heroId 0 doesn't pass for a hero with another id.
bool EquipmentMenu::IsEquipmentSlotAvailable(const CurrencyResource& item) {
    const auto& profile = player();
    return item.inventoryType != EquipmentType::NONE && !profile.GetEquipmentItem(item.inventoryType) &&
           item.heroId == profile.GetCurrentHeroId();
}

bool EquipmentMenu::CanDressSomething() const {
    return std::ranges::any_of(player().GetBackpack(), [&](const Item& item) {
        return item && IsEquipmentSlotAvailable(resources().GetCurrencyResource(item->currency));
    });
}

bool EquipmentMenu::HasItemsToFuse() const {
    return GameRegister::Get<Network::Controllers::FuseEquipmentController>()->HasItemsToFuse();
}

void EquipmentMenu::SelectHero(const Resources::HeroResource& hero) {
    // Also keeps a hero list that reports its choice during a refresh from starting the next
    // refresh.
    if (player().GetCurrentHeroId() == hero.id) return;
    player().SetCurrentHero(hero.id);
    UpdateMenu();
    // The popup and the item card may still tell of the hero before.
    heroInfoPopup->Hide();
    menu().itemSpecificationMenu->object().setActive(false);
    persist();
}

void EquipmentMenu::OnBackpackItemClick(ResourceCell& cell) {
    if (isCovered()) return;
    menu().itemSpecificationMenu->Show(cell.AsItemRef(), {this, &EquipmentMenu::OnEquipBtnClick});
}

void EquipmentMenu::OnEquipmentItemClick(ResourceCell& cell) {
    if (isCovered()) return;
    menu().itemSpecificationMenu->Show(cell.AsItemRef(), {this, &EquipmentMenu::OnUnEquipBtnClick});
}

void EquipmentMenu::OnEquipBtnClick(const EquipmentRef& ref) {
    if (ref.IsEquipped())
        return MobileLogger::logError("Trying to equip already equipped item: " + ref.ToString(), true);
    auto& profile = player();
    // Worn items were turned away above, so index is a place in the backpack here; the erase below
    // depends on that.
    const auto [item, index] = profile.GetItemByRef(ref);
    if (!item) return MobileLogger::logError("Item to equip not found in backpack: " + ref.ToString(), true);
    const int32_t hero = profile.GetCurrentHeroId();
    const EquipmentType slot = resources().GetCurrencyResource(ref.currency).inventoryType;
    // The last early return: up to here nothing has changed, and from here on the swap runs to its
    // end.
    if (slot == EquipmentType::NONE || !profile.HasHero(hero)) return;

    auto& backpack = profile.GetBackpack();
    // The worn item goes to the end, which leaves index valid: with five items and index 2 it
    // lands at place 5, and the erase still removes place 2. The iterator for the erase is taken
    // only afterwards, because push_back may move the storage.
    if (const Item worn = profile.GetEquipmentItem(slot)) backpack.push_back(worn);
    // Has to be taken before SetEquipment, as it is the old side of the later comparison.
    const auto before = currentParams();
    backpack.erase(backpack.begin() + index);
    profile.SetEquipment(hero, slot, item);
    UpdateMenu();
    ShowChangeLater(before);
    // Follows UpdateMenu, so that in a visible tab the slot is already refilled when it moves. The
    // slot's enum value serves as the cell's index.
    heroSlotsPanel->AnimateCell(static_cast<int32_t>(slot));
    persist();
}

void EquipmentMenu::OnUnEquipBtnClick(const EquipmentRef& ref) {
    if (!ref.IsEquipped())
        return MobileLogger::logError("Trying to un-equip not equipped item: " + ref.ToString(), true);
    auto& profile = player();
    const auto [item, index] = profile.GetItemByRef(ref);
    if (!item) return MobileLogger::logError("Item to un-equip not found in equipment: " + ref.ToString(), true);
    const auto before = currentParams();
    // For a worn item index is the slot, hence the cast. The hero comes from the reference and not
    // from the current choice, so the item leaves the one who wears it.
    profile.SetEquipment(ref.equippedByHeroId, static_cast<EquipmentType>(index), nullptr);
    profile.AddBackpack(item);
    UpdateMenu();
    ShowChangeLater(before);
    persist();
}

// Compares the old figures with those that hold when the delay of one second is over, not with
// those right after the change. If attack goes from 20 to 25 and on to 30 within that second, the
// first message says +10 and the second +5. This relies on a recalculation putting a new object
// into heroParams, since one altered in place would change the old figures too.
void EquipmentMenu::ShowChangeLater(std::shared_ptr<const HeroParams> before) {
    const auto show = [this, before = std::move(before)] {
        // The player may have left the tab or opened something over it during the delay; the
        // message is then dropped.
        if (!IsInFront()) return;
        const auto& now = *player().heroParams;
        // Health is mentioned only if the damage is unchanged, so one change brings at most one
        // message.
        if (!showChange("Attack", before->GetTotalDamage(), now.GetTotalDamage()))
            showChange("MaxHp", before->maxHp, now.maxHp);
    };
    ::Korvath::Utils::Wait::ForSeconds(CHANGE_DELAY, {this, show});
}

void EquipmentMenu::OnSortBtnClick() {
    sortByType = !sortByType;
    UpdateSortBtnText();
    // Only the order changes, so the backpack section is sorted alone and a full UpdateMenu isn't
    // needed.
    backpackSection->Sort(sortByType);
    Runtime::Preferences::set(SORT_PREF, sortByType ? 1 : 0);
    Runtime::Preferences::save();
}

void EquipmentMenu::OnFuseBtnClick() {
    dismissChange();
    menu().fuseEquipmentMenu->Show();
}

void EquipmentMenu::OnInfoBtnClick() {
    Runtime::Audio::play("Click");
    dismissChange();
    const auto* hero = player().GetHeroResource();
    // The button works as a switch. Closing needs no hero, while opening does nothing if the
    // current hero has no resource.
    if (heroInfoPopup->activeAndEnabled())
        heroInfoPopup->Hide();
    else if (hero)
        heroInfoPopup->Show(*hero);
}

void EquipmentMenu::OnSelectHeroBtnClick() {
    Utils::WindowTweenHelper::Drop(*heroInfoPopup);  // it tells of the hero who may soon be another
    dismissChange();
    menu().heroSelectionMenu->Show();
}

void EquipmentMenu::OnNewTabSelected(Runtime::SceneObject* selected) {
    // Selecting this very tab leaves its popup and messages as they are.
    if (selected == &object()) return;
    Utils::WindowTweenHelper::Drop(*heroInfoPopup);  // it may be out of view already
    GameRegister::Get<Popup::PopupMessage>()->EndWithPlace();
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::EquipmentMenu>;
