#include "runtime/sound/Mixer.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <alsa/asoundlib.h>

#include <algorithm>
#include <string>
#include <unordered_map>

#include "runtime/base/Console.h"
#include "runtime/base/Options.h"
#include "runtime/scene/World.h"

namespace Runtime::Mixer {
namespace {

constexpr int RATE = 44100, CHANNELS = 24, BUFFER = 1024;

bool opened = false, tried = false;
Mix_Music* music = nullptr;
std::unordered_map<std::string, Mix_Chunk*> chunks;

// Without a sound card it would print eight lines of its own.
void quiet(const char*, int, const char*, int, const char*, ...) {}

bool open() {
    if (tried) return opened;
    tried = true;
    if (Options::current().headless) return false;
    snd_lib_error_set_handler(quiet);
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || Mix_OpenAudio(RATE, AUDIO_S16SYS, 2, BUFFER) != 0) {
        Console::warning("There is no sound device, so the game is silent.");
        return false;
    }
    Mix_AllocateChannels(CHANNELS);
    opened = true;
    return true;
}

const OnClear closing([] { close(); });

}  // namespace

void close() {
    tried = false;
    if (!opened) return;
    Mix_HaltChannel(-1);
    stopMusic();
    for (const auto& [name, chunk] : chunks) Mix_FreeChunk(chunk);
    chunks.clear();
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    opened = false;
}

int play(const std::filesystem::path& file) {
    if (!open()) return -1;
    auto [known, fresh] = chunks.try_emplace(file.string());
    if (fresh) known->second = Mix_LoadWAV(file.c_str());
    return known->second ? Mix_PlayChannel(-1, known->second, 0) : -1;
}

void place(int channel, float side, float distance) {
    if (!opened || channel < 0) return;
    const auto volume = [&](float share) { return static_cast<Uint8>(std::clamp(share, 0.0f, 1.0f) * 255); };
    Mix_SetPanning(channel, volume(1 - std::max(side, 0.0f) * 0.7f), volume(1 + std::min(side, 0.0f) * 0.7f));
    Mix_SetDistance(channel, volume(distance * 0.6f));
}

void stop(int channel) {
    if (opened && channel >= 0) Mix_HaltChannel(channel);
}

void playMusic(const std::filesystem::path& file, bool round) {
    if (!open()) return;
    stopMusic();
    music = Mix_LoadMUS(file.c_str());
    if (music) Mix_FadeInMusic(music, round ? -1 : 1, 600);
}

void stopMusic() {
    if (!music) return;
    Mix_HaltMusic();
    Mix_FreeMusic(music);
    music = nullptr;
}

}  // namespace Runtime::Mixer
