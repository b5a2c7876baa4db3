#pragma once

#include "gui/rewards/InboxLetterCell.h"
#include "runtime/base/Names.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Inbox {

// A whole letter. It stays as it was opened, whatever comes meanwhile.
class InboxLetterPopup : public Common::TweenableWindow<> {
public:
    void Show(const Shared<Letter>& inboxMsg);
    void Hide();
    void OnCollectClick();

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> title, description, awardsTitle;
    Runtime::Ref<Runtime::Button> collectBtn;
    const Runtime::Template* giftCell = nullptr;
    RewardCells cells;
    Shared<Letter> inboxMsg;
};

}  // namespace Korvath::GUI::Inbox
