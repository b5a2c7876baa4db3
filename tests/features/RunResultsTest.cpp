#include "../network/GameSession.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "features/dao/ChapterRunDao.h"
#include "features/dao/SavePointDao.h"
#include "features/run/SavePointService.h"
#include "features/run/UserProgressController.h"
#include "game/run/GameContext.h"
#include "game/run/SceneLoader.h"
#include "gui/framework/MessageBox.h"

using Generated::Korvath::Messages::Structures::ChapterRunDrop;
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

    void begin() {
        bool entered = false;
        GameRegister::Get<Korvath::Scene::SceneLoader>()->LoadScene(CHAPTER, [&](bool ok) { entered = ok; }, {});
        ASSERT_TRUE(until([&] { return entered && GameRegister::Get<Korvath::Game::GameContext>()->playerHero; }));
    }
    void clear(int32_t stages) {
        run().stageProgress = stages;
        for (int32_t stage = 1; stage <= stages; ++stage) run().passedLevelsId.push_back(static_cast<int16_t>(stage));
        run().duration = ++played;  // no two runs are alike
        run().coins = 40'000.7f;
        run().AddItem(1, CurrencyType::SPEAR, 1);
        run().AddScrolls(2, CurrencyType::RING_SCROLL, 2);
        run().AddBonuses(3, BonusType::EQUIP_REROLL_RUNE, 1);
    }
    int32_t repeats() {
        settle();
        const int32_t* count = progress().ChaptersRepeatStat.get(1);
        return count ? *count : -1;
    }

    static constexpr int16_t CHAPTER = 2;
    float played = 0;
};

TEST_F(RunResults, AreTheSameForThePlayerAndTheServer) {
    ASSERT_TRUE(checkedIn());
    give("LIFE:5");
    const struct {
        const char* name;
        int32_t stages;  // −1: all of them
        bool aborted;
        int32_t repeats;
    } RUNS[] = {
        {"a run that was lost on its first stage", 0, false, -1},
        {"an aborted run", 3, true, -1},
        {"a lost run", 3, false, -1},
        {"the first won run", -1, false, 0},
        {"a repeated run", -1, false, 1},
        {"a lost repetition", 3, false, 1},
    };
    for (const auto& ended : RUNS) {
        SCOPED_TRACE(ended.name);
        begin();
        clear(ended.stages < 0 ? chapterStages() : ended.stages);
        const int32_t lives = profile().GetBonusCount(BonusType::LIFE);
        const int32_t coins = profile().GetCoins();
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
    EXPECT_EQ(profile().GetCurrentChapter(), 2);
}

}  // namespace
