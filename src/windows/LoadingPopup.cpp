#include "windows/LoadingPopup.h"

#include "runtime/motion/Tween.h"
#include "runtime/scene/SceneObject.h"

namespace Korvath::GUI::Popup {

void LoadingPopup::Init(Runtime::SceneObject* popup) { this->popup = popup; }

void LoadingPopup::Show() {
    if (popup) popup->setActive(true);
}

void LoadingPopup::Hide() {
    if (popup) popup->setActive(false);
}

bool LoadingPopup::Visible() const { return popup && popup->active(); }

void LoadingPopup::CloseWithin(float time) {
    if (!popup) return;
    const Runtime::Shake tremble{.strength = Runtime::Vector3::ONE * 0.1f};
    Runtime::shakeScale(*popup, time, tremble).onComplete([popup = popup] { popup->setActive(false); }).play();
}

}  // namespace Korvath::GUI::Popup
