#pragma once

#include "gui/framework/BaseUIWindow.h"

namespace Korvath::GUI::Common {

// A tracked window in front of a running stage, which waits as long as any of them is shown.
class GamePausingUIWindow : public BaseUIWindow {
public:
    void Show() override;
    void Hide() override;

    void onDisabled() override;
};

}  // namespace Korvath::GUI::Common
