#pragma once

#include <cstddef>

// How often memory was asked for since the start.
size_t allocations();
