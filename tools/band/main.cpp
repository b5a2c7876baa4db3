// Makes the game's sounds and songs from three tables:
//   band instruments.tsv sounds.tsv songs.tsv SOUNDFONT FOLDER
#include <malloc.h>

#include <atomic>
#include <fstream>
#include <functional>
#include <future>
#include <iostream>
#include <mutex>
#include <stdexcept>

#include "Effects.h"
#include "Songs.h"

namespace Band {
namespace {

constexpr int THREADS = 3;

// What the game must know of each sound without opening its file: "sounds.json".
class Index {
public:
    void add(const std::string& name, size_t samples, int takes, float loudness) {
        const std::lock_guard lock(adding);
        made[name] = {static_cast<double>(samples) / RATE, takes, loudness};
    }
    void write(const std::filesystem::path& file) const {
        std::ofstream out(file);
        const char* before = "{\n";
        for (const auto& [name, what] : made) {
            out << before << "  \"" << name << "\": {\"seconds\": " << what.seconds << ", \"takes\": " << what.takes
                << ", \"loudness\": " << what.loudness << "}";
            before = ",\n";
        }
        out << "\n}\n";
    }

private:
    struct Made {
        double seconds;
        int takes;
        float loudness;
    };
    std::map<std::string, Made> made;
    std::mutex adding;
};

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
    const std::string font = arguments[4];
    const std::filesystem::path folder = arguments[5];
    std::filesystem::create_directories(folder);
    Index index;

    // The longest work first.
    std::vector<std::function<void(Orchestra&)>> work;
    for (const auto& [name, song] : songs)
        work.emplace_back([&](Orchestra& orchestra) {
            try {
                const Stereo sound = perform(name, song, orchestra);
                index.add(name, sound.size(), 1, SONGS);
                write(folder / (name + ".ogg"), sound, true);
            } catch (const std::exception& problem) {
                throw std::runtime_error(name + ": " + problem.what());
            }
        });
    for (const Effect& effect : effects)
        for (int take = 0; take < effect.takes; ++take)
            work.emplace_back([&, take](Orchestra& orchestra) {
                const Stereo sound = makeTake(effect, take, orchestra);
                if (take == 0) index.add(effect.name, sound.size(), effect.takes, effect.loudness);
                write(folder / (effect.name + (take == 0 ? "" : "~" + std::to_string(take + 1)) + ".wav"), sound,
                      false);
            });

    std::atomic<size_t> next = 0;
    std::vector<std::future<void>> workers;
    for (int i = 0; i < THREADS; ++i)
        workers.push_back(std::async(std::launch::async, [&] {
            Orchestra orchestra(font, instruments);
            for (size_t piece = next++; piece < work.size(); piece = next++) work[piece](orchestra);
        }));
    for (auto& worker : workers) worker.get();
    index.write(folder / "sounds.json");
}

}  // namespace
}  // namespace Band

int main(int count, char** arguments) {
    if (count != 6) {
        std::cerr << "band instruments.tsv sounds.tsv songs.tsv SOUNDFONT FOLDER\n";
        return 2;
    }
    mallopt(M_MMAP_THRESHOLD, 1 << 30);  // much is asked for and given back
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    try {
        Band::play(arguments);
    } catch (const std::exception& problem) {
        std::cerr << "band: " << problem.what() << "\n";
        return 1;
    }
}
