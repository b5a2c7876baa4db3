/*
 * Moves a window's panel in and out, and switches the window's object on before and off after.
 * ReOpen and Hide turn away a window that is moving, play the sound, mark the window as animating
 * and pass on to the function for the tween type. That one builds a movement and gives it to run,
 * which at the end clears the mark through shown or hidden and then calls the callback. The
 * movement runs on unscaled time but the background's own fade doesn't; restoreAlpha and
 * DarkenInRealTime make up for that.
 */
#include "windows/WindowTweenHelper.h"

#include <utility>

#include "runtime/motion/Tween.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Layout.h"
#include "runtime/widgets/Rectangle.h"
#include "runtime/widgets/WidgetTweens.h"

namespace Korvath::GUI::Utils::WindowTweenHelper {

namespace {

using Runtime::Action;
using Runtime::Color;
using Runtime::Ease;
using Runtime::Ref;
using Runtime::SceneObject;
using Runtime::Tween;
using Runtime::Vector3;

constexpr int Y = 1;
constexpr float DARKENING = 0.15f;

// The window must have a panel; ReOpen and Hide return before they get here without one.
SceneObject& panelOf(const Window& window) { return window.GetPopupTransform()->object(); }

// One panel height below the resting place at 0: a panel 600 high goes to -600.
float loweredY(const Window& window) { return -window.GetPopupTransform()->height(); }

// Others may end the panel's tweens at any time; the window's own movement always comes to its end.
void run(Window& window, Tween movement, Ease ease, void (*end)(Window&), Action<> callback) {
    // The completion holds this reference, as the window may be gone by then.
    const Ref<Window> moved = window;
    movement.ease(ease)
        .unscaled()
        .killedWith(&window.GetMainWindow())
        .onComplete([moved, end, callback = std::move(callback)] {
            if (!moved) return;
            // The mark is cleared before the callback runs, so a callback may open or hide this
            // window again without being turned away.
            end(*moved);
            callback();
        })
        .play();
}

void shown(Window& window) { window.SetIsAnimating(false); }

void hidden(Window& window) {
    window.SetIsAnimating(false);
    window.GetMainWindow().object().setActive(false);
}

void fadeBackground(Runtime::Image& background, float from, float to, float seconds) {
    Color end = background.color();
    end.a = to;
    // An older fade would go on writing the alpha that is set below.
    Runtime::killTweens(background);
    background.setAlpha(from);
    Runtime::colorTo(background, end, seconds).play();
}

// Of a panel without a surface: it fades, or its texts would stand on those of the window below.
Runtime::CanvasGroup* fadingGroup(const Window& window) {
    const auto panel = window.GetPopupTransform();
    return panel ? panel->object().get<Runtime::CanvasGroup>() : nullptr;
}

// For a window that is being hidden: its next opening may leave these alphas alone, as
// DownUpBounceShow does, and would then show it transparent.
void restoreAlpha(const Window& window) {
    if (const auto background = window.GetBackground()) {
        Runtime::killTweens(*background);  // it lags behind in a paused game
        background->setAlpha(1);
    }
    if (auto* group = fadingGroup(window)) {
        Runtime::killTweens(*group);
        group->setAlpha(1);
    }
}

void ScaleBounceShow(Window& window, Action<> callback) {
    SceneObject& panel = panelOf(window);
    Runtime::killTweens(panel);
    // Brings back a panel that DownUpBounceHide has left lowered.
    panel.setLocalPosition({});
    // Starts at 65 percent; OutBack carries it a little past full size before it settles.
    panel.setLocalScale(Vector3::ONE * 0.65f);
    run(window, Runtime::scaleTo(panel, Vector3::ONE, 0.25f), Ease::OutBack, shown, std::move(callback));
    if (const auto background = window.GetBackground()) fadeBackground(*background, 0, 1, DARKENING);
}

void ScaleBounceHide(Window& window, Action<> callback) {
    SceneObject& panel = panelOf(window);
    Runtime::killTweens(panel);
    panel.setLocalScale(Vector3::ONE);
    // The window is switched off first, so the alphas jump back unseen.
    const auto end = [](Window& closed) {
        hidden(closed);
        restoreAlpha(closed);
    };
    run(window, Runtime::scaleTo(panel, Vector3::ONE * 0.45f, 0.4f), Ease::InBack, end, std::move(callback));
    // From the present alpha, since the opening fade may not have finished in a paused game.
    if (const auto background = window.GetBackground()) fadeBackground(*background, background->alpha(), 0, 0.1f);
    // Shorter than the shrinking, so the texts are gone before the panel reaches 45 percent.
    if (auto* group = fadingGroup(window)) Runtime::fadeTo(*group, 0, 0.15f).unscaled().play();
}

void DownUpBounceShow(Window& window, Action<> callback) {
    SceneObject& panel = panelOf(window);
    Runtime::killTweens(panel);
    Runtime::rebuildNow(*window.GetPopupTransform());  // what it shows has often just changed
    Vector3 place = panel.localPosition();
    // Has to follow the rebuild, as it reads the panel's height.
    place.y = loweredY(window);
    panel.setLocalPosition(place);
    run(window, Runtime::moveLocalAxis(panel, Y, 0, 0.4f), Ease::OutBack, shown, std::move(callback));
}

void DownUpBounceHide(Window& window, Action<> callback) {
    run(window, Runtime::moveLocalAxis(panelOf(window), Y, loweredY(window), 0.25f), Ease::InBack, hidden,
        std::move(callback));
}

}  // namespace

void ReOpen(Window& window, WindowTweenType tweenType, Action<> onShown, std::string_view sound) {
    if (window.IsAnimating()) return;
    Runtime::Audio::play(sound);
    window.GetMainWindow().object().setActive(true);
    // Without a panel the window mustn't be marked as animating, for no movement would ever clear
    // the mark.
    if (!window.GetPopupTransform()) return;
    window.SetIsAnimating(true);
    if (tweenType == WindowTweenType::ScaleBounce)
        ScaleBounceShow(window, std::move(onShown));
    else
        DownUpBounceShow(window, std::move(onShown));
}

void Hide(Window& window, WindowTweenType tweenType, Action<> onHided, std::string_view sound) {
    if (!window.GetMainWindow().activeAndEnabled() || window.IsAnimating()) return;
    Runtime::Audio::play(sound);
    if (!window.GetPopupTransform()) {
        // With no movement to wait for, the end and the callback follow at once.
        hidden(window);
        onHided();
        return;
    }
    window.SetIsAnimating(true);
    if (tweenType == WindowTweenType::ScaleBounce)
        ScaleBounceHide(window, std::move(onHided));
    else
        DownUpBounceHide(window, std::move(onHided));
}

void DarkenInRealTime(const Window& window) {
    const auto background = window.GetBackground();
    if (!background) return;
    // Takes the place of the fade that ReOpen has begun and goes on from its present alpha.
    Runtime::killTweens(*background);
    Runtime::fadeTo(*background, 1, DARKENING).unscaled().play();
}

void Drop(Window& window) {
    // The movement is tied to the main window; ended here, it doesn't get to its callback.
    Runtime::killTweens(window.GetMainWindow());
    hidden(window);
    restoreAlpha(window);
}

Tween AppearSound(Tween tween) {
    // Played when the tween starts, not when it is built.
    return tween.onStart([] { Runtime::Audio::play("WindowPart"); });
}

}  // namespace Korvath::GUI::Utils::WindowTweenHelper
