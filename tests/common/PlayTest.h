#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <memory>
#include <string>

#include "runtime/Probe.h"

// The program without the game's own scene: empty, headless, with the tests' templates and a fresh data folder.
class PlayTest : public testing::Test {
protected:
    PlayTest() { start(); }
    ~PlayTest() override {
        probe.reset();
        std::filesystem::remove_all(data);
    }

    void start() {
        probe.reset();
        Runtime::Options options;
        options.data = data;
        options.assets = KORVATH_TEST_ASSETS;
        options.scene.clear();
        probe = std::make_unique<Runtime::Probe>(options);
    }

    static int lines(std::string_view text) {
        const auto entries = Runtime::Console::entries();
        return static_cast<int>(std::ranges::count_if(
            entries, [&](const auto& entry) { return entry.message.find(text) != entry.message.npos; }));
    }

    const std::filesystem::path data =
        std::filesystem::temp_directory_path() / ("korvath-test-" + std::to_string(getpid()));
    std::unique_ptr<Runtime::Probe> probe;
};
