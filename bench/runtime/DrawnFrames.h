#pragma once

#include <benchmark/benchmark.h>

namespace Runtime {

// Draws whole frames of the program that runs, as fast as it can. Then the counters get the milliseconds of each part,
// with the card made to finish one before the next begins. It needs no display.
void measureDrawnFrames(benchmark::State& state);

}  // namespace Runtime
