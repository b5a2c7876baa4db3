#pragma once

#include <string_view>

#include "runtime/base/Json.h"

namespace Runtime {

class Probe;

// What the probe can be asked for in one line of text: "tap Gui/Ok". Words with spaces stand in quotation marks.
Value performLine(Probe& probe, std::string_view line);

}  // namespace Runtime
