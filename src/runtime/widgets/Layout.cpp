/*
 * Sizes and places the children of layout objects once a frame, or at once through rebuildNow. A
 * pass measures from the innermost layout outwards, so that a parent knows what its children need,
 * and then arranges from the outermost inwards, so that a child knows the room it was given. Both
 * steps gather the children as cells, and a hash of everything gathered tells whether a layout has
 * to be arranged again. Rounds repeat until nothing changes or the limit is reached. Stacks and
 * grids supply only the wishes, the measuring and the arranging.
 */
#include "runtime/widgets/Layout.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/World.h"
#include "runtime/widgets/LiveWidget.h"

namespace Runtime {
namespace {

constexpr int MAX_ROUNDS = 10;      // layouts that wait for each other's sizes settle in two or three
constexpr float SAME_SIZE = 0.01f;  // a rectangle keeps a size only as exactly as its anchors and offsets tell it

std::vector<Layout*>& layouts() {
    static std::vector<Layout*> all;
    return all;
}

int depthOf(const SceneObject& object) {
    int depth = 0;
    for (const SceneObject* above = object.parent(); above; above = above->parent()) ++depth;
    return depth;
}

// Folds values into one hash. The order counts, so two children that swap places give another
// result.
class Mixer {
public:
    void add(uint64_t value) { state = (state ^ value) * 0x9E3779B97F4A7C15ull, state ^= state >> 29; }
    void add(float value) { add(uint64_t{std::bit_cast<uint32_t>(value)}); }
    void add(Vector2 value) {
        add(uint64_t{std::bit_cast<uint32_t>(value.x)} << 32 | std::bit_cast<uint32_t>(value.y));
    }
    uint64_t result() const { return state; }

private:
    uint64_t state = 0x2545F4914F6CDD1Dull;
};

}  // namespace

void LayoutElement::describe(Fields& fields) {
    fields.value("smallest", least);
    fields.value("ignored", outside);
}

void LayoutElement::onEnabled() { rectangle(*this).element = this; }

void LayoutElement::onDisabled() { rectangle(*this).element = nullptr; }

void Padding::describe(Fields& fields) {
    fields.value("left", left);
    fields.value("right", right);
    fields.value("top", top);
    fields.value("bottom", bottom);
}

void Layout::describe(Fields& fields) {
    fields.value("spacing", gap);
    fields.record("padding", inset);
    fields.value("across", across);
    fields.value("down", down);
    fields.value("fitsWidth", fitsWidth);
    fields.value("fitsHeight", fitsHeight);
}

void Layout::onEnabled() {
    layouts().push_back(this);
    rectangle(*this).layout = this;
    // A hash is hardly ever 0, so the next pass arranges the children anew even if nothing else
    // changed.
    state = 0;
}

void Layout::onDisabled() {
    std::erase(layouts(), this);
    rectangle(*this).layout = nullptr;
}

// The share of the free room that goes before the content. It relies on the numbers of the
// alignment enums: 1 gives 0.5, which centres.
float Layout::alignShare(int axis) const {
    return static_cast<float>(axis == 0 ? static_cast<int>(across) : static_cast<int>(down)) / 2;
}

Vector2 Layout::sizeWish(const Rectangle& child) const { return child.size(); }

void Layout::collect(std::vector<Cell>& cells) const {
    cells.clear();
    for (const SceneObject* child : object().children()) {
        if (!child->activeSelf()) continue;
        Rectangle* rectangle = findRectangle(*child);
        if (!rectangle || (rectangle->element && rectangle->element->ignored())) continue;
        cells.push_back({rectangle, sizeWish(*rectangle)});
    }
}

// Positions are left out on purpose: a child moved by hand stays there until something that is
// mixed in here changes.
uint64_t Layout::stateOf(const std::vector<Cell>& cells) const {
    Mixer mixer;
    mixer.add(rectangle(*this).size());
    mixer.add(gap);
    mixer.add(Vector2{inset.left, inset.right});
    mixer.add(Vector2{inset.top, inset.bottom});
    mixer.add(Vector2{alignShare(0), alignShare(1)});
    for (const Cell& cell : cells) {
        mixer.add(std::bit_cast<uint64_t>(cell.rectangle));
        // A child that another layout placed last has to be placed again, even if its size is the
        // same.
        mixer.add(uint64_t{cell.rectangle->arrangedBy == this});
        mixer.add(cell.rectangle->size());
        mixer.add(cell.size);
    }
    return mixer.result();
}

void Layout::put(const Cell& cell, Vector2 corner) {
    Rectangle& child = *cell.rectangle;
    // With all anchors in one point, the size delta is the size itself.
    child.setAnchors({0, 1}, {0, 1});
    child.setSizeDelta(cell.size);
    const Vector2 pivot = child.pivot();
    // The position is that of the pivot, with y upwards. For a child of 100 by 40 with its pivot
    // in the middle, padding of 10 and a corner of (0, 0), it is (60, −30).
    child.setAnchoredPosition(
        {inset.left + corner.x + cell.size.x * pivot.x, -inset.top - corner.y - cell.size.y * (1 - pivot.y)});
    child.arrangedBy = this;
}

void Stack::describe(Fields& fields) {
    Layout::describe(fields);
    fields.value("fitsChildren", fitsChildren);
    fields.value("stretches", stretches);
    fields.value("spreads", spreads);
}

Vector2 Stack::sizeWish(const Rectangle& child) const {
    Vector2 wish = child.size();
    if (fitsChildren) {
        // A nested layout's content counts before a graphic, and only the first graphic is asked.
        // Inner layouts are measured earlier in the pass, so their content is up to date. Without
        // a preferred length or a smallest one, the child keeps its present length.
        Vector2 preferred;
        if (child.layout)
            preferred = child.layout->contentSize();
        else if (!child.graphics.empty())
            preferred = child.graphics.front()->preferredSize();
        if (preferred[axis] > 0) wish[axis] = preferred[axis];
        if (child.element && child.element->smallest()[axis] > 0)
            wish[axis] = std::max(preferred[axis], child.element->smallest()[axis]);
    } else if (spreads || (child.element && child.element->smallest()[axis] > 0)) {
        // When spreading, the present length can't be the wish: it holds the share added last
        // time, and the children could never shrink again.
        wish[axis] = child.element ? child.element->smallest()[axis] : 0;
    }
    return wish;
}

Vector2 Stack::measure(const std::vector<Cell>& cells) const {
    Vector2 size;
    // Starts one gap short, since gaps only stand between cells: three cells of 100 with a gap of
    // 10 make −10 + 330 = 320.
    size[axis] = cells.empty() ? 0 : -gap[axis];
    for (const Cell& cell : cells) {
        size[axis] += cell.size[axis] + gap[axis];
        size[1 - axis] = std::max(size[1 - axis], cell.size[1 - axis]);
    }
    return size;
}

void Stack::arrange(std::vector<Cell>& cells, Vector2 room) {
    // Negative when the cells need more than the room; centred cells then stick out equally at
    // both ends.
    float left = room[axis] - measure(cells)[axis];
    if (spreads && left > 0) {
        // In a room of 500, three cells that wish for 100 with gaps of 10 leave 180, so each grows
        // by 60 to 160.
        for (Cell& cell : cells) cell.size[axis] += left / static_cast<float>(cells.size());
        left = 0;
    }
    Vector2 corner;
    corner[axis] = left * alignShare(axis);
    for (Cell& cell : cells) {
        if (stretches) cell.size[1 - axis] = room[1 - axis];
        corner[1 - axis] = (room[1 - axis] - cell.size[1 - axis]) * alignShare(1 - axis);
        put(cell, corner);
        corner[axis] += cell.size[axis] + gap[axis];
    }
}

void Grid::describe(Fields& fields) {
    Layout::describe(fields);
    fields.value("cell", cell);
    fields.value("columns", columns);
}

size_t Grid::columnsIn(float width) const {
    if (columns > 0) return static_cast<size_t>(columns);
    // The last column needs no gap after it, so one gap is added to the width: 430 with cells of
    // 100 and gaps of 10 gives 440.01 / 110, so 4 columns. The small extra keeps a rounding error
    // from costing a column, and there is always at least one.
    return static_cast<size_t>(std::max(1.0f, std::floor((width + gap.x + 0.01f) / (cell.x + gap.x))));
}

Vector2 Grid::measure(const std::vector<Cell>& cells) const {
    if (cells.empty()) return {};
    // Capped by the number of cells, so that a single short row is aligned by its real width.
    const size_t inRow = std::min(columnsIn(rectangle(*this).width() - inset.size().x), cells.size());
    // Rounded up: 7 cells with 3 in a row take 3 rows.
    const size_t rows = (cells.size() + inRow - 1) / inRow;
    return Vector2{static_cast<float>(inRow), static_cast<float>(rows)} * (cell + gap) - gap;
}

void Grid::arrange(std::vector<Cell>& cells, Vector2 room) {
    const size_t inRow = columnsIn(room.x);
    const Vector2 first = (room - measure(cells)) * Vector2{alignShare(0), alignShare(1)};
    // With 3 in a row, the cell with index 7 goes to column 1 of row 2, both counted from 0.
    for (size_t i = 0; i < cells.size(); ++i)
        put(cells[i], first + Vector2{static_cast<float>(i % inRow), static_cast<float>(i / inRow)} * (cell + gap));
}

// All layouts, until nothing changes any more: what children ask for from the innermost outwards, then places and
// sizes from the outermost inwards.
class LayoutPass {
public:
    static void run(std::vector<Layout*>& all) {
        for (Layout* layout : all) layout->depth = depthOf(layout->object());
        const auto outerFirst = [](const Layout* a, const Layout* b) { return a->depth < b->depth; };
        // The list itself is put in order, so it mostly needs no sorting in the next frame.
        if (!std::is_sorted(all.begin(), all.end(), outerFirst)) std::stable_sort(all.begin(), all.end(), outerFirst);
        for (int round = 0; round < MAX_ROUNDS; ++round)
            if (!runOnce(all)) break;
    }

private:
    static bool runOnce(const std::vector<Layout*>& all) {
        // Kept for its memory only; measure and arrange both refill it through collect.
        static std::vector<Layout::Cell> cells;
        bool changed = false;
        for (auto layout = all.rbegin(); layout != all.rend(); ++layout) changed |= measure(**layout, cells);
        for (Layout* layout : all)
            if (changed || !layout->settled) changed |= arrange(*layout, cells);
        return changed;
    }

