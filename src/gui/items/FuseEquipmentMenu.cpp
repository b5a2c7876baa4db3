/*
 * Lets the player fill three slots with items of one type and sends them off to be fused. The list
 * is built from the backpack and the heroes' equipment; picking a list cell sends a copy of it
 * into the first empty slot, and a tap on the copy sends it back. The list cell remains the slot's
 * source, and its free count is worked out from the slots that point to it. The first slot is the
 * main one: it decides which type the others accept, and emptying it empties them too. During a
 * request the screen is shielded, and a failed one rebuilds everything.
 */
#include "gui/items/FuseEquipmentMenu.h"

#include <algorithm>
#include <functional>
#include <map>
#include <tuple>
#include <utility>

#include "common/ObjectPool.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/economy/BankMessage.h"
#include "gui/Shortcuts.h"
#include "gui/economy/ResourceCell.h"
#include "gui/equipment/EquipmentMenu.h"
#include "gui/items/FuseResultWindow.h"
#include "gui/items/ItemCard.h"
#include "gui/items/ItemInfoPopup.h"
#include "gui/menu/MainMenu.h"
#include "protocol/Items.h"
#include "protocol/Profile.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/Picture.h"
#include "runtime/motion/Tween.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/ScrollArea.h"
#include "services/GameRegister.h"
#include "windows/PopupMessage.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Equipment {

using ::Korvath::Common::CurrencyType;
using ::Korvath::Utils::ObjectPool;
using Network::Controllers::FuseEquipmentController;
using Runtime::Vector3;

constexpr float FLIGHT = 0.25f;  // seconds from the list to a slot, or back
constexpr float PALE = 0.55f;    // the fuse button with nothing to fuse

// The working state of one UpdateBackpack run. The cells of the last list are taken over in order,
// with reused as the next index, and stacks remembers the cell that further equal items are added
// to.
struct FuseEquipmentMenu::Listing {
    std::vector<Cell> reusable;
    size_t reused = 0;
    FuseEquipmentController::Kinds owned;
    std::map<std::pair<CurrencyType, int32_t>, ResourceCell*> stacks;  // of items without properties
};

namespace {

FuseEquipmentController& controller() { return *GameRegister::Get<FuseEquipmentController>(); }

// What can be fused, then by slot and family; the best of each first.
auto OrderOf(const ResourceCell& cell) {
    const auto& kind = *cell.GetItemResource();
    // False sorts before true, so the negated flag puts what can be fused first. Rarity and level
    // are negated to sort downwards: levels 3 and 7 become -3 and -7, and 7 comes first.
    return std::tuple(!cell.CanFuse(), kind.inventoryType, std::string_view(kind.family),
                      -static_cast<int32_t>(kind.rarity), -cell.GetLevel());
}

// What the player would rather keep comes last: first what has properties, then what his hero wears, at last what the
// other one does, whom he doesn't see.
int32_t DearnessOf(const ResourceCell& cell) {
    // Being worn outweighs properties: a worn item without any still gets 2 or 3.
    if (cell.GetEquippedByHeroId() > 0) return cell.GetEquippedByHeroId() == player().GetCurrentHeroId() ? 2 : 3;
    return cell.GetPropsHash() == 0 ? 0 : 1;
}

void MarkWorn(ResourceCell& cell) {
    const int32_t hero = cell.GetEquippedByHeroId();
    cell.ShowEquipped(hero > 0);
    const auto* other = hero == player().GetCurrentHeroId() ? nullptr : resources().GetHeroResource(hero);
    if (other) cell.ShowWearer(*other);
}

// Meanwhile a hurried finger means the list or a button behind it.
void TweenCell(ResourceCell& cell, const Runtime::SceneObject& target, Vector3 from, std::function<void()> onEnd) {
    Runtime::SceneObject& flying = cell.object();
    // Taking out the main item can catch another slot's cell still flying in, so its old tweens
    // must end before new ones move the same object.
    Runtime::killTweens(flying);
    flying.setActive(true);
    flying.setLocalScale(Vector3::ONE);
    flying.setPosition(from);
    cell.SetCatchesTouches(false);
    Runtime::moveWorld(flying, target.position(), FLIGHT).play();
    Runtime::scaleTo(flying, target.localScale(), FLIGHT)
        .onComplete([&cell, onEnd = std::move(onEnd)] {
            cell.SetCatchesTouches(true);
            onEnd();
        })
        .play();
}

}  // namespace

