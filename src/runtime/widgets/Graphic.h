#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "runtime/base/Enum.h"
#include "runtime/base/Vectors.h"
#include "runtime/drawing/Surface.h"
#include "runtime/drawing/TextLayout.h"
#include "runtime/motion/Fading.h"
#include "runtime/scene/Component.h"

namespace Runtime {

class Painter;
class Picture;
class Rectangle;
namespace Style {
struct Look;
}

// Something that a widget shows. While it catches touches, nobody behind it gets them.
class Graphic : public Component, public Fading {
public:
    Color color() const { return tint; }
    void setColor(Color color) { tint = color; }
    float alpha() const override { return tint.a; }
    void setAlpha(float alpha) override { tint.a = alpha; }
    bool catchesTouches() const { return catches; }
    void setCatchesTouches(bool catches) { this->catches = catches; }
    Rectangle& rectangle() const;

    // What a layout gives it if it can.
    virtual Vector2 preferredSize() const { return {}; }
    virtual void paint(Painter&) const {}

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;

protected:
    Color tint;
    bool catches = true;
};

// Which way a partly filled image grows.
enum class Fill { Right, Up, Clockwise };
constexpr auto enumRows(Fill) {
    return std::to_array<EnumRow<Fill>>({{Fill::Right, "Right"}, {Fill::Up, "Up"}, {Fill::Clockwise, "Clockwise"}});
}

class Image : public Graphic {
public:
    const Picture* picture() const { return shown; }
    void setPicture(const Picture* picture) { shown = picture; }  // null: the surface
    void useNativeSize();                                         // one unit per pixel of the picture
    void setPictureAndSize(const Picture* picture);               // both
    float fill() const { return share; }                          // 0 to 1
    void setFill(float fill) { share = fill; }
    void setFillWay(Fill way) { fillWay = way; }
    bool keepsAspect() const { return aspect; }  // fits the picture into the rectangle instead of stretching it
    void setKeepsAspect(bool keep) { aspect = keep; }
    bool fills = false;  // the picture isn't stretched either: what goes beyond the rectangle is cut off
    Surface surface;
    const Style::Look* look = nullptr;  // a finished surface of the style instead

    Vector2 preferredSize() const override;
    void paint(Painter& painter) const override;
    void describe(Fields& fields) override;

private:
    const Picture* shown = nullptr;
    float share = 1;
    Fill fillWay = Fill::Right;
    bool aspect = false;
};

enum class AlignVertical { Top, Middle, Bottom };
constexpr auto enumRows(AlignVertical) {
    return std::to_array<EnumRow<AlignVertical>>(
        {{AlignVertical::Top, "Top"}, {AlignVertical::Middle, "Middle"}, {AlignVertical::Bottom, "Bottom"}});
}

// Text with line breaks, tabs and the marks <color=#RRGGBB[AA]>, <b> and <size=n>; any other mark is shown as text.
// It is measured the same way with and without a window.
class Text : public Graphic {
public:
    Text();
    ~Text() override;

    const std::string& text() const { return content; }
    void setText(std::string_view text);
    float fontSize() const { return letters; }
    void setFontSize(float size);
    float outline = 0;  // units of dark edge around each letter: 3 to 5 for numbers, names and all text on pictures

    int lineCount() const;     // at the present size, right after any change
    Vector2 textSize() const;  // of the laid-out lines
    Vector2 preferredSize() const override;
    void paint(Painter& painter) const override;
    void describe(Fields& fields) override;

private:
    void changed();
    const TextLayout& layout() const;

    std::string content;
    float letters = 36;
    bool wrapping = true;
    bool bold = false;
    bool shrinks = false;  // down to half its size if it doesn't fit; what still has no room ends in "…"
    int mostLines = 0;     // the same for a text without a fixed height; 0 = any number
    Align across = Align::Center;
    AlignVertical down = AlignVertical::Middle;
    mutable bool stale = true;
    mutable std::optional<float> natural;  // width without line breaks
    mutable Vector2 laidOutFor;
    mutable std::unique_ptr<TextLayout> lines;
};

// A text that shows the translation of a term and follows the language. Without a term it is a plain text.
class Label : public Text {
public:
    const std::string& term() const { return key; }
    void setTerm(std::string_view term);

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onLateFrame() override;

private:
    std::string key;
    std::string language;
};

// A progress bar: the image on its object is the track, `fill` the part that grows with the value.
class Bar : public Component {
public:
    float value() const { return share; }  // 0 to 1
    void setValue(float value);

    void describe(Fields& fields) override;
    void onCreated() override;

private:
    Ref<Rectangle> fill;
    float share = 1;
};

}  // namespace Runtime
