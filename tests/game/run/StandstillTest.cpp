/*
 * Lets the app sleep through a single frame of eight hours and checks that the server clock and
 * the energy catch up, while a run played afterwards counts just its own time.
 */
#include "../../common/ChapterPlayer.h"
#include "../../gui/battle/StageTest.h"
#include "data/ServerTimeSynchronization.h"
#include "runtime/system/App.h"

namespace {

using Standstill = StageTest;

TEST_F(Standstill, OfASleepingMachineBringsEnergyButAddsNothingToTheRun) {
    constexpr int32_t NIGHT = 8 * 60 * 60;
    const auto& clock = the<Korvath::Model::ServerTimeSynchronization>();
    const int64_t evening = clock.GetCurrentServerTime();
    profile().SetEnergy(0);
    profile().SetLastEnergyUpdateTime(evening);
    probe->app().frameAfter(NIGHT);
    EXPECT_NEAR(static_cast<double>(clock.GetCurrentServerTime()), static_cast<double>(evening + NIGHT), 1);
    EXPECT_TRUE(until([] { return profile().GetEnergy() == Korvath::Settings::GameSettings::MAX_ENERGY; }));

    ASSERT_TRUE(ChapterPlayer(*probe).play([] { return run().stageProgress > 0; }, 600));
    EXPECT_GT(run().duration, 0);
    // The night had 28800 seconds, so a duration that included it would be far above 600.
    EXPECT_LT(run().duration, 600);
}

}  // namespace
