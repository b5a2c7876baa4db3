#pragma once

#include <filesystem>

namespace Runtime {

// The sound device, opened when something is first to be heard. Without one, and headless, nothing here does
// anything.
namespace Mixer {

void close();
int play(const std::filesystem::path& file);          // a channel, or −1
void place(int channel, float side, float distance);  // side: −1 left to 1 right; distance: 0 near to 1 far
void stop(int channel);
void playMusic(const std::filesystem::path& file, bool round);  // again and again
void stopMusic();

}  // namespace Mixer
}  // namespace Runtime
