#pragma once

#include "gui/framework/BaseUIWindow.h"

namespace Korvath::GUI::Common {

// A tracked window in front of a running stage.
class GamePausingUIWindow : public BaseUIWindow {};

}  // namespace Korvath::GUI::Common
