#pragma once

#include <string_view>
#include <vector>

#include "data/ItemsNames.h"
#include "protocol/ItemsNames.h"
#include "protocol/Values.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::Utils {
class ObjectPool;
}
namespace Korvath::GUI {
class ResourceCell;
}
namespace Korvath::GUI::Inventory {
class ScrollCell;
class SupplyCell;
}  // namespace Korvath::GUI::Inventory

// What the player owns, one below the other in the tab: items, scrolls, supplies.
namespace Korvath::GUI::Equipment {

class InventoryItemsSection : public Runtime::Component {
public:
    void Init(::Korvath::Utils::ObjectPool& cells, std::string_view titleText);
    void SetTitle(std::string_view text);  // none hides the heading

    void describe(Runtime::Fields& fields) override;

protected:
    template <class Cell>
    Cell& AddCell();

    Runtime::Ref<Runtime::Text> title;
    Runtime::Ref<Runtime::SceneObject> container;
    Runtime::Ref<::Korvath::Utils::ObjectPool> pool;
};

class EquipmentsSection : public InventoryItemsSection {
public:
    using Item = Shared<Generated::Korvath::Model::EquipmentItem>;

    // Equal items without properties share a cell.
    void UpdateSection(const std::vector<Item>& items, const Runtime::Action<ResourceCell&>& onClick, bool sortByType);
    void Sort(bool byType);
    // The first improvement: it fills an empty place of the hero, or is rarer than what he wears there. Else the first
    // item, or none.
    Runtime::SceneObject* ItemToWear() const;
    // Only improvements are, while there are any.
    bool IsWorthWearing(const Resources::Items::Currency::CurrencyResource& kind) const;
    // Some of the cells for so many items, before anybody looks: made all at once they would cost a frame.
    void Prepare(size_t items);

private:
    ResourceCell* FirstImprovement() const;

    std::vector<Runtime::Ref<ResourceCell>> cells;
    size_t prepared = 0;
};

class ScrollsSection : public InventoryItemsSection {
public:
    void UpdateSection();

private:
    std::vector<Runtime::Ref<Inventory::ScrollCell>> cells;
};

class SupplySection : public InventoryItemsSection {
public:
    void UpdateSection();

private:
    std::vector<Runtime::Ref<Inventory::SupplyCell>> cells;
};

}  // namespace Korvath::GUI::Equipment
