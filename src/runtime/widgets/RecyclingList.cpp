/*
 * Shows a long list with few objects: the content gets the height of all rows, but only those that
 * overlap the view have an object. Each late frame show works out that range from the content's
 * place, releases the rows outside it and puts released or newly copied ones where rows are
 * lacking. Rows stay in one vector, and an index of −1 marks those free for use.
 */
#include "runtime/widgets/RecyclingList.h"

#include <algorithm>
#include <cmath>

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/World.h"
#include "runtime/widgets/Rectangle.h"
#include "runtime/widgets/ScrollArea.h"

namespace Runtime {
namespace {

template <class Call>
void tell(const SceneObject& object, const Call& call) {
    for (Component* component : object.components())
        if (auto* row = dynamic_cast<ListRow*>(component)) guarded([&] { call(*row); });
}

}  // namespace

void RecyclingList::setRows(int rows) {
    count = std::max(rows, 0);
    if (!area || !area->hasContent()) return;
    Rectangle& content = area->content();
    content.setSize({content.width(), static_cast<float>(count) * size});
    area->keepInside();
    for (Row& row : made)
        if (row.index >= count) release(row);
    if (activeAndEnabled()) show();
}

void RecyclingList::reload() {
    for (size_t i = 0; i < made.size(); ++i)  // a row may change the list
        if (const Row row = made[i]; row.index >= 0 && row.object)
            tell(*row.object, [&](ListRow& each) { each.reload(row.index); });
}

// With −1 it finds a free row. Rows whose object is gone are passed over, so they are never used
// again.
RecyclingList::Row* RecyclingList::rowOf(int index) {
    const auto found =
        std::find_if(made.begin(), made.end(), [&](const Row& row) { return row.index == index && row.object; });
    return found == made.end() ? nullptr : &*found;
}

void RecyclingList::release(Row& row) {
    row.index = -1;
    const Ref<SceneObject> object = row.object;  // a handler may make the list of rows longer
    if (!object) return;
    tell(*object, [](ListRow& each) { each.hide(); });
    // Asked again, because a handler may have destroyed the object in hide.
    if (object) object->setActive(false);
}

void RecyclingList::put(Row& row, int index) {
    row.index = index;
    Rectangle& own = rectangle(*row.object);
    own.setAnchors({own.anchorLow().x, 1}, {own.anchorHigh().x, 1});
    const float top = -static_cast<float>(index) * size;
    // The position is that of the pivot, not of the upper edge: row 3 at size 100, with height 100
    // and pivot 0.5, lies at −300 − 50 = −350.
    own.setAnchoredPosition({own.anchoredPosition().x, top - own.height() * (1 - own.pivot().y)});
    row.object->setActive(true);
    tell(*row.object, [&](ListRow& each) { each.reload(index); });
}

void RecyclingList::show() {
    if (!source || !area || !area->hasContent() || size <= 0) return;
    const Rectangle& content = area->content();
    const Rectangle& view = area->view();
    // From the content's upper edge to the view's, whatever the anchors are.
    const float above =
        content.object().localPosition().y + content.box().y + content.height() - view.box().y - view.height();
    // Rows that show only in part count, too: 250 above a view 400 high, at size 100, gives rows 2
    // to 6, with end at 7.
    const int first = std::max(0, static_cast<int>(std::floor(above / size)));
    const int end = std::min(count, static_cast<int>(std::ceil((above + view.height()) / size)));

    // Releasing comes before filling, so that rows that have just left the view serve again
    // instead of new copies.
    for (Row& row : made)
        if (row.index >= 0 && (row.index < first || row.index >= end)) release(row);
    for (int index = first; index < end; ++index) {
        // A row that stays in view isn't filled again; changed contents need reload.
        if (rowOf(index)) continue;
        Row* spare = rowOf(-1);
        if (!spare) {
            spare = &made.emplace_back(Row{-1, copy(*source, {&content.object(), std::nullopt})});
            spare->object->setChildIndex(static_cast<int>(made.size()) - 1);
        }
        put(*spare, index);
    }
}

void RecyclingList::onEnabled() { setRows(count); }

void RecyclingList::onLateFrame() { show(); }

void RecyclingList::describe(Fields& fields) {
    fields.ref("area", area);
    fields.value("row", source);
    fields.value("rowSize", size);
    fields.value("rows", count);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::RecyclingList>;
