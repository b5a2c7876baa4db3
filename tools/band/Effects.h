#pragma once

#include "Orchestra.h"

// Blows, coins and clicks: a row of assets/design/sounds.tsv each.
namespace Band {

struct Effect {
    std::string name;
    float loudness = -20, room = 0, drive = 0;
    int takes = 1;
    std::string tones;
};

bool isShape(const std::string& name);  // what a tone can be without an instrument
std::vector<Effect> readEffects(const std::string& table);
Stereo makeTake(const Effect& effect, int take, Orchestra& orchestra);

}  // namespace Band
