/*
 * Checks how the profiler sorts timings by duration and by frame, and how it keeps a limited
 * number of event records. Its state is static and shared, so the tests begin with a build of
 * their own.
 */
#include "common/SelfProfiler.h"

#include <gtest/gtest.h>

namespace {

using Korvath::Utils::ArbitraryEventManifold;
using Profiler = com::quorvane::common::utils::SelfProfiler;

TEST(SelfProfiler, SortsSamplesByDurationAndFrame) {
    int frame = 5;
    // The source refers to the local variable, so assigning to it moves the profiler to another
    // frame.
    Profiler::build([&] { return frame; }, {50, 100}, 5, 2, 0);
    Profiler::addTopic("ping");
    // Samples logged before the start are dropped.
    Profiler::logElapsedMills("ping", 1, 1);
    EXPECT_EQ(Profiler::now(), 0);
    EXPECT_EQ(Profiler::get("ping")->totalCalls, 0);

    Profiler::start();
    for (const int64_t microseconds : {10, 50, 500}) Profiler::logElapsed("ping", microseconds * 1000, 1);
    frame = 6;
    Profiler::logElapsed("ping", 7, 4);
    frame = 7;
    Profiler::logElapsed("ping", 1, 1);
    Profiler::stop();

    const Profiler::Topic& ping = *Profiler::get("ping");
    EXPECT_EQ(ping.callSlots, (std::vector<int64_t>{2, 2}));
    // The last argument counts calls: 1 + 1 + 1 + 4 + 1 = 8.
    EXPECT_EQ(ping.totalCalls, 8);
    std::vector<std::pair<int64_t, int64_t>> frames(3, {-1, -1});
    Profiler::dumpFrameStat(ping, frames);
    // Frame 5 sums 10, 50 and 500 µs to 560,000 ns. Frame 7 lies beyond the two frames kept, so
    // the third pair retains its filler.
    EXPECT_EQ(frames, (std::vector<std::pair<int64_t, int64_t>>{{3, 560'000}, {4, 7}, {-1, -1}}));
}

TEST(SelfProfiler, BearsATopicThatComesLate) {
    Profiler::build([] { return 0; }, {}, 0, 1, 0);
    Profiler::start();
    Profiler::addTopic("late");
    Profiler::logElapsed("late", 7, 1);
    Profiler::stop();
    EXPECT_EQ(Profiler::get("late")->totalTime, 7);
}

TEST(SelfProfiler, KeepsTheLastRecords) {
    Profiler::build({}, {}, 0, 0, 3);
    for (int i = 1; i <= 5; ++i) Profiler::logManifold(std::make_shared<ArbitraryEventManifold>(i, 0, "e", ""));
    std::vector<int64_t> kept;
    for (const auto& event : Profiler::dumpManifolds<ArbitraryEventManifold>()) kept.push_back(event->timestamp);
    // Of five records the newest three remain, oldest first.
    EXPECT_EQ(kept, (std::vector<int64_t>{3, 4, 5}));
}

}  // namespace
