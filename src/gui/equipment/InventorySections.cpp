/*
 * Fills the inventory's sections for equipment, scrolls and supplies. They borrow cells from the
 * pool that Init hands them, so Init must precede any update. Equipment and scrolls keep their
 * cells and trade only the difference with the pool, while supplies return all of theirs and take
 * new ones. The scroll and supply sections hide themselves when they have no cells. The equipment
 * section also sorts its cells and compares them with what the hero wears, to tell which item is
 * worth putting on.
 */
#include "gui/equipment/InventorySections.h"

#include <algorithm>
#include <map>
#include <tuple>
#include <utility>

#include "common/ObjectPool.h"
#include "data/ItemEnumsX.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "gui/economy/CurrencyItemInfoPopup.h"
#include "gui/economy/ResourceCell.h"
#include "gui/economy/SupplyCells.h"
#include "gui/equipment/EquipmentMenu.h"
#include "gui/menu/MainMenu.h"
#include "protocol/Items.h"
#include "runtime/base/Factory.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"

namespace Korvath::GUI::Equipment {

using Inventory::ScrollCell;
using Inventory::SupplyCell;
using Korvath::Common::EquipmentTypeX;

namespace {

Inventory::CurrencyItemInfoPopup& infoPopup() { return *menu().currencyItemInfoPopup; }

// An empty place makes any item an improvement. Otherwise the rarity must be strictly higher: an
// equally rare item of a higher level does not count.
bool IsImprovement(const Resources::Items::Currency::CurrencyResource& kind) {
    const auto worn = player().GetEquipmentItem(kind.inventoryType);
    return !worn || resources().GetCurrencyResource(worn->currency).rarity < kind.rarity;
}

}  // namespace

void InventoryItemsSection::describe(Runtime::Fields& fields) {
    fields.optional("title", title);
    fields.ref("container", container);
}

void InventoryItemsSection::Init(::Korvath::Utils::ObjectPool& cells, std::string_view titleText) {
    pool = cells;
    SetTitle(titleText);
}

void InventoryItemsSection::SetTitle(std::string_view text) {
    if (!title) return;
    title->setText(text);
    // The title's parent is switched, so whatever shares that heading disappears with the text.
    title->object().parent()->setActive(!text.empty());
}

// Takes an object from the pool, placed below the container. The pooled object must carry a Cell
// component, as the result is dereferenced at once.
template <class Cell>
Cell& InventoryItemsSection::AddCell() {
    return *pool->GetObjectBelow(*container)->get<Cell>();
}

// Rebuilds the list by reusing cells in order. Given the same item at the same level three times,
// the third with properties, two cells result: the first counts the second item too, and the third
// item stands alone.
void EquipmentsSection::UpdateSection(const std::vector<Item>& items, const Runtime::Action<ResourceCell&>& onClick,
                                      bool sortByType) {
    // The old cells move out and cells starts empty. A reused cell may have shown a quite
    // different item, so everything that depends on the item is set again below.
    const auto old = std::exchange(cells, {});
    size_t reused = 0;
    const int32_t hero = player().GetCurrentHeroId();
    std::map<std::pair<Korvath::Common::CurrencyType, int32_t>, ResourceCell*> plain;  // what is stacked
    for (const Item& item : items) {
        if (!item) continue;
        // An unseen key gives a null entry. The name is a reference into the map, so the
        // assignment further down records the cell for later equal items.
        ResourceCell*& same = plain[{item->currency, item->level}];
        const bool stacks = item->GetPropsHash() == 0;
        if (stacks && same) {
            same->IncrementCount();
            continue;
        }
        ResourceCell& cell = reused < old.size() ? *old[reused++] : AddCell<ResourceCell>();
        if (stacks) same = &cell;
        cell.SetEquipItem(*item, -1, 0);
        cell.SetItemSelectedListener(onClick, false);
        const auto& kind = *cell.GetItemResource();
        cell.ShowDressability(EquipmentMenu::IsEquipmentSlotAvailable(kind));
        // A heroId of 0 ties the item to no hero. Items of another hero are shown locked.
        cell.SetLocked(kind.heroId != 0 && kind.heroId != hero, true);
        cell.SetInteractable(true);
        // A reused cell may still be in the middle of an animation that would go on changing its
        // scale.
        Runtime::killTweens(cell.object());
        cell.object().setLocalScale(Runtime::Vector3::ONE);
        cells.emplace_back(cell);
    }
    // With five old cells and three used again, the last two go back to the pool.
    for (; reused < old.size(); ++reused) pool->ReturnObject(&old[reused]->object());
    Sort(sortByType);
}

// Makes at most ten cells per call, so the caller has to repeat it. For 25 items and nothing
// prepared, three calls bring prepared to 10, 20 and 30, and the fourth returns at once. Cells
// already on show count too.
void EquipmentsSection::Prepare(size_t items) {
    constexpr int A_FRAME = 10;
    if (std::max(prepared, cells.size()) >= items) return;
    pool->CreateObjects(A_FRAME);
    prepared += A_FRAME;
}

void EquipmentsSection::Sort(bool byType) {
    const auto place = [byType](const Runtime::Ref<ResourceCell>& cell) {
        const auto& kind = *cell->GetItemResource();
        const int32_t slot = EquipmentTypeX::SortOrder(kind.inventoryType);
        const int32_t rarity = -static_cast<int32_t>(kind.rarity);
        // Rarity and level are negated so that the highest come first. By type, the slot decides
        // before rarity, otherwise rarity before the slot; then follow the kind's type and the
        // level. Full ties keep their former order.
        return std::tuple(byType ? slot : rarity, byType ? rarity : slot, kind.type, -cell->GetLevel());
    };
    std::ranges::stable_sort(cells, {}, place);
    // Sorting the vector moves nothing on screen; the child index does that.
    for (size_t i = 0; i < cells.size(); ++i) cells[i]->object().setChildIndex(static_cast<int>(i));
}

// "First" refers to the order of the last Sort, so another sorting may give another item.
Runtime::SceneObject* EquipmentsSection::ItemToWear() const {
    if (cells.empty()) return nullptr;
    const ResourceCell* better = FirstImprovement();
    return &(better ? *better : *cells.front()).object();
}

bool EquipmentsSection::IsWorthWearing(const Resources::Items::Currency::CurrencyResource& kind) const {
    // Once no cell holds an improvement, every kind passes.
    return IsImprovement(kind) || !FirstImprovement();
}

ResourceCell* EquipmentsSection::FirstImprovement() const {
    const auto found = std::ranges::find_if(
        cells, [](const Runtime::Ref<ResourceCell>& cell) { return IsImprovement(*cell->GetItemResource()); });
    return found == cells.end() ? nullptr : found->get();
}

// Also what the player has run out of keeps its cell.
void ScrollsSection::UpdateSection() {
    const auto& owned = player().GetScrolls();
    while (cells.size() < owned.size()) cells.emplace_back(AddCell<ScrollCell>());
    // The number of cells is matched to the number of entries first, so the loop below finds
    // exactly one cell for each.
    while (cells.size() > owned.size()) {
        pool->ReturnObject(&cells.back()->object());
        cells.pop_back();
    }
    object().setActive(!cells.empty());
    size_t next = 0;
    for (const auto& [scroll, count] : owned) {
        ScrollCell& cell = *cells[next++];
        cell.SetCurrencyResource(scroll, count);
        // The tapped cell is asked for its content at the moment of the tap, so a reused cell
        // opens the popup for what it shows now.
        cell.onSelected = [](ScrollCell& tapped) { infoPopup().Show(*tapped.Resource(), tapped.Count()); };
    }
}

void SupplySection::UpdateSection() {
    // All cells go back before new ones are taken, so the pool can hand the same objects out
    // again.
    for (const auto& cell : std::exchange(cells, {})) pool->ReturnObject(&cell->object());
    for (const auto& [supply, count] : player().GetBonuses()) {
        // Unlike scrolls, a supply that has run out gets no cell.
        if (count < 1) continue;
        SupplyCell& cell = AddCell<SupplyCell>();
        cell.Init(supply, count);
        cell.onSelected = [](SupplyCell& tapped) { infoPopup().Show(tapped.Type(), tapped.Count()); };
        cells.emplace_back(cell);
    }
    object().setActive(!cells.empty());
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::EquipmentsSection>;
template struct Runtime::Registered<Korvath::GUI::Equipment::ScrollsSection>;
template struct Runtime::Registered<Korvath::GUI::Equipment::SupplySection>;