void FuseEquipmentMenu::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("list", list);
    fields.ref("cellsContainer", cellsContainer);
    fields.ref("banner", banner);
    fields.ref("fuseBtn", fuseBtn);
    fields.ref("autoPutBtn", autoPutBtn);
    fields.ref("fusingCellsTemplates", fusingCellsTemplates);
    fields.ref("layout", layout);
    fields.ref("lights", lights);
    fields.ref("fuseLook", fuseLook);
    fields.call("Hide", &FuseEquipmentMenu::Hide);
    fields.call("OnFuseClick", &FuseEquipmentMenu::OnFuseClick);
    fields.call("AutoPutClick", &FuseEquipmentMenu::AutoPutClick);
}

void FuseEquipmentMenu::Init(ObjectPool& pool) {
    resourceCellsPool = pool;
    const auto* picture = banner->picture();
    if (!picture || picture->height() <= 0) return;
    const float aspect = static_cast<float>(picture->width()) / static_cast<float>(picture->height());
    auto& place = banner->rectangle();
    // The width stays and the height follows the picture: 800 by 200 gives an aspect of 4, so a
    // place 600 wide becomes 150 high.
    place.setSize({place.width(), place.width() / aspect});
}

void FuseEquipmentMenu::Show() {
    if (IsAnimating()) return;
    Rebuild();
    const auto opened = [this] {
        Equipment::Rebuild(layout);
        menu().SetEnableTabRender(false, false);
    };
    Utils::WindowTweenHelper::ReOpen(*this, {this, opened});
}

void FuseEquipmentMenu::Hide() {
    if (!activeAndEnabled() || IsAnimating()) return;
    Utils::WindowTweenHelper::Hide(*this);
    GameRegister::Get<Popup::PopupMessage>()->EndWithPlace();
    menu().equipmentMenu->UpdateMenu();
    menu().SetEnableTabRender(true, false);
}

void FuseEquipmentMenu::Rebuild() {
    // The slots go first, because their sources are list cells that UpdateBackpack may give to
    // other items.
    ClearSelected();
    UpdateBackpack();
    list->setVertical(1);  // what can be fused stands first
}

void FuseEquipmentMenu::ClearSelected() {
    for (Slot& slot : fusingCells) {
        if (!slot.cell) continue;
        Runtime::killTweens(slot.cell->object());
        // A stopped flight doesn't reach the callback that turns touches on again, so without this
        // the cell would go back to the pool deaf to taps.
        slot.cell->SetCatchesTouches(true);
        resourceCellsPool->ReturnObject(&slot.cell->object());
        // The slot is emptied before the count is written, or CountSelected would still include
        // it. The exchange hands out the old slot, whose source is needed for that.
        UpdateCellCount(*std::exchange(slot, {}).source);
    }
    for (const auto& placeholder : fusingCellsTemplates) placeholder->object().setActive(false);
    ShowFilling();
    autoPutBtn->object().setActive(false);
}

void FuseEquipmentMenu::UpdateBackpack() {
    const auto& profile = player();
    // The old cells are moved out, which leaves resourceCells empty for AddCellsByBackpack to
    // fill.
    Listing listing{.reusable = std::exchange(resourceCells, {}), .owned = controller().CountKinds()};
    AddCellsByBackpack(profile.GetBackpack(), 0, listing);
    for (const auto& hero : profile.GetHeroes()) AddCellsByBackpack(hero->equipment, hero->id, listing);
    // What the new list didn't take over returns to the pool: of 12 old cells with 9 needed, the
    // last three.
    for (size_t i = listing.reused; i < listing.reusable.size(); ++i)
        resourceCellsPool->ReturnObject(&listing.reusable[i]->object());

    std::ranges::stable_sort(resourceCells, {}, [](const Cell& cell) { return OrderOf(*cell); });
    for (size_t i = 0; i < resourceCells.size(); ++i) {
        resourceCells[i]->object().setChildIndex(static_cast<int>(i));
        UpdateCellCount(*resourceCells[i]);
    }
}

