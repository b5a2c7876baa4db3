/*
 * Keeps a list of the canvases that exist and turns the visible ones into one display list per
 * frame. A canvas enters the list when created and leaves it when destroyed; shown() picks the
 * roots and sorts them from back to front. For each root a CanvasPass walks down the object tree,
 * handing place, tint and clip from parent to child. The same placeOnScreen() gives other widgets
 * the pixels of an object, so what they compute agrees with what is painted.
 */
#include "runtime/widgets/Canvas.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Font.h"
#include "runtime/drawing/Painter.h"
#include "runtime/drawing/Particles.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"

namespace Runtime {
namespace {

std::vector<Canvas*>& canvases() {
    static std::vector<Canvas*> all;
    return all;
}

Vector2 screenSize() { return {static_cast<float>(Screen::width()), static_cast<float>(Screen::height())}; }

}  // namespace

// The smaller ratio wins, so the reference area fits in both directions and the other one gains
// units: 720 × 1600 pixels give min(0.667, 0.833) = 0.667, a canvas of 1080 × 2400 units.
float Canvas::screenScale() {
    const Vector2 pixels = screenSize();
    return std::min(pixels.x / REFERENCE.x, pixels.y / REFERENCE.y);
}

// Size in units times scale is the window in pixels again. The object sits at the window's middle
// to match the centred pivot, which puts the canvas's lower left corner at pixel 0, 0.
void Canvas::fitScreen() {
    const float scale = screenScale();
    Rectangle& own = rectangle(*this);
    own.setAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    own.setPivot({0.5f, 0.5f});
    own.setSize(screenSize() / scale);
    object().setLocalScale({scale, scale, scale});
    object().setPosition({screenSize().x / 2, screenSize().y / 2, 0});
}

void Canvas::onCreated() {
    canvases().push_back(this);
    rectangle(*this).canvas = this;
    // A canvas in the world or below another one keeps its own size and place, so it neither fits
    // the window nor listens for its changes.
    if (world || rootOf(object()) != this) return;
    fitScreen();
    Screen::resized().add({this, &Canvas::fitScreen});
}

void Canvas::onDestroyed() {
    std::erase(canvases(), this);
    if (Rectangle* own = findRectangle(object())) own->canvas = nullptr;
}

Camera* Canvas::camera() const { return seenBy ? static_cast<Camera*>(seenBy.get()) : Camera::main(); }

void Canvas::setCamera(Camera* camera) { seenBy = camera; }

// The walk goes on to the top instead of stopping at the first canvas, so the last one found is
// the uppermost. The object itself counts too.
const Canvas* Canvas::rootOf(const SceneObject& object) {
    const Canvas* root = nullptr;
    for (const SceneObject* above = &object; above; above = above->parent())
        if (const Canvas* canvas = above->get<Canvas>()) root = canvas;
    return root;
}

FlatPlace placeOnScreen(const SceneObject& object) {
    const Matrix4& world = object.toWorld();
    const Canvas* root = Canvas::rootOf(object);
    const Camera* camera = root && root->inWorld() ? root->camera() : nullptr;
    const auto flat = [](Vector3 at) { return Vector2{at.x, at.y}; };
    // Without a camera, world positions are pixels already, and the axes can be read from the
    // matrix.
    if (!camera)
        return {flat(world.direction(Vector3::RIGHT)), flat(world.direction(Vector3::UP)), flat(world.point({}))};
    // A camera's projection isn't linear, so the axes are measured as the way on the screen from
    // the projected origin to the projected unit points.
    const auto seen = [&](Vector3 local) { return flat(camera->toScreen(world.point(local))); };
    const Vector2 origin = seen({});
    return {seen(Vector3::RIGHT) - origin, seen(Vector3::UP) - origin, origin};
}

std::vector<const Canvas*> Canvas::shown() {
    std::vector<const Canvas*> roots;
    for (const Canvas* canvas : canvases())
        if (canvas->activeAndEnabled() && rootOf(canvas->object()) == canvas && (!canvas->world || canvas->camera()))
            roots.push_back(canvas);
    // Canvases of equal order keep the order in which they were created, hence the stable sort.
    std::stable_sort(roots.begin(), roots.end(), [](const Canvas* a, const Canvas* b) {
        return a->world != b->world ? a->world : a->rank < b->rank;  // the world lies behind the screen
    });
    return roots;
}

void Canvas::describe(Fields& fields) {
    fields.value("order", rank);
    fields.value("touchable", touches);
    fields.value("inWorld", world);
}

void CanvasGroup::describe(Fields& fields) { fields.value("alpha", opacity); }

void CanvasGroup::onEnabled() { rectangle(*this).group = this; }

void CanvasGroup::onDisabled() { rectangle(*this).group = nullptr; }

// Paints one canvas: what stands on an object, then its children, in order.
class CanvasPass {
public:
    // The constructor does the whole painting; the object is of no use afterwards. The particles
    // are held by reference and must outlive it.
    CanvasPass(DisplayList& list, const Canvas& canvas, const std::vector<const Particles*>& particles)
        : painter(list, canvas.inWorld() ? placeOnScreen(canvas.object()).scale() : Canvas::screenScale()),
          particles(particles) {
        paint(canvas.object(), {placeOnScreen(canvas.object()), Color{}, {0, 0, screenSize().x, screenSize().y}});
    }

private:
    // The view is a copy, so a fade or clip set here reaches the children but not the siblings.
    // Groups multiply: 0.5 within 0.5 paints at 0.25.
    void paint(const SceneObject& object, Painter::View view) {
        if (const Rectangle* rectangle = findRectangle(object)) {
            // A nested canvas that is switched off hides everything below it as well.
            if (rectangle->canvas && !rectangle->canvas->enabled()) return;
            if (rectangle->group) view.tint.a *= rectangle->group->alpha();
            if (rectangle->control) rectangle->control->show(view);
            painter.look(view);
            for (const Graphic* graphic : rectangle->graphics) graphic->paint(painter);
            // Set after the object's own graphics are painted: its box cuts off only its particles
            // and children. That is why the painter has to look at the view again below.
            if (rectangle->clips()) view.clip = overlap(view.clip, view.place.around(rectangle->box()));
        }
        for (const Particles* each : particles) {
            if (&each->object() != &object) continue;
            painter.look(view);
            each->paint(painter);
        }
        for (const SceneObject* child : object.children()) {
            if (!child->activeSelf()) continue;
            Painter::View below = view;
            below.place = view.place.below(*child);
            paint(*child, below);
        }
    }

    Painter painter;
    const std::vector<const Particles*>& particles;
};

const DisplayList& paintCanvases() {
    static DisplayList list;
    const auto paintAll = [] {  // tells whether the atlas still holds all letters
        const int before = Font::restarts();
        list.clear();
        const std::vector<const Particles*> particles = Particles::onCanvases();
        for (const Canvas* canvas : Canvas::shown()) CanvasPass(list, *canvas, particles);
        return Font::restarts() == before;
    };
    // A restart of the atlas during a pass spoils the letters already listed, so the picture is
    // painted anew until a pass gets through without one or the font can make no more room.
    bool whole = paintAll() || paintAll();  // the second time without the letters of earlier pictures
    while (!whole && Font::makeRoom()) whole = paintAll();
    return list;
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::Canvas>;
template struct Runtime::Registered<Runtime::CanvasGroup>;
