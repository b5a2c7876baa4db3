#pragma once

// Quits when the back key is pressed twice in a row.
namespace Korvath::GUI::Utils::ExitApplicationUtils {

inline constexpr float PRESS_DELAY = 2;  // seconds within which the second press counts

void OnExit();
void doExit();

}  // namespace Korvath::GUI::Utils::ExitApplicationUtils
