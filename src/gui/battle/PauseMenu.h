#pragma once

#include "gui/framework/GamePausingUIWindow.h"
#include "gui/framework/TweenableWindow.h"

namespace Runtime {
class Toggle;
}

namespace Korvath::GUI::Pause {

// Holds the stage still: the abilities so far, the sound, and the way out.
class PauseMenu : public Common::TweenableWindow<Common::GamePausingUIWindow> {
public:
    void Init() override;
    void Show() override;
    void Hide() override;

    void OnResumeClick();
    void OnHomeClick();

    void describe(Runtime::Fields& fields) override;

private:
    void ReadSound();
    void OnSoundSettingsChanged(bool on);

    Runtime::Ref<Runtime::Toggle> soundBtn;
    Runtime::Ref<Runtime::SceneObject> soundController;  // active while there is sound
};

}  // namespace Korvath::GUI::Pause
