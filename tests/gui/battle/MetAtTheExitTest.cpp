/*
 * Plays against a game server to check whom the hero meets after a won stage: the fortune wheel,
 * the merchant and the trainer. The fixture brings the account to a stage with gear and money,
 * opens the windows and counts how often they close. The server can be told to refuse, hold or
 * lose answers, and the tests then compare the screen, the profile and the server's own view.
 * Others leave the run at awkward moments, or let the hero walk into those who wait at the door.
 */
#include <cmath>

#include "../../common/ChapterPlayer.h"
#include "../../network/GameSession.h"
#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "data/Enums.h"
#include "data/SceneData.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/FortuneWheelRewardService.h"
#include "features/economy/ProductFamilies.h"
#include "features/run/MerchantController.h"
#include "game/run/GameContext.h"
#include "game/run/RunEvents.h"
#include "game/run/SceneObjects.h"
#include "gui/battle/EventsController.h"
#include "gui/battle/FortuneWheelEventPopup.h"
#include "gui/battle/MerchantEventPopup.h"
#include "gui/battle/SceneMenu.h"
#include "gui/battle/TrainerEventPopup.h"
#include "protocol/Awards.h"
#include "protocol/Profile.h"
#include "protocol/Shop.h"
#include "runtime/base/Time.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"
#include "windows/AppMenu.h"

namespace {

using Generated::Korvath::Messages::ErrorEnum;
using Korvath::Game::Config::Chapter::StageType;

constexpr const char* SECOND = "Screens/FortuneWheel/Panel/Second";
constexpr const char* BACK = "Screens/FortuneWheel/Panel/Back";
constexpr const char* VIDEOS_LEFT = "Screens/FortuneWheel/Panel/Left";
// Cells hang below it by number from 1, so the slot at index 0 is the good "/1".
constexpr const char* GOODS = "Screens/Merchant/Panel/Shelf/Goods";

// Whoever waits behind a won stage, with a game server.
class MetAtTheExit : public GameSession {
protected:
    // The order matters: the ring must have arrived and be synced before the merchants are
    // prepared, or the list would still be made for an account without gear. A failed ASSERT
    // leaves only this method, so the calling test goes on.
    void enterStage(const std::string& awards) {
        awaitCheckIn();
        ASSERT_TRUE(until([&] { return probe->visible("Screens/Fight/Hud/Pause"); }));
        receive("BULL_RING:1; " + awards);
        sync();
        // The run began before he had gear, for which the second merchant waits.
        Korvath::Network::Controllers::MerchantController().PrepareAvailableMerchants(*profile().GetSceneData());
    }
    static int32_t priceOfATurn() {
        using namespace Korvath::GUI::Bank;
        // Read from the shop's product, so that the expectations follow the configured price.
        return GetPriceByKind(FindProduct("wheel.advertising.1"), WithdrawKindEnum::CREDITS);
    }
    Runtime::Action<> onHide() {
        // Counts the closings in left, so a test can tell a window that closed once from one that
        // closed twice or not at all.
        return [this] { ++left; };
    }
    // Ends where the second wheel is at rest and the way back is open, with the game held at time
    // scale 0. Tests that buy another turn start from here.
    void turnTheFreeWheel() {
        turnUntilTheSecondComes();
        ASSERT_TRUE(until([&] { return probe->visible(BACK); }));
        probe->run(0.5f);
        EXPECT_EQ(Runtime::Time::scale(), 0);
    }
    // Returns as soon as the second wheel appears, while it still slides in. Whoever needs to
    // press its buttons must wait longer, as turnTheFreeWheel does.
    void turnUntilTheSecondComes() {
        screens().fortuneWheelPopup->Show(onHide());
        probe->run(0.5f);
        EXPECT_FALSE(probe->visible(BACK)) << "the free turn must be taken";
        ASSERT_TRUE(probe->tap("Screens/FortuneWheel/Panel/Free/Buttons/Start"));
        ASSERT_TRUE(until([&] { return shown(SECOND); }));
        EXPECT_EQ(text(SECOND + std::string("/Buttons/Buy/Label")), std::to_string(priceOfATurn()))
            << "while it slides in";
    }
    int purchases() {
        // Counts the name within all that the server reports as received, so the merchant's
        // requests are found as well as the wheel's. Tests call it once and drop the result, so
        // that earlier purchases don't count.
        const std::string sent = server.tell("received");
        int count = 0;
        for (size_t at = 0; (at = sent.find("PurchaseRequest", at)) != sent.npos; ++at) ++count;
        return count;
    }
    // What no cell would ask for.
    ErrorEnum buyUnseen(int32_t slotNum) {
        // Sends the request past the window, which would not offer such a slot, to see the
        // server's own answer. If none comes, OK is returned, which also fails a caller that
        // expects an error.
        const auto request = Quorvane::makeShared<Generated::Korvath::Messages::Client::MerchantPurchaseRequest>();
        request->slotNum = slotNum;
        std::optional<ErrorEnum> ended;
        Korvath::Network::Controllers::Ask<Generated::Korvath::Messages::Server::MerchantPurchaseResponse>(
            request, [&](const auto& response) { ended = response->ErrEnum(); }, {});
        EXPECT_TRUE(until([&] { return ended.has_value(); }));
        return ended.value_or(ErrorEnum::OK);
    }
    // The last enemy falls while he leans on the door. Tells whom he meets on his way to the next stage.
    std::string winLeaningOnTheDoor() {
        const auto& context = *GameRegister::Get<Korvath::Game::GameContext>();
        // Kept only for comparison: once the context holds another hero, the next stage has begun.
        const auto* hero = context.playerHero;
        context.playerObject->setPosition({0, 0, -1.5f});
        probe->run(0.5f);
        std::string met;
        // Notes the name once and then taps the given buttons in turn until the window is gone.
        // Taps on what can't be pressed yet have no effect, so the list may hold both the start
        // and the way out.
        const auto meet = [&](const std::string& whom, std::initializer_list<const char*> buttons) {
            const std::string window = "Screens/" + whom;
            if (!shown(window)) return;
            met += whom + " ";
            until([&] {
                for (const char* button : buttons) probe->tap(window + button);
                return !shown(window);
            });
        };
        EXPECT_TRUE(until([&] {
            if (context.playerHero != hero) return true;
            // Repeated in each round, so that enemies who appear later fall too.
            for (auto* creature : context.currentGame->GetCreatures()) creature->hp.ChangeTo(0, false);
            meet("FortuneWheel", {"/Panel/Free/Buttons/Start", "/Panel/Back"});
            meet("Merchant", {"/Panel/Close"});
            // The choice of an ability may also stand between him and the door.
            pickAbility();
            return false;
        }));
        return met;
    }
    static Korvath::GUI::Scene::SceneMenu& screens() {
        return *GameRegister::Get<Korvath::GUI::AppMenu>()->sceneMenu();
    }

