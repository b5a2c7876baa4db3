#pragma once

#include <vector>

#include "runtime/base/Names.h"
#include "windows/TweenableWindow.h"

namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::GUI::Inbox {

class InboxLetterCell;

// The player's letters, the newest first.
class InboxPopup : public Common::TweenableWindow<> {
public:
    void Show();
    void Refresh();       // while it is open; without letters it closes
    void RebuildCells();  // after the letters changed
    void Hide();
    void CollectAllRewards();
    void ReadAll();

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;

private:
    void MakeCells(size_t count);
    void MakeGiftCells();

    Runtime::Ref<::Korvath::Utils::ObjectPool> letterCellsPool;
    Runtime::Ref<Runtime::SceneObject> cellsContainer;
    Runtime::Ref<Runtime::Button> collectBtn, readBtn;
    std::vector<Runtime::Ref<InboxLetterCell>> cells;  // as they are shown
    size_t complete = 0;                               // so many of them have their gifts, from the first on
};

}  // namespace Korvath::GUI::Inbox
