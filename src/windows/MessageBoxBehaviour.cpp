/*
 * Shows queued requests one after another in a single dialog object. ShowQueued appends a record,
 * CheckQueue shows the front one once the object is inactive and no longer animates, and
 * onDisabled takes it off the queue when the box has gone. So the front record keeps its place
 * while its box is open or closing, and the other methods count on that. An answer first closes
 * the box, then takes the callbacks out and calls one.
 */
#include "windows/MessageBoxBehaviour.h"

#include <algorithm>
#include <utility>

#include "common/Wait.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Routine.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/ScrollArea.h"
#include "services/GameRegister.h"
#include "windows/DisplayWindowManager.h"
#include "windows/GuiCloseByClickingOutside.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Popup {

namespace {

namespace WindowTweenHelper = Utils::WindowTweenHelper;

constexpr float QUEUE_CHECK_PERIOD = 1;

// A paused game looks at the line no more by itself.
bool standsStill() { return Runtime::Time::scale() == 0; }

std::string captionOr(const std::string& caption, std::string_view term) {
    return caption.empty() ? Runtime::Localisation::translate(term) : caption;
}

}  // namespace

void MessageBoxBehaviour::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("CloseCollider", CloseCollider);
    fields.ref("ButtonsContainer", ButtonsContainer);
    fields.ref("title", title);
    fields.ref("body", body);
    fields.ref("okBtnText", okBtnText);
    fields.ref("cancelBtnText", cancelBtnText);
    fields.ref("background", background);
    fields.ref("cancel", cancel);
    fields.optional("exitButton", exitButton);
    fields.call("HandleOkClick", &MessageBoxBehaviour::HandleOkClick);
    fields.call("HandleCancelClick", &MessageBoxBehaviour::HandleCancelClick);
}

void MessageBoxBehaviour::onStarted() {
    Runtime::repeatEvery(*this, QUEUE_CHECK_PERIOD, [this] { CheckQueue(); });
}

void MessageBoxBehaviour::ShowQueued(MessageBoxRecord record) {
    msgQueue.push_back(std::move(record));
    // A queue of one means that nobody is ahead, so the box comes at once. While time stands still
    // the check is made for later requests, too; it does nothing as long as another box is up.
    if (msgQueue.size() == 1 || standsStill()) CheckQueue();
}

void MessageBoxBehaviour::CheckQueue() {
    if (!msgQueue.empty() && !object().activeSelf() && !IsAnimating()) ShowByRecord(msgQueue.front());
}

void MessageBoxBehaviour::ShowByRecord(const MessageBoxRecord& record) {
    // The bool callback alone makes a question, and onlyInfoMode then counts for nothing.
    const bool asks = static_cast<bool>(record.callbackBool);
    const bool plain = record.onlyInfoMode && !asks;
    CloseCollider->setActive(plain);
    ButtonsContainer->setActive(!plain);
    cancel->object().setActive(asks);
    // The exit button is offered only where the back key works, too.
    OfferWayOut(asks && !record.doNotCloseByBackKey);

    title->setText(record.title);
    body->setText(record.msg);
    for (const auto& text : {title, body}) text->object().setActive(!text->text().empty());
    // Back to the top, as the message before may have been scrolled down.
    if (auto* longText = object().get<Runtime::ScrollArea>()) longText->setVertical(1);
    okBtnText->setText(captionOr(record.okBtnText, "ok"));
    cancelBtnText->setText(captionOr(record.cancelBtnText, "cancel"));
    background->donNotClose = record.doNotCloseByClickOutside;
    if (asks)  // whoever clicks on has answered the last question, not this one
        for (const auto* button : ButtonsContainer->allBelow<Runtime::Button>(true))
            Runtime::Touch::renew(button->object());
    // At most one of the two callbacks is set. HandleOkClick prefers the plain one, so if a
    // question kept it, the question would get no answer.
    callback = asks ? Runtime::Action<>() : record.callback;
    conditionalCallback = record.callbackBool;
    closing = false;

    WindowTweenHelper::ReOpen(*this);
    WindowTweenHelper::DarkenInRealTime(*this);
}

