#pragma once

#include <vector>

#include "data/Products.h"
#include "protocol/RewardsNames.h"
#include "protocol/Values.h"
#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI {
class CommonRewardCell;
}

namespace Korvath::GUI::Inbox {

using Letter = Generated::Korvath::Messages::Structures::InboxMessageStructure;
using RewardCells = std::vector<Runtime::Ref<CommonRewardCell>>;
using Gifts = std::vector<Resources::Payments::PaymentResource::RewardParam>;

// What a letter brings; none when that can't be read.
Gifts GiftsOf(const Letter& letter);
void MakeCells(RewardCells& cells, size_t wanted, const Runtime::Template& cell, Runtime::SceneObject& row);
// In as many cells as there are.
void ShowGifts(const RewardCells& cells, const Gifts& gifts);

// A letter of the list: unread ones are paper.
class InboxLetterCell : public Runtime::Component {
public:
    void Init(const Shared<Letter>& inboxMsg);
    // The cells for its gifts are most of its work, so they wait for this. False when it has them already.
    bool MakeGiftCells();
    void OnClick();

    void describe(Runtime::Fields& fields) override;

private:
    void ShowRead(bool read);
    void ShowTimes();

    Runtime::Ref<Runtime::SceneObject> informer;
    Runtime::Ref<Runtime::Image> paper;
    Runtime::Ref<Runtime::Text> title, description, timeLeft, timeReceived;
    Runtime::Ref<Runtime::SceneObject> row;
    const Runtime::Template* giftCell = nullptr;
    RewardCells cells;
    Gifts gifts;
    float height = 0, heightWithGifts = 0;
    Shared<Letter> inboxMsg;
};

}  // namespace Korvath::GUI::Inbox
