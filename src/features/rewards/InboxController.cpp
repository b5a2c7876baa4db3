/*
 * Keeps the player's letters as the server last told them and sends the player's actions on them.
 * A list comes in unasked through the notification listener or as part of the answer to a request.
 * Both ways end in UpdateMenu, which tidies the list and raises OnInboxChanged. Init has to run
 * before notifications can arrive here.
 */
#include "features/rewards/InboxController.h"

#include <algorithm>

#include "features/controllers/Ask.h"
#include "features/rewards/ReceiveAwards.h"
#include "network/MainConnection.h"
#include "protocol/Rewards.h"
#include "windows/LoadingPopup.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Common::ModifyInboxAction;
using Generated::Korvath::Messages::Client::ModifyInboxRequest;
using Generated::Korvath::Messages::Server::InboxNotification;
using Generated::Korvath::Messages::Server::ModifyInboxResponse;

void InboxController::Init() {
    mainConnection->AddListener<InboxNotification>({this, &InboxController::OnNotification});
}

void InboxController::OnNotification(const Shared<BasicCommand>& command) {
    const auto notification = command.as<InboxNotification>();
    if (!notification) return;
    inbox = notification->inbox;
    UpdateMenu();
}

void InboxController::UpdateMenu() {
    // Null entries go before the signal, so that listeners can walk the list without meeting one.
    std::erase(inbox, nullptr);
    OnInboxChanged.raise();
}

void InboxController::MarkAsRead(int32_t msgId) { Modify(ModifyInboxAction::MarkAsRead, msgId); }
void InboxController::CollectReward(int32_t msgId) { Modify(ModifyInboxAction::TakeAward, msgId); }

// Shared path of reading and collecting. The popup covers the slower cases, taking an award or
// acting on all letters; marking one letter as read goes on without it.
void InboxController::Modify(ModifyInboxAction action, int32_t msgId) {
    auto* loading = Get<GUI::Popup::LoadingPopup>();
    if (action == ModifyInboxAction::TakeAward || msgId == ALL_LETTERS) loading->Show();
    const auto request = makeShared<ModifyInboxRequest>();
    request->action = action;
    // ALL_LETTERS is -1, so a request for all letters leaves the id unset; an id of 0 or more
    // names one letter.
    if (msgId >= 0) request->inboxMessageId = msgId;
    Ask<ModifyInboxResponse>(
        request,
        [=, this](const auto& response) {
            loading->Hide();
            if (response->IsOk() || !(response->inbox == nullptr)) inbox = response->inbox;
            if (!response->awards.empty()) Rewards::ReceiveAwards(response->awards);
            UpdateMenu();
        },
        [loading](ErrorEnum) { loading->Hide(); });
}

int32_t InboxController::UnreadCount() const {
    return static_cast<int32_t>(
        std::ranges::count_if(inbox, [](const auto& letter) { return letter && !letter->read; }));
}

}  // namespace Korvath::Network::Controllers
