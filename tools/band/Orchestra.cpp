/*
 * Plays lists of events on a FluidSynth soundfont and hands back a separate stereo track for each
 * channel, so that callers can weigh and mix the instruments themselves. seat has to come before
 * play: the first one creates the synth through gather, and play ends with a reset that makes the
 * channels forget their instruments. The instruments are kept by reference and must outlive the
 * Orchestra.
 */
#include "Orchestra.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <stdexcept>

namespace Band {

constexpr int BLOCK = 64;

Instruments readInstruments(const std::string& table) {
    Instruments all;
    for (const auto& row : readTable(table)) {
        Instrument& who = all[row.at(0)];
        // "d25" is drum kit 25. Without the d, thousands are the bank: "8004" is program 4 of bank
        // 8.
        who.drums = row.at(1)[0] == 'd';
        who.program = std::stoi(row.at(1).substr(who.drums ? 1 : 0));
        who.side = std::stof(row.at(2));
        who.room = std::stof(row.at(3));
        who.lowest = keyOf(row.at(4));
        who.held = row.size() > 5 && row[5] == "held";
    }
    return all;
}

int keyOf(const std::string& note) {
    static const std::map<char, int> steps{{'C', 0}, {'D', 2}, {'E', 4}, {'F', 5}, {'G', 7}, {'A', 9}, {'B', 11}};
    const auto found = steps.find(note.at(0));
    if (found == steps.end()) throw std::runtime_error("no note is called \"" + note + "\"");
    // The 12 makes "C4" 0 + 12 + 48 = 60, and keeps "Cb" without an octave at 11 instead of -1,
    // which chordOf needs for its remainder.
    int key = found->second + 12;
    for (const char mark : note.substr(1)) {
        if (mark == '#') ++key;
        if (mark == 'b') --key;
        if (std::isdigit(static_cast<unsigned char>(mark))) key += 12 * (mark - '0');
    }
    return key;
}

void Orchestra::gather() {
    // It may warn of a device that can't be played on. None is needed.
    const fluid_log_function_t warn = fluid_set_log_function(FLUID_WARN, nullptr, nullptr);
    settings = new_fluid_settings();
    fluid_set_log_function(FLUID_WARN, warn, nullptr);
    fluid_settings_setnum(settings, "synth.sample-rate", RATE);
    fluid_settings_setnum(settings, "synth.gain", 0.5);
    // Sixteen stereo pairs keep the channels apart: channel n arrives in buffers 2n and 2n + 1, as
    // play expects.
    fluid_settings_setint(settings, "synth.audio-channels", 16);
    fluid_settings_setint(settings, "synth.audio-groups", 16);
    fluid_settings_setint(settings, "synth.polyphony", 512);
    fluid_settings_setint(settings, "synth.dynamic-sample-loading", 1);
    fluid_settings_setint(settings, "synth.reverb.active", 0);
    fluid_settings_setint(settings, "synth.chorus.active", 0);
    synth = new_fluid_synth(settings);
    if (fluid_synth_sfload(synth, font.c_str(), 1) < 0) throw std::runtime_error(font + " can't be read");
}

Orchestra::~Orchestra() {
    // The synth uses the settings, so it has to go first.
    delete_fluid_synth(synth);
    delete_fluid_settings(settings);
}

const Instrument* Orchestra::find(const std::string& name) const {
    const auto found = instruments.find(name);
    return found == instruments.end() ? nullptr : &found->second;
}

void Orchestra::seat(int channel, const Instrument& who) {
    if (!synth) gather();
    fluid_synth_set_channel_type(synth, channel, who.drums ? CHANNEL_TYPE_DRUM : CHANNEL_TYPE_MELODIC);
    fluid_synth_bank_select(synth, channel, who.drums ? 128 : who.program / 1000);
    fluid_synth_program_change(synth, channel, who.program % 1000);
    // A side of -1 becomes 1, the middle 64 and a side of 1 becomes 127.
    fluid_synth_cc(synth, channel, 10, std::clamp(64 + static_cast<int>(who.side * 63), 0, 127));
    fluid_synth_cc(synth, channel, 7, 110);
}

std::map<int, Stereo> Orchestra::play(std::vector<Event> events, size_t length) {
    std::stable_sort(events.begin(), events.end(), [](const Event& a, const Event& b) { return a.time < b.time; });
    // One block more than fit, so a track is always longer than asked: 100 samples give two
    // blocks, 128 samples.
    const size_t blocks = length / BLOCK + 1;
    std::map<int, Stereo> tracks;
    for (const Event& event : events) tracks.try_emplace(event.channel, blocks * BLOCK);
    std::array<float, BLOCK> nobody;
    size_t next = 0;
    for (size_t block = 0; block < blocks; ++block) {
        for (; next < events.size() && events[next].time < (block + 1) * BLOCK; ++next) {
            const Event& event = events[next];
            if (event.force == 0) {
                fluid_synth_noteoff(synth, event.channel, event.key);
            } else {
                // 8192 is no bend, and 4096 is a semitone at the usual range of two. It bends the
                // whole channel, so it has to be set before each note.
                fluid_synth_pitch_bend(synth, event.channel, static_cast<int>(8192 + event.bend * 4096));
                fluid_synth_noteon(synth, event.channel, event.key, event.force);
            }
        }
        std::array<float*, 32> out;
        // FluidSynth adds to what the buffers hold, so tracks must start as zeros. Channels
        // without events write into nobody, whose content isn't used.
        out.fill(nobody.data());
        for (auto& [channel, track] : tracks) {
            out[2 * static_cast<size_t>(channel)] = track.left.data() + block * BLOCK;
            out[2 * static_cast<size_t>(channel) + 1] = track.right.data() + block * BLOCK;
        }
        fluid_synth_process(synth, BLOCK, 0, nullptr, 32, out.data());
    }
    fluid_synth_system_reset(synth);
    return tracks;
}

}  // namespace Band
