/*
 * Shows the chosen option in a caption and builds the list of options from scratch each time it is
 * pressed. The list hangs below the root canvas, not below the dropdown, so no clip or fade in
 * between affects it. A transparent cover over the whole canvas holds the panel, in which a scroll
 * area holds one row per option. A tap on a row closes the list and then sets the value, which
 * updates the caption and tells the handlers.
 */
#include "runtime/widgets/Dropdown.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Style.h"
#include "runtime/drawing/FlatPlace.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Scene.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/ScrollArea.h"

namespace Runtime {
namespace {

constexpr float MARGIN = 12;  // around the options, and from the edge of the screen

// Anchors and no size delta make the new rectangle span exactly that share of its parent, until
// the caller sets more.
Rectangle& make(const char* name, const Rectangle& parent, Vector2 low, Vector2 high) {
    SceneObject& object = Scene::create(name);
    object.setParent(&parent.object(), Keep::Local);
    Rectangle& made = rectangle(object);
    made.setAnchors(low, high);
    made.setSizeDelta({});
    return made;
}

Image& paint(const Rectangle& rectangle, Color color, float radius) {
    Image& image = rectangle.object().add<Image>();
    image.setColor(color);
    image.surface.radius = radius;
    return image;
}

void addOption(const Rectangle& content, const std::string& text, float top, float height, bool chosen,
               Action<> handler) {
    // Rows hang from the upper edge of the content, and y grows upwards, hence the negative
    // position: with rows of 80 the third one has a top of 160 and lies at -160.
    Rectangle& row = make("Option", content, {0, 1}, {1, 1});
    row.object().setName(text);
    row.setPivot({0.5f, 1});
    row.setSizeDelta({0, height});
    row.setAnchoredPosition({0, -top});
    // The other rows get an image too, though an invisible one, since it is the image that catches
    // touches. The label above it lets them through.
    paint(row, chosen ? Style::SECONDARY : Style::SECONDARY.withAlpha(0), Style::CELL_RADIUS);
    row.object().add<Button>().addHandler(std::move(handler));
    Text& label = make("Text", row, {0, 0}, {1, 1}).object().add<Text>();
    label.setText(text);
    label.setFontSize(Style::BODY);
    label.setColor(Style::TEXT);
}

}  // namespace

// Without options this gives 0, not -1, so the index is never negative; showValue() checks for the
// empty list itself.
int Dropdown::held(int value) const { return clamp(value, 0, std::max(0, static_cast<int>(choices.size()) - 1)); }

void Dropdown::setOptions(std::vector<std::string> options) {
    // The rows of an open list carry indices into the old options.
    close();
    choices = std::move(options);
    index = held(index);
    showValue();
}

void Dropdown::setValue(int value) {
    // Held before it is compared: with three options and the last one chosen, a 9 becomes 2 and
    // changes nothing. The index and caption are new before the handlers run.
    value = held(value);
    if (value == index) return;
    index = value;
    showValue();
    changed.raiseGuarded(value);
}

void Dropdown::setHandler(Action<int> handler) {
    // This also drops what addHandler() added.
    changed.clear();
    changed.add(std::move(handler));
}

void Dropdown::showValue() {
    if (caption) caption->setText(choices.empty() ? "" : choices[static_cast<size_t>(index)]);
}

void Dropdown::close() {
    if (list) list->destroy();
    list = nullptr;
}

// Everything behind the list is covered, so that a tap beside it only closes it.
void Dropdown::pressed() {
    const Canvas* canvas = Canvas::rootOf(object());
    if (choices.empty() || opened() || !canvas) return;
    const Rectangle& screen = rectangle(*canvas);
    Rectangle& cover = make("Options", screen, {0, 0}, {1, 1});
    // The cover is the parent of all that follows, so close() needs to destroy only this object.
    list = cover.object();
    paint(cover, {0, 0, 0, 0}, 0);
    cover.object().add<Button>().addHandler({this, &Dropdown::close});

    // The dropdown's corners go from pixels into the units of the root canvas, in which the list
    // is laid out.
    const FlatPlace place = placeOnScreen(screen.object());
    const Box2 own = rectangle(*this).pixels(), all = screen.box();
    const Vector2 low = *place.local({own.x, own.y}), high = *place.local({own.x + own.width, own.y + own.height});
    const float row = high.y - low.y, wanted = row * static_cast<float>(choices.size()) + 2 * MARGIN;
    const float below = low.y - all.y - 2 * MARGIN, above = all.y + all.height - high.y - 2 * MARGIN;
    // It opens downwards if all rows fit there or if there is at least as much room as above. Five
    // rows of 80 want 424 units: with 300 below and 900 above it opens upwards at full height,
    // with 300 and 200 downwards at 300, and the rest has to be scrolled.
    const bool opensDown = below >= std::min(wanted, above);
    const float height = std::min(wanted, opensDown ? below : above);

    Rectangle& panel = make("Panel", cover, {0.5f, 0.5f}, {0.5f, 0.5f});
    // The pivot is the corner next to the dropdown, so the panel grows away from it.
    panel.setPivot({0, opensDown ? 1.0f : 0.0f});
    panel.setSizeDelta({high.x - low.x, height});
    panel.object().setLocalPosition({low.x, opensDown ? low.y - MARGIN : high.y + MARGIN, 0});
    Surface& surface = paint(panel, Style::PANEL, Style::BUTTON_RADIUS).surface;
    surface.border = Style::BORDER;
    surface.borderColor = Style::PANEL_BORDER;
    surface.shadow = Style::SHADOW_BLUR;
    surface.shadowDrop = Style::SHADOW_DROP;
    surface.shadowColor = Style::SHADOW;

    Rectangle& view = make("View", panel, {0, 0}, {1, 1});
    view.setSizeDelta({-2 * MARGIN, -2 * MARGIN});
    Rectangle& content = make("Content", view, {0, 1}, {1, 1});
    content.setPivot({0.5f, 1});
    content.setSizeDelta({0, wanted - 2 * MARGIN});
    view.object().add<ScrollArea>().setContent(content);
    for (int i = 0; i < static_cast<int>(choices.size()); ++i)
        addOption(content, choices[static_cast<size_t>(i)], row * static_cast<float>(i), row, i == index,
                  {this, [this, i] {
                       // Closed first, so that handlers of the change already find opened() false.
                       close();
                       setValue(i);
                   }});
}

void Dropdown::onCreated() { showValue(); }

void Dropdown::onDisabled() {
    Control::onDisabled();
    // The list isn't below this object and would otherwise stay on the screen without it.
    close();
}

void Dropdown::describe(Fields& fields) {
    Control::describe(fields);
    fields.value("options", choices);
    fields.value("value", index);
    fields.optional("caption", caption);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Dropdown>;
