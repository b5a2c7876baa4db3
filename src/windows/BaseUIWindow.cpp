/*
 * Reports a window's opening and closing to the UIManager, which Init looks up once. Show and Hide
 * only pass the news on, and onDisabled catches a window whose object was simply switched off.
 */
#include "windows/BaseUIWindow.h"

#include "runtime/base/TypeName.h"
#include "runtime/scene/SceneObject.h"
#include "services/GameRegister.h"
#include "windows/UIManager.h"

namespace Korvath::GUI::Common {

void BaseUIWindow::Init() {
    if (uiManager) return;
    uiManager = GameRegister::Get<UIManager>();
    uiManager->RegisterWindow(*this);
}

void BaseUIWindow::Show() { Manager().WindowShown(*this); }

void BaseUIWindow::Hide() { Manager().WindowHidden(*this); }

// However it was closed.
void BaseUIWindow::onDisabled() {
    auto* manager = GameRegister::Find<UIManager>();
    // activeSelf is still true when only a parent was switched off, and that doesn't count as
    // closing.
    if (manager && !object().activeSelf() && manager->IsOpen(*this)) manager->WindowHidden(*this);
}

UIManager& BaseUIWindow::Manager() const {
    if (!uiManager) throw Runtime::InvalidOperationError(Runtime::typeNameOf(*this) + " needs its Init first");
    return *uiManager;
}

}  // namespace Korvath::GUI::Common
