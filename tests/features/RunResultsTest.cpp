/*
 * Runs chapters against a game server and checks what a run leaves behind: coins, lives, items,
 * chapter progress and the strength of later enemies. begin() enters a chapter, clear() writes the
 * outcome of some stages into the scene data, and a call to the progress controller or the status
 * Lose ends the run. Tests then compare the player's state with the server's, or start the program
 * again over the same files to see whether the run is offered or counted a second time. Each test
 * waits for the check-in first.
 */
#include "../common/ChapterPlayer.h"
#include "../network/GameSession.h"
#include "battle/Hero.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "features/dao/ChapterRunDao.h"
#include "features/dao/SavePointDao.h"
#include "features/economy/SpendMoneyController.h"
#include "features/rewards/BattlePassController.h"
#include "features/run/SavePointService.h"
#include "features/run/UserProgressController.h"
#include "game/config/ChapterParams.h"
#include "game/run/GameContext.h"
#include "game/run/LevelParams.h"
#include "game/run/SceneLoader.h"
#include "protocol/BattlePass.h"
#include "protocol/Session.h"
#include "runtime/base/Files.h"
#include "runtime/system/Preferences.h"
#include "scene/GameMaster.h"

using Korvath::Common::BonusType;
using Korvath::Common::CurrencyType;
using Korvath::Network::Controllers::UserProgressController;
using Korvath::Services::SavePointService;

namespace {

// Runs with a game server. What happens within a stage is set here; how a run ends and who hears of it is real.
class RunResults : public GameSession {
protected:
    static UserProgressController& progress() { return *GameRegister::Get<UserProgressController>(); }
    static Korvath::Model::SceneData& run() { return *profile().GetSceneData(); }
    static int32_t chapterStages() {
        return GameRegister::Get<Korvath::Resources::ResourceManager>()->GetSceneById(run().sceneId).stages;
    }

    // Loading ends in a callback, so this waits for both the callback and the hero. A failed
    // ASSERT leaves this helper alone; the test that called it goes on.
    void begin() {
        probe->run(1);  // the start may load a scene of its own
        bool entered = false;
        GameRegister::Get<Korvath::Scene::SceneLoader>()->LoadScene(CHAPTER, [&](bool ok) { entered = ok; }, {});
        ASSERT_TRUE(until([&] { return entered && GameRegister::Get<Korvath::Game::GameContext>()->playerHero; }));
    }
    // With 0 stages the list of passed levels stays empty, but coins and items are still there, so
    // even a run lost on its first stage brings something.
    void clear(int32_t stages) {
        run().stageProgress = stages;
        for (int32_t stage = 1; stage <= stages; ++stage) run().passedLevelsId.push_back(static_cast<int16_t>(stage));
        run().duration = ++played;  // no two runs are alike
        // The fraction tells two things apart: the profile gains 40,000 whole coins, while a
        // resumed run must have exactly this value again.
        run().coins = 40'000.7f;
        run().AddItem(1, CurrencyType::SPEAR, 1);
        run().AddScrolls(2, CurrencyType::RING_SCROLL, 2);
        run().AddBonuses(3, BonusType::EQUIP_REROLL_RUNE, 1);
        run().metMerchants.insert(Generated::Korvath::Common::MerchantType::SCROLL);
    }
    int32_t repeats() {
        // The statistic is read after the exchange with the server has come to rest. −1 stands for
        // a chapter without an entry.
        settle();
        return progress().ChaptersRepeatStat.valueOr(1, -1);
    }

    static SavePointService& saved() { return *GameRegister::Get<SavePointService>(); }
    static Korvath::Game::GameContext& context() { return *GameRegister::Get<Korvath::Game::GameContext>(); }
    // The program is killed and started again.
    bool offersTheRun() {
        // True when the box that offers to go on is visible. Nobody answers it here, so the caller
        // may tap it, as resume() does, or go on without it.
        start();
        probe->run(1);
        return probe->visible("Dialogs/MessageBox/Panel/Buttons/Ok");
    }
    void resume() {
        ASSERT_TRUE(offersTheRun());
        ASSERT_TRUE(probe->tap("Dialogs/MessageBox/Panel/Buttons/Ok"));
        ASSERT_TRUE(until([] { return context().playerHero; }));
        probe->run(0.5f);
    }

