/*
 * Drives the shared clocks through World::frame and checks which of them obey the time scale,
 * restarting them before and after so that no other test sees their state.
 */
#include "runtime/base/Time.h"

#include <gtest/gtest.h>

#include "runtime/scene/World.h"

namespace Runtime {
namespace {

TEST(Clocks, MoveTogetherAndPauseOnlyTheGame) {
    Time::restart();
    Time::simulate(1'000'000);
    for (int i = 0; i < 60; ++i) World::frame(1.0f / 60);
    EXPECT_EQ(Time::realMillis(), 1000);
    EXPECT_EQ(Time::utcMillis(), 1'001'000);
    EXPECT_FLOAT_EQ(Time::gameTime(), 1);
    Time::setScale(0);
    // At scale 0 the real clock still goes from 1 to 1.5 s.
    World::frame(0.5f);
    EXPECT_EQ(Time::delta(), 0);
    EXPECT_EQ(Time::unscaledDelta(), 0.5f);
    EXPECT_FLOAT_EQ(Time::gameTime(), 1);
    EXPECT_FLOAT_EQ(Time::realTime(), 1.5f);
    EXPECT_EQ(Time::utcMillis(), 1'001'500);
    EXPECT_EQ(Time::frameNumber(), 61);
    Time::restart();
}

}  // namespace
}  // namespace Runtime