// Equal items of the backpack share a cell; worn ones and such with properties have their own.
void FuseEquipmentMenu::AddCellsByBackpack(const std::vector<Item>& items, int32_t heroId, Listing& listing) {
    for (size_t i = 0; i < items.size(); ++i) {
        const Item& item = items[i];
        if (!item || !controller().IsFusible(*item)) continue;
        ResourceCell** stack = nullptr;
        if (heroId < 1 && item->GetPropsHash() == 0) {
            // A new key gets a null entry here. It is filled once the cell has been spawned below,
            // and later equal items then find that cell.
            stack = &listing.stacks[{item->currency, item->level}];
            if (*stack) {
                (*stack)->IncrementCount();
                continue;
            }
        }
        const Cell cell = SpawnResourceCell(listing);
        if (stack) *stack = cell.get();
        // An item of the backpack gets the index -1, a worn one its place in the hero's equipment.
        InitResourceCell(*cell, item, heroId, heroId < 1 ? -1 : static_cast<int32_t>(i),
                         controller().CanFuse(*item, listing.owned));
        resourceCells.push_back(cell);
    }
}

FuseEquipmentMenu::Cell FuseEquipmentMenu::SpawnResourceCell(Listing& listing) {
    if (listing.reused < listing.reusable.size()) return listing.reusable[listing.reused++];
    return resourceCellsPool->GetObjectBelow(cellsContainer->object())->get<ResourceCell>();
}

void FuseEquipmentMenu::InitResourceCell(ResourceCell& cell, const Item& item, int32_t heroId, int32_t index,
                                         bool canFuse) {
    // The cell may have served as a flying copy before it came back to the pool, so leftover
    // tweens and scale are reset.
    Runtime::killTweens(cell.object());
    cell.object().setLocalScale(Vector3::ONE);
    cell.SetEquipItem(*item, index, heroId);
    cell.SetItemSelectedListener({this, &FuseEquipmentMenu::OnSelectClick}, true);
    MarkWorn(cell);
    cell.SetCanFuse(canFuse);
}

int32_t FuseEquipmentMenu::CountSelected(const ResourceCell& cell) const {
    // A leaving copy no longer counts, so the number in the list rises when the flight back
    // starts, not when it lands.
    return static_cast<int32_t>(
        std::ranges::count_if(fusingCells, [&](const Slot& slot) { return slot.source == &cell && !slot.leaving; }));
}

void FuseEquipmentMenu::UpdateCellCount(ResourceCell& cell) const {
    // With three copies and one of them in a slot this reads "2 / 3".
    cell.SetCountText(Runtime::format("{0} / {1}", cell.GetCount() - CountSelected(cell), cell.GetCount()));
}

FuseEquipmentMenu::Slot* FuseEquipmentMenu::FindEmptySlot() {
    // A slot whose cell is leaving isn't empty yet; OnUnselected clears it after the flight.
    const auto empty = std::ranges::find_if(fusingCells, [](const Slot& slot) { return !slot.cell; });
    return empty == fusingCells.end() ? nullptr : &*empty;
}

bool FuseEquipmentMenu::AreAllFilled() const { return std::ranges::all_of(fusingCells, &Slot::IsFilled); }

