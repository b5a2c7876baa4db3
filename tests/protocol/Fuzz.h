#pragma once

#include <vector>

#include "runtime/base/Bytes.h"

// One input from outside, read in every way that the protocol offers. Errors are fine; what was read must come back
// from its own forms as it is, or the program ends.
void readAsOutsider(Runtime::BytesView input);

// Good inputs to begin with: every command, in each form.
std::vector<Runtime::Bytes> seeds();
