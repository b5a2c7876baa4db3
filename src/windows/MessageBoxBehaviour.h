#pragma once

#include <deque>
#include <string>

#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Common {
class GuiCloseByClickingOutside;
}

namespace Korvath::GUI::Popup {

struct MessageBoxRecord {
    std::string title;
    std::string msg;
    Runtime::Action<> callback;
    Runtime::Action<bool> callbackBool;  // with it the box has two buttons
    std::string okBtnText;               // empty: the usual caption
    std::string cancelBtnText;
    bool doNotCloseByClickOutside = false;
    bool onlyInfoMode = false;  // no buttons
    bool doNotCloseByBackKey = false;
};

// The dialog in the scene, with the line of those who wait for it.
class MessageBoxBehaviour : public Common::TweenableWindow<> {
public:
    // Shows it at once if nobody else waits; the next one comes up to a second after the last has closed.
    void ShowQueued(MessageBoxRecord record);
    void Hide();
    void DisableCloseByBackground();
    void DisableCloseByBackKey();
    void DropQuestions();
    void DropAnswered();

    void HandleOkClick();
    void HandleCancelClick();

    void describe(Runtime::Fields& fields) override;
    void onStarted() override;
    void onEnabled() override;
    void onDisabled() override;

private:
    void ShowByRecord(const MessageBoxRecord& record);
    void CheckQueue();
    void OnBackKey();
    void OfferWayOut(bool offered);
    bool close();

    Runtime::Ref<Runtime::SceneObject> CloseCollider;  // in place of the buttons
    Runtime::Ref<Runtime::SceneObject> ButtonsContainer;
    Runtime::Ref<Runtime::Text> title, body, okBtnText, cancelBtnText;
    Runtime::Ref<Common::GuiCloseByClickingOutside> background;
    Runtime::Ref<Runtime::Button> cancel, exitButton;

    // Taken out before they are called: a box answers once.
    Runtime::Action<> callback;
    Runtime::Action<bool> conditionalCallback;
    bool closing = false;                   // by an answer
    std::deque<MessageBoxRecord> msgQueue;  // the first one is on screen, or the next to come
};

}  // namespace Korvath::GUI::Popup