// Items with properties are dear: the player looks at them first.
void FuseEquipmentMenu::OnSelectClick(ResourceCell& cell) {
    const Cell& main = fusingCells.front().cell;
    if (!FindEmptySlot() || (main && !main->IsSameItemType(cell))) return;
    if (cell.GetPropsHash() == 0) return SelectCell(cell);
    // The answer comes later, when the list cell may be gone, so the callback holds its own
    // reference and checks it.
    const auto select = [this, selected = Cell(cell)] {
        if (selected) SelectCell(*selected);
    };
    menu().itemInfoPopup->Show(cell.AsItemRef(), {this, select}, "Select", "cancel");
}

void FuseEquipmentMenu::SelectCell(ResourceCell& cell) {
    Slot* slot = FindEmptySlot();
    if (!slot) return;
    const auto& placeholder = fusingCellsTemplates[static_cast<size_t>(slot - fusingCells.data())]->object();
    Runtime::SceneObject& placed = *resourceCellsPool->GetObject(false);
    placed.setParent(placeholder.parent(), Runtime::Keep::Local);
    *slot = {.cell = placed.get<ResourceCell>(), .source = cell};
    // OnFuseClick builds its request from this copy, so type, level, inventory place, wearer and
    // properties must all be carried over.
    slot->cell->SetCurrencyResource(cell.GetItemResource()->type, cell.GetLevel());
    slot->cell->SetInventory(cell.GetInventoryIndex(), cell.GetEquippedByHeroId());
    slot->cell->SetPropsHash(cell.GetPropsHash());
    MarkWorn(*slot->cell);
    slot->cell->SetItemSelectedListener({this, &FuseEquipmentMenu::OnUnselectClick}, true);

    UpdateCellCount(cell);
    // With its last copy placed the source is locked, until OnUnselected brings one back.
    if (CountSelected(cell) == cell.GetCount()) cell.SetLocked(true, false);
    TweenCell(*slot->cell, placeholder, cell.object().position(), [this, from = slot->source] {
        SetTemplateCells(*from);
        ShowFilling();
    });
    // The main item fixes the type, so cells of other types are locked until the first slot is
    // freed.
    if (slot == fusingCells.data())
        for (const Cell& other : resourceCells)
            if (!other->IsSameItemType(cell)) other->SetLocked(true, true);
    autoPutBtn->object().setActive(FindEmptySlot());
}

// The two that will be consumed are announced in the shade.
void FuseEquipmentMenu::SetTemplateCells(const ResourceCell& cell) {
    for (size_t i = 1; i < fusingCellsTemplates.size(); ++i) {
        ResourceCell& placeholder = *fusingCellsTemplates[i];
        placeholder.object().setActive(true);
        placeholder.SetCurrencyResource(cell.GetItemResource()->type, 1);
        placeholder.SetInventory(cell.GetInventoryIndex(), cell.GetEquippedByHeroId());
        placeholder.ShowShaded(true);
    }
}

void FuseEquipmentMenu::ShowFilling() {
    for (size_t i = 0; i < lights.size(); ++i) lights[i]->setActive(fusingCells[i].IsFilled());
    fuseLook->setAlpha(AreAllFilled() ? 1 : PALE);
}

void FuseEquipmentMenu::OnUnselectClick(ResourceCell& slotCell) {
    const auto slot = std::ranges::find(fusingCells, &slotCell, [](const Slot& each) { return each.cell.get(); });
    if (slot != fusingCells.end()) Unselect(*slot);
}

// With the main item the others go, too.
void FuseEquipmentMenu::Unselect(Slot& slot) {
    // The main slot's call below also reaches slots that are empty or already on their way back,
    // and these must not start a second flight.
    if (!slot.cell || slot.leaving) return;
    slot.leaving = true;
    UpdateCellCount(*slot.source);
    slot.cell->RemoveListener();
    if (&slot == fusingCells.data()) {
        // A pick made now would be measured against a main item that is leaving, so the list stops
        // taking taps first.
        for (const Cell& cell : resourceCells) cell->SetInteractable(false);
        Unselect(fusingCells[1]);
        Unselect(fusingCells[2]);
    }
    ShowFilling();
    Runtime::SceneObject& leaving = slot.cell->object();
    TweenCell(*slot.cell, slot.source->object(), leaving.position(), [this, &slot] { OnUnselected(slot); });
}

