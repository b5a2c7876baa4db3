/*
 * Puts the stored sound, music, language and graphics choices into effect at the start, and stores
 * each new one as it is made. Init gives the sound, music and language widgets their values before
 * their handlers, so restoring isn't taken for a tap, and sets `inited` last. Sound and music are
 * switched by making their controller objects active or inactive. TemporaryMute works on those
 * objects alone, which is why the player's choices outlast a video.
 */
#include "gui/menu/SettingsMenu.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "features/advertising/AdvertisingBehaviour.h"
#include "features/controllers/CheckInController.h"
#include "gui/Shortcuts.h"
#include "gui/menu/GraphicsPresets.h"
#include "gui/menu/MainMenu.h"
#include "network/AbstractPlatformDependent.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "runtime/system/App.h"
#include "runtime/system/Device.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Dropdown.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "services/MainServer.h"
#include "windows/AppMenu.h"

namespace Korvath::GUI::Main {

namespace Device = Runtime::Device;
namespace Localisation = Runtime::Localisation;
namespace Preferences = Runtime::Preferences;
using Runtime::Application::setting;
using Settings::GameSettings;

namespace {

constexpr const char *SOUND = "SoundSettings", *MUSIC = "MusicSettings", *LANGUAGE = "Language";
constexpr const char *SOCIAL_PAGE = "KORVATH_SOCIAL_PAGE", *PHOTO_PAGE = "KORVATH_PHOTO_PAGE",
                     *PUBLISHER_SITE = "KORVATH_PUBLISHER_SITE";
constexpr size_t SHOWN_OF_PROCESSOR = 8;

// Trimmed, so a value of nothing but spaces counts as no choice.
std::string Stored(const char* key) { return std::string(Runtime::trim(Preferences::text(key))); }

// Also when the program is killed.
void Keep(const char* key, std::string_view value) {
    Preferences::set(key, value);
    Preferences::save();
}

void Restore(const char* key, const Runtime::Ref<Runtime::Toggle>& toggle,
             const Runtime::Ref<Runtime::SceneObject>& controller) {
    const std::string value = Stored(key);
    // Without a stored choice, both stay as the scene has them.
    if (value.empty()) return;
    // Only the exact word "on" switches on; other stored text means off.
    toggle->setValue(value == "on");
    controller->setActive(value == "on");
}

void Switch(const char* key, bool value, const Runtime::Ref<Runtime::Toggle>& toggle,
            const Runtime::Ref<Runtime::SceneObject>& controller) {
    Runtime::Audio::play("Click");
    Runtime::Console::info("{0}: {1}", key, value);
    // The toggle is set too, because the call doesn't have to come from it: Init also switches the
    // music this way.
    toggle->setValue(value);
    controller->setActive(value);
    Keep(key, value ? "on" : "off");
}

void ShowLink(const Runtime::Ref<Runtime::Button>& button, const char* address, const Runtime::Action<>& open) {
    // A page without an address in the settings has no button on the screen.
    button->object().setActive(!setting(address).empty());
    button->setHandler(open);
}

void OpenPage(const std::string& address) {
    if (!address.empty()) Device::openLink(address);
}

}  // namespace

void SettingsMenu::describe(Runtime::Fields& fields) {
    MainMenuTab::describe(fields);
    fields.ref("uID", uID);
    fields.ref("languageSettings", languageSettings);
    fields.ref("soundBtn", soundBtn);
    fields.ref("musicBtn", musicBtn);
    fields.ref("socialPageBtn", socialPageBtn);
    fields.ref("photoPageBtn", photoPageBtn);
    fields.ref("termsBtn", termsBtn);
    fields.ref("privacyBtn", privacyBtn);
    fields.ref("debugInfo", debugInfo);
    fields.ref("soundController", soundController);
    fields.ref("musicController", musicController);
    fields.ref("highGraphicsBtn", highGraphicsBtn);
    fields.ref("mediumGraphicsBtn", mediumGraphicsBtn);
    fields.ref("lowGraphicsBtn", lowGraphicsBtn);
}

void SettingsMenu::Init() {
    Restore(SOUND, soundBtn, soundController);
    Restore(MUSIC, musicBtn, musicController);
    // With the sound off and the music on, the music is switched off and on again. The order
    // matters: the last step leaves the toggle, the controller and the stored value at on.
    if (!soundBtn->value() && musicBtn->value())
        for (const bool on : {false, true}) OnMusicSettingsChanged(on);
    SetupAppLanguage();
    soundBtn->setHandler({this, &SettingsMenu::OnSoundSettingsChanged});
    musicBtn->setHandler({this, &SettingsMenu::OnMusicSettingsChanged});
    SetupLinks();
    // All of it would let others sign in as this player.
    uID->setText("ID: " + GameRegister::platformDependent->GetLogin().substr(0, 4));
    // Stays hidden until InitId finds that the server is a test one.
    debugInfo->object().setActive(false);
    InitGraphicsSettings();
    GameRegister::Get<AppMenu>()->advertising()->OnVideoToggle.add({this, &SettingsMenu::TemporaryMute});
    inited = true;
}

void SettingsMenu::InitId(int32_t id, const std::string& socialPlatformId) {
    // Replaces the piece of the login that Init has put there.
    uID->setText("ID: " + std::to_string(id));
    // The debug line is an extra: if gathering it raises, the error is logged and the ID above
    // stays.
    try {
        debugInfo->object().setActive(GameSettings::SERVER_MAIN().IsTest());
        debugInfo->setText(Runtime::format("v.{0};  LINK: {1};  U#{2};  ARCH: {3}", GameSettings::VisualVersion(),
                                           socialPlatformId.empty() ? "NO" : socialPlatformId, Device::layerVersion(),
                                           Device::processor().substr(0, SHOWN_OF_PROCESSOR)));
    } catch (const std::exception& error) {
        Runtime::Console::exception(error);
    }
}

void SettingsMenu::SetupAppLanguage() {
    // The dropdown shows translated names, while this list keeps the keys in the same order. An
    // index from the dropdown therefore leads straight back to its language, and neither list may
    // be sorted alone.
    langs = Localisation::languages();
    std::vector<std::string> langsNative;
    for (const std::string& language : langs)  // one that is headed by its own name has no term
        langsNative.push_back(Localisation::has(language) ? Localisation::translate(language) : language);
    languageSettings->setOptions(langsNative);
    std::string language = Stored(LANGUAGE);
    // A stored language that the game doesn't offer is replaced, and the replacement is stored, so
    // the next start finds a valid one.
    if (!Localisation::hasLanguage(language)) {
        language = Localisation::language();  // the device's, or English
        Keep(LANGUAGE, language);
    }
    Localisation::setLanguage(language);
    // The distance from the beginning is the dropdown's index: the third language gives 2.
    languageSettings->setValue(static_cast<int>(std::ranges::find(langs, language) - langs.begin()));
    languageSettings->setHandler({this, &SettingsMenu::OnLanguageChanged});
}

void SettingsMenu::OnLanguageChanged(int index) {
    const std::string& language = langs.at(static_cast<size_t>(index));
    Localisation::setLanguage(language);
    // Stored before the check-in controller hears that the preferences have changed.
    Keep(LANGUAGE, language);
    GameRegister::Get<Network::Controllers::CheckInController>()->OnPlayerPrefsChange();
    menu().UpdateAllParameters(true, true);
    Runtime::Audio::play("Click");
}

void SettingsMenu::OnSoundSettingsChanged(bool value) {
    Switch(SOUND, value, soundBtn, soundController);
    // When the two differ, the opposite of the sound's value is the music's own. Sound off with
    // music on passes true and restarts the music; sound on with music off passes false and leaves
    // it silent. When they are equal, the music isn't touched.
    if (value != musicBtn->value()) TouchMusicController(!value);
}

// The pause menu has the same switch.
void SettingsMenu::onEnabled() {
    const std::string sound = Stored(SOUND);
    if (!inited || sound.empty()) return;
    // The handler is off while the value is taken over, or the change could pass for a tap, with a
    // click and another write.
    soundBtn->clearHandlers();
    soundBtn->setValue(sound == "on");
    soundBtn->setHandler({this, &SettingsMenu::OnSoundSettingsChanged});
}

void SettingsMenu::OnMusicSettingsChanged(bool value) { Switch(MUSIC, value, musicBtn, musicController); }

// The music starts afresh.
void SettingsMenu::TouchMusicController(bool musicIsOn) {
    // Going through the opposite state makes even an active controller start again. The toggle and
    // the stored choice don't change.
    musicController->setActive(!musicIsOn);
    musicController->setActive(musicIsOn);
}

void SettingsMenu::TemporaryMute(bool value) {
    // What an earlier call muted comes back first, and the list is emptied. Two calls with true in
    // a row thus record the same objects again, instead of finding them inactive and forgetting
    // them.
    for (const auto& controller : std::exchange(muted, {}))
        if (controller) controller->setActive(true);
    if (!value) return;
    for (const auto& controller : {musicController, soundController}) {
        // Not recorded when already inactive, so music that the player has switched off stays
        // silent after the video.
        if (!controller->activeSelf()) continue;
        controller->setActive(false);
        // Put in front, so they come back in reverse: the sound before the music.
        muted.insert(muted.begin(), controller);
    }
}

void SettingsMenu::InitGraphicsSettings() {
    const std::string stored = Stored(GRAPHIC_OPTION);
    // Medium holds unless the stored name matches one of the three below.
    mediumGraphicsBtn->setValue(true);
    for (const auto& [name, toggle] :
         {std::pair(GRAPHIC_HIGH, highGraphicsBtn), std::pair(GRAPHIC_MEDIUM, mediumGraphicsBtn),
          std::pair(GRAPHIC_LOW, lowGraphicsBtn)}) {
        if (stored == name) toggle->setValue(true);
        toggle->setHandler({this, &SettingsMenu::OnGraphicsChanged});
    }
    ReInitGraphicsSettings();
}

void SettingsMenu::ReInitGraphicsSettings() {
    // High is asked first, then medium; low is what remains when neither is on.
    const char* preset = highGraphicsBtn->value()     ? GRAPHIC_HIGH
                         : mediumGraphicsBtn->value() ? GRAPHIC_MEDIUM
                                                      : GRAPHIC_LOW;
    ApplyGraphicsPreset(preset);
    // Init comes through here too, so a first start already stores a preset.
    Keep(GRAPHIC_OPTION, preset);
}

void SettingsMenu::OnGraphicsChanged(bool on) {
    // A toggle that goes off changes nothing here; the one that comes on applies the preset.
    if (on) ReInitGraphicsSettings();
    // No click while Init is still setting the toggles.
    if (inited) Runtime::Audio::play("Click");
}

void SettingsMenu::SetupLinks() {
    ShowLink(socialPageBtn, SOCIAL_PAGE, {this, &SettingsMenu::OnSocialPageBtnClick});
    ShowLink(photoPageBtn, PHOTO_PAGE, {this, &SettingsMenu::OnPhotoPageBtnClick});
    // Terms and privacy hang on the same address, so these two buttons are shown or hidden
    // together.
    ShowLink(termsBtn, PUBLISHER_SITE, {this, &SettingsMenu::OpenTermsOfUse});
    ShowLink(privacyBtn, PUBLISHER_SITE, {this, &SettingsMenu::OpenPrivacyPolicy});
}

void SettingsMenu::OnSocialPageBtnClick() {
    OpenPage(setting(SOCIAL_PAGE));
    Runtime::Audio::play("Click");
}

void SettingsMenu::OnPhotoPageBtnClick() {
    OpenPage(setting(PHOTO_PAGE));
    Runtime::Audio::play("Click");
}

bool SettingsMenu::HasPublisherSite() { return !setting(PUBLISHER_SITE).empty(); }

void SettingsMenu::OpenTermsOfUse() {
    // Asked before the path is added: with no address, the path alone would not be empty and would
    // get past the check in OpenPage.
    if (HasPublisherSite()) OpenPage(setting(PUBLISHER_SITE) + "/terms-and-conditions");
}

void SettingsMenu::OpenPrivacyPolicy() {
    if (HasPublisherSite()) OpenPage(setting(PUBLISHER_SITE) + "/privacy-policy");
}

}  // namespace Korvath::GUI::Main

template struct Runtime::Registered<Korvath::GUI::Main::SettingsMenu>;
