/*
 * Fills a row of the inbox list from a letter: its look, the beginning of its text, its times and
 * its gifts. Init can be called again with another letter and reuses the gift cells already made.
 * Missing cells are added by MakeGiftCells, so a row has its final height before its gifts are
 * complete. The free functions for gifts know nothing of the row and work on whatever cells they
 * are given. A click marks the letter as read and opens it in the popup.
 */
#include "gui/rewards/InboxLetterCell.h"

#include <algorithm>

#include "common/TimeUtils.h"
#include "data/ServerTimeSynchronization.h"
#include "features/rewards/InboxController.h"
#include "gui/Shortcuts.h"
#include "gui/economy/CommonRewardCell.h"
#include "gui/menu/MainMenu.h"
#include "gui/rewards/InboxLetterPopup.h"
#include "protocol/Rewards.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Style.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/Rectangle.h"
#include "services/GameRegister.h"
#include "windows/PaymentHelper.h"

namespace Korvath::GUI::Inbox {

namespace {

constexpr size_t SHOWN_UNITS = 50;  // of a letter's text
constexpr size_t MOST_GIFTS = 5;    // in its row
constexpr int64_t MINUTE = 60, MILLIS = 1000;

struct Paper {
    Runtime::Color sheet, edge, ink;
};
constexpr Paper UNREAD{Runtime::Style::rgb(0xF6EACF), Runtime::Style::rgb(0xCDB488), Runtime::Style::rgb(0x3A2A3E)},
    READ{Runtime::Style::rgb(0x3F4B86), Runtime::Style::rgb(0x56639F), Runtime::Style::TEXT};

// Anything below 60 seconds gets the "less than a minute" text, and that includes negative spans,
// such as those of a date already past.
std::string Span(int64_t seconds) {
    if (seconds < MINUTE) return Runtime::Localisation::translate("LessThanMinute");
    return ::Korvath::Utils::TimeUtils::LongStringTime(seconds, true, true, true, true, false, false, false, true);
}

}  // namespace

Gifts GiftsOf(const Letter& letter) {
    return Utils::PaymentHelper::TryExtractPaymentParams(letter.awardsString, 1).value_or(Gifts());
}

// Only adds what is lacking: with 3 cells and 5 wanted it makes 2. A longer list is left as it is,
// and ShowGifts switches off the surplus.
void MakeCells(RewardCells& cells, size_t wanted, const Runtime::Template& cell, Runtime::SceneObject& row) {
    while (cells.size() < wanted) cells.emplace_back(Runtime::copy(cell, {&row}).get<CommonRewardCell>());
}

void ShowGifts(const RewardCells& cells, const Gifts& gifts) {
    for (size_t i = 0; i < cells.size(); ++i)
        if (i < gifts.size())
            cells[i]->Init(gifts[i].Key, gifts[i].Value, gifts[i].MinRarityChance);
        else
            cells[i]->object().setActive(false);
}

void InboxLetterCell::describe(Runtime::Fields& fields) {
    fields.ref("informer", informer);
    fields.ref("paper", paper);
    fields.ref("title", title);
    fields.ref("description", description);
    fields.ref("timeLeft", timeLeft);
    fields.ref("timeReceived", timeReceived);
    fields.ref("gifts", row);
    fields.value("giftCell", giftCell);
    fields.value("height", height);
    fields.value("heightWithGifts", heightWithGifts);
    fields.call("OnClick", &InboxLetterCell::OnClick);
}

void InboxLetterCell::Init(const Shared<Letter>& letter) {
    inboxMsg = letter;
    gifts = GiftsOf(*letter);
    // Fills the cells left from an earlier letter and hides those this one doesn't need; gifts
    // beyond them wait for MakeGiftCells.
    ShowGifts(cells, gifts);
    const bool hasGifts = !gifts.empty();
    ShowRead(letter->read);
    title->setText(letter->title);
    const std::string beginning = Runtime::cutUtf16(letter->body, SHOWN_UNITS);
    // A shorter result means the text was cut, and only then are the dots added.
    description->setText(beginning.size() < letter->body.size() ? beginning + "..." : beginning);
    // Gifts take the place of the text, and the frame's height below follows the same choice.
    description->object().setActive(!hasGifts);
    auto& frame = *object().get<Runtime::Rectangle>();
    frame.setSize({frame.width(), hasGifts ? heightWithGifts : height});
    ShowTimes();
}

bool InboxLetterCell::MakeGiftCells() {
    // For 7 gifts and 3 cells, wanted is 5: two cells are made and the first five gifts are shown.
    const size_t wanted = std::min(gifts.size(), MOST_GIFTS);
    if (cells.size() >= wanted) return false;
    MakeCells(cells, wanted, *giftCell, *row);
    // All cells are filled again, since the new ones have no gift yet.
    ShowGifts(cells, gifts);
    return true;
}

void InboxLetterCell::ShowRead(bool read) {
    informer->setActive(!read);
    const Paper& look = read ? READ : UNREAD;
    paper->setColor(look.sheet);
    paper->surface.borderColor = look.edge;
    for (const auto& text : {title, description, timeLeft, timeReceived}) text->setColor(look.ink);
}

void InboxLetterCell::ShowTimes() {
    const int64_t now = GameRegister::Get<Model::ServerTimeSynchronization>()->GetCurrentServerTime();
    timeLeft->object().setActive(inboxMsg->expireDate > 0);
    // Letter dates are in milliseconds and the server's time is in seconds. An expireDate of
    // 1000000 with now at 880 leaves 120 seconds. A date of 0 or less hides the line, so the text
    // set for it is not seen.
    timeLeft->setText(Span(inboxMsg->expireDate / MILLIS - now));
    timeReceived->object().setActive(inboxMsg->creationDate > 0);
    timeReceived->setText(Span(now - inboxMsg->creationDate / MILLIS));
}

void InboxLetterCell::OnClick() {
    // A cell that has not been through Init has no letter to open.
    if (!inboxMsg) return;
    // The row keeps its unread look here; ShowRead runs again with the next Init.
    GameRegister::Get<Network::Controllers::InboxController>()->MarkAsRead(inboxMsg->id);
    menu().inboxLetterPopup->Show(inboxMsg);
}

}  // namespace Korvath::GUI::Inbox

template struct Runtime::Registered<Korvath::GUI::Inbox::InboxLetterCell>;
