/*
 * Passes dialog requests and commands on to the MessageBoxBehaviour that Init was given. Requests
 * go through PrepareShow, which packs them into one record for the behaviour to queue. While there
 * is no behaviour they are dropped without an answer, and IsShowed is false.
 */
#include "windows/MessageBox.h"

#include <utility>

#include "windows/MessageBoxBehaviour.h"

namespace Korvath::GUI::Popup {

void MessageBox::Init(MessageBoxBehaviour& msgBox) {
    this->msgBox = msgBox;
    // The box has to start inactive: CheckQueue shows a request only while it is.
    msgBox.object().setActive(false);
}

void MessageBox::Show(std::string title, std::string msg, Runtime::Action<> callback, std::string okBtnText) {
    // The bool callback stays empty, and that is what makes it a notice and not a question.
    PrepareShow(std::move(title), std::move(msg), std::move(callback), {}, std::move(okBtnText), {}, false, false);
}

void MessageBox::ShowOkCancel(std::string title, std::string msg, Runtime::Action<bool> callback, std::string okBtnText,
                              std::string cancelBtnText, bool doNotCloseByClickOutside) {
    PrepareShow(std::move(title), std::move(msg), {}, std::move(callback), std::move(okBtnText),
                std::move(cancelBtnText), doNotCloseByClickOutside, false);
}

void MessageBox::PrepareShow(std::string title, std::string msg, Runtime::Action<> callback,
                             Runtime::Action<bool> callbackBool, std::string okBtnText, std::string cancelBtnText,
                             bool doNotCloseByClickOutside, bool onlyInfoMode) {
    if (!msgBox) return;
    // The braces follow the order of the fields in MessageBoxRecord. The last one,
    // doNotCloseByBackKey, isn't given and stays false until DisableCloseByBackKey sets it.
    msgBox->ShowQueued({std::move(title), std::move(msg), std::move(callback), std::move(callbackBool),
                        std::move(okBtnText), std::move(cancelBtnText), doNotCloseByClickOutside, onlyInfoMode});
}

void MessageBox::Hide() {
    if (msgBox) msgBox->Hide();
}

bool MessageBox::IsShowed() const { return msgBox && msgBox->object().active(); }

void MessageBox::DisableCloseByBackground() {
    if (msgBox) msgBox->DisableCloseByBackground();
}

void MessageBox::DisableCloseByBackKey() {
    if (msgBox) msgBox->DisableCloseByBackKey();
}

void MessageBox::DropQuestions() {
    if (msgBox) msgBox->DropQuestions();
}

void MessageBox::DropAnswered() {
    if (msgBox) msgBox->DropAnswered();
}

}  // namespace Korvath::GUI::Popup
