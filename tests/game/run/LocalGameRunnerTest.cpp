/*
 * Plays a chapter made of many short stage ranges and checks the layouts the run has recorded. The
 * altered chapter has to be in the repository before the scene is loaded by its name.
 */
#include <set>

#include "../../gui/battle/StageTest.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonChapterHelper.h"
#include "game/run/SceneLoader.h"

namespace {

using GameRuns = StageTest;

// In so many short ranges of stages, a room that could come again too early does so in one of them.
TEST_F(GameRuns, MeetEachRoomOfARangeBeforeAnyComesAgain) {
    using namespace Korvath::Game::Config;
    constexpr int32_t ROOMS = 3, RANGES = 12;
    const auto chapter =
        std::make_shared<Chapter::Json::JsonChapterDef>(*JsonChapterHelper::LoadChapterDef("Chapter2"));
    Chapter::Json::JsonChapterStageDef range;
    range.levels.assign(ROOMS, chapter->GetChapterStagesDef(0)->Levels().front());
    chapter->stageDefs = {range};  // where the run begins
    for (int32_t i = 0; i < RANGES; ++i) {
        // Each range starts right after the one before it, so none overlap: from an end of 0 come
        // 1 to 3, then 4 to 6.
        range.fromStage = range.toStage + 1;
        range.toStage += ROOMS;
        chapter->stageDefs.push_back(range);
    }
    the<ConfigRepository>().AddChapterDef("Chapter2", chapter);
    bool entered = false;
    the<Korvath::Scene::SceneLoader>().LoadScene(std::string_view("Chapter2"), [&](bool ok) { entered = ok; });
    ASSERT_TRUE(until([&] { return entered && context.playerHero; }));

    for (int32_t stage = 1; stage <= range.toStage; ++stage) enterNextStage();
    const auto& met = run().passedLayouts;
    ASSERT_EQ(met.size(), static_cast<size_t>(range.toStage));
    // The size check above keeps this stride within the list: 36 layouts make twelve blocks of
    // three.
    for (auto first = met.begin(); first != met.end(); first += ROOMS)
        EXPECT_EQ(std::set(first, first + ROOMS).size(), static_cast<size_t>(ROOMS));
}

}  // namespace
