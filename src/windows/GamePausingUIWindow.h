#pragma once

#include "windows/BaseUIWindow.h"

namespace Korvath::GUI::Common {

// A tracked window in front of a running stage, which waits as long as any of them is open.
class GamePausingUIWindow : public BaseUIWindow {};

}  // namespace Korvath::GUI::Common
