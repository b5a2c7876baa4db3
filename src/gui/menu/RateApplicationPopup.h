#pragma once

#include "runtime/base/Signal.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Main {

// Asks the player to rate the game in the store.
class RateApplicationPopup : public Common::TweenableWindow<> {
public:
    void Show(Runtime::Action<> onCloseAction, bool showGetCrystalsObject);
    void Hide();
    void HideWithoutAction();  // what waits for the closing waits on
    void HideNeverShow();
    void RateClick();

    Utils::WindowTweenType TweenType() const override { return Utils::WindowTweenType::DownUpBounce; }
    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::SceneObject> getCrystalsObject;
    Runtime::Action<> onCloseAction;
};

}  // namespace Korvath::GUI::Main
