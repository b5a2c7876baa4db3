#pragma once

#include "gui/framework/GamePausingUIWindow.h"
#include "gui/framework/TweenableWindow.h"

namespace Korvath::GUI::Pause {

// Holds the stage still: the abilities so far, the sound, and the way out.
class PauseMenu : public Common::TweenableWindow<Common::GamePausingUIWindow> {
public:
    void Init() override;
    void Show() override;
    void Hide() override;

    void OnResumeClick();
    void OnHomeClick();
};

}  // namespace Korvath::GUI::Pause
