/*
 * Fades a popup object in after a delay and takes it away, at once or after a short shake. Init
 * has to hand over the object first; until then Show, Hide and CloseWithin do nothing.
 */
#include "windows/LoadingPopup.h"

#include "runtime/motion/Tween.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/WidgetTweens.h"

namespace Korvath::GUI::Popup {

constexpr float HARDLY_SEEN = 0.01f;  // what can't be seen at all keeps no touches
constexpr float FADE_TIME = 0.15f;

void LoadingPopup::Init(Runtime::SceneObject* popup) { this->popup = popup; }

void LoadingPopup::Show(float unseen) {
    // A second Show while the popup is up ends here, so a fade that is under way isn't started
    // again.
    if (!popup || popup->activeSelf()) return;
    popup->setActive(true);
    auto* whole = popup->get<Runtime::CanvasGroup>();
    if (!whole) return;
    Runtime::killTweens(*whole);
    whole->setAlpha(HARDLY_SEEN);
    Runtime::fadeTo(*whole, 1, FADE_TIME).delay(unseen).unscaled().play();
}

void LoadingPopup::Hide() {
    if (popup) popup->setActive(false);
}

bool LoadingPopup::Visible() const { return popup && popup->active(); }

void LoadingPopup::CloseWithin(float time) {
    if (!popup) return;
    const Runtime::Shake tremble{.strength = Runtime::Vector3::ONE * 0.1f};
    // The callback has its own copy of the reference and doesn't need this LoadingPopup when the
    // shake ends.
    Runtime::shakeScale(*popup, time, tremble).onComplete([popup = popup] { popup->setActive(false); }).play();
}

}  // namespace Korvath::GUI::Popup
