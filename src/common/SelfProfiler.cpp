/*
 * Keeps one process-wide State that the static methods share. The order is build, addTopic, start,
 * then samples: build drops the old topics, and start sizes the frame rows by the number of
 * topics. logSample, logElapsedMills and profile all end in logElapsed, which updates totals,
 * duration slots and the current frame's row under the topic's lock. Diagnostic records take a
 * path of their own, through a ring with a separate lock.
 */
#include "common/SelfProfiler.h"

#include <atomic>
#include <chrono>
#include <map>

#include "runtime/base/Text.h"

namespace com::quorvane::common::utils {

namespace {

using Clock = std::chrono::steady_clock;
// Ticks in a second: a clock that counts nanoseconds gives 1,000,000,000.
constexpr int64_t FREQUENCY = Clock::period::den / Clock::period::num;

struct State {
    std::atomic<bool> enabled = false;
    Clock::time_point started;
    std::function<int()> currentFrame;
    SelfProfiler::Slots defaultTimeSlots;
    std::map<std::string, std::unique_ptr<SelfProfiler::Topic>> topics;

    int startFrame = 0;
    std::vector<std::vector<std::pair<int64_t, int64_t>>> frameStats;  // by frame and topic: calls and time

    std::vector<SelfProfiler::Manifold> manifolds;
    size_t manifoldIx = 0;
    std::mutex manifoldLock;
};

State& state() {
    static State state;
    return state;
}

}  // namespace

std::string SelfProfiler::Topic::ToString() const {
    return Runtime::format("[{0} ix={1} calls={2} ticks={3}]", name, ix, totalCalls, totalTime);
}

void SelfProfiler::Topic::reset() {
    totalCalls = totalTime = 0;
    // One counter for each bound, so the slots must be set before this runs.
    callSlots.assign(timeSlots.size(), 0);
}

void SelfProfiler::build(std::function<int()> currentFrame, Slots defaultTimeSlots, int startFrame, int frames,
                         int manifoldsSize) {
    stop();
    // Destroys the topics, so pointers from get and listTopics must not be used after a build.
    state().topics.clear();
    // Tests currentFrame before it is moved from below. Without it, or with no frames, there are
    // no rows and logElapsed keeps no numbers by frame.
    state().frameStats.assign(currentFrame && frames > 0 ? frames : 0, {});
    state().currentFrame = std::move(currentFrame);
    state().defaultTimeSlots = std::move(defaultTimeSlots);
    state().startFrame = startFrame;
    state().manifolds.assign(std::max(manifoldsSize, 0), nullptr);
    state().manifoldIx = 0;
}

void SelfProfiler::start() {
    for (const auto& [name, topic] : state().topics) topic->reset();
    // A row has one column for each topic known now. Earlier numbers are cleared, so they have to
    // be read before a restart.
    for (auto& frame : state().frameStats) frame.assign(state().topics.size(), {});
    state().started = Clock::now();
    // Set last: a thread that sees the flag also sees the cleared counters and the new start time.
    state().enabled = true;
}

// Clears just the flag, so the results stay readable.
void SelfProfiler::stop() { state().enabled = false; }
bool SelfProfiler::isEnabled() { return state().enabled; }
bool SelfProfiler::isEnabled(const std::string& topic) { return isEnabled() && hasTopic(topic); }

// Takes the slots given to build, which therefore has to come first.
void SelfProfiler::addTopic(const std::string& name) { addTopic(name, state().defaultTimeSlots); }

void SelfProfiler::addTopic(const std::string& name, Slots slots, SampleFilter filter) {
    auto topic = std::make_unique<Topic>();
    topic->name = name;
    // The number of topics so far, so with distinct names each topic gets a column of its own in
    // the frame rows.
    topic->ix = static_cast<int>(state().topics.size());
    topic->timeSlots = std::move(slots);
    topic->sampleFilter = std::move(filter);
    topic->reset();
    state().topics[name] = std::move(topic);
}

const SelfProfiler::Topic* SelfProfiler::get(const std::string& name) {
    const auto found = state().topics.find(name);
    return found == state().topics.end() ? nullptr : found->second.get();
}

std::vector<const SelfProfiler::Topic*> SelfProfiler::listTopics() {
    std::vector<const Topic*> topics;
    for (const auto& [name, topic] : state().topics) topics.push_back(topic.get());
    return topics;
}

int64_t SelfProfiler::now() { return isEnabled() ? (Clock::now() - state().started).count() : 0; }
// Multiplies before dividing to keep the fraction until the end: 1,500 ticks of a nanosecond clock
// give 1.
int64_t SelfProfiler::microseconds(int64_t ticks) { return ticks * 1'000'000 / FREQUENCY; }
int64_t SelfProfiler::milliseconds(int64_t ticks) { return ticks * 1'000 / FREQUENCY; }

// While the profiler is off, now() gives 0 and logElapsed drops the sample.
void SelfProfiler::logSample(const std::string& name, int64_t startTicks) { logElapsed(name, now() - startTicks, 1); }

void SelfProfiler::logElapsedMills(const std::string& name, int64_t mills, int calls) {
    logElapsed(name, mills * FREQUENCY / 1000, calls);
}

void SelfProfiler::logElapsed(const std::string& name, int64_t ticks, int calls) {
    if (!isEnabled(name)) return;
    // The name was just found, so the brackets insert nothing. The map itself has no lock, which
    // is why topics mustn't be added while threads record.
    Topic& topic = *state().topics[name];
    // Runs before the lock is taken, so several threads may be inside one filter at once.
    if (topic.sampleFilter && !topic.sampleFilter(calls, ticks)) return;

    const std::lock_guard recording(topic.lock);
    topic.totalCalls += calls;
    topic.totalTime += ticks;
    // A batch gives just a sum, not how long its single calls took, so it is left out of the
    // slots.
    if (topic.hasDetails() && calls == 1) {
        // Finds the first bound above the duration. With bounds 10 and 100, 5 goes to slot 0 and
        // 10 to slot 1; 250 lies past the end and is put into slot 1 as well.
        const auto slot = std::ranges::upper_bound(topic.timeSlots, microseconds(ticks)) - topic.timeSlots.begin();
        ++topic.callSlots[std::min<size_t>(slot, topic.callSlots.size() - 1)];
    }
    if (!state().currentFrame) return;
    // Rows count from the start frame: with a start of 100, frame 103 is row 3. Frames outside the
    // rows still count in the totals.
    const int frame = state().currentFrame() - state().startFrame;
    if (frame < 0 || frame >= getFrameStatsLength()) return;
    auto& row = state().frameStats[frame];
    if (static_cast<size_t>(topic.ix) >= row.size()) return;  // the topic came after the start
    auto& [frameCalls, frameTime] = row[topic.ix];
    frameCalls += calls;
    frameTime += ticks;
}

void SelfProfiler::profile(const std::function<void()>& action, int64_t timeMicroseconds, const std::string& topic) {
    // Reads the clock directly, because now() stays 0 while the profiler is off and the loop would
    // not end.
    const auto begin = Clock::now();
    int64_t ticks = 0;
    int runs = 0;
    // The action runs at least once, even for a time of 0.
    do {
        action();
        ++runs;
        ticks = (Clock::now() - begin).count();
    } while (microseconds(ticks) < timeMicroseconds);
    logElapsed(topic, ticks, runs);
}

int SelfProfiler::getStartFrame() { return state().startFrame; }
// The first frame past the rows: a start of 100 with 50 rows gives 150.
int SelfProfiler::getEndFrame() { return state().startFrame + getFrameStatsLength(); }
int SelfProfiler::getFrameStatsLength() { return static_cast<int>(state().frameStats.size()); }

void SelfProfiler::dumpFrameStat(const Topic& topic, std::span<std::pair<int64_t, int64_t>> output) {
    const auto& frames = state().frameStats;
    // Output beyond the recorded frames is left untouched; a topic without a column gives zeros.
    for (size_t i = 0; i < std::min(output.size(), frames.size()); ++i) {
        const bool counted = static_cast<size_t>(topic.ix) < frames[i].size();
        output[i] = counted ? frames[i][topic.ix] : std::pair<int64_t, int64_t>();
    }
}

// Depends on the size given to build, not on start and stop.
bool SelfProfiler::isManifoldEnabled() { return !state().manifolds.empty(); }

void SelfProfiler::logManifold(Manifold manifold) {
    if (!isManifoldEnabled()) return;
    const std::lock_guard keeping(state().manifoldLock);
    state().manifolds[state().manifoldIx] = std::move(manifold);
    // Wraps around, so with room for 3 the fourth record replaces the first.
    state().manifoldIx = (state().manifoldIx + 1) % state().manifolds.size();
}

std::vector<SelfProfiler::Manifold> SelfProfiler::manifolds() {
    const std::lock_guard reading(state().manifoldLock);
    // Hands out a copy, so the caller can go through it without the lock; the shared pointers keep
    // records alive after they are replaced.
    return state().manifolds;
}

}  // namespace com::quorvane::common::utils
