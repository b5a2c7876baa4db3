/*
 * Plays the client against a local server to see that rewards are given once and in the right
 * amount, for milestones, idle time, letters and the battle pass. A test first waits for the
 * check-in, then lets something be earned, claims it through a controller and compares the gains
 * with what was promised. Commands to the server move its clock, send letters or make it refuse.
 * After a new start the controllers are looked up again in GameRegister. Where a test brings its
 * own server, its address has to be in KORVATH_SERVER before start().
 */
#include <limits>

#include "../network/GameSession.h"
#include "data/Items.h"
#include "data/Price.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/dao/ChapterRunDao.h"
#include "features/economy/ProductReceivingService.h"
#include "features/rewards/BattlePassController.h"
#include "features/rewards/IdleBonus.h"
#include "features/rewards/ReceiveAwards.h"
#include "features/rewards/StageRewardController.h"
#include "features/rewards/TimeRewardController.h"
#include "features/run/UserProgressController.h"
#include "network/MainConnection.h"
#include "protocol/BattlePass.h"
#include "protocol/ChapterRuns.h"
#include "protocol/Handshake.h"
#include "protocol/Rewards.h"
#include "runtime/base/Files.h"
#include "services/GameSettings.h"

using namespace Korvath::Network::Controllers;
using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Messages::Structures::ChapterRun;
using Korvath::makeShared;
using Korvath::Shared;
using Korvath::Rewards::BattlePassGrade;

