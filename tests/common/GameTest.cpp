#include "GameTest.h"

#include <unistd.h>

#include <algorithm>

#include "Consent.h"
#include "data/UserProfile.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Graphic.h"
#include "windows/AppMenu.h"

GameTest::GameTest(std::string assets)
    : data(std::filesystem::temp_directory_path() / ("korvath-test-" + std::to_string(getpid()))),
      assets(std::move(assets)) {}

GameTest::~GameTest() {
    probe.reset();
    std::filesystem::remove_all(data);
}

void GameTest::startIn(const std::filesystem::path& folder, const std::string& scene) {
    probe.reset();
    Runtime::Options options;
    options.data = folder;
    options.assets = assets;
    options.scene = scene;
    probe = std::make_unique<Runtime::Probe>(options);
    answerConsent();
}

bool GameTest::tap(std::string_view path, float seconds) {
    const bool tapped = until([&] { return probe->tap(path); });
    EXPECT_TRUE(tapped) << "No finger reaches " << path;
    probe->run(seconds);
    return tapped;
}

std::string GameTest::text(std::string_view path) const { return probe->object(path)->get<Runtime::Text>()->text(); }

bool GameTest::shown(std::string_view path) const { return probe->object(path)->active(); }

void GameTest::picture(const std::string& name) {
    if (const char* folder = getenv("KORVATH_PICTURES"))
        probe->perform("screenshot " + std::string(folder) + "/" + name + ".png");
}

int GameTest::lines(std::string_view text) {
    const auto entries = Runtime::Console::entries();
    return static_cast<int>(std::ranges::count_if(
        entries, [&](const auto& entry) { return entry.message.find(text) != entry.message.npos; }));
}

std::vector<std::string> GameTest::errors() {
    std::vector<std::string> messages;
    for (const auto& entry : Runtime::Console::entries())
        if (entry.kind >= Runtime::Console::Kind::Error) messages.push_back(entry.message);
    return messages;
}

Korvath::Model::UserProfile& GameTest::profile() { return the<Korvath::Model::UserProfile>(); }

Korvath::GUI::MainMenu& GameTest::menu() { return *the<Korvath::GUI::AppMenu>().mainMenu; }

void GameTest::skipGuides() {
    using Korvath::GUI::Helpers::GuiInstructorController;
    Runtime::Preferences::set(GuiInstructorController::EQUIP_TUTORIAL_PASSED, 1);
    Runtime::Preferences::set(GuiInstructorController::TALENTS_TUTORIAL_PASSED, 1);
}
