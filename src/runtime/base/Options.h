#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>

namespace Runtime {

// How the program was asked to run.
struct Options {
    bool headless = false;
    std::filesystem::path data;    // where the player's files lie; empty = the user's own data folder
    std::filesystem::path assets;  // empty = beside the program
    std::optional<uint64_t> seed;
    int width = 0, height = 0;  // 0 = as large as fits; headless 1080 × 1920
    std::string scene = "boot";
    std::filesystem::path screenshot;  // run headless for `after` seconds, write this picture and end
    float after = 1;
    std::filesystem::path console;  // a file in the data folder that the console goes to; empty = standard error alone
    // Insets from left, bottom, right and top that the screen's own parts cover.
    int insets[4] = {0, 0, 0, 0};

    // Takes what stands behind the program's name. An unknown or half option raises ArgumentError with a line for the
    // player.
    static Options parse(std::span<const char* const> arguments);

    static Options& current();  // of the running program
};

}  // namespace Runtime
