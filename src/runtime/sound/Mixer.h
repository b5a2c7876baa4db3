#pragma once

#include <filesystem>

namespace Runtime {

// The sound device, opened when something is first to be heard. Without one, and headless, nothing here does
// anything.
namespace Mixer {

constexpr int VOICES = 24;

void close();
void advance(float musicVolume);                            // each frame
int play(const std::filesystem::path& file, float volume);  // a channel, or −1
void place(int channel, float side, float distance);        // side: −1 left to 1 right; distance: 0 near to 1 far
void stop(int channel);
void playMusic(const std::filesystem::path& file, bool round);  // again and again; when the song before has faded
void stopMusic();

}  // namespace Mixer
}  // namespace Runtime
