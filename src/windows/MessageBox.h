#pragma once

#include <concepts>
#include <string>

#include "runtime/base/Signal.h"

namespace Korvath::GUI::Popup {

class MessageBoxBehaviour;

// The one dialog for questions, notices and errors. Requests wait in line; each is shown when the one before is closed.
class MessageBox {
public:
    void Init(MessageBoxBehaviour& msgBox);

    // A notice with one button. Without a caption it reads "ok" in the player's language.
    void Show(std::string title, std::string msg, Runtime::Action<> callback = {}, std::string okBtnText = {});
    // Without buttons it closes with any tap.
    void Show(std::string title, std::string msg, std::same_as<bool> auto onlyInfoMode) {
        PrepareShow(std::move(title), std::move(msg), {}, {}, {}, {}, false, onlyInfoMode);
    }
    // OK answers true; cancel and the back key answer false. A tap beside the box closes it without an answer, unless
    // it is forbidden.
    void ShowOkCancel(std::string title, std::string msg, Runtime::Action<bool> callback, std::string okBtnText = {},
                      std::string cancelBtnText = {}, bool doNotCloseByClickOutside = false);

    void Hide();
    bool IsShowed() const;
    // Both are for the newest request, whether it is on screen or still waits.
    void DisableCloseByBackground();
    void DisableCloseByBackKey();
    // Those of a run that is left. Nobody answers them; notices stay in line.
    void DropQuestions();
    // One that still closes would hang in front of a loading screen, and of what follows it.
    void DropAnswered();

private:
    void PrepareShow(std::string title, std::string msg, Runtime::Action<> callback, Runtime::Action<bool> callbackBool,
                     std::string okBtnText, std::string cancelBtnText, bool doNotCloseByClickOutside,
                     bool onlyInfoMode);

    Runtime::Ref<MessageBoxBehaviour> msgBox;
};

}  // namespace Korvath::GUI::Popup
