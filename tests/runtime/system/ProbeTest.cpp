/*
 * Runs whole programs through a Probe and checks them from outside: taps, clocks, settings, files
 * and the way a program ends. A test takes its options from panel(), changes what it needs, makes
 * a Probe and steps it; the program lasts as long as the Probe, and a second App beside it is
 * refused. Options::current(), the environment and the files in a data folder outlive a program,
 * so tests that start several give each Probe a scope of its own, and changed environment
 * variables are put back at the end.
 */
#include "runtime/system/Probe.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <sstream>

#include "runtime/base/Error.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Files.h"
#include "runtime/base/Threads.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/Fields.h"
#include "runtime/system/Device.h"
#include "runtime/system/Input.h"
#include "runtime/system/Preferences.h"
#include "runtime/system/Sdk.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"

namespace ProbeTests {

using namespace Runtime;

// Shows what has reached the game: a press and both pause events leave different words in title,
// and the back key quits. The scene has to fill title, since nothing here checks it, and finds
// title and Press by the names given in describe().
struct Panel : Component {
    Ref<Text> title;
    void Press() { title->setText("Pressed"); }
    void describe(Fields& fields) override {
        fields.ref("title", title);
        fields.call("Press", &Panel::Press);
    }
    void onFrame() override {
        if (Input::back()) Application::quit(3);
    }
    void onAppPaused(bool paused) override { title->setText(paused ? "Away" : "Back"); }
};

Options panel() {
    Options options;
    options.assets = KORVATH_TEST_ASSETS;
    options.scene = "panel";
    return options;
}

TEST(Probes, TapWhereAFingerWould) {
    Probe probe(panel());
    probe.step();
    EXPECT_EQ(probe.read("Gui/Title", "Runtime.Text.text"), Value("Waiting"));
    EXPECT_TRUE(probe.tap("Gui/Ok"));
    EXPECT_EQ(probe.read("Gui/Title", "Runtime.Text.text"), Value("Pressed"));

    EXPECT_FALSE(probe.tap("Gui/Behind"));
    EXPECT_FALSE(probe.tap("Gui/Nobody"));
    EXPECT_THROW(probe.read("Gui/Title", "Runtime.Text.colour"), KeyNotFoundError);
    const Value roots = probe.read("/", "children");
    EXPECT_EQ(std::ranges::count(roots.toList(), Value("Gui")), 1);

    probe.pauseApp(true);
    EXPECT_EQ(probe.read("Gui/Title", "Runtime.Text.text"), Value("Away"));
    probe.holdKey("Space");
    EXPECT_EQ(probe.read("Gui/Title", "Runtime.Text.text"), Value("Back")) << "nobody presses a key from elsewhere";
}

TEST(Probes, MoveAllClocksTogether) {
    Probe probe(panel());
    probe.setWallClock(1'000'000);
    const int64_t before = Time::realMillis();
    probe.run(90, 0.5f);
    EXPECT_EQ(Time::utcMillis(), 1'090'000);
    EXPECT_EQ(Time::realMillis() - before, 90'000);
    EXPECT_EQ(Time::gameTime(), 90);
    // With game time standing still, the limit of runUntil() has to count another clock, or it
    // would never give up.
    Time::setScale(0);
    EXPECT_FALSE(probe.runUntil([] { return false; }, 10));
    EXPECT_EQ(Time::gameTime(), 90);
}

TEST(Probes, AnswerLinesWithJson) {
    Probe probe(panel());
    std::istringstream in(
        "step\n\ntap Gui/Ok\nuntil Gui/Title Runtime.Text.text Pressed 1\nread \"Gui/Title\" name\nread Gui/Ok "
        "nothing\n"
        "step much\ntap\nfly\nback\nstep\n");
    std::ostringstream out;
    probe.serve(in, out);
    // Ten commands, nine answers: the blank line is skipped, an error doesn't stop the serving,
    // and the last step lets Panel see the back key and quit, so nothing is written for it.
    EXPECT_EQ(out.str(),
              "{\"value\":true}\n{\"value\":true}\n{\"value\":true}\n{\"value\":\"Title\"}\n"
              "{\"error\":\"The object \\\"Gui/Ok\\\" has no field \\\"nothing\\\".\"}\n"
              "{\"error\":\"\\\"much\\\" is no number.\"}\n{\"error\":\"Write it as: tap PATH\"}\n"
              "{\"error\":\"There is no command \\\"fly\\\"; \\\"help\\\" lists them all.\"}\n{\"value\":true}\n");
    EXPECT_TRUE(probe.app().quitting());
}

// What ends a program: its end listeners, each on its own, then its objects.
TEST(Apps, EndInOrderAndCanBeMadeAgain) {
    std::vector<std::string> log;
    for (int round = 0; round < 2; ++round) {
        Probe probe(panel());
        probe.step();
        const Ref<SceneObject> gui = probe.object("Gui");
        Application::onEnd().add([] { throw InvalidOperationError("for the test"); });
        Application::onEnd().add([&] { log.push_back(gui ? "alive" : "gone"); });
        EXPECT_THROW(App({}), InvalidOperationError);
        // quit() only asks for the end. The next step() brings it, and the listener after the
        // throwing one still runs, while gui is alive.
        Application::quit();
        EXPECT_TRUE(gui);
        probe.step();
        EXPECT_FALSE(gui);
    }
    EXPECT_EQ(log, (std::vector<std::string>{"alive", "alive"}));
}

TEST(Apps, TakeNoCallsFromBeforeThem) {
    bool called = false;
    {
        Probe probe(panel());
        // Posted but not run before its program ends; the next program must not run it, nor the
        // call posted between the two.
        post([&] { called = true; });
    }
    post([&] { called = true; });
    Probe(panel()).step();
    EXPECT_FALSE(called);
}

TEST(Preferences, OutlastTheProgram) {
    const auto folder = std::filesystem::temp_directory_path() / ("korvath-preferences-" + std::to_string(getpid()));
    Options options = panel();
    options.data = folder;
    std::string id;
    {
        Probe probe(options);
        id = Device::uniqueId();
        EXPECT_EQ(Preferences::whole("level", 5), 5);
        Preferences::set("level", 7);
        Preferences::set("token", "abc");
        Preferences::set("gone", 1);
        Preferences::remove("gone");
        EXPECT_EQ(Preferences::whole("level"), 7);
    }
    const auto file = folder / "preferences.json";
    // Octal 0600: only the owner may read and write, as the file may hold a token.
    EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600));
    {
        Probe probe(options);
        EXPECT_EQ(Preferences::whole("level"), 7);
        EXPECT_EQ(Preferences::text("token"), "abc");
        EXPECT_FALSE(Preferences::has("gone"));
        EXPECT_EQ(Device::uniqueId(), id);
        EXPECT_EQ(id.size(), 32u);
    }
    // Half a JSON text, as after a broken write: the next program starts from defaults, keeps the
    // file under another name and says so in one line.
    Files::replace(file, std::string_view("{\"level\":"));
    {
        Probe probe(options);
        EXPECT_EQ(Preferences::whole("level", 5), 5);
        EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged"));
        EXPECT_EQ(probe.console().size(), 1u);
    }
    std::filesystem::remove_all(folder);
}

