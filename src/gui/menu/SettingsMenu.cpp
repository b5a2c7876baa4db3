#include "gui/menu/SettingsMenu.h"

#include <algorithm>

#include "gui/framework/AppMenu.h"
#include "gui/menu/MainMenu.h"
#include "platform/AbstractPlatformDependent.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Dropdown.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Main {

namespace Localisation = Runtime::Localisation;
namespace Preferences = Runtime::Preferences;

static const Runtime::Registered<Runtime::Component(), SettingsMenu> registered;

namespace {

constexpr const char *SOUND = "SoundSettings", *MUSIC = "MusicSettings", *LANGUAGE = "Language";

std::string Stored(const char* key) { return std::string(Runtime::trim(Preferences::text(key))); }

void Restore(const char* key, const Runtime::Ref<Runtime::Toggle>& toggle,
             const Runtime::Ref<Runtime::SceneObject>& controller) {
    const std::string value = Stored(key);
    if (value.empty()) return;
    toggle->setValue(value == "on");
    controller->setActive(value == "on");
}

void Switch(const char* key, bool value, const Runtime::Ref<Runtime::SceneObject>& controller) {
    Runtime::Audio::play("Click");
    Runtime::Console::info(Runtime::format("{0}: {1}", key, value));
    controller->setActive(value);
    Preferences::set(key, value ? "on" : "off");
}

}  // namespace

void SettingsMenu::describe(Runtime::Fields& fields) {
    MainMenuTab::describe(fields);
    fields.ref("uID", uID);
    fields.ref("languageSettings", languageSettings);
    fields.ref("soundBtn", soundBtn);
    fields.ref("musicBtn", musicBtn);
    fields.ref("soundController", soundController);
    fields.ref("musicController", musicController);
}

void SettingsMenu::Init() {
    Restore(SOUND, soundBtn, soundController);
    Restore(MUSIC, musicBtn, musicController);
    SetupAppLanguage();
    soundBtn->setHandler({this, &SettingsMenu::OnSoundSettingsChanged});
    musicBtn->setHandler({this, &SettingsMenu::OnMusicSettingsChanged});
    // All of it would let others sign in as this player.
    uID->setText("ID: " + GameRegister::platformDependent->GetLogin().substr(0, 4));
}

void SettingsMenu::InitId(int32_t id) { uID->setText("ID: " + std::to_string(id)); }

void SettingsMenu::SetupAppLanguage() {
    langs = Localisation::languages();
    std::vector<std::string> names;
    for (const std::string& language : langs) names.push_back(Localisation::translate(language));
    languageSettings->setOptions(names);
    std::string language = Stored(LANGUAGE);
    if (!Localisation::hasLanguage(language)) {
        language = Localisation::language();  // the device's, or English
        Preferences::set(LANGUAGE, language);
    }
    Localisation::setLanguage(language);
    languageSettings->setValue(static_cast<int>(std::ranges::find(langs, language) - langs.begin()));
    languageSettings->setHandler({this, &SettingsMenu::OnLanguageChanged});
}

void SettingsMenu::OnSoundSettingsChanged(bool value) { Switch(SOUND, value, soundController); }
void SettingsMenu::OnMusicSettingsChanged(bool value) { Switch(MUSIC, value, musicController); }

void SettingsMenu::OnLanguageChanged(int index) {
    const std::string& language = langs.at(static_cast<size_t>(index));
    Localisation::setLanguage(language);
    Preferences::set(LANGUAGE, language);
    GameRegister::Get<AppMenu>()->mainMenu->UpdateAllParameters(true, true);
    Runtime::Audio::play("Click");
}

}  // namespace Korvath::GUI::Main