void MessageBoxBehaviour::Hide() { WindowTweenHelper::Hide(*this); }

// False while the box comes or goes: such a tap counts for nothing.
bool MessageBoxBehaviour::close() {
    if (IsAnimating()) return false;
    Hide();
    // Tells DropAnswered that the box goes because of an answer; it stays set until ShowByRecord
    // clears it.
    closing = true;
    return true;
}

void MessageBoxBehaviour::HandleOkClick() {
    // Closing comes before the callback, which may ask for another box: that one lines up behind
    // this record, which stays in front until onDisabled.
    if (!close()) return;
    const auto confirmed = std::exchange(callback, {});
    const auto answered = std::exchange(conditionalCallback, {});
    if (confirmed)
        confirmed();
    else
        answered(true);
}

void MessageBoxBehaviour::HandleCancelClick() {
    if (!close()) return;
    callback = {};
    std::exchange(conditionalCallback, {})(false);
}

void MessageBoxBehaviour::DisableCloseByBackground() {
    if (msgQueue.empty()) return;
    msgQueue.back().doNotCloseByClickOutside = true;
    // With a queue of one the newest request is also the front one, so the dialog itself has to
    // change. Otherwise ShowByRecord reads the flag when its turn comes.
    if (msgQueue.size() == 1) background->donNotClose = true;
}

void MessageBoxBehaviour::DisableCloseByBackKey() {
    if (msgQueue.empty()) return;
    msgQueue.back().doNotCloseByBackKey = true;
    if (msgQueue.size() == 1) OfferWayOut(false);
}

// Without one "Cancel" costs something, too: clicks from before the question mustn't answer it.
void MessageBoxBehaviour::OfferWayOut(bool offered) {
    if (exitButton) exitButton->object().setActive(offered);
    cancel->setRest(offered ? Runtime::Rest::Short : Runtime::Rest::Long);
}

// One that closes has its answer already, and its place in line until it is gone.
void MessageBoxBehaviour::DropQuestions() {
    // An answer takes conditionalCallback out, so a question that has been answered isn't dropped
    // here but closes as usual.
    if (object().activeSelf() && conditionalCallback) WindowTweenHelper::Drop(*this);
    // While the box is active its record is left to onDisabled; if it were erased here, onDisabled
    // would take the next one instead. With three records and a box on screen the search starts at
    // the second.
    const auto waiting = msgQueue.begin() + (object().activeSelf() ? 1 : 0);
    const auto asks = [](const MessageBoxRecord& record) { return static_cast<bool>(record.callbackBool); };
    msgQueue.erase(std::remove_if(waiting, msgQueue.end(), asks), msgQueue.end());
}

void MessageBoxBehaviour::DropAnswered() {
    // closing alone isn't enough, since it stays true after the box has gone.
    if (closing && object().activeSelf()) WindowTweenHelper::Drop(*this);
}

void MessageBoxBehaviour::OnBackKey() {
    // The front record is the one on screen, so its flag counts and not that of the newest
    // request.
    if (!msgQueue.front().doNotCloseByBackKey) HandleCancelClick();
}

// A box of the menu may be asked for during a run: the back key is its own when the player sees it.
void MessageBoxBehaviour::onEnabled() {
    GameRegister::Get<Common::DisplayWindowManager>()->AddExitCallback({this, &MessageBoxBehaviour::OnBackKey});
}

void MessageBoxBehaviour::onDisabled() {
    // Only the object's own switch ends a request; if it is still on, the record keeps its place.
    // The queue is empty when Init switches the box off.
    if (!msgQueue.empty() && !object().activeSelf()) {
        msgQueue.pop_front();
        // The next box is asked for a frame later, not from within this switch-off.
        if (standsStill()) Korvath::Utils::Wait::ForNextFrame({this, &MessageBoxBehaviour::CheckQueue});
    }
    // The manager is allowed to be missing here.
    if (auto* manager = GameRegister::Find<Common::DisplayWindowManager>())
        manager->RemoveExitCallback({this, &MessageBoxBehaviour::OnBackKey});
}

}  // namespace Korvath::GUI::Popup

template struct Runtime::Registered<Korvath::GUI::Popup::MessageBoxBehaviour>;