TEST(Programs, WriteDownWhatIsSaidWhileTheirFirstSceneIsRead) {
    const auto folder = std::filesystem::path(testing::TempDir()) / ("first-scene" + std::to_string(getpid()));
    Options options = panel();
    options.data = folder;
    options.scene = folder / "odd.json";
    options.console = "logs/Console.log";
    Files::makeFolders(folder);
    Files::replace(options.scene, std::string_view(R"({"objects": [{"name": "Odd", "parts": [{"type": "Nobody"}]}]})"));
    // The unknown part type is reported while the constructor reads the scene, so the log has to
    // be open before that. The relative console path is taken from the data folder.
    const std::string said = Probe(options).console().at(0).message;
    Console::writeTo({});
    EXPECT_EQ(Files::readText(folder / "logs" / "Console.log"), "error: " + said + "\n");
    std::filesystem::remove_all(folder);
}

TEST(Preferences, WaitForADiskThatTakesThem) {
    Probe probe(panel());
    // A folder with something in it stands where the new file should be written, so the first
    // save() fails. The value stays waiting, and the second save() writes it without another
    // set().
    const auto inTheWay = Device::dataFolder() / "preferences.json.new" / "x";
    Files::makeFolders(inTheWay);
    Preferences::set("level", 7);
    Preferences::save();
    EXPECT_EQ(probe.console().size(), 1u);
    std::filesystem::remove_all(inTheWay.parent_path());
    Preferences::save();
    EXPECT_TRUE(Files::exists(Device::dataFolder() / "preferences.json"));
}