    static bool measure(Layout& layout, std::vector<Layout::Cell>& cells) {
        layout.collect(cells);
        layout.content = layout.measure(cells) + layout.inset.size();
        layout.settled = layout.stateOf(cells) == layout.state;
        Rectangle& own = rectangle(layout);
        const Vector2 size{layout.fitsWidth ? layout.content.x : own.width(),
                           layout.fitsHeight ? layout.content.y : own.height()};
        // Without this tolerance, rounding in the rectangle would count as a change in each round.
        if ((size - own.size()).length() < SAME_SIZE) return false;
        own.setSize(size);
        return true;
    }

    static bool arrange(Layout& layout, std::vector<Layout::Cell>& cells) {
        layout.collect(cells);
        if (layout.stateOf(cells) == layout.state) return false;
        layout.arrange(cells, rectangle(layout).size() - layout.inset.size());
        // Arranging changes the children's sizes and arrangedBy, so the state is taken from the
        // result. The state from before would differ at the next pass and cause another
        // arrangement.
        layout.collect(cells);
        layout.state = layout.stateOf(cells);
        return true;
    }
};

// Sorts and runs a list of its own. Widgets don't get onLaidOut from here, only from the phase
// below.
void rebuildNow(Rectangle& rectangle) {
    std::vector<Layout*> concerned;
    for (Layout* layout : layouts())
        if (layout->object().isBelow(rectangle.object()) || rectangle.object().isBelow(layout->object()))
            concerned.push_back(layout);
    LayoutPass::run(concerned);
}

static const OnPhase layingOut(Phase::Layout, [] {
    LayoutPass::run(layouts());
    LiveWidget::laidOut();
});

}  // namespace Runtime

template struct Runtime::Registered<Runtime::LayoutElement>;
template struct Runtime::Registered<Runtime::Row>;
template struct Runtime::Registered<Runtime::Column>;
template struct Runtime::Registered<Runtime::Grid>;
