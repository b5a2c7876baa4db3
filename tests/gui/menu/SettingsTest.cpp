/*
 * Checks that the choices of sound, music, graphics and language take effect, are stored as
 * preferences and still hold when the game starts again. The tests move a widget or write a
 * preference directly, and startAgain carries the stored values into a new start. Two kinds of
 * evidence are used for sound: heard looks at the state of an object, while the probe's record
 * shows what was really played.
 */
#include "../../common/PlayTest.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/SettingsMenu.h"
#include "runtime/base/Files.h"
#include "runtime/base/Json.h"
#include "runtime/drawing/Quality.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Dropdown.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"

namespace {

namespace Preferences = Runtime::Preferences;
using Runtime::Quality;

constexpr const char* PANEL = "Menu/Tabs/Settings/Content/Panel/";

struct SettingsTab : PlayTest {
    SettingsTab() : PlayTest("boot", KORVATH_ASSETS) { probe->step(); }

    // Saved first, so that the new start finds what the test has set.
    void startAgain() {
        Preferences::save();
        start();
        probe->step();
    }
    template <class Widget>
    Widget& widget(const std::string& name) const {
        return *probe->object(PANEL + name)->get<Widget>();
    }
    // Tells whether the object is switched on, not whether anything has been played.
    bool heard(const char* kind) const { return probe->object(std::string("Application/") + kind)->active(); }
    static Korvath::GUI::Main::SettingsMenu& menu() {
        return *Korvath::GameRegister::Get<Korvath::GUI::AppMenu>()->mainMenu->settingsMenu;
    }
};

TEST_F(SettingsTab, SwitchesHoldAtOnceAndAfterARestart) {
    EXPECT_TRUE(heard("Sounds") && heard("Music"));
    widget<Runtime::Toggle>("Sound/Switch").setValue(false);
    EXPECT_FALSE(heard("Sounds"));
    EXPECT_TRUE(heard("Music"));
    startAgain();
    EXPECT_FALSE(heard("Sounds"));
    EXPECT_TRUE(heard("Music"));
    EXPECT_EQ(Preferences::text("SoundSettings") + Preferences::text("MusicSettings"), "offon");

    // As the pause menu would.
    probe->object("Menu")->setActive(false);
    // Changed behind the switch's back while the menu is inactive. Once the menu is active again,
    // the switch has to show the stored value and not its old one.
    Preferences::set("SoundSettings", "on");
    probe->object("Menu")->setActive(true);
    EXPECT_TRUE(widget<Runtime::Toggle>("Sound/Switch").value());
    widget<Runtime::Toggle>("Sound/Switch").setValue(false);

    // A video takes away what was on, and gives back no more.
    menu().TemporaryMute(true);
    EXPECT_FALSE(heard("Sounds") || heard("Music"));
    EXPECT_EQ(Preferences::text("MusicSettings"), "on") << "a program killed now isn't silent for ever";
    // The second call finds nothing muted and must not switch on the sounds, which were off
    // before.
    menu().TemporaryMute(false);
    menu().TemporaryMute(false);
    EXPECT_FALSE(heard("Sounds"));
    EXPECT_TRUE(heard("Music"));
}

TEST_F(SettingsTab, WhatIsOffIsNotHeardAfterARestart) {
    const auto played = [&](const char* kind) { return !probe->record(kind).toList().empty(); };
    // Choosing Medium and then Low changes the preset whichever was set before, so there is
    // something to be heard.
    const auto click = [&] {
        for (const char* choice : {"Medium", "Low"})
            widget<Runtime::Toggle>(std::string("Graphics/Choices/") + choice).setValue(true);
    };
    for (const auto& [sound, music] : {std::pair(true, false), {false, true}, {false, false}, {true, true}}) {
        SCOPED_TRACE(Runtime::format("sound {0}, music {1}", sound, music));
        widget<Runtime::Toggle>("Sound/Switch").setValue(sound);
        widget<Runtime::Toggle>("Music/Switch").setValue(music);
        // The round before ended with both kinds played, so the probe's record has to begin anew
        // with the restart for the checks below to mean anything.
        startAgain();
        probe->run(1);
        click();
        EXPECT_EQ(played("sounds"), sound);
        EXPECT_EQ(played("music"), music);

        widget<Runtime::Toggle>("Sound/Switch").setValue(true);
        widget<Runtime::Toggle>("Music/Switch").setValue(true);
        click();
        EXPECT_TRUE(played("sounds") && played("music")) << "one switch is enough to hear it again";
    }
}

TEST_F(SettingsTab, AreWrittenAtOnce) {
    // Read from the file itself and not through Preferences, which could answer with the new value
    // even if nothing had been written.
    const auto written = [&](const char* key) {
        return Runtime::parseJson(Runtime::Files::readText(data / "preferences.json")).toMap().at(key).toText();
    };
    widget<Runtime::Toggle>("Sound/Switch").setValue(false);
    EXPECT_EQ(written("SoundSettings"), "off");
    widget<Runtime::Toggle>("Graphics/Choices/Low").setValue(true);
    EXPECT_EQ(written("GraphicsSettings"), "low");
    widget<Runtime::Dropdown>("Language/Choice").setValue(1);
    EXPECT_EQ(written("Language"), Runtime::Localisation::language());
}

TEST_F(SettingsTab, GraphicsFollowTheirPreset) {
    EXPECT_EQ(Preferences::text("GraphicsSettings"), "medium");
    // The stored text needn't be tidy: the blanks around " low " are cut off, and "none", which
    // names no preset, becomes medium. The corrected name has to be stored as well.
    const struct {
        const char *stored, *name;
        int frames, sync, shadowSize;
        Quality::Shadows shadows;
    } cases[] = {{" low ", "low", 30, 2, 256, Quality::Shadows::Off},
                 {"high", "high", 60, 1, 1024, Quality::Shadows::HardAndSoft},
                 {"none", "medium", 60, 1, 512, Quality::Shadows::Hard}};
    for (const auto& preset : cases) {
        SCOPED_TRACE(preset.name);
        Preferences::set("GraphicsSettings", preset.stored);
        startAgain();
        const Quality& now = Quality::current();
        EXPECT_EQ(Preferences::text("GraphicsSettings"), preset.name);
        EXPECT_EQ(now.targetFrameRate, preset.frames);
        EXPECT_EQ(now.verticalSync, preset.sync);
        EXPECT_EQ(now.shadowMapSize, preset.shadowSize);
        EXPECT_EQ(now.shadows, preset.shadows);
        EXPECT_EQ(now.antiAliasing, 0);
        EXPECT_EQ(now.skinWeights, 2);
    }
    // Takes effect without a restart, and choosing one preset switches the other off.
    widget<Runtime::Toggle>("Graphics/Choices/Low").setValue(true);
    EXPECT_EQ(Quality::current().targetFrameRate, 30);
    EXPECT_FALSE(widget<Runtime::Toggle>("Graphics/Choices/Medium").value());
}

TEST_F(SettingsTab, ADeviceInGermanStartsInGerman) {
    // Copied, because setenv may make the pointer from getenv invalid. Later on, was only tells
    // whether the variable existed.
    const char* was = std::getenv("LC_ALL");
    const std::string before = was ? was : "";
    // The game has no such language, so the device's own setting decides.
    Preferences::set("Language", "Klingon");
    setenv("LC_ALL", "de_DE.UTF-8", 1);
    startAgain();
    EXPECT_EQ(Preferences::text("Language"), "German");
    EXPECT_EQ(widget<Runtime::Text>("Language/Choice/Caption").text(), "Deutsch");
    EXPECT_EQ(widget<Runtime::Text>("Sound/Caption").text(), "Ton");
    widget<Runtime::Dropdown>("Language/Choice").setValue(0);
    EXPECT_EQ(Preferences::text("Language"), "English");
    // The environment belongs to the whole process, so tests that run later would otherwise find
    // the German setting.
    was ? setenv("LC_ALL", before.c_str(), 1) : unsetenv("LC_ALL");
}

TEST_F(SettingsTab, TellWhoThePlayerIsAndWhereTheGamesPagesAre) {
    EXPECT_EQ(widget<Runtime::Text>("Id").text().size(), 8u) << "no more than the start of his login";
    // Asks for the object's own state, so a parent that happens to be switched off can't make this
    // pass.
    EXPECT_FALSE(probe->object(PANEL + std::string("Pages/Social"))->activeSelf()) << "without an address";
    setenv("KORVATH_PUBLISHER_SITE", "https://publisher.example", 1);
    startAgain();
    menu().InitId(1234, "");
    EXPECT_EQ(widget<Runtime::Text>("Id").text(), "ID: 1234");
    EXPECT_TRUE(widget<Runtime::Text>("Version").text().find(";  LINK: NO;  U#") != std::string::npos);
    widget<Runtime::Button>("Terms/Privacy").press();
    EXPECT_EQ(probe->record("links").toList().back().toText(), "https://publisher.example/privacy-policy");
    // Reached even when a check above fails, since EXPECT goes on where ASSERT would leave the
    // test.
    unsetenv("KORVATH_PUBLISHER_SITE");
}

}  // namespace
