#pragma once

#include <cstdint>
#include <vector>

#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"

namespace Runtime {

// How much room an object takes in the layout above it.
class LayoutElement : public Component {
public:
    Vector2 smallest() const { return least; }  // 0 = no wish
    void setSmallest(Vector2 size) { least = size; }
    void setSmallestHeight(float height) { least.y = height; }
    bool ignored() const { return outside; }  // the layout passes it over
    void setIgnored(bool ignored) { outside = ignored; }

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;

private:
    Vector2 least;
    bool outside = false;
};

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;

    Vector2 size() const { return {left + right, top + bottom}; }
    void describe(Fields& fields);
};

// Lays out the active children of its object in child order, before the frame is drawn, if anything that counts for it
// has changed. In between, children may be moved by hand. Their anchors become the upper left corner.
class Layout : public Component {
public:
    Vector2 spacing() const { return gap; }
    void setSpacing(float spacing) { gap = {spacing, spacing}; }
    void setSpacing(Vector2 spacing) { gap = spacing; }
    const Padding& padding() const { return inset; }
    void setPadding(Padding padding) { inset = padding; }
    Vector2 contentSize() const { return content; }  // what children, spacing and padding need, as last laid out

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;

protected:
    // A child that takes part, with the size it will have.
    struct Cell {
        Rectangle* rectangle;
        Vector2 size;
    };
    virtual Vector2 sizeWish(const Rectangle& child) const;
    virtual Vector2 measure(const std::vector<Cell>& cells) const = 0;  // without the padding
    virtual void arrange(std::vector<Cell>& cells, Vector2 room) = 0;

    // Puts a child's upper left corner that far from the upper left corner of the room.
    void put(const Cell& cell, Vector2 corner);
    float alignShare(int axis) const;

    Vector2 gap;
    Padding inset;
    Align across = Align::Center;
    AlignVertical down = AlignVertical::Middle;

private:
    friend class LayoutPass;

    void collect(std::vector<Cell>& cells) const;
    uint64_t stateOf(const std::vector<Cell>& cells) const;

    bool fitsWidth = false;  // its own rectangle takes the size of the content
    bool fitsHeight = false;
    Vector2 content;
    uint64_t state = 0;    // of everything that the last arrangement was made from
    bool settled = false;  // that was still so when its children were measured
    int depth = 0;
};

// One after another: from left to right, or from top to bottom.
class Stack : public Layout {
public:
    void describe(Fields& fields) override;

protected:
    explicit Stack(int axis) : axis(axis) {}
    Vector2 sizeWish(const Rectangle& child) const override;
    Vector2 measure(const std::vector<Cell>& cells) const override;
    void arrange(std::vector<Cell>& cells, Vector2 room) override;

private:
    const int axis;
    bool fitsChildren = false;  // each takes the length that its text, picture or own layout asks for
    bool stretches = false;     // children fill the line's whole breadth …
    bool spreads = false;       // … and share its length evenly, beyond what they need
};
class Row : public Stack {
public:
    Row() : Stack(0) {}
};
class Column : public Stack {
public:
    Column() : Stack(1) {}
};

// Cells of one size, row by row from the upper left.
class Grid : public Layout {
public:
    Vector2 cellSize() const { return cell; }
    void setCellSize(Vector2 size) { cell = size; }
    void describe(Fields& fields) override;

protected:
    Vector2 sizeWish(const Rectangle&) const override { return cell; }
    Vector2 measure(const std::vector<Cell>& cells) const override;
    void arrange(std::vector<Cell>& cells, Vector2 room) override;

private:
    size_t columnsIn(float width) const;

    Vector2 cell{100, 100};
    int columns = 0;  // 0 = as many as fit
};

// Brings the layouts at, below and above a rectangle up to date now.
void rebuildNow(Rectangle& rectangle);

}  // namespace Runtime