    // This is the id of a scene and not the number of a chapter: winning it counts under chapter 1
    // in repeats() and opens chapter 2.
    static constexpr int16_t CHAPTER = 2;
    float played = 0;
};

TEST_F(RunResults, AreTheSameForThePlayerAndTheServer) {
    awaitCheckIn();
    // One life for each of the six runs below.
    give("LIFE:6");
    const struct {
        const char* name;
        int32_t stages;  // −1: all of them
        bool aborted;
        // Goes from −1, never won, to 0 with the first victory and to 1 with the second. A lost
        // repetition leaves it at 1.
        int32_t repeats;
    } RUNS[] = {
        {"a run that was lost on its first stage", 0, false, -1},
        {"an aborted run", 3, true, -1},
        {"a lost run", 3, false, -1},
        {"the first won run", -1, false, 0},
        {"a repeated run", -1, false, 1},
        {"a lost repetition", 3, false, 1},
    };
    // The runs build on each other, so their order matters: a run is a repetition only because an
    // earlier one was won.
    for (const auto& ended : RUNS) {
        SCOPED_TRACE(ended.name);
        begin();
        clear(ended.stages < 0 ? chapterStages() : ended.stages);
        // Both are read before the run is settled, as they are what the results are measured
        // against.
        const int32_t lives = profile().GetBonusCount(BonusType::LIFE);
        const int32_t coins = profile().GetCoins();
        // The life is spent in every run, so it must be gone however the run ends, even when it is
        // aborted and brings no coins.
        progress().OnRevivedByWastedLife();
        if (ended.aborted)
            progress().ChapterRunAborted();
        else
            progress().ChapterRunCompleted(run().stageProgress);
        EXPECT_EQ(profile().GetBonusCount(BonusType::LIFE), lives - 1);
        EXPECT_EQ(profile().GetCoins() > coins, !ended.aborted);
        expectSameAsServer(ended.name);
        EXPECT_EQ(repeats(), ended.repeats);
    }
    // The chapter was won twice, but the second victory opens nothing further.
    EXPECT_EQ(profile().GetCurrentChapter(), 2);
}

// The game helps those alone who stay below their best.
TEST_F(RunResults, TellWhoIsStuckAtABoss) {
    awaitCheckIn();
    // Plays the runs one after the other and returns the history of stages that the check-in's
    // answer holds. The callback fills a local string, so settle() must come before the return.
    const auto told = [&](int16_t chapter, std::initializer_list<int32_t> runs) {
        for (const int32_t reached : runs) GameSession::play(chapter, reached);
        std::string stages;
        the<Korvath::Network::Controllers::CheckInController>().BackgroundSyncProgress([&](const auto& response) {
            for (const int32_t reached : response->currentChapterStagesHistory) stages += std::to_string(reached) + " ";
        });
        settle();
        return stages;
    };
    // The first 9 is a new best and stays. Each later 9 merely equals it and is told as 8, one
    // below, so that it counts as a failure. 4 and 6 are below the best anyway and stay as they
    // are.
    EXPECT_EQ(told(1, {4, 9, 9, 9, 6, 9}), "4 9 8 8 6 8 ");
    const auto& chapters = the<Korvath::Resources::ResourceManager>();
    // Wins one chapter after the other and stops before the last, for which there is no next one.
    for (int16_t next = 1; chapters.GetChapterSceneByNumber(next + 1); ++next)
        GameSession::play(next, chapters.GetChapterSceneByNumber(next)->stages);
    EXPECT_EQ(told(10, {19, 20, 20, 20}), "19 20 20 20 ") << "who wins again needs no help";
}

TEST_F(RunResults, OfWhoKeepsFallingMakeTheNextRunEasier) {
    using Korvath::Game::Local::LevelParams;
    using Korvath::Resources::ResourceManager;
    awaitCheckIn();
    // Two curves for each scene, first health and then damage, in the order of the scenes. The
    // position in the list therefore tells the scene: 4 and 5 belong to the third.
    const auto strengths = [] {
        std::vector<std::string> curves;
        for (const auto* scene : the<ResourceManager>().GetScenes())
            for (const auto& curve : {scene->enemyHpSettings, scene->enemyDamageSettings}) curves.push_back(curve);
        return curves;
    };
    // Builds the parameters anew in each call and then applies the settings for the player's
    // present chapter and progress, so a result shows the state after the latest run. The index 2
    // is the scene of the chapter that is played below.
    const auto creaturesAt = [](int32_t stage) {
        const auto& chapters = the<ResourceManager>();
        auto params = Korvath::Game::Config::Chapter::ChapterParams::FromSceneResource(*chapters.GetScenes()[2]);
        params.ApplySettings(
            chapters.GetSandboxSettings(profile().GetCurrentChapter(), profile().GetChapterProgress()).get());
        return LevelParams::FromProgress(stage, params);
    };
    // The server holds its answers back, so what is found after this start comes from the player's
    // own files. A "release" has to follow before anything waits for the server.
    const auto startUnheard = [&] {
        server.tell("hold");
        start();
        probe->run(1);
    };
    const auto designed = strengths();
    // Opens the second chapter; the run after it sets the best result there, which the later ones
    // only equal.
    GameSession::play(1, 10);
    GameSession::play(2, 9);
    const LevelParams usual[] = {creaturesAt(0), creaturesAt(14)};
    // The first repetition changes nothing, each of the next four takes off a tenth of the
    // designed strength, and 0.6 is the floor, which the sixth confirms. A modifier of 2.0 is thus
    // about 1.6 after the third.
    for (const float left : {1.0f, 0.9f, 0.8f, 0.7f, 0.6f, 0.6f}) {
        GameSession::play(2, 9);
        for (const LevelParams& before : usual) {
            const LevelParams now = creaturesAt(before.progress);
            EXPECT_NEAR(now.enemyHpModifier, left * before.enemyHpModifier, 0.04f);
            EXPECT_NEAR(now.enemyDamageModifier, left * before.enemyDamageModifier, 0.04f);
        }
    }
    const auto eased = strengths();
    // Four equal curves are two scenes with two curves each, so the first difference is in the
    // third scene.
    EXPECT_EQ(std::ranges::mismatch(eased, designed).in1 - eased.begin(), 4) << "earlier chapters are as they were";
    startUnheard();
    EXPECT_EQ(strengths(), eased) << "also before the server answers";
    server.tell("release");
    awaitCheckIn();
    // Getting further than before ends the help at once, and the start after it must not bring
    // back the eased curves from a file.
    GameSession::play(2, 15);
    EXPECT_EQ(strengths(), designed);
    startUnheard();
    EXPECT_EQ(strengths(), designed) << "a victory counts for good";
    server.tell("release");
}

// They are the same items for game and server from the first moment on, whenever the server hears of the run.
TEST_F(RunResults, HoldRareItemsWithTheirProperties) {
    using Korvath::Common::EquipmentType;
    using Korvath::Network::Controllers::SpendMoneyController;
    awaitCheckIn();
    give("COINS:100000; WEAPON_SCROLL:100");
    // The results must be the same whichever way the server deals with the message about the run.
    for (const char* answer : {"delay 0", "half", "drop"}) {
        SCOPED_TRACE(answer);
        begin();
        clear(3);
        // Two items of the same type and level, so their properties are all that can tell them
        // apart.
        for (int twins = 0; twins < 2; ++twins) run().AddItem(3, CurrencyType::SPEAR_EPIC, 1);
        server.tell(answer);
        progress().ChapterRunCompleted(3);

        auto& backpack = profile().GetBackpack();
        const auto find = backpack.back();
        EXPECT_NE(textOf(find), textOf(backpack[backpack.size() - 2])) << "each has its own";
        ASSERT_FALSE(find->props.empty());
        // The worn weapon takes the place of the find before the find is put on. In the other
        // order the old weapon would already be replaced and lost to the backpack.
        backpack.back() = profile().GetEquipmentItem(1, EquipmentType::WEAPON);
        profile().SetEquipment(1, EquipmentType::WEAPON, find);
        // Recorded before the server's answer is taken in, which must not undo the exchange.
        const auto worn = belongings();
        settle();
        EXPECT_EQ(belongings(), worn) << "it stays on";

        // The upgrade names its item by type, level, hash of the properties and place. If game and
        // server had rolled different properties, the hash would not match and the server would
        // refuse.
        Generated::Korvath::Model::EquipmentRef ref;
        ref.currency = find->currency;
        ref.level = 1;
        ref.propsHash = find->GetPropsHash();
        ref.equippedByHeroId = 1;
        ref.equippedAt = EquipmentType::WEAPON;
        // Stays empty until the callback came, which tells no answer yet from an answer with an
        // error.
        std::optional<Generated::Korvath::Messages::ErrorEnum> upgraded;
        the<SpendMoneyController>().BuyItemUpgrade(ref, [&](auto error, bool) { upgraded = error; });
        ASSERT_TRUE(until([&] { return upgraded.has_value(); }));
        EXPECT_EQ(upgraded, Generated::Korvath::Messages::ErrorEnum::OK);
        EXPECT_EQ(profile().GetWeapon()->level, 2);
        expectSameAsServer("the upgrade");
    }
}

// As after a purchase that the server forgot.
TEST_F(RunResults, OweNoLife) {
    awaitCheckIn();
    begin();
    clear(3);
    // The player was given no life, so taking one off would lead to −1. The count has to stop at
    // 0.
    progress().OnRevivedByPurchasedLife();
    progress().ChapterRunCompleted(3);
    sync();
    EXPECT_EQ(profile().GetBonusCount(BonusType::LIFE), 0);
}

TEST_F(RunResults, CostARichPlayerNothing) {
    awaitCheckIn();
    // The largest value of an int32_t: adding the 40,000 coins of the run would overflow, so the
    // sum has to stay at this limit.
    give("COINS:2147483647");
    begin();
    clear(3);
    Korvath::List<Korvath::Shared<Korvath::Model::UserProfile::Merchant>> gap = Korvath::Empty{};
    // A list of merchants may have an empty entry, which must not keep the run from being counted.
    gap.push_back(nullptr);
    profile().SetMerchants(gap);
    progress().ChapterRunCompleted(3);
    EXPECT_EQ(profile().GetCoins(), 2'147'483'647);
    expectSameAsServer("the run");
}

TEST_F(RunResults, AreOfferedAgainOnlyWhileTheRunGoesOn) {
    awaitCheckIn();
    const std::filesystem::path savePoint = data / "korv-db" / "savepoint.db";
    const auto lose = [] { context().gameMaster->ChangeStatus(Korvath::Game::GameStatus::Lose); };
    // Each end is called after begin(), when the run and its save point exist, and the restart
    // follows at once.
    const struct {
        const char* killed;
        std::function<void()> end;
        bool offered;
    } MOMENTS[] = {
        {"in the first stage", [] {}, true},
        {"at the revive offer", lose, false},
        {"with its results", [] { progress().ChapterRunCompleted(0); }, false},
        {"before the save point went",
         [&] {
             // Puts the save point back after the results were stored. The files are then as if
             // the program had ended between the two steps, and the stored results must prevail.
             const std::string left = Runtime::Files::readText(savePoint);
             progress().ChapterRunCompleted(0);
             Runtime::Files::replace(savePoint, left);
         },
         false},
        {"after it was left", [] { progress().ChapterRunAborted(); }, false},
    };
    for (const auto& moment : MOMENTS) {
        begin();
        // Entering the chapter already writes a save point; without one the cases that expect no
        // offer would prove nothing.
        ASSERT_FALSE(saved().IsEmpty());
        moment.end();
        EXPECT_EQ(offersTheRun(), moment.offered) << "killed " << moment.killed;
        EXPECT_EQ(errors(), std::vector<std::string>()) << "killed " << moment.killed;
    }
}

// As the results would have, though nobody saw them.
TEST_F(RunResults, OfALostRunCountWhenTheProgramEndsBeforeThem) {
    awaitCheckIn();
    begin();
    clear(3);
    run().enemiesKilled = 30;
    const int32_t coins = profile().GetCoins();
    // What the run earned has to be asked for while it is still there. The sum is compared after
    // the restart.
    const int32_t experience = profile().GetExperience() + progress().GetEarnedExperience();
    const int32_t level = profile().GetLevel();
    // The results are never asked for here. The restart finds a run that was lost and counts it in
    // their place.
    context().gameMaster->ChangeStatus(Korvath::Game::GameStatus::Lose);
    EXPECT_FALSE(offersTheRun());
    EXPECT_EQ(profile().GetCoins(), coins + 40'000);
    // Reaching a new level may use up experience, so the sum need only match when the level stayed
    // the same.
    EXPECT_TRUE(profile().GetExperience() == experience || profile().GetLevel() > level);
    EXPECT_TRUE(saved().IsEmpty());
    EXPECT_TRUE(run().AtMainMenu());
    expectSameAsServer("the next start");
    // The 30 enemies from above reached the battle pass too.
    EXPECT_EQ(GameRegister::Get<Korvath::Network::Controllers::BattlePassController>()->GetBattlePass()->taskProgress,
              30);
    EXPECT_FALSE(offersTheRun());
    EXPECT_EQ(profile().GetCoins(), coins + 40'000) << "it counts once";
}

// Something in the way of new files stands for a disk without room.
TEST_F(RunResults, CountOnceThoughTheDiskWasFullForAWhile) {
    awaitCheckIn();
    const auto eachInTheWay = [&](auto use) {
        for (const char* table : {"runs.db.new", "profile.db.new", "savepoint.db.new"}) use(data / "korv-db" / table);
    };
    for (const bool heard : {false, true}) {
        begin();
        clear(3);
        const int32_t coins = profile().GetCoins();
        // A folder that isn't empty can't be replaced by a file of the same name, so none of the
        // three tables can be written until it is removed.
        eachInTheWay([](const auto& path) { std::filesystem::create_directories(path / "x"); });
        // The server doesn't get the results at first and hears of them only through sync(), after
        // there is room again.
        if (!heard) server.tell("drop");
        context().gameMaster->ChangeStatus(Korvath::Game::GameStatus::Lose);
        progress().ChapterRunCompleted(3);
        settle();
        eachInTheWay([](const auto& path) { std::filesystem::remove_all(path); });
        if (!heard) {
            sync();
            EXPECT_EQ(Korvath::Dao::SavePointDao().RowCount(), 0) << "whatever ends the game now";
        }
        EXPECT_FALSE(offersTheRun()) << (heard ? "the server heard of it at once" : "the server heard of it later");
        EXPECT_EQ(profile().GetCoins(), coins + 40'000);
    }
}

TEST_F(RunResults, CountOnceThoughTheSavePointIsDamagedLater) {
    awaitCheckIn();
    begin();
    clear(3);
    const int32_t coins = profile().GetCoins();
    context().gameMaster->ChangeStatus(Korvath::Game::GameStatus::Lose);
    progress().ChapterRunCompleted(3);
    sync();
    // A table with a damaged file is read from the one before it, and that may still hold the run.
    // It must be neither offered nor counted again.
    Runtime::Files::replace(data / "korv-db" / "savepoint.db", "damaged");
    EXPECT_FALSE(offersTheRun());
    EXPECT_EQ(profile().GetCoins(), coins + 40'000);
}

TEST_F(RunResults, AKilledRunGoesOnFromItsLastWonStage) {
    awaitCheckIn();
    begin();
    // Plays until the hero has an ability, so that the comparison after the restart isn't one of
    // two empty lists.
    ASSERT_TRUE(ChapterPlayer(*probe).play([] { return !run().abilities.empty(); }, 60));
    probe->run(1);
    clear(3);
    // From here on the save point holds three won stages. The 100 coins that follow are not part
    // of it and must be gone after resume().
    saved().OnStageCompleted();
    saved().OnStageFinished(false);
    const auto abilities = run().abilities;
    run().coins += 100;  // of the stage that isn't won yet
    // Unlike the coins, the health is kept from within the unfinished stage: 41 is expected after
    // the restart. The time that runs next lets it be saved.
    context().playerHero->hp.ChangeTo(41, true);
    probe->run(2.1f);

    resume();
    EXPECT_EQ(run().stageProgress, 3);
    EXPECT_EQ(run().coins, 40'000.7f);
    EXPECT_EQ(run().abilities, abilities);
    EXPECT_EQ(run().items.size(), 1u);
    EXPECT_EQ(context().playerHero->hp.GetValue(), 41);
    EXPECT_EQ(context().gameMaster->status(), Korvath::Game::GameStatus::Win) << "an empty stage with an open door";
}

TEST_F(RunResults, AChapterIsWonAlsoByWhoWasKilledAtItsLastDoor) {
    awaitCheckIn();
    begin();
    clear(chapterStages());
    // All stages are passed but the results haven't been counted, so the save point is the one
    // record of the victory.
    saved().Persist(true);
    // Set before the restart inside resume(), so the sign at the door must appear in the new
    // language.
    Runtime::Preferences::set("Language", "German");
    resume();
    EXPECT_EQ(text("Battle/Stage/Door/Sign/Panel/Text"), "Ziel");
    const int32_t coins = profile().GetCoins();
    const auto left = [] { return context().gameMaster->status() == Korvath::Game::GameStatus::Inactive; };
    ASSERT_TRUE(ChapterPlayer(*probe).play(left, 60));
    // Leaving the stage comes first and counting the run second. A save point that went before the
    // count would lose the victory if the program ended in between.
    EXPECT_FALSE(saved().IsEmpty()) << "the run hasn't counted yet";
    ASSERT_TRUE(probe->runUntil([] { return saved().IsEmpty(); }));
    EXPECT_EQ(profile().GetCoins(), coins + 40'000);
    EXPECT_EQ(profile().GetCurrentChapter(), 2);
}

}  // namespace
