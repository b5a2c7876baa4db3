#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Say.h"
#include "runtime/system/Probe.h"
#include "services/GameRegister.h"

namespace Korvath::GUI {
class MainMenu;
}
namespace Korvath::Model {
class UserProfile;
}

// As long as it lives the game shows no videos.
struct NoVideos {
    NoVideos() { setenv("KORVATH_ADS", "none", 1); }
    ~NoVideos() { unsetenv("KORVATH_ADS"); }
};

// The program, headless, with a data folder of its own: what a player sees there, and what he does.
class GameTest : public testing::Test {
protected:
    using GameRegister = Korvath::GameRegister;

    explicit GameTest(std::string assets = KORVATH_ASSETS);
    ~GameTest() override;

    // After the end of the one that runs, if any; what lies in the folder stays.
    void start(const std::string& scene = "boot") { startIn(data, scene); }
    void startIn(const std::filesystem::path& folder, const std::string& scene = "boot");

    // As long as the busiest machine may need: it ends when the condition holds.
    bool until(const std::function<bool()>& condition, float frame = Runtime::Probe::FRAME) {
        return probe->runUntil(condition, 600, frame);
    }
    // Once a finger can reach it. What it sets off gets some time.
    void tap(std::string_view path, float seconds = 0.5f);
    // In a hurry, at the same place: the second tap meets whatever lies there by then.
    void tapTwice(std::string_view path, Runtime::Vector2 besideItsMiddle = {});
    void tapOn(std::string_view path, float seconds);  // … and each of many more, five a second
    void tapAt(Runtime::Vector2 place, float seconds);
    void pickAbility();  // if a new level has come: a fight waits for it
    std::string heardWhile(const std::function<void()>& happens) const;  // "Click WindowOpen "
    std::string text(std::string_view path) const;
    bool shown(std::string_view path) const;
    std::vector<std::string> toasts() const;  // the last notices, as they rise
    // Whether the object is what a player sees at this pixel: whether he would see anything else without it.
    static bool seen(Runtime::SceneObject& object, Runtime::Vector2 pixel);
    // Where this text stands: in every language, with the edge of the letters.
    void expectRoomForAllItemNames(std::string_view frame, std::string_view text);
    // For who wants to see what a test does: KORVATH_PICTURES names a folder.
    void picture(const std::string& name);

    // How many lines of the log hold the text.
    static int lines(std::string_view text);
    static std::vector<std::string> errors();

    template <class Service>
    static Service& the() {
        return *GameRegister::Get<Service>();
    }
    static Korvath::Model::UserProfile& profile();
    static Korvath::GUI::MainMenu& menu();
    // As if the menu's guides had shown what they have to; before the first frame.
    static void skipGuides();

    const std::filesystem::path data;
    std::unique_ptr<Runtime::Probe> probe;

private:
    const std::string assets;
};
