/*
 * Runs routines on the singleton's component and builds the pausable RoutineTask on top of that. A
 * finish callback is a second routine that waits for the first one's handle.
 */
#include "common/RoutineManager.h"

namespace Korvath::Utils {

namespace {

// The parameters are taken by value because a coroutine keeps them in its frame, where they
// outlast the caller's.
Runtime::Routine callAfter(Runtime::RoutineHandle awaited, std::function<void()> onFinish) {
    co_await Runtime::ended(awaited);
    onFinish();
}

}  // namespace

Runtime::RoutineHandle RoutineManager::Start(Runtime::Routine routine) {
    return Runtime::start(Instance(), std::move(routine));
}

Runtime::RoutineHandle RoutineManager::Start(Runtime::Routine routine, std::function<void()> onFinish) {
    return Start(callAfter(Start(std::move(routine)), std::move(onFinish)));
}

void RoutineManager::Stop(const Runtime::Routine& routine) { Runtime::stop(routine); }
void RoutineManager::Stop(const Runtime::RoutineHandle& handle) { Runtime::stop(handle); }

void RoutineTask::Start() {
    if (state == RoutineTaskState::Started) return;
    // Empty only before the first Start; after a pause the kept routine is started again, and
    // after a stop the new one that Stop made.
    if (!routine) routine = make();
    RoutineManager::Start(routine);
    // The state stays Started when the routine ends by itself, so running it again takes a Stop
    // first.
    state = RoutineTaskState::Started;
}

void RoutineTask::Pause() {
    if (state != RoutineTaskState::Started) return;
    RoutineManager::Stop(routine);
    state = RoutineTaskState::Paused;
}

void RoutineTask::Stop() {
    if (state == RoutineTaskState::Stopped) return;
    // A paused routine was already stopped by Pause.
    if (state == RoutineTaskState::Started) RoutineManager::Stop(routine);
    routine = make();
    state = RoutineTaskState::Stopped;
}

}  // namespace Korvath::Utils
