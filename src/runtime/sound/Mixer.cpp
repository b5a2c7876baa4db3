/*
 * Plays sound files and one song at a time through SDL_mixer. The first play() or playMusic()
 * opens the device; as long as that hasn't succeeded, the other calls leave SDL alone. Songs go
 * through `waiting`: playMusic() puts a file there and lets the old song fade, and advance(),
 * called each frame, begins it once the old one has ended.
 */
#include "runtime/sound/Mixer.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <alsa/asoundlib.h>

#include <algorithm>
#include <cmath>
#include <string>
#include <unordered_map>
#include <utility>

#include "runtime/base/Console.h"
#include "runtime/base/Options.h"
#include "runtime/scene/World.h"

namespace Runtime::Mixer {
namespace {

constexpr int RATE = 44100, BUFFER = 1024;
constexpr int FADE_OUT = 400, FADE_IN = 40;  // milliseconds: the first beat is heard
constexpr int STOPPING = 30;                 // milliseconds, too: a sound cut short would click
constexpr int FADING = 8;                    // so many may do so while others begin
constexpr float CEILING = 0.89f;             // -1 dB

bool opened = false, tried = false;
Mix_Music* music = nullptr;
std::filesystem::path waiting;  // the song that begins when the one before has faded
bool waitingRound = false;
// A file that couldn't be loaded stays here as null, so it isn't read again.
std::unordered_map<std::string, Mix_Chunk*> chunks;

// Without a sound card it would print eight lines of its own.
void quiet(const char*, int, const char*, int, const char*, ...) {}

// Together they may be louder than a speaker can say: then all of it is held down at once, and let go slowly.
void hold(void*, Uint8* stream, int bytes) {
    // Kept between calls, so that the volume doesn't jump from one buffer to the next.
    static float gain = 1;
    const float release = std::exp(-1 / (0.15f * RATE));
    auto* samples = reinterpret_cast<float*>(stream);
    const size_t count = static_cast<size_t>(bytes) / sizeof(float);
    for (size_t i = 0; i + 1 < count; i += 2) {
        const float peak = std::max(std::abs(samples[i]), std::abs(samples[i + 1]));
        // A peak of 1.78 brings the gain to 0.5 at once. In the quiet after it the missing half
        // shrinks to 37 % within 0.15 s, so the gain is about 0.82 by then. Peaks up to CEILING
        // hold nothing down.
        gain = std::min(1 - (1 - gain) * release, CEILING / std::max(peak, CEILING));
        samples[i] *= gain;
        samples[i + 1] *= gain;
    }
}

bool open() {
    if (tried) return opened;
    // Set before the outcome is known: after a failure the device isn't tried, and warned of, with
    // each sound. close() resets it for the next program.
    tried = true;
    if (Options::current().headless) return false;
    snd_lib_error_set_handler(quiet);
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || Mix_OpenAudio(RATE, AUDIO_F32SYS, 2, BUFFER) != 0) {
        Console::warning("There is no sound device, so the game is silent.");
        return false;
    }
    Mix_AllocateChannels(VOICES + FADING);
    Mix_SetPostMix(hold, nullptr);
    opened = true;
    return true;
}

void forgetMusic() {
    if (music) Mix_FreeMusic(music);
    music = nullptr;
}

const OnClear closing([] { close(); });

}  // namespace

void close() {
    tried = false;
    if (!opened) return;
    // Halted first, so that nothing plays from memory that is about to be freed.
    Mix_HaltChannel(-1);
    Mix_HaltMusic();
    forgetMusic();
    waiting.clear();
    for (const auto& [name, chunk] : chunks) Mix_FreeChunk(chunk);
    chunks.clear();
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    opened = false;
}

int play(const std::filesystem::path& file, float volume) {
    if (!open()) return -1;
    auto [known, fresh] = chunks.try_emplace(file.string());
    if (fresh) known->second = Mix_LoadWAV(file.c_str());
    const int channel = known->second ? Mix_PlayChannel(-1, known->second, 0) : -1;
    // A channel keeps the volume of the sound before, so it is set for each new one.
    if (channel >= 0) Mix_Volume(channel, static_cast<int>(volume * MIX_MAX_VOLUME));
    return channel;
}

void place(int channel, float side, float distance) {
    if (!opened || channel < 0) return;
    const auto volume = [&](float share) { return static_cast<Uint8>(std::clamp(share, 0.0f, 1.0f) * 255); };
    // Side 0.5 leaves 0.65 on the left and all on the right. At side 1 the left still has 0.3.
    Mix_SetPanning(channel, volume(1 - std::max(side, 0.0f) * 0.7f), volume(1 + std::min(side, 0.0f) * 0.7f));
    Mix_SetDistance(channel, volume(distance * 0.6f));
}

void stop(int channel) {
    if (opened && channel >= 0) Mix_FadeOutChannel(channel, STOPPING);
}

void playMusic(const std::filesystem::path& file, bool round) {
    if (!open()) return;
    // Before `waiting` is filled, because this empties it.
    stopMusic();
    waiting = file;
    waitingRound = round;
}

void stopMusic() {
    waiting.clear();
    if (music && Mix_FadingMusic() != MIX_FADING_OUT) Mix_FadeOutMusic(FADE_OUT);
}

void advance(float musicVolume) {
    if (!opened) return;
    Mix_VolumeMusic(static_cast<int>(musicVolume * MIX_MAX_VOLUME));
    if (Mix_PlayingMusic()) return;
    forgetMusic();
    if (waiting.empty()) return;
    // Emptied in the same step, so that a song that can't be loaded isn't tried again in the next
    // frame.
    music = Mix_LoadMUS(std::exchange(waiting, {}).c_str());
    if (music) Mix_FadeInMusic(music, waitingRound ? -1 : 1, FADE_IN);
}

}  // namespace Runtime::Mixer
