#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <memory>
#include <string>

#include "Consent.h"
#include "runtime/system/Probe.h"

// The program, headless and with a fresh data folder; without the game's own scene and assets unless asked for.
class PlayTest : public testing::Test {
protected:
    explicit PlayTest(const std::string& scene = {}, const std::string& assets = KORVATH_TEST_ASSETS) {
        Runtime::Options options;
        options.data = data;
        options.assets = assets;
        options.scene = scene;
        probe = std::make_unique<Runtime::Probe>(options);
        answerConsent();
    }
    ~PlayTest() override {
        probe.reset();
        std::filesystem::remove_all(data);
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
