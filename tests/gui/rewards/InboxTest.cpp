/*
 * Checks the list of letters, the single letter that opens from it, and the button with its badge
 * on the map. Letters come either from the server, where reading and taking must agree with it, or
 * straight into the controller through SetInbox(), after which UpdateMenu() has to be called. The
 * controller's letters run the other way round than the cells: the last one in the container is
 * the topmost in the list. Expected values are written in the order of the cells.
 */
#include "../HomeSession.h"
#include "data/ServerTimeSynchronization.h"
#include "protocol/Rewards.h"
#include "runtime/widgets/Dropdown.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"

using Korvath::makeShared;
using Korvath::Network::Controllers::InboxController;

namespace {

constexpr const char *BUTTON = "Menu/Tabs/Map/Content/Sides/Right/Letters", *LIST = "Menu/Letters",
                     *CONTENT = "Menu/Letters/Panel/List/View/Content";
const std::string LETTER = "Menu/Letter/Panel";

struct Inbox : HomeSession {
    static InboxController& controller() { return *GameRegister::Get<InboxController>(); }
    void show() {
        tap(BUTTON);
        probe->run(0.4f);
    }
    // A hidden text gives "-", so that it can be told from one that is shown but empty.
    static std::string textIn(const Runtime::SceneObject& cell, const char* name) {
        const auto* shown = cell.child(name);
        return shown->active() ? shown->get<Runtime::Text>()->text() : "-";
    }
    // Counts active children only, since a cell may keep hidden ones from a letter that had more
    // gifts.
    static int64_t giftsIn(const Runtime::SceneObject& cell) {
        return std::ranges::count_if(cell.child("Gifts")->children(), [](auto* gift) { return gift->active(); });
    }
    std::string titles() const {
        std::string all;
        for (const auto* cell : probe->object(CONTENT)->children()) all += textIn(*cell, "Title") + "|";
        return all;
    }
};

TEST_F(Inbox, IsReadAndEmptiedByTaps) {
    server.tell(R"(letter {"title":"Old","awardsString":"COINS:70"})");
    server.tell(
        R"(letter {"title":"New","body":"All of it","awardsString":"COINS:5;CREDITS:2","awardsTitle":"For you"})");
    settle();
    // The two letters and the welcome letter, all of them unread.
    EXPECT_EQ(text(BUTTON + std::string("/Badge/Text")), "3");
    show();
    EXPECT_EQ(titles(), say("New|Old|{WelcomeLetter}|"));

    // The path finds the topmost cell, which is the newest letter. The titles checked above and
    // below depend on that.
    ASSERT_TRUE(probe->tap(CONTENT + std::string("/Letter")));
    probe->run(0.4f);
    EXPECT_EQ(text(LETTER + "/Title"), "New");
    EXPECT_EQ(text(LETTER + "/Message/Text"), "All of it");
    settle();
    // Opening the letter is enough to mark it as read; its gifts are not taken yet.
    EXPECT_EQ(text(BUTTON + std::string("/Badge/Text")), "2");
    const int32_t coins = profile().GetCoins();
    ASSERT_TRUE(probe->tap(LETTER + "/Take"));
    closeRewards();
    EXPECT_EQ(profile().GetCoins(), coins + 5);
    EXPECT_FALSE(shown("Menu/Letter"));

    tap("Menu/Letters/Panel/Buttons/ReadAll");
    settle();
    EXPECT_FALSE(shown("Menu/Letters/Panel/Buttons/ReadAll"));
    // The badge counts unread letters, not gifts: it goes although the coins of the old letter
    // still wait for TakeAll.
    EXPECT_FALSE(shown(BUTTON + std::string("/Badge")));
    tap("Menu/Letters/Panel/Buttons/TakeAll");
    closeRewards();
    EXPECT_FALSE(shown("Menu/Letters/Panel/Buttons/TakeAll"));
    tap(CONTENT + std::string("/Letter"), 1);
    EXPECT_FALSE(shown(LETTER + "/GiftsTitle")) << "a heading over nothing";
    tap(LETTER + "/Close", 1);
    expectSameAsServer("the letters' gifts");

    // Only the controller is emptied here, so this comes after the comparison with the server. The
    // open list has to close by itself and the button has to go with it.
    controller().SetInbox({});
    controller().UpdateMenu();
    EXPECT_TRUE(until([&] { return !shown(LIST); }));
    EXPECT_FALSE(shown(BUTTON));
}

TEST_F(Inbox, ALetterShowsAllThatItHolds) {
    const std::string gifts =
        "COINS:5;CREDITS:2;ENERGY:1;LIFE:1;ABILITY_TOKEN:1;EQUIP_REROLL_RUNE:1;AXE:1;RING_SCROLL:1";
    // Eight gifts first and then one, so that the second letter must hide the seven that the first
    // has left behind.
    for (const auto& [awards, count] : {std::pair(gifts, 8), {std::string("COINS:5"), 1}}) {
        server.tell("letter {\"title\":\"Season\",\"awardsString\":\"" + awards + "\"}");
        settle();
        show();
        // The letter just sent is the topmost, so the same path opens another one in each round.
        tap(CONTENT + std::string("/Letter"), 1);
        EXPECT_EQ(giftsIn(*probe->object(LETTER)), count);
        tap(LETTER + "/Close", 1);
        tap(LIST + std::string("/Panel/Close"), 1);
    }
}

// What they bring flies there.
TEST_F(Inbox, LettersLeaveTheTopBarInFront) {
    for (const bool reads : {false, true}) {
        show();
        if (reads) tap(CONTENT + std::string("/Letter"), 1);
        EXPECT_EQ(shown("Menu/Letter"), reads);
        // The tap must reach the top bar while the list, or a letter before it, is open. It leads
        // to the shop, so both have to close.
        tap(reads ? "Menu/Top/In/Coins" : "Menu/Top/In/Credits", 1);
        EXPECT_FALSE(shown(LIST) || shown("Menu/Letter")) << "they would hide the shop";
        // Back to the map, where the next round finds the button for the letters.
        menu().GoToScreen(Korvath::GUI::MainMenu::MainMenuScreenIndex::MAP, true);
        probe->step();
    }
}

TEST_F(Inbox, IsInTheLanguageThatThePlayerChooses) {
    auto& language = *probe->object("Menu/Tabs/Settings/Content/Panel/Language/Choice")->get<Runtime::Dropdown>();
    const auto choose = [&](int choice) {
        language.setValue(choice);
        settle();
    };
    server.tell(R"(letter {"title":"Rewards","awardsString":"COINS:5"})");
    settle();
    // Gives the letters a state of their own that a change of language could wipe out if it
    // fetched them anew.
    controller().MarkAsRead(1);
    settle();
    // All that must stay as it was in another language; title and text are left out because they
    // are to change.
    const auto rest = [] {
        std::string all;
        for (const auto& letter : controller().Inbox())
            all += Runtime::format("{0} {1} {2} {3}|", letter->id, letter->read, letter->creationDate,
                                   letter->awardsString);
        return all;
    };
    const std::string before = rest();
    show();
    const std::string english = titles();
    choose(1);
    // say() is called after the choice, so it gives the words of the new language.
    EXPECT_EQ(titles(), say("{Rewards}|{WelcomeLetter}|"));
    EXPECT_NE(titles(), english);
    EXPECT_EQ(rest(), before);

    server.tell("drop");  // the server hears of it with the next check-in
    choose(0);
    sync();
    EXPECT_EQ(titles(), english);
}

TEST_F(Inbox, ShowsOfEachLetterWhatThereIsRoomFor) {
    // In seconds, while the dates of a letter are in milliseconds; hence the factor of 1000 below.
    const int64_t now = GameRegister::Get<Korvath::Model::ServerTimeSynchronization>()->GetCurrentServerTime();
    const std::string fifty(50, 'x');
    const struct {
        // Fifty characters are shown whole, and the 51st turns the end into dots. The emoji takes
        // two UTF-16 units, so a cut after 50 units would split it; it is dropped and 49 letters
        // stay. A letter with gifts shows them in place of its text.
        std::string body, awards;
        // Only the largest unit is named: 277200 s are 3 days and 5 hours and read as 3 days, 7260
        // s are 2 hours and 1 minute and read as 2 hours. What ran out 500 s ago reads like the
        // last minute.
        int64_t sent, expires;  // seconds from now; 0 = never
        std::string text, received, left;
        // A cell stops at five: "many" lists seven. "COINS" without a number is no gift, so that
        // letter shows its text.
        int gifts;
    } CASES[] = {
        {fifty, "", -90, 0, fifty, " 01 {MinutesShort}", "-", 0},
        {fifty + "y", "", -277'200, 30, fifty + "...", "3 {DaysShort}", "{LessThanMinute}", 0},
        {std::string(49, 'x') + "\U0001F600", "", 0, -500, std::string(49, 'x') + "...", "-", "{LessThanMinute}", 0},
        {"short", "COINS:5;AXE:1", -20, 7260, "-", "{LessThanMinute}", " 02 {HoursShort}", 2},
        {"broken", "COINS", -20, 0, "broken", "{LessThanMinute}", "-", 0},
        {"many", "COINS:5;CREDITS:9;AXE:1;CREDITS:1;ENERGY:1;LIFE:1;COINS:1", -20, 0, "-", "{LessThanMinute}", "-", 5},
    };
    Korvath::Network::Controllers::InboxController::Letters letters = Quorvane::Empty{};
    for (const auto& wanted : CASES) {
        const auto letter = makeShared<InboxController::InboxMessageStructure>();
        letter->title = wanted.body;
        letter->body = wanted.body;
        letter->awardsString = wanted.awards;
        // A 0 has to stay 0, as it means that there is no date; adding the current time would turn
        // it into one.
        letter->creationDate = wanted.sent == 0 ? 0 : (now + wanted.sent) * 1000;
        letter->expireDate = wanted.expires == 0 ? 0 : (now + wanted.expires) * 1000 + 999;
        // Put in front, because the list starts with the last letter; so the cells come in the
        // order of CASES.
        letters.insert(letters.begin(), letter);
    }
    controller().SetInbox(letters);
    controller().UpdateMenu();
    show();
    size_t i = 0;
    for (const auto* cell : probe->object(CONTENT)->children()) {
        const auto& wanted = CASES[i++];
        SCOPED_TRACE(wanted.body);
        EXPECT_EQ(textIn(*cell, "Text"), wanted.text);
        EXPECT_EQ(textIn(*cell, "Received"), say(wanted.received));
        EXPECT_EQ(textIn(*cell, "Left"), say(wanted.left));
        EXPECT_EQ(giftsIn(*cell), wanted.gifts);
        const auto& received = *cell->child("Received")->get<Runtime::Text>();
        const Runtime::Box2 room = received.rectangle().pixels();
        const Runtime::Box2 clock = Runtime::rectangle(*cell->child("Left")->child("Clock")).pixels();
        // The text stands in the middle of its rectangle: with a height of 40 and a text of 20 it
        // begins 10 after the edge. The clock has to end before that.
        EXPECT_LE(clock.y + clock.height, room.y + (room.height - received.textSize().y) / 2) << "it covers the text";
    }
    // Without this an empty list would pass, as the loop would check nothing.
    EXPECT_EQ(i, std::size(CASES));
}

// Only the first letters have them at once.
TEST_F(Inbox, ShowsTheGiftsOfEachLetterOfALongList) {
    std::vector<int64_t> wanted;
    Korvath::Network::Controllers::InboxController::Letters letters = Quorvane::Empty{};
    for (int i = 0; i < 40; ++i) {
        const auto letter = makeShared<InboxController::InboxMessageStructure>();
        // Put in front, as the last letter is shown first: letter 39 has 39 % 4 = 3 gifts and
        // stands on top, so the cells read 3, 2, 1, 0, 3 and so on.
        wanted.insert(wanted.begin(), i % 4);
        for (int gift = 0; gift < i % 4; ++gift) letter->awardsString += "COINS:5;";
        letters.push_back(letter);
    }
    const auto expectGifts = [&] {
        std::vector<int64_t> shown;
        for (const auto* cell : probe->object(CONTENT)->children()) shown.push_back(giftsIn(*cell));
        EXPECT_EQ(shown, wanted);
    };
    controller().SetInbox(letters);
    controller().UpdateMenu();
    show();
    expectGifts();

    letters.pop_back();  // each letter moves up to a cell that had another number of gifts
    wanted.erase(wanted.begin());
    controller().SetInbox(letters);
    controller().UpdateMenu();
    probe->run(0.2f);
    expectGifts();
}

}  // namespace
