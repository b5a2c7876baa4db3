#pragma once

#include <concepts>

#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"
#include "windows/ITweenableWindow.h"

namespace Korvath::GUI::Common {

class TouchShield;

// Keeps the touches of a window's object from whatever lies on it. Switched off, it stays for `longer` seconds, also
// while the game is paused.
void shieldFromTouches(Runtime::Component& window, Runtime::Ref<TouchShield>& shield, bool on, float longer = 0);

// Makes an animated popup of any component:
//   class PauseMenu : public TweenableWindow<GamePausingUIWindow> { … };
// Its panel and dim come from the scene file. While it opens or closes it takes no taps.
template <std::derived_from<Runtime::Component> Base = Runtime::Component>
class TweenableWindow : public Base, public ITweenableWindow {
public:
    bool IsAnimating() const final { return animating; }
    void SetIsAnimating(bool animating) final {
        this->animating = animating;
        shieldFromTouches(*this, shield, animating, SecondsToSee());
    }
    Runtime::Component& GetMainWindow() final { return *this; }
    Runtime::Ref<Runtime::Rectangle> GetPopupTransform() const final { return popupTransform; }
    Runtime::Ref<Runtime::Image> GetBackground() const final { return bg; }

    void describe(Runtime::Fields& fields) override {
        Base::describe(fields);
        fields.optional("popupTransform", popupTransform);
        fields.optional("bg", bg);
    }

protected:
    Runtime::Ref<Runtime::Rectangle> popupTransform;
    Runtime::Ref<Runtime::Image> bg;

private:
    virtual float SecondsToSee() const { return 0; }  // once it has opened, before it takes taps

    bool animating = false;
    Runtime::Ref<TouchShield> shield;
};

// One that a run shows by itself: the player's hand still fights, and would decide what he hasn't seen.
template <std::derived_from<Runtime::Component> Base = Runtime::Component>
class SuddenWindow : public TweenableWindow<Base> {
    float SecondsToSee() const final { return 0.15f; }
};

}  // namespace Korvath::GUI::Common
