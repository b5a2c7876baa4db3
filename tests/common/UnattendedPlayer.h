#pragma once

#include <filesystem>

// Plays run after run and tells on the standard output, one line each, how the run stands: "run 3" after the third won
// stage, "lost", "none". It ends when it is killed.
int playUntilKilled(const std::filesystem::path& data);
