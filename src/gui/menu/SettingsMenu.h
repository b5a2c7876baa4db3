#pragma once

#include <string>
#include <vector>

#include "gui/menu/MainMenuTab.h"
#include "runtime/base/Names.h"

namespace Korvath::GUI::Main {

// Sound, music, language and graphics. Each choice holds at once and after a restart.
class SettingsMenu : public MainMenuTab {
public:
    static constexpr const char *GRAPHIC_OPTION = "GraphicsSettings", *GRAPHIC_HIGH = "high",
                                *GRAPHIC_MEDIUM = "medium", *GRAPHIC_LOW = "low";

    void Init();
    // The profile is known. `socialPlatformId` is the linked account's login, empty without one.
    void InitId(int32_t id, const std::string& socialPlatformId);
    // While a video plays. The player's switches and what is stored stay.
    void TemporaryMute(bool value);

    // What the player taps.
    void OnSoundSettingsChanged(bool value);
    void OnMusicSettingsChanged(bool value);
    void TouchMusicController(bool musicIsOn);
    void OnLanguageChanged(int index);
    void OnSocialPageBtnClick();
    void OnPhotoPageBtnClick();

    // The publisher's pages, for whoever asks the player to agree to them. Without an address they aren't offered.
    static bool HasPublisherSite();
    void OpenTermsOfUse();
    void OpenPrivacyPolicy();

    void describe(Runtime::Fields& fields) override;
    void onEnabled() override;

private:
    void SetupAppLanguage();
    void SetupLinks();
    void InitGraphicsSettings();
    void ReInitGraphicsSettings();
    void OnGraphicsChanged(bool on);

    Runtime::Ref<Runtime::Text> uID, debugInfo;
    Runtime::Ref<Runtime::Dropdown> languageSettings;
    Runtime::Ref<Runtime::Toggle> soundBtn, musicBtn;
    Runtime::Ref<Runtime::Toggle> highGraphicsBtn, mediumGraphicsBtn, lowGraphicsBtn;
    Runtime::Ref<Runtime::Button> socialPageBtn, photoPageBtn, termsBtn, privacyBtn;
    Runtime::Ref<Runtime::SceneObject> soundController, musicController;  // silent while inactive
    std::vector<Runtime::Ref<Runtime::SceneObject>> muted;                // for the video
    std::vector<std::string> langs;
    bool inited = false;
};

}  // namespace Korvath::GUI::Main
