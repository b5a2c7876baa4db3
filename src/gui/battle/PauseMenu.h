#pragma once

#include "data/EnumsNames.h"
#include "runtime/base/Names.h"
#include "windows/GamePausingUIWindow.h"
#include "windows/TweenableWindow.h"

namespace Korvath::Utils {
class ObjectPool;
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
    void OnSoundSettingsChanged(bool on);

    void describe(Runtime::Fields& fields) override;

private:
    using AbilityType = Model::Abilities::AbilityType;

    void ShowAbilities();
    void AddAbility(AbilityType type);
    void ReadSound();

    Runtime::Ref<Runtime::SceneObject> abilityCellsContainer;
    Runtime::Ref<::Korvath::Utils::ObjectPool> abilityCellsPool;
    Runtime::Ref<Runtime::Toggle> soundBtn;
    Runtime::Ref<Runtime::SceneObject> soundController;  // active while there is sound
};

}  // namespace Korvath::GUI::Pause
