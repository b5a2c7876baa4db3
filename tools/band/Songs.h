#pragma once

#include "Orchestra.h"

// Songs are written as chords and lines that follow them: see assets/design/songs.tsv.
namespace Band {

constexpr float SONGS = -19;  // their loudness, LUFS

struct Line {
    std::string sections, who, notes;
    float level;
    bool playsIn(char section) const { return sections.find(section) != std::string::npos; }
};
struct Song {
    double beat = 0.5;
    float room = 1.4f, swing = 0;
    std::string order;
    std::vector<Line> lines;
};
using Songs = std::map<std::string, Song>;

Songs readSongs(const std::string& table);
Stereo perform(const std::string& name, const Song& song, Orchestra& orchestra);  // its end leads into its beginning

}  // namespace Band
