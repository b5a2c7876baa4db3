#pragma once

#include <fluidsynth.h>

#include <map>
#include <string>
#include <vector>

#include "Samples.h"

// The players of a soundfont.
namespace Band {

struct Instrument {
    int program = 0;
    bool drums = false;
    float side = 0, room = 0.2f;
    int lowest = 48;
    bool held = false;
};
using Instruments = std::map<std::string, Instrument>;

Instruments readInstruments(const std::string& table);
int keyOf(const std::string& note);  // "C4" is 60

struct Event {
    size_t time;
    int channel, key, force;  // force 0: let go
    float bend = 0;
};

// It reads the soundfont when the first instrument takes its seat.
class Orchestra {
public:
    Orchestra(const std::string& font, const Instruments& instruments) : font(font), instruments(instruments) {}
    ~Orchestra();
    Orchestra(const Orchestra&) = delete;
    Orchestra& operator=(const Orchestra&) = delete;

    const Instrument* find(const std::string& name) const;  // or none
    void seat(int channel, const Instrument& who);
    std::map<int, Stereo> play(std::vector<Event> events, size_t length);  // a track for each channel

private:
    void gather();

    const std::string font;
    const Instruments& instruments;
    fluid_settings_t* settings = nullptr;
    fluid_synth_t* synth = nullptr;
};

}  // namespace Band
