/*
 * Keeps each player's letters as a note named "inbox" and gives out what is attached to them.
 * boxOf reads the box, or makes the first one, and the public functions store it again with Note
 * after their changes. Letters are stored with their untranslated texts and with gifts as text;
 * the gifts are drawn when they are taken, and InboxOf translates on the way out.
 */
#include "gameserver/Letters.h"

#include <algorithm>

#include "gameserver/BattlePass.h"
#include "gameserver/Clock.h"
#include "gameserver/Gifts.h"
#include "runtime/base/Error.h"
#include "runtime/scene/Resources.h"
#include "runtime/widgets/Localisation.h"

namespace GameServer {

using Generated::Korvath::Common::ModifyInboxAction;
using Generated::Korvath::Messages::Client::ModifyInboxRequest;
using Generated::Korvath::Messages::Server::ModifyInboxResponse;

namespace {

namespace Localisation = Runtime::Localisation;

// Can't be mistaken for a letter, since number gives ids from 1 upwards.
constexpr int32_t ALL = 0;

// Widened before multiplying: the seconds of today times 1000 don't fit into 32 bits.
int64_t nowInMillis() { return int64_t{Now()} * 1000; }

// New letters go to the end, so the last one has the highest id: after 7 comes 8.
void number(InboxNotification& box, const Shared<InboxMessageStructure>& letter) {
    letter->id = box.inbox.empty() ? 1 : box.inbox.back()->id + 1;
    letter->creationDate = nowInMillis();
    box.inbox.push_back(letter);
}

Shared<InboxNotification> firstLetters() {
    const auto text = Runtime::Resources::text("Server/Letters");
    if (!text) throw Runtime::InvalidOperationError("assets/Server/Letters.json is missing.");
    const auto written = Quorvane::Serialization::fromJson<InboxNotification>(*text);
    const auto box = Quorvane::makeShared<InboxNotification>();
    box->inbox = Quorvane::Empty{};
    // Ids and creation dates are given here, whatever the file says.
    for (const auto& letter : written->inbox) number(*box, letter);
    return box;
}

Shared<InboxNotification> boxOf(const Player& player) {
    auto box = Noted<InboxNotification>(player, "inbox");
    if (!box) return firstLetters();
    // An expireDate of 0 means that the letter stays for good. The removal lasts only once the
    // caller has stored the box.
    std::erase_if(box->inbox, [now = nowInMillis()](const auto& letter) {
        return letter->expireDate > 0 && letter->expireDate <= now;
    });
    return box;
}

ErrorEnum change(Player& player, InboxNotification& box, const ModifyInboxRequest& request, Awards& taken) {
    const bool all = request.inboxMessageId == ALL;
    // With ALL even an empty box counts as found, but taking awards from it still ends in
    // INBOX_EMPTY_AWARD below.
    ErrorEnum result = all ? ErrorEnum::OK : ErrorEnum::INBOX_MESSAGE_NOT_FOUND;
    for (const auto& letter : box.inbox) {
        if (!all && letter->id != request.inboxMessageId) continue;
        letter->read = true;
        result = ErrorEnum::OK;
        if (request.action != ModifyInboxAction::TakeAward) continue;
        const auto awards = Draw(letter->awardsString, *player.profile);
        taken.insert(taken.end(), awards.begin(), awards.end());
        // Emptied as soon as the gifts are drawn, so that asking again can't bring them twice.
        letter->awardsString = Quorvane::Empty{};
    }
    const bool nothing = request.action == ModifyInboxAction::TakeAward && taken.empty();
    return result == ErrorEnum::OK && nothing ? ErrorEnum::INBOX_EMPTY_AWARD : result;
}

}  // namespace

Shared<InboxNotification> InboxOf(Player& player) {
    const auto box = boxOf(player);
    // Stored before the texts are translated: the note keeps the keys, and a later change of
    // language also reaches old letters.
    Note(player, "inbox", *box);
    if (const Runtime::Value* language = player.notes.get("lang");
        language && Localisation::hasLanguage(language->toText()))
        Localisation::setLanguage(language->toText());
    for (const auto& letter : box->inbox) {
        if (letter->awardsString.empty()) letter->awardsTitle = Quorvane::Empty{};  // the gifts are taken
        for (auto* text : {&letter->title, &letter->body, &letter->awardsTitle})
            if (Localisation::has(*text)) *text = Localisation::translate(*text);
    }
    return box;
}

void Deliver(Player& player, const InboxMessageStructure& letter) {
    // The result is thrown away. Drawing once makes faulty gifts raise their error here, before
    // the letter is in the box.
    Draw(letter.awardsString, *player.profile);
    const auto box = boxOf(player);
    number(*box, Quorvane::makeShared<InboxMessageStructure>(letter));
    Note(player, "inbox", *box);
}

void SendSeasonLetter(Player& player) {
    const Awards left = TakeLeftAwards(player);
    if (left.empty()) return;
    InboxMessageStructure letter;
    // Title and body are keys, which InboxOf translates if the language has them.
    letter.title = "BattlePassUnlockedRewards";
    letter.body = "SeasonLetterBody";
    letter.awardsString = GiftsOf(left);
    Deliver(player, letter);
}

void ChangeInbox(Player& player, const ModifyInboxRequest& request, ModifyInboxResponse& response) {
    const auto box = boxOf(player);
    response.awards = Quorvane::Empty{};
    response.errCode = static_cast<int32_t>(change(player, *box, request, response.awards));
    // Has to come before InboxOf, which reads the box anew from the notes and would otherwise
    // return the letters with their gifts still in them.
    Note(player, "inbox", *box);
    Grant(player, response.awards);
    response.inbox = InboxOf(player)->inbox;
}

}  // namespace GameServer
