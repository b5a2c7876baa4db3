/*
 * Holds what widgets show: images, texts, translated labels and progress bars. Graphics enter the
 * list of their rectangle while enabled, and the canvas paints them from there in the order of
 * that list. An image works out its box afresh at each painting, whereas a text keeps its layout
 * until its content, font size or rectangle changes. Setters of a text only mark the layout as
 * stale; the next question about its size, or the next painting, makes it.
 */
#include "runtime/widgets/Graphic.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Style.h"
#include "runtime/drawing/Font.h"
#include "runtime/drawing/Painter.h"
#include "runtime/drawing/Picture.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/Rectangle.h"

namespace Runtime {
namespace {

constexpr float SMALLEST_SHARE = 0.5f;  // of its size, to which a text shrinks that doesn't fit

// The largest box with this width : height in the middle of another.
Box2 fitted(Box2 box, float aspect) {
    // A square picture in a box of 200 × 100 gets min(200, 100 × 1) = 100 in width and height, and
    // moves 50 to the right.
    const float width = std::min(box.width, box.height * aspect);
    const float height = width / aspect;
    return {box.x + (box.width - width) / 2, box.y + (box.height - height) / 2, width, height};
}

Color times(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

Surface surfaceOf(const Style::Look& look, float alpha) {
    // The lower colour becomes a factor on the upper one, with which the panel is painted: 0.4
    // below 0.8 gives 0.5. An upper 0 can't be divided by and gives 1. Border and shadow take only
    // the alpha of the tint, not its colour.
    const auto share = [](float lower, float upper) { return upper > 0 ? lower / upper : 1; };
    const Color faded{1, 1, 1, alpha};
    const Color &up = look.upper, &down = look.lower;
    return {.radius = look.radius,
            .border = look.border,
            .borderColor = times(look.borderColor, faded),
            .lower = {share(down.r, up.r), share(down.g, up.g), share(down.b, up.b), share(down.a, up.a)},
            .shadow = look.shadow,
            .shadowDrop = look.shadowDrop,
            .shadowColor = times(look.shadowColor, faded)};
}

}  // namespace

Rectangle& Graphic::rectangle() const { return Runtime::rectangle(object()); }

void Graphic::onEnabled() {
    auto& graphics = rectangle().graphics;
    graphics.push_back(this);
    // Components may be enabled in any order, but they are painted in the order in which they
    // stand on the object.
    if (graphics.size() > 1)
        std::sort(graphics.begin(), graphics.end(),
                  [parts = object().components()](auto* a, auto* b) { return parts.indexOf(a) < parts.indexOf(b); });
}

void Graphic::onDisabled() {
    if (Rectangle* own = findRectangle(object())) std::erase(own->graphics, this);
}

void Graphic::describe(Fields& fields) {
    fields.value("color", tint);
    fields.value("catchesTouches", catches);
}

void Image::useNativeSize() {
    if (shown) rectangle().setSize(preferredSize());
}

void Image::setPictureAndSize(const Picture* picture) {
    setPicture(picture);
    useNativeSize();
}

Vector2 Image::preferredSize() const {
    if (!shown) return {};
    return {static_cast<float>(shown->width()), static_cast<float>(shown->height())};
}

void Image::paint(Painter& painter) const {
    const float share = clamp01(this->share);
    if (share <= 0) return;
    Box2 box = rectangle().box();
    // A picture without height has no aspect to divide by and is stretched.
    if (shown && aspect && shown->height() > 0)
        box = fitted(box, static_cast<float>(shown->width()) / static_cast<float>(shown->height()));
    Box2 part = shown && fills ? shown->partFor({box.width, box.height}) : Box2{0, 0, 1, 1};
    // Box and part shrink by the same share, so a fill of 0.25 shows a quarter of the picture at
    // its usual scale instead of squeezing all of it. Clockwise leaves both whole and passes the
    // share on as the sweep.
    if (fillWay == Fill::Right) {
        box.width *= share;
        part.width *= share;
    } else if (fillWay == Fill::Up) {
        box.height *= share;
        part.height *= share;
    }
    const float sweep = fillWay == Fill::Clockwise ? share : 1;
    // A picture goes before a look, and a look before the surface.
    if (shown)
        painter.picture(box, *shown, tint, part, sweep);
    else if (look)
        painter.panel(box, times(tint, look->upper), surfaceOf(*look, tint.a), sweep);
    else
        painter.panel(box, tint, surface, sweep);
}

void Image::describe(Fields& fields) {
    Graphic::describe(fields);
    fields.value("picture", shown);
    fields.value("fill", share);
    fields.value("fillWay", fillWay);
    fields.value("keepsAspect", aspect);
    fields.value("fills", fills);
    fields.value("look", look);
    fields.record("surface", surface);
}

Text::Text() {
    tint = Style::TEXT;
    // Touches pass through to the widget that the text stands on.
    catches = false;
}
Text::~Text() = default;

void Text::setText(std::string_view text) {
    if (content == text) return;
    content = text;
    changed();
}

void Text::setFontSize(float size) {
    letters = size;
    changed();
}

// The width without line breaks is dropped as well, since it depends on the same content and
// letters, though not on the rectangle.
void Text::changed() {
    stale = true;
    natural.reset();
}

// The reference holds until the next layout replaces it. Text that doesn't shrink is laid out once
// and may go beyond its rectangle.
const TextLayout& Text::layout() const {
    const Vector2 size = rectangle().size();
    if (!stale && laidOutFor == size) return *lines;
    TextStyle style{letters, bold, across, wrapping ? std::optional(size.x) : std::nullopt, mostLines};
    TextLayout made = layOut(content, style);
    const auto tooLarge = [&] { return shrinks && (made.cutsWord || made.size.y > size.y || made.size.x > size.x); };
    // Goes down by a twentieth of the font size, but at least by 1. The check comes before the
    // step, so the last one may end below half: 15 goes down to 8, which is above 7.5, and then to
    // 7.
    while (tooLarge() && style.size > letters * SMALLEST_SHARE) {
        style.size -= std::max(1.0f, letters / 20);
        made = layOut(content, style);
    }
    if (tooLarge()) {
        style.width = size.x;
        // Even the smallest letters don't fit: the text is now held to the width, and to as many
        // whole lines as the height has room for, but at least one. At 100 units and 30 per line
        // that is 3.
        style.mostLines = std::max(1, static_cast<int>(size.y / (style.size * Font::LINE)));
        made = layOut(content, style);
    }
    lines = std::make_unique<TextLayout>(std::move(made));
    laidOutFor = size;
    stale = false;
    return *lines;
}

int Text::lineCount() const { return layout().lines; }

Vector2 Text::textSize() const { return layout().size; }

// The width is that of the full font size without wrapping; the height is that of the layout at
// the present width. Whoever arranges widgets by it must set the width before asking for the
// height.
Vector2 Text::preferredSize() const {
    if (!natural) natural = layOut(content, {letters, bold, across, std::nullopt}).size.x;
    return {*natural, layout().size.y};
}

void Text::paint(Painter& painter) const {
    if (content.empty()) return;
    const TextLayout& text = layout();
    const Box2 box = rectangle().box();
    const float x = across == Align::Left ? 0 : across == Align::Center ? 0.5f : 1;
    const float y = down == AlignVertical::Top ? 0 : down == AlignVertical::Middle ? 0.5f : 1;
    // The upper left corner of the text. What is left of the box is shared out by x and y: a text
    // 40 high in the middle of a box of 100 starts 30 below its upper edge.
    const Vector2 corner{box.x + (box.width - text.size.x) * x, box.y + box.height - (box.height - text.size.y) * y};
    painter.text(text, corner, tint, outline);
}

void Text::describe(Fields& fields) {
    Graphic::describe(fields);
    fields.value("text", content);
    fields.value("size", letters);
    fields.value("bold", bold);
    fields.value("outline", outline);
    fields.value("wraps", wrapping);
    fields.value("shrinks", shrinks);
    fields.value("mostLines", mostLines);
    fields.value("across", across);
    fields.value("down", down);
    // The fields may have set the members without going through the setters.
    changed();
}

void Label::setTerm(std::string_view term) {
    key = term;
    // Noted even without a term, or onLateFrame() would call this on every frame after a change of
    // language.
    language = Localisation::language();
    if (!key.empty()) setText(Localisation::translate(key));
}

void Label::onEnabled() {
    Text::onEnabled();
    // The language may have changed while the label was disabled and got no frames.
    setTerm(key);
}

void Label::onLateFrame() {
    if (language != Localisation::language()) setTerm(key);
}

void Label::describe(Fields& fields) {
    Text::describe(fields);
    fields.value("term", key);
}

void Bar::setValue(float value) {
    share = clamp01(value);
    if (!fill) return;
    const Vector2 low = fill->anchorLow(), high = fill->anchorHigh();
    // Only the right anchor moves: with the left one at 0.1, a value of 0.25 puts it at 0.35 of
    // the parent's width. Without a fill the value is just remembered.
    fill->setAnchors(low, {low.x + share, high.y});
}

void Bar::onCreated() { setValue(share); }

void Bar::describe(Fields& fields) {
    fields.ref("fill", fill);
    fields.value("value", share);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Image>;
template struct Runtime::Registered<Runtime::Text>;
template struct Runtime::Registered<Runtime::Label>;
template struct Runtime::Registered<Runtime::Bar>;
