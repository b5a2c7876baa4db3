#pragma once

#include <functional>

#include "common/SingletonBehaviour.h"
#include "runtime/base/Enum.h"
#include "runtime/scene/Routine.h"

namespace Korvath::Utils {

// Routines for classes that are no components.
class RoutineManager : public SingletonBehaviour<RoutineManager> {
public:
    static Runtime::RoutineHandle Start(Runtime::Routine routine);
    // Stopping the given handle drops `onFinish`; the routine itself runs on.
    static Runtime::RoutineHandle Start(Runtime::Routine routine, std::function<void()> onFinish);
    static void Stop(const Runtime::Routine& routine);
    static void Stop(const Runtime::RoutineHandle& handle);
};

enum class RoutineTaskState { Started, Paused, Stopped };

// A routine that can be paused, and begun anew after a stop.
class RoutineTask {
public:
    explicit RoutineTask(std::function<Runtime::Routine()> make) : make(std::move(make)) {}

    RoutineTaskState State() const { return state; }
    void Start();
    void Pause();
    void Stop();

private:
    RoutineTaskState state = RoutineTaskState::Stopped;
    std::function<Runtime::Routine()> make;
    Runtime::Routine routine;
};

}  // namespace Korvath::Utils
