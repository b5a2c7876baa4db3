#pragma once

#include "runtime/base/Signal.h"
#include "runtime/base/Vectors.h"

// The window's size, or the one that a headless run was asked for.
namespace Runtime::Screen {

int width();
int height();
Box2 safeArea();  // pixels, origin at the lower left

void resize(int width, int height);
Signal<>& resized();  // for whoever computed something from the size

}  // namespace Runtime::Screen
