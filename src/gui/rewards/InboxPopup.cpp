/*
 * Lists the letters held by the inbox controller and offers to collect or read them all at once.
 * RebuildCells fits the number of pooled cells to the letters, fills them and starts on their
 * gifts, and onFrame makes the remaining gifts bit by bit. The two bulk actions just call the
 * controller, so the list changes when Refresh or Show runs again.
 */
#include "gui/rewards/InboxPopup.h"

#include <algorithm>

#include "common/ObjectPool.h"
#include "features/rewards/InboxController.h"
#include "gui/rewards/InboxLetterCell.h"
#include "protocol/Rewards.h"
#include "runtime/base/Factory.h"
#include "runtime/widgets/Button.h"
#include "services/GameRegister.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Inbox {

using Network::Controllers::InboxController;

static InboxController& controller() { return *GameRegister::Get<InboxController>(); }

void InboxPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("letterCellsPool", letterCellsPool);
    fields.ref("cellsContainer", cellsContainer);
    fields.ref("collectBtn", collectBtn);
    fields.ref("readBtn", readBtn);
    fields.call("CollectAllRewards", &InboxPopup::CollectAllRewards);
    fields.call("ReadAll", &InboxPopup::ReadAll);
    fields.call("Hide", &InboxPopup::Hide);
}

void InboxPopup::Show() {
    RebuildCells();
    Utils::WindowTweenHelper::ReOpen(*this);
}

void InboxPopup::Refresh() {
    // A closed window needs no rebuilding here, because Show rebuilds the cells before it opens.
    if (!activeAndEnabled()) return;
    RebuildCells();
    if (controller().Inbox().empty()) Hide();
}

void InboxPopup::RebuildCells() {
    const auto& letters = controller().Inbox();
    MakeCells(letters.size());
    // MakeCells has just made both sizes equal, so the index stays in range. With three letters,
    // cell 0 gets letters[2] and cell 2 gets letters[0].
    for (size_t i = 0; i < cells.size(); ++i) cells[i]->Init(letters[letters.size() - 1 - i]);
    // The cells may now stand for other letters, so their gifts are gone through again from the
    // first cell.
    complete = 0;
    MakeGiftCells();
    collectBtn->object().setActive(
        std::ranges::any_of(letters, [](const auto& letter) { return !letter->awardsString.empty(); }));
    readBtn->object().setActive(std::ranges::any_of(letters, [](const auto& letter) { return !letter->read; }));
}

void InboxPopup::MakeCells(size_t count) {
    // The object goes back to the pool before its reference is erased; the other way round,
    // front() would already be the next cell.
    for (; cells.size() > count; cells.erase(cells.begin())) letterCellsPool->ReturnObject(&cells.front()->object());
    while (cells.size() < count)
        cells.emplace_back(letterCellsPool->GetObjectBelow(*cellsContainer)->get<InboxLetterCell>());
}

// A few letters more than one sees at first; those further down follow frame by frame.
void InboxPopup::MakeGiftCells() {
    constexpr int AT_ONCE = 8;
    // The limit is checked between letters, so it can be passed: with 7 made and a cell that
    // returns 3, the loop ends at 10. A cell that returns 0 uses up none of it.
    for (int made = 0; made < AT_ONCE && complete < cells.size(); ++complete) made += cells[complete]->MakeGiftCells();
}

void InboxPopup::onFrame() { MakeGiftCells(); }

void InboxPopup::Hide() { Utils::WindowTweenHelper::Hide(*this); }

void InboxPopup::CollectAllRewards() { controller().CollectReward(InboxController::ALL_LETTERS); }
void InboxPopup::ReadAll() { controller().MarkAsRead(InboxController::ALL_LETTERS); }

}  // namespace Korvath::GUI::Inbox

template struct Runtime::Registered<Korvath::GUI::Inbox::InboxPopup>;
