#pragma once

#include <cstdint>
#include <vector>

#include "runtime/Graphic.h"

namespace Runtime {

// How much room an object takes in the layout above it.
class LayoutElement : public Component {
public:
    Vector2 smallest() const { return least; }
    void setSmallest(Vector2 size) { least = size; }
    void setSmallestHeight(float height) { least.y = height; }
    bool ignored() const { return outside; }  // the layout passes it over
    void setIgnored(bool ignored) { outside = ignored; }

    void describe(Fields& fields) override;

private:
    Vector2 least;
    bool outside = false;
};

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
    void describe(Fields& fields);
};

// Lays out the active children of its object in child order, before each frame is drawn, if anything that counts for
// it has changed. In between, children may be moved by hand.
class Layout : public Component {
public:
    Vector2 spacing() const { return gap; }
    void setSpacing(float spacing) { gap = {spacing, spacing}; }
    void setSpacing(Vector2 spacing) { gap = spacing; }
    const Padding& padding() const { return inset; }
    void setPadding(Padding padding) { inset = padding; }
    void setAlign(Align across, AlignVertical down) {
        this->across = across;
        this->down = down;
    }

    virtual Vector2 contentSize() const = 0;  // what its children and padding need
    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;

protected:
    friend class LayoutPass;
    virtual void arrange() = 0;

    Vector2 gap;
    Padding inset;
    Align across = Align::Center;
    AlignVertical down = AlignVertical::Middle;
    bool fitsWidth = false;  // its own rectangle takes the size of the content
    bool fitsHeight = false;
    uint64_t state = 0;  // of everything that the last arrangement was made from
};

// One after another: from left to right, or from top to bottom.
class Line : public Layout {
public:
    Vector2 contentSize() const override;
    void describe(Fields& fields) override;

protected:
    explicit Line(int axis) : axis(axis) {}
    void arrange() override;

private:
    const int axis;
    bool fitsChildren = false;  // each takes the length that its text, picture or own layout asks for
    bool stretches = false;     // children fill the line's whole breadth …
    bool spreads = false;       // … and share out the length that is left
};
class Row : public Line {
public:
    Row() : Line(0) {}
};
class Column : public Line {
public:
    Column() : Line(1) {}
};

// Cells of one size, row by row from the upper left.
class Grid : public Layout {
public:
    Vector2 cellSize() const { return cell; }
    void setCellSize(Vector2 size) { cell = size; }
    Vector2 contentSize() const override;
    void describe(Fields& fields) override;

protected:
    void arrange() override;

private:
    int columnCount() const;

    Vector2 cell{100, 100};
    int columns = 0;  // 0 = as many as fit
};

// Brings the layouts at, below and above a rectangle up to date now.
void rebuildNow(Rectangle& rectangle);

}  // namespace Runtime
