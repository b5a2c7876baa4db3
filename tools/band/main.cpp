// Plays sounds and songs from three tables:
//   band instruments.tsv sounds.tsv songs.tsv SOUNDFONT FOLDER NAME...
#include <malloc.h>

#include <fstream>
#include <iostream>
#include <stdexcept>

#include "Effects.h"
#include "Songs.h"

namespace Band {
namespace {

// What the game must know of a sound without opening its file.
void note(const std::filesystem::path& file, const Stereo& sound, int takes, float loudness) {
    // The length is in seconds: frames divided by RATE, turned to a double first so that a part of
    // a second isn't cut off.
    std::ofstream out(file);
    out << "{\"seconds\": " << static_cast<double>(sound.size()) / RATE << ", \"takes\": " << takes
        << ", \"loudness\": " << loudness << "}\n";
}

// The first take has the bare name and the one .json; later takes count from two. An effect "hit"
// with three takes gives hit.json, hit.wav, hit~2.wav and hit~3.wav.
void play(const Effect& effect, Orchestra& orchestra, const std::filesystem::path& folder) {
    for (int take = 0; take < effect.takes; ++take) {
        const Stereo sound = makeTake(effect, take, orchestra);
        if (take == 0) note(folder / (effect.name + ".json"), sound, effect.takes, effect.loudness);
        write(folder / (effect.name + (take == 0 ? "" : "~" + std::to_string(take + 1)) + ".wav"), sound, false);
    }
}

// Runs before a sound is made, so a clash of names stops the program while the folder is still
// untouched.
void requireOwnNames(const Instruments& instruments) {
    for (const auto& [name, who] : instruments)
        if (isShape(name))
            throw std::runtime_error("the instrument \"" + name + "\" needs another name than the shape");
}

void play(char** arguments) {
    const Instruments instruments = readInstruments(arguments[1]);
    requireOwnNames(instruments);
    const auto effects = readEffects(arguments[2]);
    const Songs songs = readSongs(arguments[3]);
    Orchestra orchestra(arguments[4], instruments);
    const std::filesystem::path folder = arguments[5];
    // The argument list ends with a null pointer, which ends the loop. One name may be a song and
    // an effect at once, so both tables are searched.
    for (char** name = arguments + 6; *name; ++name) try {
            if (const auto song = songs.find(*name); song != songs.end()) {
                const Stereo sound = perform(*name, song->second, orchestra);
                note(folder / (song->first + ".json"), sound, 1, SONGS);
                write(folder / (song->first + ".ogg"), sound, true);
            }
            for (const Effect& effect : effects)
                if (effect.name == *name) play(effect, orchestra, folder);
        } catch (const std::exception& problem) {
            // Puts the name before the reason and gives up on the names after it. Files written
            // for earlier names stay.
            throw std::runtime_error(std::string(*name) + ": " + problem.what());
        }
}

}  // namespace
}  // namespace Band

int main(int count, char** arguments) {
    // Seven are the program's own name, five paths and at least one sound, so that play may read
    // up to arguments[6] unchecked.
    if (count < 7) {
        std::cerr << "band instruments.tsv sounds.tsv songs.tsv SOUNDFONT FOLDER NAME...\n";
        return 2;
    }
    mallopt(M_MMAP_THRESHOLD, 32 << 20);  // much is asked for and given back; malloc takes no higher one
    // Up to 1 GiB of free memory at the heap's top stays with the process, for the next sound to
    // use again.
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    try {
        Band::play(arguments);
    } catch (const std::exception& problem) {
        std::cerr << "band: " << problem.what() << "\n";
        return 1;
    }
}
