#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "gui/menu/MainMenuTab.h"

namespace Runtime {
class Dropdown;
class Text;
class Toggle;
}  // namespace Runtime

namespace Korvath::GUI::Main {

// Sound, music and language. Each choice holds at once and after a restart.
class SettingsMenu : public MainMenuTab {
public:
    void Init();
    void InitId(int32_t id);

    void describe(Runtime::Fields& fields) override;

private:
    void SetupAppLanguage();
    void OnSoundSettingsChanged(bool value);
    void OnMusicSettingsChanged(bool value);
    void OnLanguageChanged(int index);

    Runtime::Ref<Runtime::Text> uID;
    Runtime::Ref<Runtime::Dropdown> languageSettings;
    Runtime::Ref<Runtime::Toggle> soundBtn, musicBtn;
    Runtime::Ref<Runtime::SceneObject> soundController, musicController;  // silent while inactive
    std::vector<std::string> langs;
};

}  // namespace Korvath::GUI::Main