TEST(Localisation, TranslatesTerms) {
    Probe probe(panel());
    EXPECT_EQ(Localisation::languages(), (std::vector<std::string>{"English", "Deutsch"}));
    Localisation::setLanguage("English");
    EXPECT_EQ(Localisation::translate("Greeting"), "Hello\nyou");
    EXPECT_EQ(Localisation::translate("Nonsense"), "Nonsense");
    Localisation::setLanguage("Deutsch");
    EXPECT_EQ(Localisation::translate("Greeting"), "Hallo");
    EXPECT_EQ(Localisation::translate("Later"), "Later");
    EXPECT_EQ(Localisation::languageCode(), "de");
    // An unknown language is ignored and the last one stays.
    Localisation::setLanguage("Klingon");
    EXPECT_EQ(Localisation::language(), "Deutsch");
}

TEST(Localisation, BeginsWithTheColumnOfTheMachinesLanguage) {
    const char* was = getenv("LC_ALL");
    const std::string before = was ? was : "";
    // "den_CA" begins with the letters of "de" but names another language, so the whole part
    // before the underscore has to match; what matches no column gets English. The variable is set
    // before the Probe, since a program chooses its language at the start.
    for (const auto& [machine, language] :
         {std::pair("de_AT.UTF-8", "Deutsch"), {"de", "Deutsch"}, {"den_CA", "English"}, {"C", "English"}}) {
        setenv("LC_ALL", machine, 1);
        Probe probe(panel());
        EXPECT_EQ(Localisation::language(), language) << machine;
    }
    was ? setenv("LC_ALL", before.c_str(), 1) : unsetenv("LC_ALL");
}

TEST(Device, ReadsTheUsersSettingsOnceForEachGame) {
    const std::string before = getenv("XDG_CONFIG_HOME");
    const auto folder = Device::dataFolder() / "config";
    setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
    const auto write = [&](const char* lines) {
        Files::makeFolders(folder / "korvath");
        Files::replace(folder / "korvath/settings", lines);
    };
    const auto told = [] { return Application::setting("KORVATH_GREETING"); };
    // A line is split at its first "=" and trimmed, so the value is "Good = day"; of two lines
    // with one name the first counts.
    write("KORVATH_OTHER=1\n KORVATH_GREETING = Good = day \nKORVATH_GREETING=Late\n");
    {
        const Probe game(panel());
        EXPECT_EQ(told(), "Good = day");
        write("KORVATH_GREETING=Hello");
        EXPECT_EQ(told(), "Good = day");
        // The environment goes before the file and is asked at each call, unlike the file, which
        // is read once for each program.
        setenv("KORVATH_GREETING", "Welcome", 1);
        EXPECT_EQ(told(), "Welcome");
        unsetenv("KORVATH_GREETING");
    }
    const Probe next(panel());
    EXPECT_EQ(told(), "Hello");
    setenv("XDG_CONFIG_HOME", before.c_str(), 1);
}

