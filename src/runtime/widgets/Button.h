#pragma once

#include <vector>

#include "runtime/base/Signal.h"
#include "runtime/drawing/Painter.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/Rectangle.h"

namespace Runtime {

// What can be pressed. While it isn't interactable it still takes the touch, so that nothing behind it gets it.
class Control : public Component, public ClickHandler, public DownHandler, public UpHandler {
public:
    bool interactable() const { return open; }
    void setInteractable(bool interactable) { open = interactable; }
    void setRest(Rest rest) { restBefore = rest; }
    void closeForAMoment();  // in its colours, though nobody may have seen it open yet

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;
    void onPointerClick(Pointer& pointer) override;
    void onPointerDown(Pointer& pointer) override;
    void onPointerUp(Pointer& pointer) override;
    Rest rest() const override { return restBefore; }

protected:
    virtual void pressed() = 0;

private:
    friend class CanvasPass;
    void show(Painter::View& view) const;  // how everything at and below its object looks now

    bool open = true;
    bool reacts = true;  // sinks a little while pressed, and greys out while it isn't interactable
    Rest restBefore = Rest::None;
    bool held = false;
    float changedAt = -1;       // real time at which `held` became what it is
    mutable float openAt = -1;  // real time at which it was last seen interactable
};

// Handlers that the scene file gives stay; those added by code can be replaced.
class Button : public Control {
public:
    void setHandler(Action<> handler);  // in place of all that code has added
    void addHandler(Action<> handler) { clicked.add(std::move(handler)); }
    void clearHandlers() { clicked.clear(); }
    void press();  // as a finger would; nothing happens while it isn't interactable

    void describe(Fields& fields) override;

protected:
    void pressed() override;

private:
    std::vector<Action<>> fromScene;
    Signal<> clicked;
};

// On or off. Handlers hear of real changes only, also of those made by code. Of the toggles below the same group
// object one is on: switching it on switches the others off before its own handlers run.
class Toggle : public Control {
public:
    bool value() const { return on; }
    void setValue(bool value);
    void setHandler(Action<bool> handler);
    void addHandler(Action<bool> handler) { changed.add(std::move(handler)); }
    void clearHandlers() { changed.clear(); }

    void describe(Fields& fields) override;
    void onCreated() override;

protected:
    void pressed() override;

private:
    void showMark();

    bool on = false;
    Ref<SceneObject> group;
    Ref<SceneObject> mark;       // shown while on …
    Ref<SceneObject> emptyMark;  // … and while off
    std::vector<Action<>> fromScene;
    Signal<bool> changed;
};

}  // namespace Runtime
