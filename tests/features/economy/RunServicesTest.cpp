/*
 * Checks what fast battles, the fortune wheel and earned experience yield for given resource rows.
 * The tests call initialize() before they ask GameRegister for objects, then bring the profile,
 * hero or boosters into the state a case needs and compare the result. Static settings and the
 * pointer placed in the game context outlive a test body, so a test that sets them puts them back.
 */
#include "../../data/GameData.h"
#include "battle/Hero.h"
#include "data/HeroParams.h"
#include "data/Progress.h"
#include "data/SceneData.h"
#include "features/economy/FastBattleService.h"
#include "features/economy/FortuneWheelRewardService.h"
#include "features/run/Boosters.h"
#include "features/run/UserProgressController.h"
#include "game/run/GameContext.h"
#include "services/GameSettings.h"

using Korvath::GameRegister;
using Korvath::Resources::FortuneWheelResource;
using Korvath::Services::FortuneWheelReward;
using Korvath::Services::FortuneWheelType;
using Korvath::Services::FastBattle::FastBattleService;
using Korvath::Settings::GameSettings;

namespace {

using RunServices = GameData;

TEST_F(RunServices, FastBattlesEndAtTheFirstGap) {
    auto& rows = data.FastBattleResources;
    // Chapters 1 to 5 remain in an unbroken row, hence five battles. A row for chapter 7 would lie
    // behind the gap and isn't offered.
    std::erase_if(rows, [](const auto& row) { return row.chapter == 6; });
    initialize();
    FastBattleService service;
    service.OnAppInit();
    EXPECT_EQ(service.FastBattleCount(), 5);
    EXPECT_EQ(service.GetFastBattleByChapter(7), nullptr);
    const auto* second = service.GetFastBattleByChapter(2);
    EXPECT_EQ(second->coinsLoot, rows[1].minCoins);
    EXPECT_EQ(second->ToString(),
              "FastBattleParams{chapter=2, price=FAST_BATTLE_TOKEN:1 & ENERGY:5;CREDITS:50 & ENERGY:5, coinsLoot=" +
                  std::to_string(second->coinsLoot) + "}");
    EXPECT_EQ(problems(), std::vector<std::string>());
    // rows refers to the table itself, so a second OnAppInit() meets the new price. The list is
    // built anew, not extended: chapters 1 and 2 stay, and the refused price of chapter 3 ends it
    // with one problem.
    rows[2].price = "SHELLS:1";
    service.OnAppInit();
    EXPECT_EQ(service.FastBattleCount(), 2);
    EXPECT_EQ(problems().size(), 1u);
}

TEST_F(RunServices, FastBattlesNeedAFinishedChapter) {
    initialize();
    auto& profile = *GameRegister::Get<Korvath::Model::UserProfile>();
    for (const int32_t chapter : {1, 2})
        for (const bool enabled : {false, true}) {
            profile.SetCurrentChapter(chapter);
            GameSettings::FastBattleEnabled = enabled;
            EXPECT_EQ(FastBattleService::IsFastBattleAllowed(profile), enabled && chapter == 2);
        }
    // The setting is static and the last pass leaves it on, so without this it would leak into
    // later tests.
    GameSettings::reset();
}

TEST_F(RunServices, TheWheelIsWorthWhatTheRunHasReached) {
    data.AdventureLevelExpResources[0].experience = 1000;
    data.FortuneWheelResources.clear();
    // The reference row is only good until the next emplace_back, which may move the vector's
    // elements.
    const auto sector = [&](FortuneWheelReward reward, int32_t value, int32_t relative, int32_t perChapter) {
        FortuneWheelResource& row = data.FortuneWheelResources.emplace_back();
        row.type = FortuneWheelType::BOSS;
        row.rewardType = reward;
        row.value = value;
        row.relativeValue = relative;
        row.valueChapterStep = perChapter;
    };
    sector(FortuneWheelReward::Coins, 100, 0, 25);
    sector(FortuneWheelReward::ExpCoins, 0, 30, 0);
    sector(FortuneWheelReward::Heal, 0, 25, 0);
    initialize();

    auto& context = *GameRegister::Get<Korvath::Game::GameContext>();
    Drund::Agents::Hero hero(1, std::make_shared<Korvath::Model::Agents::HeroParams>());
    context.playerHero = &hero;
    const Korvath::Services::FortuneWheelRewardService service;
    // Coins grow by 25 per chapter after the first (100 + 2 * 25 = 150 in chapter 3). ExpCoins are
    // 30% of the 1000 experience set above. Heal is 25% of the hit points, with halves going to
    // the even number: 62.5 gives 62 and 67.5 gives 68. The first case returns at the end, so a
    // result written back into the rows would show.
    const struct {
        int32_t chapter, hitPoints;
        std::vector<int32_t> values;
    } cases[] = {{1, 250, {100, 300, 62}}, {3, 270, {150, 300, 68}}, {1, 250, {100, 300, 62}}};
    for (const auto& [chapter, hitPoints, values] : cases) {
        GameRegister::Get<Korvath::Model::UserProfile>()->SetSceneData(
            std::make_shared<Korvath::Model::SceneData>(manager.GetChapterSceneByNumber(chapter)->id));
        hero.hp.Reset(hitPoints);
        std::vector<int32_t> worth;
        for (const auto& sector : service.GetWheelRewards(FortuneWheelType::BOSS)) worth.push_back(sector->value);
        EXPECT_EQ(worth, values) << "chapter " << chapter;
    }
    // The context holds a bare pointer to a hero that lives in this function, so it must be
    // cleared before the hero is gone.
    context.playerHero = nullptr;
}

TEST_F(RunServices, ExperienceGrowsWithTheStagesAndBoosters) {
    initialize();
    GameSettings::reset();
    auto& chapter = *std::ranges::find(data.SceneResources, 1, &Korvath::Resources::SceneResource::chapterNumber);
    chapter.expBonus = 20;
    chapter.stages = 10;
    const auto run = std::make_shared<Korvath::Model::SceneData>(chapter.id);
    GameRegister::Get<Korvath::Model::UserProfile>()->SetSceneData(run);
    const auto& progress = *GameRegister::Get<Korvath::Network::Controllers::UserProgressController>();
    auto& boosters = *GameRegister::Get<Korvath::Services::Boosters::BoosterService>();
    // Experience rises evenly with the cleared stages out of 10: 60, 90, 120. Boosters multiply:
    // 90 * 1.5 = 135, and in the last case 90 * 1.5 * 2 = 270, because "1" is taken as the number
    // of EXPERIENCE.
    const struct {
        int32_t cleared;
        std::vector<std::string> active;
        int32_t earned;
    } cases[] = {{0, {}, 60},
                 {5, {}, 90},
                 {10, {}, 120},
                 {5, {"EXPERIENCE:1.5"}, 135},
                 {5, {" EXPERIENCE : 1.5 :x", "DISABLE_ADS:x", "4", "1:2"}, 270}};
    for (const auto& [cleared, active, earned] : cases) {
        run->stageProgress = cleared;
        boosters.SetActiveBoosters(active);
        EXPECT_EQ(progress.GetEarnedExperience(), earned);
    }
    for (const char* bad : {"EXPERIENCE", "EXPERIENCE:much", "experience:2", "9", ""})
        EXPECT_THROW(boosters.SetActiveBoosters({bad}), Runtime::Error) << bad;
}

}  // namespace
