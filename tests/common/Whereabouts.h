#pragma once

#include <string>

#include "runtime/system/Probe.h"

// What there is to know about a stage that doesn't end: its waves, who lives where, and what is open.
std::string whereabouts(const Runtime::Probe& probe);