    int left = 0;  // whoever was met
};

TEST_F(MetAtTheExit, TheWheelStopsAtWhatTheServerGave) {
    enterStage("CREDITS:100");
    turnTheFreeWheel();
    const auto before = belongings();
    const int32_t coins = profile().GetCoins(), credits = profile().GetCredits();
    // Drops what was sent up to here, so that the count below holds the second turn alone.
    purchases();
    EXPECT_TRUE(shown(VIDEOS_LEFT));
    EXPECT_TRUE(probe->tap(std::string(SECOND) + "/Buttons/Buy"));
    // Impatient taps on each button in the same moment. Only the first may count: one purchase,
    // one closing and no way out while the wheel turns.
    probe->tap(std::string(SECOND) + "/Buttons/Buy");
    probe->tap(std::string(SECOND) + "/Buttons/Start");
    probe->tap(BACK);
    ASSERT_TRUE(until([&] { return !shown(SECOND + std::string("/Buttons/Buy")); }));
    EXPECT_FALSE(shown(VIDEOS_LEFT)) << "without the buttons it hangs over the hero";
    const std::string bar = "Screens/FortuneWheel/Panel/Top/In/";
    // The price is shown as paid at once, but the prize must not be, or the bar would give it away
    // before the wheel stops.
    EXPECT_EQ(text(bar + "Credits/Text"), std::to_string(credits - priceOfATurn())) << "what the turn has cost";
    EXPECT_EQ(text(bar + "Coins/Text"), std::to_string(coins)) << "the wheel still turns";
    ASSERT_TRUE(until([&] { return left > 0; }));
    EXPECT_EQ(purchases(), 1);

    // The prize is either coins or credits, and the credits have also paid for the turn. With a
    // price of 20 and a prize of 50, credits go from 100 to 130, and 130 - 100 + 20 gives 50,
    // while the coins give 0.
    const int32_t won = std::max(profile().GetCoins() - coins, profile().GetCredits() - credits + priceOfATurn());
    for (char section = '1'; section <= '6'; ++section) {
        const std::string path = SECOND + std::string("/Round/Face/") + section;
        if (!probe->object(path + "/Won")->activeSelf()) continue;
        EXPECT_EQ(probe->object(path + "/Item/Count")->get<Runtime::Text>()->text(), std::to_string(won));
        // Brings the angle into -180 to 180, so 350 becomes -10. Six sections take 60 degrees
        // each, so the one at the pointer lies within 30 of the top; 29.5 keeps it off the very
        // border.
        const float fromTop = std::remainder(probe->object(path)->angles().z, 360.0f);
        EXPECT_LT(std::abs(fromTop), 29.5f) << "the pointer is at it";
    }
    EXPECT_EQ(Runtime::Time::scale(), 1);
    // The same bar hung in the wheel's panel before and must have returned to the menu, where the
    // next lines read it.
    ASSERT_NE(probe->object("Menu/Top"), nullptr) << "the bar is back";
    probe->run(0.5f);
    EXPECT_EQ(text("Menu/Top/In/Credits/Text"), std::to_string(profile().GetCredits()));
    EXPECT_EQ(text("Menu/Top/In/Coins/Text"), std::to_string(profile().GetCoins()));
    expectSameAsServer("a turn of the wheel");
    EXPECT_EQ(left, 1);
}

TEST_F(MetAtTheExit, WhoeverCannotPayTheWheelMayGo) {
    enterStage("CREDITS:100");
    turnTheFreeWheel();
    server.tell("refuse 16");
    EXPECT_TRUE(probe->tap(std::string(SECOND) + "/Buttons/Buy"));
    constexpr const char* REFUSED = "Dialogs/MessageBox/Panel/Buttons/Ok";
    ASSERT_TRUE(until([&] { return probe->visible(REFUSED); }));
    EXPECT_TRUE(probe->tap(REFUSED));
    probe->run(1);
    // A refused purchase must leave the window open without calling back. Only his own tap on the
    // way out ends the visit.
    EXPECT_EQ(left, 0);
    EXPECT_TRUE(probe->tap(BACK));
    probe->run(1);
    EXPECT_EQ(left, 1);
    EXPECT_FALSE(probe->visible("Screens/FortuneWheel"));
}

// He sees what he has paid for nothing, before he decides anew.
TEST_F(MetAtTheExit, ATurnWhoseAnswerGotLostIsSeenInTheBar) {
    enterStage("CREDITS:100");
    turnTheFreeWheel();
    const int32_t credits = profile().GetCredits();
    // The first word lets the server carry out the purchase but lose its answer, the second keeps
    // back what follows until it is released. Until then the button must stay locked, or he could
    // pay again without knowing.
    for (const char* answer : {"half", "hold"}) server.tell(answer);
    ASSERT_TRUE(probe->tap(std::string(SECOND) + "/Buttons/Buy"));
    probe->run(2);
    EXPECT_FALSE(probe->object(std::string(SECOND) + "/Buttons/Buy")->get<Runtime::Button>()->interactable());
    server.tell("release");
    settle();
    EXPECT_NE(profile().GetCredits(), credits);
    // Hides the fixture's method of the same name within this test and reads the credits in the
    // wheel's bar as a number.
    const auto shown = [&] { return std::stoi(text("Screens/FortuneWheel/Panel/Top/In/Credits/Text")); };
    EXPECT_EQ(shown(), profile().GetCredits());

    const int32_t before = profile().GetCredits();
    // Here the profile that is fetched after the lost answer gets lost as well, so the bar can
    // only catch up with a later attempt.
    for (const char* answer : {"half", "drop"}) server.tell(answer);  // the profile behind it, too
    ASSERT_TRUE(probe->tap(std::string(SECOND) + "/Buttons/Buy"));
    EXPECT_TRUE(until([&] { return shown() != before; })) << "as soon as the server is back";
    EXPECT_EQ(shown(), profile().GetCredits());
    ASSERT_TRUE(probe->tap(std::string(SECOND) + "/Buttons/Buy"));
    EXPECT_TRUE(until([&] { return left > 0; }));
}

// Also for crystals. Where only the answer got lost, the day has one video less.
TEST_F(MetAtTheExit, ATurnThatWasRefusedAfterItsVideoStaysForSale) {
    const std::string video = SECOND + std::string("/Buttons/Start"), crystals = SECOND + std::string("/Buttons/Buy");
    const auto isForSale = [&](const std::string& button) {
        return probe->visible(button) && probe->object(button)->get<Runtime::Button>()->interactable();
    };
    enterStage("CREDITS:100");
    turnTheFreeWheel();
    // A refused or dropped request never took effect, so three videos remain. Each "half" was
    // carried out and uses one up: 2, 1, 0.
    for (const auto& [answer, videosLeft] : std::vector<std::pair<const char*, int>>{
             {"refuse 16", 3}, {"drop", 3}, {"half", 2}, {"half", 1}, {"half", 0}}) {
        SCOPED_TRACE(answer);
        server.tell(answer);
        tap(video);
        ASSERT_TRUE(until([&] {
            // Closes whatever message the failure brings, since the buttons can't be used beneath
            // it.
            probe->tap("Dialogs/MessageBox/Panel/Buttons/Ok");
            return isForSale(crystals);
        }));
        EXPECT_EQ(isForSale(video), videosLeft > 0);
        EXPECT_EQ(shown(VIDEOS_LEFT), videosLeft > 0);
        EXPECT_EQ(text(VIDEOS_LEFT), say("{BuyEnergyAttempts|" + std::to_string(videosLeft) + "}"));
        EXPECT_TRUE(probe->visible(BACK));
    }
    // With no video left, crystals must still buy a turn that ends the visit.
    tap(crystals);
    EXPECT_TRUE(until([&] { return left > 0; }));
    expectSameAsServer("all turns");
}

TEST_F(MetAtTheExit, WithoutVideosCrystalsTurnTheWheelAgain) {
    // Held from before the stage is entered until the test ends, so the wheel is never built with
    // videos on offer.
    const NoVideos none;
    enterStage("CREDITS:100");
    turnTheFreeWheel();
    picture("wheel-without-videos");
    EXPECT_FALSE(shown(SECOND + std::string("/Buttons/Start")));
    EXPECT_FALSE(shown(VIDEOS_LEFT)) << "so many videos are left";
    EXPECT_TRUE(probe->tap(std::string(SECOND) + "/Buttons/Buy"));
    EXPECT_TRUE(until([&] { return left > 0; }));
}

// They can't be pressed before all has come to rest.
TEST_F(MetAtTheExit, ButtonsComeInTheColoursThatTheyKeep) {
    // Looks at the middle of a button that still slides in: it must be locked already, and its
    // colour must be the one it will have at rest.
    const auto expectComing = [&](const std::string& path, bool inColour) {
        Runtime::SceneObject& button = *probe->object(path);
        const Runtime::Box2 box = Runtime::rectangle(button).pixels();
        EXPECT_FALSE(button.get<Runtime::Button>()->interactable()) << path;
        EXPECT_EQ(seen(button, {box.x + box.width / 2, box.y + box.height / 2}), inColour) << path;
    };
    enterStage("CREDITS:100");
    screens().trainerEventPopup->Show(Korvath::Model::Abilities::AbilityType::Heal, {});
    probe->run(0.1f);
    expectComing("Screens/Trainer/Panel/Buttons/Buy", true);
    expectComing("Screens/Trainer/Panel/Buttons/Watch", true);
    tap("Screens/Trainer/Panel/Close");

    // No video can be had now, so its button comes in grey while the one for crystals keeps its
    // colour.
    probe->setSdkAnswer("ads.rewarded", "none");
    turnUntilTheSecondComes();
    probe->run(0.1f);
    expectComing(SECOND + std::string("/Buttons/Buy"), true);
    expectComing(SECOND + std::string("/Buttons/Start"), false);
}

TEST_F(MetAtTheExit, WhoHasWatchedAllVideosOfTheDayIsOfferedNone) {
    namespace Bank = Korvath::GUI::Bank;
    enterStage("CREDITS:100");
    // Uses up the day's attempts in the profile before the wheel opens, because the window decides
    // by this count whether to offer a video.
    Bank::SetBuyByAdRemainingAttempts(0, Bank::FindProduct("wheel.advertising.1"),
                                      profile().GetAdvertisingCountPurchases());
    turnTheFreeWheel();
    EXPECT_FALSE(shown(SECOND + std::string("/Buttons/Start")));
    EXPECT_TRUE(probe->visible(SECOND + std::string("/Buttons/Buy")));
}

TEST_F(MetAtTheExit, AMerchantSellsEachGoodOnce) {
    enterStage("CREDITS:3000; COINS:30000");
    screens().merchantEventPopup->Show(0, onHide());
    probe->run(1);
    purchases();
    // Two goods, then the first again. Each round also taps the good right after paying, while the
    // answer may still be under way. None of this may lead to a third request.
    for (const char* good : {"/1", "/2", "/1"}) {
        probe->tap(GOODS + std::string(good));
        probe->run(1);
        probe->tap("Dialogs/BuyItem/Panel/Buttons/Buy");
        probe->tap(GOODS + std::string(good));
        probe->run(1);
        settle();
    }
    // Must be read before buyUnseen, which sends purchase requests of its own.
    EXPECT_EQ(purchases(), 2);
    EXPECT_TRUE(probe->object(GOODS + std::string("/1/Sold"))->active());
    EXPECT_EQ(buyUnseen(1), ErrorEnum::MERCHANTS_SLOT_ALREADY_CONSUMED);
    EXPECT_EQ(buyUnseen(9), ErrorEnum::MERCHANTS_SLOT_NOT_FOUND);
    expectSameAsServer("a visit to the merchant");
    EXPECT_TRUE(probe->tap("Screens/Merchant/Panel/Close"));
    probe->run(1);
    EXPECT_EQ(left, 1);
    // Two merchants were waiting; the one whose window was closed is taken off the list.
    EXPECT_EQ(profile().GetSceneData()->availableMerchants.size(), 1u) << "nobody is met twice";
}

// He has paid for both, and sees it as soon as the server can tell him.
TEST_F(MetAtTheExit, AGoodThatWasSoldUnseenIsNotForSaleAnyMore) {
    enterStage("CREDITS:3000; COINS:30000");
    screens().merchantEventPopup->Show(0, onHide());
    probe->run(1);
    const auto buy = [&](const std::string& good) {
        tap(GOODS + good, 1);
        tap("Dialogs/BuyItem/Panel/Buttons/Buy", 1);
        settle();
    };
    // The purchase was carried out and only its answer got lost. The profile fetched afterwards
    // tells of it, so the good turns to sold without a second try.
    server.tell("half");
    buy("/1");
    EXPECT_TRUE(shown(GOODS + std::string("/1/Sold")));

    // Now the profile is lost too, and the good still looks for sale. The second try is answered
    // with the error for what is already bought, which must mark the good as sold and not charge
    // him again.
    for (const char* lost : {"half", "drop"}) server.tell(lost);  // the profile, too
    buy("/2");
    EXPECT_FALSE(shown(GOODS + std::string("/2/Sold")));
    buy("/2");
    EXPECT_TRUE(shown(GOODS + std::string("/2/Sold")));
    EXPECT_EQ(text("Dialogs/MessageBox/Panel/Message/Text"), say("{AlredyPurchasedError}"));
    settle();
    expectSameAsServer("two lost answers");
}

TEST_F(MetAtTheExit, AGoodThatCannotBeReadIsMissing) {
    enterStage("");
    auto& slots = profile().GetSceneData()->availableMerchants.at(0)->slotsByChapter[0]->slots;
    // Places that are added share the pointer of the first slot. Clearing slots[0] afterwards
    // empties only that place, not the slot the others point to.
    slots.resize(5, slots[0]);
    slots[0] = nullptr;
    // Copied before its awards are taken away, so that no other holder of the same slot loses
    // them.
    slots[1] = Quorvane::makeShared<Generated::Korvath::Messages::Structures::MerchantSlotStructure>(*slots[1]);
    slots[1]->awards = Quorvane::Empty{};
    screens().merchantEventPopup->Show(0, onHide());
    probe->run(1);
    // One character for each cell, its number if shown and a dash if not, so a failure tells at
    // once which goods are missing.
    std::string shown;
    for (char good = '1'; good <= '4'; ++good)
        shown += probe->object(GOODS + std::string("/") + good)->active() ? good : '-';
    EXPECT_EQ(shown, "--34");
    EXPECT_EQ(lines(" of the merchant can't be shown: "), 2);
}

TEST_F(MetAtTheExit, TheMerchantsShelfHoldsTheLongestNames) {
    enterStage("");
    auto& slots = profile().GetSceneData()->availableMerchants.at(0)->slotsByChapter[0]->slots;
    // Fills up to four goods, so that the last cell that is measured holds one.
    slots.resize(4, slots[0]);
    screens().merchantEventPopup->Show(0, onHide());
    probe->run(1);
    for (const char* good : {"/1", "/4"})
        expectRoomForAllItemNames("Screens/Merchant/Panel/Shelf", GOODS + std::string(good) + "/In/Name");
}

// Not what the run has earned so far, with which nobody can pay.
TEST_F(MetAtTheExit, AMerchantShowsWhatTheAccountHolds) {
    const std::string balance = "Screens/Merchant/Panel/Balance/", runCounter = "Screens/Fight/Hud/Coins";
    // Compares with the profile, not with the coins gathered in the run, and expects the run's
    // counter hidden so that the two amounts can't be confused.
    const auto expectBalance = [&] {
        EXPECT_EQ(text(balance + "Coins/Text"), std::to_string(profile().GetCoins()));
        EXPECT_EQ(text(balance + "Credits/Text"), std::to_string(profile().GetCredits()));
        EXPECT_FALSE(shown(runCounter));
    };
    enterStage("CREDITS:3000; COINS:30000");
    screens().merchantEventPopup->Show(0, onHide());
    probe->run(1);
    expectBalance();
    const int32_t coins = profile().GetCoins(), credits = profile().GetCredits();
    for (const char* good : {"/1", "/2"}) {
        tap(GOODS + std::string(good), 1);
        tap("Dialogs/BuyItem/Panel/Buttons/Buy", 1);
        settle();
        // The labels need a frame to take over the new balance.
        probe->step();
        expectBalance();
    }
    EXPECT_LT(profile().GetCoins(), coins);
    EXPECT_NE(profile().GetCredits(), credits);
    tap("Screens/Merchant/Panel/Close", 1);
    EXPECT_TRUE(shown(runCounter));

    screens().merchantEventPopup->Show(0, onHide());
    EXPECT_FALSE(shown(runCounter));
    // Leaves the run with the window still open, so the counter must come back without the usual
    // way through the close button.
    screens().QuitToMainMenu();
    EXPECT_TRUE(shown(runCounter)) << "for the next run";
}

// They would sell what was for sale in a run that is over.
TEST_F(MetAtTheExit, TheQuestionsOfAPurchaseGoWithTheRun) {
    const std::string good = GOODS + std::string("/1"), item = "Dialogs/BuyItem", coins = "Dialogs/CoinsBox";
    const std::string buyItem = item + "/Panel/Buttons/Buy", buyCoins = coins + "/Panel/Buttons/Buy";
    // Each question is reached through the one before it: without coins, buying the good asks for
    // coins, and without credits, buying those leads to the bank.
    const std::pair<std::string, std::vector<std::string>> questions[] = {
        {item, {good}}, {coins, {good, buyItem}}, {"Dialogs/ReducedBank", {good, buyItem, buyCoins}}};
    for (const auto& [question, taps] : questions) {
        enterStage("");
        profile().SetCoins(0);
        profile().SetCredits(0);
        screens().merchantEventPopup->Show(0, onHide());
        for (const auto& path : taps) tap(path, 1);
        ASSERT_TRUE(until([&] { return shown(question); }));
        screens().QuitToMainMenu();  // somebody else signs in
        EXPECT_FALSE(shown(question)) << question;
        // The run is over after each row, so the next one needs a fresh start.
        start();
    }
}

// Its reward would find no hero any more.
TEST_F(MetAtTheExit, TheWheelStopsWithTheRun) {
    enterStage("");
    // One moment early in the turn and three close to the five-second mark, where the end of the
    // turn and its reward are most likely to cross with leaving.
    for (const float turned : {0.5f, 4.5f, 4.9f, 5.1f}) {
        screens().fortuneWheelPopup->Show(onHide());
        tap("Screens/FortuneWheel/Panel/Free/Buttons/Start");
        probe->run(turned);
        screens().QuitToMainMenu();  // somebody else signs in
        EXPECT_FALSE(shown("Screens/FortuneWheel"));
        ASSERT_TRUE(until([&] { return probe->visible("Menu/Tabs/Map/Content/Play"); }));
        // Longer than any of the turns, so whatever was left running would fire here, with no run
        // behind it, and show up among the errors.
        probe->run(6);
        tap("Menu/Tabs/Map/Content/Play");
        ASSERT_TRUE(until([&] { return probe->visible("Screens/Fight/Hud/Pause"); }));
    }
    EXPECT_EQ(errors(), std::vector<std::string>());
}

// Who holds his key is through the door in the moment in which it opens.
TEST_F(MetAtTheExit, NobodyIsMissedByWhoLeansOnTheDoor) {
    enterStage("");
    auto& run = *profile().GetSceneData();
    bool wheel = false;
    // Lets the wheel appear at the very moment of the win, if the current case asks for it. The
    // handler refers to locals of this test, which stay alive through all four cases.
    GameRegister::Get<Korvath::Game::RunEvents>()->OnStageWon.add([&] {
        if (wheel) GameRegister::Get<Korvath::Game::Player::EventsController>()->SpawnFortuneWheel(run.stageProgress);
    });
    const auto meets = [&](bool withWheel, StageType next) {
        wheel = withWheel;
        // Filled far ahead, so that each stage he may reach in this test has the wanted type.
        run.stageTypes.assign(100, next);
        return winLeaningOnTheDoor();
    };
    // Held through all four cases, so he pushes against the door before, during and after each
    // win.
    probe->holdKey("W");
    EXPECT_EQ(meets(false, StageType::Default), "");
    EXPECT_EQ(meets(true, StageType::Default), "FortuneWheel ");
    EXPECT_EQ(meets(false, StageType::Merchant), "Merchant ");
    // When both wait, the merchant comes first and the wheel must not be skipped after him.
    EXPECT_EQ(meets(true, StageType::Merchant), "Merchant FortuneWheel ");
}

// Or he would answer before he knows who it is.
TEST_F(MetAtTheExit, WhoWaitsIsSeenForASecondFirst) {
    enterStage("");
    auto& hero = *GameRegister::Get<Korvath::Game::GameContext>()->playerObject;
    const Runtime::Vector3 entrance = hero.position(), door{0, 0, -0.2f}, wheel{0, 0, -1.5f};
    int32_t stage = 0;
    // Tells whether the wheel opens for a hero who stands at one place when it appears and at
    // another after the pause. It closes the window again, so the next case starts clean.
    const auto isMet = [&](Runtime::Vector3 from, Runtime::Vector3 to) {
        hero.setPosition(from);
        GameRegister::Get<Korvath::Game::Player::EventsController>()->SpawnFortuneWheel(++stage);
        // Half a second in view, then two seconds of pause that must not count. The full second
        // after resuming makes up the rest: 0.5 + 1 passes the one second needed, while 0.5 alone
        // does not.
        probe->run(0.5f);
        probe->back();
        probe->run(2);
        tap("Screens/Pause/Panel/Buttons/Resume");
        EXPECT_FALSE(shown("Screens/FortuneWheel")) << "nobody saw him while the game was paused";
        hero.setPosition(to);
        probe->run(1);
        const bool met = shown("Screens/FortuneWheel");
        if (met) screens().fortuneWheelPopup->Hide();
        probe->run(1);
        return met;
    };
    EXPECT_TRUE(isMet(wheel, wheel));
    EXPECT_TRUE(isMet(door, door));
    // The time in view has passed here as well, but he must also still be near when it ends.
    EXPECT_FALSE(isMet(wheel, entrance)) << "he has walked on";
}

// They wait within the rows that all levels keep free, and both may come at once.
TEST_F(MetAtTheExit, NobodyStandsInTheOther) {
    enterStage("");
    auto& run = *profile().GetSceneData();
    // Any stage now brings the merchant, so both can be placed at the same time without winning.
    run.stageTypes.assign(100, StageType::Merchant);
    auto& events = *GameRegister::Get<Korvath::Game::Player::EventsController>();
    events.SpawnNpcOnWin();
    events.SpawnFortuneWheel(run.stageProgress);
    const auto& level = *GameRegister::Get<Korvath::Scene::SceneObjects>()->levelRoot;
    const float merchant = level.child("Merchant")->position().z, wheel = level.child("FortuneWheel")->position().z;
    // The wheel stands nearer to the door, which lies at the larger z, with enough distance
    // between the two to be told apart.
    EXPECT_GT(wheel - merchant, 1.5f);
    EXPECT_GT(merchant, -3);
}

// The second wheel covers what the fight tells of it.
TEST_F(MetAtTheExit, AnAbilityOfTheWheelIsToldOverTheNext) {
    using Korvath::Model::Abilities::AbilityType;
    enterStage("");
    turnTheFreeWheel();
    // Raised by hand, because what the wheel gives is up to chance and need not be an ability.
    GameRegister::Get<Korvath::Services::FortuneWheelRewardService>()->OnAbility.raise(AbilityType::Pierce);
    const auto isTold = [&] {
        return std::ranges::any_of(probe->object("Dialogs/Toasts")->allBelow<Runtime::CanvasGroup>(),
                                   [](const auto* toast) { return toast->alpha() > 0.5f; });
    };
    probe->run(1);
    EXPECT_TRUE(isTold());
    // The notice must go together with the window and not linger over the fight.
    tap(BACK);
    EXPECT_FALSE(isTold());
}

TEST_F(MetAtTheExit, ScrollsAreSoldFromTheFirstGearOn) {
    const auto areSold = [] {
        return std::ranges::any_of(profile().GetMerchants(), [](const auto& merchant) {
            return merchant->type == Generated::Korvath::Common::MerchantType::SCROLL;
        });
    };
    // Doesn't use enterStage, which would already give the ring whose effect is checked here.
    awaitCheckIn();
    EXPECT_FALSE(areSold());
    give("BULL_RING:1");
    sync();
    EXPECT_TRUE(areSold());
}

// From the map, by stick and taps.
TEST_F(MetAtTheExit, ARunLeadsToBoth) {
    enterStage("");
    screens().merchantEventPopup->Show(0, onHide());
    // Leaves the run that the fixture began, since this one is to start from the map.
    screens().QuitToMainMenu();  // somebody else signs in
    ASSERT_TRUE(until([&] { return probe->visible("Menu/Tabs/Map/Content/Play"); }));
    probe->perform("seed 7");
    bool wheel = false, merchant = false;
    ChapterPlayer player(*probe);
    // Remembers each window once seen, as the two need not be open at the same moment or even in
    // the same run. Closing the results here keeps the player going after a defeat.
    const auto met = [&] {
        wheel |= probe->visible("Screens/FortuneWheel/Panel");
        merchant |= probe->visible("Screens/Merchant/Panel");
        probe->tap("Screens/Results/Popup/Panel/Foot/TapToClose");  // whoever has lost tries again
        return wheel && merchant;
    };
    EXPECT_TRUE(player.play(met, 3600));
    EXPECT_EQ(errors(), std::vector<std::string>());
}

}  // namespace
