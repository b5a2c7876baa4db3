#pragma once

#include <vector>

#include "protocol/Values.h"
#include "runtime/scene/Component.h"

namespace Runtime {
class Image;
class Text;
}  // namespace Runtime
namespace Generated::Korvath::Messages::Structures {
struct InboxMessageStructure;
}
namespace Korvath::GUI {
class CommonRewardCell;
}

namespace Korvath::GUI::Inbox {

using Letter = Generated::Korvath::Messages::Structures::InboxMessageStructure;
using RewardCells = std::vector<Runtime::Ref<CommonRewardCell>>;

// What a letter brings, in as many cells as there are. False when it brings nothing, or nothing that can be read.
bool ShowGifts(const RewardCells& cells, const Letter& letter);

// A letter of the list: unread ones are paper.
class InboxLetterCell : public Runtime::Component {
public:
    void Init(const Shared<Letter>& inboxMsg);
    void OnClick();

    void describe(Runtime::Fields& fields) override;

private:
    void ShowRead(bool read);
    void ShowTimes();

    Runtime::Ref<Runtime::SceneObject> informer;
    Runtime::Ref<Runtime::Image> paper;
    Runtime::Ref<Runtime::Text> title, description, timeLeft, timeReceived;
    RewardCells cells;
    float height = 0, heightWithGifts = 0;
    Shared<Letter> inboxMsg;
};

}  // namespace Korvath::GUI::Inbox
