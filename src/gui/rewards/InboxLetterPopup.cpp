/*
 * Shows one inbox letter in full, with its gifts, and sends the request to collect them. Show
 * keeps the shared letter in inboxMsg, and OnCollectClick later takes the id from it, so Show has
 * to run before a click can be handled.
 */
#include "gui/rewards/InboxLetterPopup.h"

#include "features/rewards/InboxController.h"
#include "gui/economy/CommonRewardCell.h"
#include "protocol/Rewards.h"
#include "runtime/base/Factory.h"
#include "runtime/widgets/Button.h"
#include "services/GameRegister.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Inbox {

void InboxLetterPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("title", title);
    fields.ref("description", description);
    fields.ref("awardsTitle", awardsTitle);
    fields.ref("collectBtn", collectBtn);
    fields.ref("cells", cells);
    fields.value("giftCell", giftCell);
    fields.call("OnCollectClick", &InboxLetterPopup::OnCollectClick);
    fields.call("Hide", &InboxLetterPopup::Hide);
}

void InboxLetterPopup::Show(const Shared<Letter>& letter) {
    inboxMsg = letter;
    const Gifts gifts = GiftsOf(*letter);
    const bool hasGifts = !gifts.empty();
    // The rows are found through the first cell, so cells must hold at least one before this line,
    // even for a letter without gifts.
    Runtime::SceneObject& rows = *cells.front()->object().parent();
    MakeCells(cells, gifts.size(), *giftCell, rows);
    ShowGifts(cells, gifts);
    collectBtn->object().setActive(hasGifts);
    rows.setActive(hasGifts);
    title->setText(letter->title);
    description->setText(letter->body);
    awardsTitle->setText(letter->awardsTitle);
    // The parent is switched, not just the text, so what else sits under it goes too when the
    // awards title is empty.
    awardsTitle->object().parent()->setActive(!letter->awardsTitle.empty());
    Utils::WindowTweenHelper::ReOpen(*this);
}

void InboxLetterPopup::OnCollectClick() {
    GameRegister::Get<Network::Controllers::InboxController>()->CollectReward(inboxMsg->id);
    Hide();
}

void InboxLetterPopup::Hide() { Utils::WindowTweenHelper::Hide(*this); }

}  // namespace Korvath::GUI::Inbox

template struct Runtime::Registered<Korvath::GUI::Inbox::InboxLetterPopup>;
