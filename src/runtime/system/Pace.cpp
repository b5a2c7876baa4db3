#include "runtime/system/Pace.h"

#include <algorithm>
#include <thread>

namespace Runtime {

using std::chrono::milliseconds;

static constexpr auto ATTENTION = milliseconds(1500);  // so long somebody looks closely after a touch

// Smooth edges alone take a processor as long as all the rest, so it never begins with them.
Pace::Pace(bool byProcessor, int mostEase) : byProcessor(byProcessor), most(mostEase), level(byProcessor ? 1 : 0) {}

void Pace::begin() { begun = Clock::now(); }

void Pace::end() {
    constexpr auto LATE = milliseconds(14), QUICK = milliseconds(6);
    constexpr int PATIENCE = 20, CONFIDENCE = 300;  // frames
    if (!byProcessor) return;
    const auto taken = Clock::now() - begun;
    lateFrames = taken > LATE ? lateFrames + 1 : 0;
    quickFrames = taken < QUICK ? quickFrames + 1 : 0;
    const int change = lateFrames == PATIENCE ? 1 : quickFrames == CONFIDENCE ? -1 : 0;
    if (change == 0) return;
    level = std::clamp(level + change, 1, most);
    lateFrames = quickFrames = 0;
}

void Pace::touch() { touched = Clock::now(); }

bool Pace::unwatched() const {
    constexpr auto MOMENT = milliseconds(45);
    return byProcessor && Clock::now() - touched > ATTENTION && Clock::now() - begun < MOMENT;
}

milliseconds Pace::patience(bool veiled) const {
    constexpr milliseconds EVERY_OTHER_FRAME(25), BREATH(110), STANDSTILL(1000);
    if (!byProcessor) return {};
    if (veiled) return STANDSTILL;
    if (Clock::now() - touched > ATTENTION) return BREATH;
    return level == most ? EVERY_OTHER_FRAME : milliseconds();
}

void Pace::rest(int frameRate) {
    if (frameRate <= 0) return;
    const auto now = Clock::now();
    due = std::max(due + std::chrono::nanoseconds(1'000'000'000 / frameRate), now);
    if (due - now > milliseconds(1)) std::this_thread::sleep_until(due);
}

}  // namespace Runtime
