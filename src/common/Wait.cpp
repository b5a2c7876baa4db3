/*
 * Runs an action later by means of coroutines. The public methods hand their arguments to a
 * routine that suspends until its moment has come and then calls the action. begin() starts these
 * routines on the Wait singleton and not on the caller, which is why StopWaiting can end them all
 * at once.
 */
#include "common/Wait.h"

namespace Korvath::Utils {

namespace {

using Runtime::Action;
using Runtime::Routine;

// Parameters of these routines are taken by value: the coroutine keeps its own copies, while a
// reference could dangle after the first suspension.
Routine afterSeconds(float delay, Action<> action) {
    co_await Runtime::seconds(delay);
    action();
}

Routine afterFrames(int frames, Action<> action) {
    for (int passed = 0; passed < frames; ++passed) co_await Runtime::nextFrame();
    action();
}

Routine afterDrawing(Action<> action) {
    co_await Runtime::frameEnd();
    action();
}

Routine afterDownload(std::shared_ptr<Runtime::Stepper> download, Action<> action) {
    co_await Runtime::stepped(download);
    action();
}

Routine afterCondition(std::function<bool()> condition, Action<> action) {
    // The condition usually reads the same owner as the action.
    while (action.alive() && condition()) co_await Runtime::nextFrame();
    // Also reached when the owner is gone; the action isn't called then.
    action();
}

void begin(Routine routine) { Runtime::start(Wait::Instance(), std::move(routine)); }

}  // namespace

void Wait::ForSeconds(float delay, Action<> action) { begin(afterSeconds(delay, std::move(action))); }
void Wait::ForNextFrame(Action<> action) { ForFrames(1, std::move(action)); }
void Wait::ForFrames(int frames, Action<> action) { begin(afterFrames(frames, std::move(action))); }
void Wait::ForEndOfFrame(Action<> action) { begin(afterDrawing(std::move(action))); }

void Wait::WhenDownload(std::shared_ptr<Runtime::Stepper> download, Action<> action) {
    begin(afterDownload(std::move(download), std::move(action)));
}

void Wait::While(std::function<bool()> condition, Action<> action) {
    begin(afterCondition(std::move(condition), std::move(action)));
}

void Wait::StopWaiting() { Runtime::stopAll(Instance()); }

}  // namespace Korvath::Utils
