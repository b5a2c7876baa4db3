#pragma once

#include "runtime/base/Vectors.h"

// The window's size, or the one that a headless run was asked for. It stays while the program runs.
namespace Runtime::Screen {

int width();
int height();
Box2 safeArea();  // pixels, origin at the lower left

}  // namespace Runtime::Screen
