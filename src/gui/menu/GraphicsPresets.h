#pragma once

#include <string_view>

namespace Korvath::GUI::Main {

// "high", "medium" or "low": sets what the layer below draws with, and the shadows of the scene in view.
void ApplyGraphicsPreset(std::string_view name);

}  // namespace Korvath::GUI::Main
