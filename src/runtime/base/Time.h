#pragma once

#include <cstdint>

#include "runtime/base/Date.h"

// The clocks of the frame. They stand still while a frame runs, except that the wall clock and realMillis are real ones
// unless they are simulated.
namespace Runtime::Time {

float delta();     // scaled seconds since the last frame, 0 while paused
float gameTime();  // scaled seconds since start
double exactGameTime();
float unscaledDelta();  // unscaled seconds since the last frame
float realTime();       // unscaled seconds since start, as they were played
float sinceStart();     // with those that weren't: the machine slept, or a frame took too long
int64_t realMillis();   // monotonic
int64_t utcMillis();    // wall clock, since 1970
Date localNow();        // wall clock
Date utcNow();
int64_t frameNumber();

float scale();
void setScale(float scale);  // 0 pauses, 1 resumes

constexpr float FIXED_STEP = 0.02f;

// For whoever plays the frames.
void advance(float seconds);       // the frame's own part
void skip(double seconds);         // no frame plays them
void restart();                    // all clocks at zero, the wall clock real
void simulate(int64_t utcMillis);  // from here on the wall clock and realMillis move with the frames only

}  // namespace Runtime::Time
