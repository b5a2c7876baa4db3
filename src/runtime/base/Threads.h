#pragma once

#include <functional>

// The game runs on one thread. These are the two ways across its border; any thread may use them.
namespace Runtime {

// Calls on the main thread at the start of the next frame, in the order in which they were posted.
void post(std::function<void()> call);

// Runs one piece of work off the main thread. Pieces run one after another.
void background(std::function<void()> work);

// Runs what was posted so far: the frame's own part.
void runPosted();
// Forgets it instead: a program that begins answers for no earlier one.
void dropPosted();

}  // namespace Runtime
