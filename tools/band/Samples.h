#pragma once

#include <filesystem>
#include <random>
#include <string>
#include <vector>

// Pieces of sound, and what is done with them.
namespace Band {

constexpr int RATE = 44100;

using Samples = std::vector<float>;
struct Stereo {
    Samples left, right;
    explicit Stereo(size_t size = 0) : left(size), right(size) {}
    size_t size() const { return left.size(); }
    void resize(size_t size) { left.resize(size), right.resize(size); }
    void amplify(float gain);
};
using Random = std::minstd_rand;

size_t at(double seconds);
float gainOf(float decibels);

// One room for everything. What goes round reaches from its end into its beginning.
void room(Stereo& sound, float share, float seconds, bool round);
void limit(Stereo& sound, float ceiling, bool round);  // holds peaks down

// As ears judge it, in LUFS: a song over its whole length, a blow at its loudest tenth of a second.
float loudness(const Stereo& sound);
float loudest(const Stereo& sound);

void write(const std::filesystem::path& file, const Stereo& sound, bool song);

// Rows of a table, without comments and head.
std::vector<std::string> split(const std::string& text, char separator);
std::vector<std::vector<std::string>> readTable(const std::string& file);

}  // namespace Band