namespace {

using RewardsSession = GameSession;

TEST_F(RewardsSession, MilestonesAreTakenOnce) {
    awaitCheckIn();
    auto& controller = *GameRegister::Get<StageRewardController>();
    EXPECT_EQ(controller.GetAvailableRewardsCount(), 0);
    const auto* first = controller.GetNextReward();
    // Waits for the answer and returns it. The optional tells a refusal, which is false, from no
    // answer yet.
    const auto take = [&](const auto& milestone, bool video) {
        std::optional<bool> taken;
        controller.TakeReward(
            milestone, [&](bool ok) { taken = ok; }, video);
        EXPECT_TRUE(until([&] { return taken.has_value(); }));
        return *taken;
    };
    EXPECT_FALSE(take(*first, false)) << "not reached";

    play(1, 5);
    ASSERT_EQ(controller.GetAvailableReward(), first);
    const int32_t credits = profile().GetCredits();
    const int32_t energy = profile().GetEnergy();
    // With the video the milestone brings twice its credits and energy.
    EXPECT_TRUE(take(*first, true));
    EXPECT_EQ(profile().GetCredits() - credits, 2 * first->credits);
    EXPECT_EQ(profile().GetEnergy() - energy, 2 * first->energy);
    EXPECT_FALSE(take(*first, false));
    EXPECT_EQ(controller.GetAvailableReward(), nullptr);
    expectSameAsServer("the milestone");
}

TEST_F(RewardsSession, TheIdleRewardGivesAndCostsWhatWasTold) {
    awaitCheckIn();
    auto& controller = *GameRegister::Get<TimeRewardController>();
    EXPECT_FALSE(controller.HasRewards()) << "nothing in the first minute";
    EXPECT_FALSE(controller.GetReadyToShowPopupOnStartup());
    // Pays for the round below in which the bonus is bought with credits.
    give("CREDITS:1000");

    const auto ask = [&] {
        bool told = false;
        controller.GetTimeReward([&] { told = true; });
        EXPECT_TRUE(until([&] { return told; }));
    };
    // Zero if the state has no coins among its awards.
    const auto coinsTold = [&] {
        for (const auto& award : controller.GetState()->awards)
            if (award->awardKind == AwardKindEnum::COINS) return award->count;
        return 0;
    };
    for (const auto bonus : {WithdrawKindEnum::NONE, WithdrawKindEnum::CREDITS, WithdrawKindEnum::ADVERTISING}) {
        // More than the limit of 43200 seconds, so the time is cut to it: 43200 / 60 gives the 720
        // coins expected below.
        server.tell("ahead 60000");
        ask();
        EXPECT_EQ(controller.TimeRewardFactor(), 1);
        EXPECT_EQ(controller.GetCurrentTimeRewardValue(), 43200);
        const int32_t told = coinsTold();
        EXPECT_EQ(told, 720) << "one a minute";
        const auto extra = Korvath::Rewards::IdleBonusOf(told, 1);
        ASSERT_GT(extra.creditsPrice, 0);
        // Ten more minutes pass between the telling and the taking. The claim must still bring
        // just what was told, and these minutes belong to the next reward.
        server.tell("ahead 600");

        const int32_t coins = profile().GetCoins();
        bool taken = false;
        controller.TakeReward(bonus, [&] {
            taken = true;
            // The price isn't taken by the claim itself. Whoever calls TakeReward subtracts it
            // once the answer is there, or the client would show more credits than the server.
            if (bonus == WithdrawKindEnum::CREDITS)
                GameRegister::Get<Korvath::GUI::Bank::ProductReceivingService>()->SubtractPriceComponent(
                    {bonus, extra.creditsPrice});
        });
        ASSERT_TRUE(until([&] { return taken; }));
        // Credits double the coins, 720 + 720, while a video adds no more than videoCoins and
        // never more than was told.
        const int32_t more = bonus == WithdrawKindEnum::NONE      ? 0
                             : bonus == WithdrawKindEnum::CREDITS ? told
                                                                  : std::min(told, extra.videoCoins);
        EXPECT_EQ(profile().GetCoins() - coins, told + more);
        EXPECT_FALSE(controller.HasRewards());
        EXPECT_EQ(controller.TimeRewardFactor(), 0);
        expectSameAsServer(Runtime::format("the reward with bonus {0}", Runtime::nameOf(bonus)));
    }

    // A second claim of the same reward brings nothing, and what gathered since it was told isn't lost.
    bool taken = false;
    // The callback isn't called when nothing is granted, so there is nothing to wait for and
    // settle() has to do.
    controller.TakeReward(WithdrawKindEnum::NONE, [&] { taken = true; });
    settle();
    EXPECT_FALSE(taken);
    ask();
    // The last round's 600 seconds after the telling are worth 10 coins. It may be more, since
    // real time goes on as well.
    EXPECT_GE(coinsTold(), 10);

    server.tell("error 5");
    controller.GetTimeReward([] { ADD_FAILURE() << "no state came"; });
    settle();
    EXPECT_EQ(errors(), std::vector<std::string>()) << "nobody is told";

    server.tell("ahead 30000");
    start();
    awaitCheckIn();
    // 30000 of 43200 seconds are about 0.69, known right after the check-in without asking for the
    // state.
    EXPECT_GT(GameRegister::Get<TimeRewardController>()->TimeRewardFactor(), 0.5f);
}

TEST_F(RewardsSession, IdleHoursCountAgainAfterAClockWasWrong) {
    awaitCheckIn();
    auto& controller = *GameRegister::Get<TimeRewardController>();
    const auto ask = [&] {
        controller.GetTimeReward({});
        settle();
    };
    // Three years of 365 days, in seconds.
    const std::string years = "94608000";
    server.tell("ahead " + years);
    ask();
    // Taken now, the reward lies three years ahead of the clock that is set right below. Counted
    // from there, the two hours that follow would be less than nothing.
    controller.TakeReward(WithdrawKindEnum::NONE, {});
    settle();
    server.tell("ahead -" + years);
    ask();
    server.tell("ahead 7200");
    ask();
    EXPECT_GE(controller.GetCurrentTimeRewardValue(), 7200);
}

TEST_F(RewardsSession, LettersAreReadAndTheirGiftsTakenOnce) {
    awaitCheckIn();
    auto& controller = *GameRegister::Get<InboxController>();
    ASSERT_EQ(controller.Inbox().size(), 1u) << "everybody is welcome";
    EXPECT_EQ(controller.Inbox()[0]->title, say("{WelcomeLetter}"));
    EXPECT_EQ(controller.UnreadCount(), 1);
    server.tell(R"(letter {"title":"A","awardsString":"COINS:50;EXPERIENCE:30;EXPERIENCE:20;GOLD_PASS:1"})");
    server.tell(R"(letter {"title":"B"})");
    // An award without a count is turned down when the letter is written, so it never gets into
    // the inbox and the count below stays at three.
    EXPECT_NE(server.tell(R"(letter {"awardsString":"COINS"})"), "ok");
    settle();
    ASSERT_EQ(controller.Inbox().size(), 3u);
    EXPECT_EQ(controller.Inbox()[1]->id, 2);
    // Only the third is read, which leaves the welcome and the letter with awards.
    controller.MarkAsRead(3);
    settle();
    EXPECT_EQ(controller.UnreadCount(), 2);

    const int32_t coins = profile().GetCoins();
    // The second 2 goes out before the first is answered, 3 has no awards, and there is no letter
    // 77. Only the first request may bring something.
    for (const int32_t id : {2, 2, 3, 77}) controller.CollectReward(id);
    settle();
    EXPECT_EQ(profile().GetCoins() - coins, 50);
    // The two entries of experience in one letter are both granted, 30 + 20.
    EXPECT_EQ(profile().GetExperience(), 50);
    EXPECT_TRUE(until([&] { return probe->visible("Dialogs/Rewards/Panel/TapToClose"); })) << "they are shown";
    EXPECT_EQ(probe->read("Dialogs/Rewards/Panel/Rewards/Cells/Reward/Count", "Runtime.Text.text").toText(), "x50");
    EXPECT_EQ(std::ranges::count_if(probe->console(),
                                    [](const auto& entry) {
                                        return entry.message.find("SendEarnVirtualCurrencyEvent") != entry.message.npos;
                                    }),
              1)
        << "and told to the statistics";
    EXPECT_EQ(controller.Inbox().size(), 3u);
    expectSameAsServer("the letters");
    EXPECT_FALSE(GameRegister::Get<BattlePassController>()->IsAwardTaken(0, BattlePassGrade::GOLD));

    server.tell("refuse 2");
    // The refused answer has no letters in it, and the client must not take that for an empty
    // inbox.
    controller.CollectReward(InboxController::ALL_LETTERS);
    settle();
    EXPECT_EQ(controller.Inbox().size(), 3u) << "a refusal without letters";
    controller.CollectReward(InboxController::ALL_LETTERS);
    controller.MarkAsRead(InboxController::ALL_LETTERS);
    settle();
    EXPECT_EQ(controller.UnreadCount(), 0);
    expectSameAsServer("all letters");

    // Here the empty list is meant and replaces what the client had. The server still keeps the
    // three letters, so asking for them brings them back.
    server.tell(R"(send InboxNotification {"inbox":[]})");
    settle();
    EXPECT_TRUE(controller.Inbox().empty());
    GameRegister::Get<Korvath::Network::MainConnection>()->SendMessage(
        makeShared<Generated::Korvath::Messages::Client::GetInboxRequest>());
    settle();
    EXPECT_EQ(controller.Inbox().size(), 3u);
}

TEST_F(RewardsSession, TheGamesFirstLettersBringSomethingToWear) {
    const LocalServer unchanged(data / "unchanged");
    // The client looks for its server at the start, so the one of this test has to be named
    // before. It must also live until the test ends.
    setenv("KORVATH_SERVER", unchanged.address().c_str(), 1);
    start();
    awaitCheckIn();
    the<InboxController>().CollectReward(InboxController::ALL_LETTERS);
    settle();
    EXPECT_TRUE(the<UserProgressController>().HasEquipmentUnlocked());
}

TEST_F(RewardsSession, TheSeasonsTiersArePaidForWithKills) {
    awaitCheckIn();
    auto& controller = *GameRegister::Get<BattlePassController>();
    ASSERT_TRUE(controller.checkBattlePassAndSeason());
    EXPECT_EQ(controller.GetAwailableAwards(), 0);
    // The 70 kills pay 30 + 36 = 66 for two tiers and leave 4 for the third.
    play(1, 3, 0, 70);  // 30 and 36 finish a tier
    EXPECT_EQ(controller.GetUnlockedTiersCount(), 2);
    EXPECT_EQ(controller.GetAwailableAwards(), 2);

    std::string ended;
    // Returns the number of rewards in the answer, or "no" for a refusal. An empty string means
    // that no answer has come, so it is cleared before each request.
    const auto claim = [&](int32_t tier, int32_t grade) {
        ended.clear();
        controller.SendBattlePassRewardRequest(
            tier, grade,
            [&](const auto& response) {
                Korvath::Rewards::ReceiveAwards(Korvath::Rewards::StackAwards(response->rewards));
                ended = std::to_string(response->rewards.size());
            },
            [&] { ended = "no"; });
        EXPECT_TRUE(until([&] { return !ended.empty(); }));
        return ended;
    };
    EXPECT_EQ(claim(0, 0), "1");
    EXPECT_EQ(claim(0, 0), "no") << "taken";
    EXPECT_EQ(claim(0, 2), "no") << "for a better pass";
    EXPECT_EQ(claim(2, 0), "no") << "not finished";
    // With -1 for both, everything that waits is claimed. That is one award here, the second
    // tier's base award.
    EXPECT_EQ(claim(-1, -1), "1");
    EXPECT_EQ(controller.GetAwailableAwards(), 0);
    expectSameAsServer("the base awards");

    // The 4 left over and these 40 finish the third tier. With the golden pass three tiers have
    // three awards each, and of these 9 two were taken before.
    give("GOLD_PASS:1; BATTLE_PASS_PROGRESS:40");
    controller.RefreshBattlePassInfo();
    settle();
    EXPECT_EQ(controller.GetUnlockedTiersCount(), 3);
    EXPECT_EQ(controller.GetAwailableAwards(), 7);
    EXPECT_EQ(claim(-1, -1), "7");
    expectSameAsServer("the golden awards");

    // A month later all begin anew.
    server.tell("ahead 2592000");
    controller.RefreshBattlePassInfo();
    settle();
    EXPECT_TRUE(controller.checkBattlePassAndSeason());
    EXPECT_EQ(controller.GetUnlockedTiersCount(), 0);
}

TEST_F(RewardsSession, TheSeasonsTasksTakeTurns) {
    using Generated::Korvath::Battlepass::Model::BattleTaskType;
    LocalServer unchanged(data / "unchanged");
    setenv("KORVATH_SERVER", unchanged.address().c_str(), 1);
    const auto run = makeShared<ChapterRun>();
    // One run that moves all three kinds of task on, so whichever the month has, the same run
    // finishes two tiers.
    run->chapter = run->heroId = 1;
    run->enemiesKilled = 70;
    run->stages = std::vector<int16_t>{1, 2, 3, 4, 5, 6, 7};
    run->damageToEnemies = 42'000;
    std::map<BattleTaskType, int32_t> progress;
    for (int month = 0; month < 3; ++month) {
        start();
        awaitCheckIn();
        // The runs are equal in everything else, so each month's gets a timepoint of its own.
        run->timepoint = month;
        GameRegister::Get<Korvath::Dao::ChapterRunDao>()->Append(run);
        sync();
        const auto& pass = *GameRegister::Get<BattlePassController>();
        // Keyed by the kind of task, so a kind that came twice would leave fewer than three
        // entries in the map.
        progress[pass.GetBattleSeason()->task->type] = pass.GetBattlePass()->taskProgress;
        EXPECT_EQ(pass.GetUnlockedTiersCount(), 2) << "each is as much work";
        unchanged.tell("ahead 2592000");
    }
    EXPECT_EQ(progress, (std::map<BattleTaskType, int32_t>{{BattleTaskType::KILL_ENEMY, 70},
                                                           {BattleTaskType::CLEAR_STAGE, 7},
                                                           {BattleTaskType::DEAL_DAMAGE, 42'000}}));
}

// As after an update that brings new ones.
TEST_F(RewardsSession, WhoeverHasBegunASeasonKeepsItsTask) {
    awaitCheckIn();
    play(1, 3, 0, 70);
    const std::string season = the<BattlePassController>().GetBattleSeason()->id;  // "hunters.690"
    auto file = Runtime::parseJson(Runtime::Files::readText(KORVATH_ASSETS "/Server/Season.json"));
    auto& tasks = file.toMap().at("tasks").toList();
    // The number after the dot is the month, 690 in "hunters.690".
    const size_t month = std::stoul(season.substr(season.find('.') + 1));
    // The tasks take turns by month. Where the month would fall on the first one, as with 690 % 3
    // == 0, the list is turned by one so that another stands there. Otherwise the new file might
    // choose the same task again and the test would prove nothing.
    if (month % tasks.size() == 0) std::ranges::rotate(tasks, tasks.begin() + 1);

    const auto folder = data / "updated";
    const auto assets = layAssets(folder / "assets", {{"Season.json", Runtime::toJson(file)}});
    // The new server has to know the player and the season begun, so it gets a copy of the old
    // one's folder before it starts.
    std::filesystem::copy(data / "server", folder / "server", std::filesystem::copy_options::recursive);
    const LocalServer updated(folder, assets);
    setenv("KORVATH_SERVER", updated.address().c_str(), 1);
    start();
    awaitCheckIn();
    play(1, 3, 0, 10);
    EXPECT_EQ(the<BattlePassController>().GetBattleSeason()->id, season);
    // The 70 kills from before the update and the 10 after it count for the same task.
    EXPECT_EQ(the<BattlePassController>().GetBattlePass()->taskProgress, 80);
}

TEST_F(RewardsSession, WhatIsLeftOfSeasonsComesInOneLetter) {
    awaitCheckIn();
    auto& inbox = *GameRegister::Get<InboxController>();
    auto& controller = *GameRegister::Get<BattlePassController>();
    const auto seasonLetters = [&] {
        // Looked up on each call, because this is also used after the start() at the end.
        const auto& letters = GameRegister::Get<InboxController>()->Inbox();
        return std::ranges::count(letters, say("{BattlePassUnlockedRewards}"),
                                  [](const auto& letter) { return std::string(letter->title); });
    };
    // Chance decides which scrolls and items come.
    const auto gained = [&](const std::function<void()>& take) {
        std::map<std::string, int32_t> gains;
        const auto count = [&](int32_t sign) {
            gains["coins"] += sign * profile().GetCoins();
            gains["credits"] += sign * profile().GetCredits();
            gains["energy"] += sign * profile().GetEnergy();
            for (const auto& [bonus, owned] : profile().GetBonuses())
                gains[std::string(Runtime::nameOf(bonus))] += sign * owned;
            for (const auto& [scroll, owned] : profile().GetScrolls()) gains["scrolls"] += sign * owned;
            for (const auto& item : profile().GetBackpack())
                gains[std::string(Runtime::nameOf(
                    the<Korvath::Resources::ResourceManager>().GetCurrencyResource(item->currency).rarity))] += sign;
        };
        count(-1);
        take();
        settle();
        count(1);
        std::erase_if(gains, [](const auto& gain) { return gain.second == 0; });
        return gains;
    };
    const auto reachTenTiers = [&] {
        give("SILVER_PASS:1; BATTLE_PASS_PROGRESS:600");
        // One award is claimed early in each season, so that what is left is the same each time
        // and a letter must not bring it again.
        controller.SendBattlePassRewardRequest(4, 0, {}, {});
        settle();
    };
    const auto nextSeason = [&] { server.tell("ahead 2592000"); };

    reachTenTiers();
    // What remains of one season, measured as a pattern for the letter below.
    const auto season = gained([&] {
        controller.SendBattlePassRewardRequest(
            -1, -1,
            [&](const auto& response) {
                Korvath::Rewards::GrantAwards(Korvath::Rewards::StackAwards(response->rewards));
            },
            {});
    });
    EXPECT_EQ(season.at("GREAT"), 1);
    EXPECT_EQ(season.at("RARE"), 1);
    nextSeason();
    sync();
    EXPECT_EQ(seasonLetters(), 0) << "all was taken";

    reachTenTiers();
    nextSeason();
    reachTenTiers();
    // Two seasons have now ended with awards left in them.
    nextSeason();
    server.tell("half");
    GameRegister::Get<CheckInController>()->BackgroundSyncProgress();
    settle();
    sync();
    // The server was asked twice, and both seasons still have to come in a single letter.
    ASSERT_EQ(seasonLetters(), 1);
    EXPECT_FALSE(inbox.Inbox().back()->read);
    // Two seasons with the same awards left bring twice the gains of one.
    auto twice = season;
    for (auto& [name, gain] : twice) gain *= 2;
    EXPECT_EQ(gained([&] { inbox.CollectReward(inbox.Inbox().back()->id); }), twice);
    expectSameAsServer("the season's letter");

    server.tell("ahead -2592000");  // as if the clock had been wrong
    sync();
    // The season is back, but its awards went out with the letter and can't be claimed a second
    // time.
    EXPECT_EQ(controller.GetAwailableAwards(), 0);
    nextSeason();
    start();
    awaitCheckIn();
    // When the season ends again, no second letter is written for it.
    EXPECT_EQ(seasonLetters(), 1);
}

TEST_F(RewardsSession, AMistakeInATierOfTheSeasonCostsThatTierAlone) {
    // Both tiers cost 10, so the 20 kills below finish them. GRAET is not the name of a rarity, so
    // the award of the first tier can't be read, while the second is in order.
    const auto assets = layAssets(data / "mistaken" / "assets", {{"Season.json", R"({
        "tasks":[{"id":"hunters","type":"KILL_ENEMY","first":10,"more":0}],
        "tiers":[{"baseAward":"RANDOM_EQUIP:{chances:[GRAET:100]}"},{"baseAward":"COINS:70"}]})"}});
    LocalServer mistaken(data / "mistaken", assets);
    setenv("KORVATH_SERVER", mistaken.address().c_str(), 1);
    start();
    awaitCheckIn();
    play(1, 1, 0, 20);
    mistaken.tell("ahead 2592000");
    sync();
    EXPECT_EQ(GameRegister::Get<InboxController>()->Inbox().back()->awardsString, "COINS:70");
    // The log counts tiers from one, so this is the tier with index 0.
    EXPECT_NE(Runtime::Files::readText(data / "mistaken" / "server" / "log").find("Tier 1"), std::string::npos);
}

TEST_F(RewardsSession, AMonthOfAWrongClockCostsNobodyHisPass) {
    awaitCheckIn();
    auto& controller = *GameRegister::Get<BattlePassController>();
    // Fetches the pass from the server and returns it as JSON, so that a comparison covers
    // progress, grade and taken awards at once.
    const auto pass = [&] {
        controller.RefreshBattlePassInfo();
        settle();
        return controller.GetBattlePass()->toJson();
    };
    give("GOLD_PASS:1; BATTLE_PASS_PROGRESS:150");
    controller.SendBattlePassRewardRequest(1, 0, {}, {});
    const std::string bought = pass();
    ASSERT_TRUE(controller.IsAwardTaken(1, BattlePassGrade::BASE));

    server.tell("ahead 2592000");
    // Something is given in the wrong month as well, so the player has changed when the clock is
    // set back.
    give("COINS:1");
    EXPECT_NE(pass(), bought);
    server.tell("ahead -2592000");
    EXPECT_EQ(pass(), bought);

    // Players who came before have one note for all seasons.
    const auto file = data / "server" / "1.json";
    const std::string player = Runtime::Files::readText(file);
    const std::string old =
        Runtime::replaceAll(player, "\"pass." + controller.GetBattlePass()->seasonId + "\"", "\"pass\"");
    // Makes sure that the note was found under its season and renamed, or the last check would
    // only repeat the one before.
    ASSERT_NE(old, player);
    Runtime::Files::replace(file, old);
    EXPECT_EQ(pass(), bought);
}

TEST_F(RewardsSession, AbsurdRunsCountUpToTheLimit) {
    awaitCheckIn();
    constexpr int32_t MOST = std::numeric_limits<int32_t>::max();
    for (const int32_t timepoint : {1, 2}) {
        const auto run = makeShared<ChapterRun>();
        run->chapter = 1;
        run->heroId = 1;
        run->timepoint = timepoint;
        run->duration = run->enemiesKilled = MOST;
        // The coins of one run alone are too many for 32 bits: 70000 * 32767 = 2293690000, and the
        // most is 2147483647. Kills and duration reach the most with the first run, so the second
        // would overflow them.
        run->coins = std::vector<int16_t>(70'000, std::numeric_limits<int16_t>::max());
        GameRegister::Get<Korvath::Dao::ChapterRunDao>()->Append(run);
    }
    sync();
    EXPECT_EQ(profile().GetCoins(), MOST);
    EXPECT_EQ(GameRegister::Get<BattlePassController>()->GetBattlePass()->taskProgress, MOST);
    // A level far below any real one is asked for, and the start that follows has to work all the
    // same.
    GameRegister::Get<Korvath::GUI::Bank::ProductReceivingService>()->RepeatLevelUpAwardRequest(
        {std::numeric_limits<int32_t>::min()}, {});
    start();
    awaitCheckIn();
    // The durations of both runs add up to the limit and don't wrap to a negative time.
    EXPECT_EQ(Korvath::Settings::GameSettings::LastSessionHandshake->ingameTime, MOST);
}

}  // namespace
