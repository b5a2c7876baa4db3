#pragma once

#include <vector>

#include "runtime/base/Vectors.h"

namespace Runtime {

// What a pointer did, on its way from Input to the widgets.
struct PointerEvent {
    enum class Kind { Down, Move, Up, Cancel, Wheel };
    Kind kind;
    int pointer;
    Vector2 position;
    Vector2 turn;  // of the wheel
};

void sendPointerEvents(const std::vector<PointerEvent>& events);

}  // namespace Runtime
