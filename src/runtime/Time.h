#pragma once

#include <cstdint>

#include "runtime/Date.h"

// The clocks of the frame. All of them stand still while a frame runs, wall clock and realMillis excepted.
namespace Runtime::Time {

float delta();          // scaled seconds since the last frame, 0 while paused
float gameTime();       // scaled seconds since start
float unscaledDelta();  // unscaled seconds since the last frame
float realTime();       // unscaled seconds since start
int64_t realMillis();   // monotonic
int64_t utcMillis();    // wall clock, since 1970
Date localNow();        // wall clock
Date utcNow();
int64_t frameNumber();

float scale();
void setScale(float scale);  // 0 pauses, 1 resumes

constexpr float FIXED_STEP = 0.02f;

}  // namespace Runtime::Time
