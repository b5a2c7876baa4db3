#pragma once

#include <filesystem>

// Plays run after run and tells on the standard output, one line each, how the run stands: "run 3" after the third won
// stage, "lost 3" while he is asked whether he rises again, "rising 3" once he has answered, "none". It ends when it is
// killed.
int playUntilKilled(const std::filesystem::path& data);