void FuseEquipmentMenu::OnUnselected(Slot& slot) {
    slot.source->SetLocked(false, false);
    resourceCellsPool->ReturnObject(&slot.cell->object());
    slot = {};
    autoPutBtn->object().setActive(
        std::ranges::any_of(fusingCells, [](const Slot& other) { return bool(other.cell); }));
    if (&slot != fusingCells.data()) return;
    // The other slots started their flights in the same call and may still be under way. Clearing
    // stops them and returns their cells, so nothing stays without a main item.
    ClearSelected();
    for (const Cell& cell : resourceCells) cell->SetLocked(false, false);
}

// All free slots, or none.
void FuseEquipmentMenu::AutoPutClick() {
    const Cell& main = fusingCells.front().cell;
    if (!main) return;
    const auto free =
        static_cast<size_t>(std::ranges::count_if(fusingCells, [](const Slot& slot) { return !slot.cell; }));
    std::vector<Cell> picks, candidates = resourceCells;
    // Only this copy is sorted, so the list on the screen keeps its order, which also decides
    // between equally dear cells.
    std::ranges::stable_sort(candidates, {}, [](const Cell& cell) { return DearnessOf(*cell); });
    for (const Cell& cell : candidates) {
        if (cell->IsLocked() || !cell->IsSameItemType(*main)) continue;
        // A cell with three copies, one of them placed, offers two; if a single slot is free, just
        // one is taken.
        for (int32_t copies = cell->GetCount() - CountSelected(*cell); copies > 0 && picks.size() < free; --copies)
            picks.push_back(cell);
    }
    // The check for empty covers the case of no free slot, where 0 < 0 would let the call go on.
    if (picks.empty() || picks.size() < free) return ShowNotEnoughItems("NotEnoughItems");
    Runtime::Audio::play("Click");
    for (const Cell& pick : picks) SelectCell(*pick);
}

void FuseEquipmentMenu::ShowNotEnoughItems(std::string_view term) {
    GameRegister::Get<Popup::PopupMessage>()->Show(
        Runtime::format(Runtime::Localisation::translate(term), FuseEquipmentController::ITEMS_TO_FUSE),
        Popup::MessageColor::Red, Popup::PopupPriority::Low, Popup::Ends::WithPlace);
}

void FuseEquipmentMenu::OnFuseClick() {
    if (!AreAllFilled()) return ShowNotEnoughItems("FuseNotEnoughItems");
    std::vector<Generated::Korvath::Model::EquipmentRef> items;
    std::vector<int32_t> levels;
    for (const Slot& slot : fusingCells) {
        items.push_back(slot.cell->AsItemRef());
        levels.push_back(slot.cell->GetLevel());
    }
    // The shield goes up before the request, so that an answer arriving within the call can still
    // take it down.
    SetWaiting(true);
    const auto answer = [this, levels](const FusingResult& result) { OnFused(result, levels); };
    // A request that was turned down gives the screen back at once instead of waiting for an
    // answer.
    if (!controller().FuseItems(items, {this, answer})) SetWaiting(false);
}

// Nothing on the screen can be tapped: what lies in the slots is what the server works on.
void FuseEquipmentMenu::SetWaiting(bool waiting) {
    fuseBtn->setInteractable(!waiting);
    Common::shieldFromTouches(*this, shield, waiting);
}

void FuseEquipmentMenu::OnFused(const FusingResult& result, const std::vector<int32_t>& levels) {
    SetWaiting(false);
    if (result.IsOk())
        return menu().fuseResultWindow->Show(result.prevItem, result.nextItem, levels, result.resultLevel,
                                             result.refund);
    BankMessage::ShowRetryLaterPopup(result.result, true);
    // After a failure the slots are emptied and the list is read from the profile again; a success
    // leaves both alone here.
    Rebuild();
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::FuseEquipmentMenu>;