TEST(Device, KeepsTrialsApartFromThePlayersFiles) {
    const std::string before = getenv("XDG_DATA_HOME") ? getenv("XDG_DATA_HOME") : "";
    setenv("XDG_DATA_HOME", "/home/player/data", 1);
    // Without a named data folder, "boot" uses the player's own folder and the trial scene a
    // subfolder of it. A named one is used as it is, whatever the scene.
    const struct {
        const char *scene, *data, *folder;
    } STARTS[] = {{"boot", "", "/home/player/data/korvath"},
                  {"boot", "/tmp/x", "/tmp/x"},
                  {"SkillTrial", "", "/home/player/data/korvath/trials"},
                  {"Chapter3/Atrium", "/tmp/x", "/tmp/x"}};
    for (const auto& start : STARTS) {
        Options::current().scene = start.scene;
        Options::current().data = start.data;
        EXPECT_EQ(Device::dataFolder(), start.folder) << start.scene;
    }
    Options::current() = {};
    before.empty() ? unsetenv("XDG_DATA_HOME") : setenv("XDG_DATA_HOME", before.c_str(), 1);
}

TEST(Device, FindsAPlaceWithoutAHome) {
    const std::string before = getenv("HOME") ? getenv("HOME") : "";
    // An empty HOME counts as none; joined as it stands it would give "/.config".
    setenv("HOME", "", 1);
    EXPECT_EQ(Device::userFolder("KORVATH_NOWHERE", ".config"), "/tmp/.config");
    unsetenv("HOME");
    EXPECT_EQ(Device::userFolder("KORVATH_NOWHERE", ".config"), "/tmp/.config");
    if (!before.empty()) setenv("HOME", before.c_str(), 1);
}

TEST(Device, OpensOnlyLinksOfTheWeb) {
    Probe probe(panel());
    Device::openLink("https://example.org/terms");
    Device::openLink("file:///etc/passwd");
    Device::openLink("-version");
    EXPECT_EQ(probe.record("links"), Value(Value::List{"https://example.org/terms"}));
}

TEST(Screen, SubtractsWhatTheDeviceCovers) {
    Options options = panel();
    options.width = 1125;
    options.height = 2436;
    // insets[1] moves the start of the area to 102, and both insets are taken from the height:
    // 2436 - 102 - 132 = 2202.
    options.insets[1] = 102;
    options.insets[3] = 132;
    Probe probe(options);
    EXPECT_EQ(Screen::width(), 1125);
    EXPECT_EQ(Screen::safeArea(), (Box2{0, 102, 1125, 2202}));
}

TEST(SimulatedAds, RewardWhatIsWatchedToTheEnd) {
    struct Row {
        const char* answer;
        std::string calls;
    };
    for (const auto& [answer, expected] :
         {Row{"", "opened started rewarded ended closed "}, Row{"early", "opened started ended closed "},
          Row{"failed", "failed "}, Row{"none", "failed "}}) {
        Probe probe(panel());
        probe.setSdkAnswer("ads.rewarded", answer);
        std::string calls;
        auto& video = AdsSdk::current().rewarded;
        // Each listener copies call, whose parameter is gone by the time it runs, and appends to
        // the shared calls, so the text shows the order of the events.
        const auto note = [&](const char* call) { return [&calls, call] { calls.append(call).append(" "); }; };
        const auto noteText = [&](const char* call) {
            return [&calls, call](const std::string&) { calls.append(call).append(" "); };
        };
        video.opened.add(note("opened"));
        video.started.add(note("started"));
        video.rewarded.add(noteText("rewarded"));
        video.ended.add(note("ended"));
        video.closed.add(note("closed"));
        video.failed.add(noteText("failed"));
        AdsSdk::current().showRewarded("CoinsAds");
        // showRewarded() calls no listener itself; the events come with the next step().
        EXPECT_EQ(calls, "");
        probe.step();
        EXPECT_EQ(calls, expected) << answer;
    }
}

}  // namespace ProbeTests

// Registers Panel, so that the scene can have it as a part. It stands outside ProbeTests because a
// template may be explicitly instantiated only from a namespace around its own.
template struct Runtime::Registered<ProbeTests::Panel>;
