#pragma once

#include "features/controllers/AbstractController.h"
#include "protocol/EnumsNames.h"
#include "protocol/RewardsNames.h"

namespace Korvath::Network::Controllers {

// The letters that the server keeps for the player.
class InboxController : public AbstractController {
public:
    using InboxMessageStructure = Generated::Korvath::Messages::Structures::InboxMessageStructure;
    using Letters = List<Shared<InboxMessageStructure>>;

    static constexpr int32_t ALL_LETTERS = -1;

    void Init();
    void MarkAsRead(int32_t msgId);
    void CollectReward(int32_t msgId);

    const Letters& Inbox() const { return inbox; }  // missing until the server has told it
    void SetInbox(Letters value) { inbox = std::move(value); }
    int32_t UnreadCount() const;
    void UpdateMenu();  // the button on the map, and the letters if they are open

    Runtime::Signal<> OnInboxChanged;

private:
    void OnNotification(const Shared<BasicCommand>& command);
    void Modify(Generated::Korvath::Common::ModifyInboxAction action, int32_t msgId);

    Letters inbox;
};

}  // namespace Korvath::Network::Controllers
