/*
 * Behaviour shared by the menu's tabs and by the buttons that open them. A tab hands its enabling
 * on to its disabler, while a button turns clicks into a call that carries the button itself, so
 * one listener can serve several buttons. Init must come before the first click and before any
 * locking, since it resets the icons to the unlocked look.
 */
#include "gui/menu/MainMenuTab.h"

#include <utility>

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Rectangle.h"
#include "windows/NotificationLabel.h"
#include "windows/OffBoundsObjectDisabler.h"

namespace Korvath::GUI::Main {

void MainMenuTab::describe(Runtime::Fields& fields) {
    fields.value("Type", Type);
    fields.ref("disabler", disabler);
}

void MainMenuTab::SetEnable(bool enable) { disabler->SetEnable(enable); }

void MainMenuTabBtn::describe(Runtime::Fields& fields) {
    // The key "tab" differs from the member's name, so renaming either one must leave the other as
    // it is.
    fields.value("tab", type);
    fields.ref("btn", btn);
    fields.ref("btnRect", btnRect);
    fields.ref("bigBtn", bigBtn);
    fields.ref("bigBtnRect", bigBtnRect);
    fields.ref("lockIcon", lockIcon);
    fields.ref("tabIcon", tabIcon);
    fields.ref("btnNotificationLabel", btnNotificationLabel);
    fields.ref("bigBtnNotificationLabel", bigBtnNotificationLabel);
}

void MainMenuTabBtn::Init(Runtime::Action<MainMenuTabBtn&> action) {
    onClick = std::move(action);
    btn->addHandler({this, &MainMenuTabBtn::OnClick});
    lockIcon->setActive(false);
    tabIcon->setActive(true);
}

void MainMenuTabBtn::SetEnable(bool enable) {
    btn->setInteractable(enable);
    lockIcon->setActive(!enable);
    tabIcon->setActive(enable);
}

void MainMenuTabBtn::OnClick() { onClick(*this); }

}  // namespace Korvath::GUI::Main

template struct Runtime::Registered<Korvath::GUI::Main::MainMenuTabBtn>;
