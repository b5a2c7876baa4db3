#pragma once

#include <string>
#include <vector>

#include "runtime/Pointer.h"
#include "runtime/Rectangle.h"
#include "runtime/Signal.h"

namespace Runtime {

class Graphic;
class Image;
class Text;

// What can be pressed. While it isn't interactable it still takes the touch, so that nothing behind it gets it.
class Control : public Component, public ClickHandler, public DownHandler, public UpHandler {
public:
    bool interactable() const { return open; }
    void setInteractable(bool interactable);
    // Whether it dims while disabled and sinks a little while pressed.
    void setReacts(bool reacts);

    void describe(Fields& fields) override;
    void onDisabled() override;
    void onPointerClick(Pointer& pointer) override;
    void onPointerDown(Pointer& pointer) override;
    void onPointerUp(Pointer& pointer) override;

protected:
    virtual void pressed() = 0;

private:
    void show();

    bool open = true;
    bool reacts = true;
    bool held = false;
    Vector3 restScale{1, 1, 1};
};

// Handlers that the scene file gives stay; those added by code can be replaced.
class Button : public Control {
public:
    void setHandler(Action<> handler);  // in place of all that code has added
    void addHandler(Action<> handler);
    void removeHandler(const Action<>& handler);
    void clearHandlers();
    void press();  // as a finger would; does nothing while not interactable

    void describe(Fields& fields) override;

protected:
    void pressed() override;

private:
    std::vector<Action<>> fromScene;
    Signal<> clicked;
};

// On or off. Handlers hear of real changes only, also of those made by code. Of the toggles that share a group
// object one is on: switching it on switches the others off before its own handlers run.
class Toggle : public Control {
public:
    bool value() const { return on; }
    void setValue(bool value);
    void setHandler(Action<bool> handler);
    void addHandler(Action<bool> handler);
    void clearHandlers();

    void describe(Fields& fields) override;
    void onCreated() override;
    void onDestroyed() override;

protected:
    void pressed() override;

private:
    void showMark();

    bool on = false;
    Ref<SceneObject> group;
    Ref<SceneObject> mark;  // shown while on
    std::vector<Action<>> fromScene;
    Signal<bool> changed;
};

// Shows one of its options and lets the player pick another from a list that opens over everything else.
class Dropdown : public Control {
public:
    const std::vector<std::string>& options() const { return choices; }
    void setOptions(std::vector<std::string> options);  // the value stays where it can, without a call
    int value() const { return index; }
    void setValue(int value);
    void setHandler(Action<int> handler);
    void addHandler(Action<int> handler);
    void clearHandlers();
    bool opened() const { return bool(list); }
    void close();

    void describe(Fields& fields) override;
    void onCreated() override;
    void onDisabled() override;

protected:
    void pressed() override;

private:
    void openList();
    void showValue();

    std::vector<std::string> choices;
    int index = 0;
    Ref<Text> caption;
    Ref<SceneObject> list;
    Signal<int> changed;
};

}  // namespace Runtime
