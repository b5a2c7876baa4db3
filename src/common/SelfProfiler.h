#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

#include "common/Compatibility.h"
#include "common/DebugManifold.h"

namespace com::quorvane::common::utils {

// Counts and times named topics while it runs, in all, by duration and by frame, and keeps the last diagnostic records.
// Topics are set up before it starts; then any thread may add samples. Times are ticks of its own clock.
class SelfProfiler {
public:
    static constexpr const char* TOTAL_NAME = "_TOTAL";
    static constexpr const char* UPDATE_GAME = "update_game";
    static constexpr const char* FRAME_NAME = "frame";
    static constexpr const char* PHYSICS_NAME = "physics";
    static constexpr const char* PING_NAME = "ping";
    static constexpr const char* MATH_NAME = "math";
    static constexpr const char* COLLISION_NAME = "collision";
    static constexpr const char* SNAPSHOT_NAME = "snapshot";
    static constexpr const char* SYNC_NAME = "sync";
    static constexpr const char* NAVIGATOR_NAME = "navigator";
    static constexpr const char* BOT_FRAME_NAME = "bot_frame";

    using Slots = std::vector<int64_t>;  // upper bounds in microseconds, ascending
    using SampleFilter = std::function<bool(int calls, int64_t elapsed)>;
    using Manifold = std::shared_ptr<const Quorvane::Utils::DebugManifold>;

    class Topic {
    public:
        bool hasDetails() const { return !timeSlots.empty(); }
        std::string ToString() const;

        std::string name;
        int ix = 0;
        Slots timeSlots;
        std::vector<int64_t> callSlots;  // how many single calls ended in each slot
        SampleFilter sampleFilter;
        int64_t totalCalls = 0;
        int64_t totalTime = 0;

    private:
        friend class SelfProfiler;
        void reset();
        std::mutex lock;
    };

    static void build(std::function<int()> currentFrame, Slots defaultTimeSlots, int startFrame, int frames,
                      int manifoldsSize);
    static void start();
    static void stop();
    static bool isEnabled();
    static bool isEnabled(const std::string& topic);

    static void addTopic(const std::string& name);
    static void addTopic(const std::string& name, Slots slots, SampleFilter filter = {});
    static bool hasTopic(const std::string& name) { return get(name) != nullptr; }
    static const Topic* get(const std::string& name);
    static std::vector<const Topic*> listTopics();

    static int64_t now();  // 0 while it is off
    static int64_t microseconds(int64_t ticks);
    static int64_t milliseconds(int64_t ticks);

    static void logSample(const std::string& name, int64_t startTicks);
    static void logElapsed(const std::string& name, int64_t ticks, int calls);
    static void logElapsedMills(const std::string& name, int64_t mills, int calls);
    // Repeats the action for at least that long and records the runs.
    static void profile(const std::function<void()>& action, int64_t timeMicroseconds, const std::string& topic);

    static int getStartFrame();
    static int getEndFrame();
    static int getFrameStatsLength();
    // Calls and time of a topic, frame after frame.
    static void dumpFrameStat(const Topic& topic, std::span<std::pair<int64_t, int64_t>> output);

    static bool isManifoldEnabled();
    static void logManifold(Manifold manifold);
    // The kept records of one type, sorted.
    template <class T>
    static std::vector<std::shared_ptr<const T>> dumpManifolds() {
        std::vector<std::shared_ptr<const T>> found;
        for (const Manifold& kept : manifolds()) {
            if (auto match = std::dynamic_pointer_cast<const T>(kept)) found.push_back(std::move(match));
        }
        Quorvane::Common::Compatibility::sort(found, [](const auto& a, const auto& b) { return a->CompareTo(*b); });
        return found;
    }

private:
    static std::vector<Manifold> manifolds();
};

}  // namespace com::quorvane::common::utils
