/*
 * The tools for sound that the rest builds on: reading tables, echo, loudness, limiting and
 * writing files through libsndfile. Sounds are changed in place, and left and right must be
 * equally long. With round set, room and limit treat a sound as a loop: a first pass over it only
 * settles their memory, and the second one writes, so that the end runs into the beginning without
 * a seam.
 */
#include "Samples.h"

#include <sndfile.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <numeric>
#include <sstream>
#include <stdexcept>
#include <utility>

namespace Band {

void Stereo::amplify(float gain) {
    for (Samples* side : {&left, &right})
        for (float& sample : *side) sample *= gain;
}

// Cuts off fractions of a sample and takes negative times as 0: at(0.003) is 132.
size_t at(double seconds) { return static_cast<size_t>(std::max(seconds, 0.0) * RATE); }
float gainOf(float decibels) { return std::pow(10.0f, decibels / 20); }

std::vector<std::string> split(const std::string& text, char separator) {
    std::vector<std::string> pieces;
    std::stringstream stream(text);
    // Empty pieces in the middle stay, but a separator at the end adds none: "a;;b;" gives "a", ""
    // and "b".
    for (std::string piece; std::getline(stream, piece, separator);) pieces.push_back(piece);
    return pieces;
}

std::vector<std::vector<std::string>> readTable(const std::string& file) {
    std::ifstream stream(file);
    if (!stream) throw std::runtime_error(file + " is missing");
    std::vector<std::vector<std::string>> rows;
    bool head = true;
    for (std::string line; std::getline(stream, line);) {
        if (line.empty() || line[0] == '#') continue;
        // The first line that is neither empty nor a comment is the head and is dropped.
        if (!std::exchange(head, false)) rows.push_back(split(line, '\t'));
    }
    return rows;
}

// Eight echoes that feed each other.
void room(Stereo& sound, float share, float seconds, bool round) {
    if (share <= 0) return;
    constexpr std::array<size_t, 8> lengths{1123, 1291, 1471, 1657, 1831, 2011, 2237, 2423};
    std::array<Samples, 8> lines;
    std::array<float, 8> dull{}, keep{};
    std::array<size_t, 8> size{};
    const float scale = std::clamp(0.35f + seconds / 3, 0.4f, 1.2f);
    for (size_t i = 0; i < 8; ++i) {
        // Half a second gives a scale of 0.52, so the shortest echo takes 580 samples instead of
        // 1123.
        size[i] = static_cast<size_t>(static_cast<float>(lengths[i]) * scale);
        lines[i].assign(size[i], 0);
        // Sets each line's loss so that all fall by 60 dB in the given seconds, however long they
        // are. 580 samples at half a second keep 0.83 on every trip.
        keep[i] = std::pow(0.001f, static_cast<float>(size[i]) / RATE / seconds);
    }
    // The input has to be read from a copy, because sound already holds echoes by the time a later
    // sample looks back at it.
    const Stereo dry = sound;
    const size_t before = at(0.012 * scale), count = dry.size();
    float lowLeft = 0, lowRight = 0;
    size_t turn = 0;  // goes on from round to round
    for (int pass = round ? 0 : 1; pass < 2; ++pass)
        for (size_t n = 0; n < count; ++n, ++turn) {
            // An index of count stands for silence before the beginning; a loop takes its own end
            // instead.
            const size_t from = n >= before ? n - before : round ? n + count - before : count;
            float inLeft = from < count ? dry.left[from] : 0, inRight = from < count ? dry.right[from] : 0;
            lowLeft += 0.02f * (inLeft - lowLeft), lowRight += 0.02f * (inRight - lowRight);
            inLeft -= lowLeft, inRight -= lowRight;  // no mud below 140 hertz
            std::array<float, 8> out;
            float sum = 0;
            for (size_t i = 0; i < 8; ++i) {
                // Dulls the echo on every trip, so highs die sooner than lows.
                dull[i] += 0.45f * (lines[i][turn % size[i]] - dull[i]);
                out[i] = dull[i] * keep[i];
                sum += out[i];
            }
            if (pass == 1) {
                sound.left[n] += share * (out[0] - out[2] + out[4] - out[6]);
                sound.right[n] += share * (out[1] - out[3] + out[5] - out[7]);
            }
            // Taking a quarter of the sum from each line mixes all eight without adding or losing
            // energy, so only keep and dull decide how fast the room dies. Even lines are fed from
            // the left, odd ones from the right.
            for (size_t i = 0; i < 8; ++i)
                lines[i][turn % size[i]] = out[i] - sum / 4 + 0.5f * (i % 2 ? inRight : inLeft);
        }
}

// As ears hear it (EBU R128): highs count more, lows less.
struct Ear {
    // The memory of two filters in a row, so each side needs its own Ear and its samples in order.
    // The factors below belong to 44100 samples a second; another RATE needs others.
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0, z1 = 0, z2 = 0;

    double power(double x) {
        const double y = 1.5308412300503478 * x - 2.6509799951547297 * x1 + 1.169079079921587 * x2 +
                         1.6636551132560202 * y1 - 0.7125954280732254 * y2;
        const double z = y - 2 * y1 + y2 + 1.9891696736297957 * z1 - 0.9891990357870394 * z2;
        x2 = x1, x1 = x, y2 = y1, y1 = y, z2 = z1, z1 = z;
        return z * z;
    }
};

// The power of moments that overlap by three quarters.
static std::vector<double> heard(const Stereo& sound, double seconds) {
    const size_t step = at(seconds) / 4;
    // The four spare zeros fill up a sound that is shorter than one moment, which then counts as
    // if silence followed.
    std::vector<double> quarters(sound.size() / step + 4);
    Ear left, right;
    for (size_t i = 0, quarter = 0; i < sound.size(); ++quarter) {
        double sum = 0;
        for (const size_t end = std::min(i + step, sound.size()); i < end; ++i)
            sum += left.power(sound.left[i]) + right.power(sound.right[i]);
        quarters[quarter] = sum;
    }
    std::vector<double> powers;
    // Gives at least one moment, and otherwise only full ones: a second of sound in moments of 0.1
    // has 37.
    for (auto from = quarters.begin(); powers.empty() || (powers.size() + 4) * step <= sound.size(); ++from)
        powers.push_back(std::accumulate(from, from + 4, 0.0) / static_cast<double>(4 * step));
    return powers;
}
float loudest(const Stereo& sound) {
    const auto powers = heard(sound, 0.1);
    // The tiny addend keeps silence from becoming minus infinity; it ends at about -121.
    return static_cast<float>(-0.691 + 10 * std::log10(*std::max_element(powers.begin(), powers.end()) + 1e-12));
}
float loudness(const Stereo& sound) {
    const auto powers = heard(sound, 0.4);
    // The first pass skips near silence, the second what lies 10 dB or more below the first mean,
    // so pauses don't make a song seem quiet. Powers of 0.01, 0.01 and 0.0001 have a mean of
    // 0.0067; the second pass drops the last and gives 0.01.
    double gate = 1e-7, mean = 0;
    for (int pass = 0; pass < 2; ++pass) {
        double sum = 0, count = 0;
        for (const double power : powers)
            if (power > gate) sum += power, ++count;
        mean = sum / std::max(count, 1.0);
        gate = mean / 10;
    }
    return static_cast<float>(-0.691 + 10 * std::log10(mean + 1e-12));
}

// Holds peaks down from three milliseconds before they come and lets go slowly.
void limit(Stereo& sound, float ceiling, bool round) {
    const size_t count = sound.size(), ahead = std::min(at(0.003), count);
    const float release = std::exp(-1.0f / (0.12f * RATE));
    std::vector<float> need(count), gain(count);
    for (size_t i = 0; i < count; ++i)
        need[i] = ceiling / std::max({std::abs(sound.left[i]), std::abs(sound.right[i]), ceiling});
    float held = 1, sum = static_cast<float>(ahead);
    for (int pass = round ? 0 : 1; pass < 2; ++pass)
        for (size_t i = 0; i < count; ++i) {
            const float next = i + ahead < count ? need[i + ahead] : round ? need[i + ahead - count] : 1;
            // Drops at once to what the sample 3 milliseconds ahead needs, then climbs back
            // towards 1 over some 0.12 seconds. With a ceiling of 0.7, a peak of 1.4 needs 0.5.
            gain[i] = held = std::min(1 - (1 - held) * release, next);
        }
    const auto before = [&](size_t i) { return i >= ahead ? gain[i - ahead] : round ? gain[i + count - ahead] : 1; };
    if (round) sum = std::accumulate(gain.end() - static_cast<long>(ahead), gain.end(), 0.0f);
    for (size_t i = 0; i < count; ++i) {
        // A running mean over the last 3 milliseconds of gain turns the sudden drop into a ramp
        // that is down when the peak arrives.
        sum += gain[i] - before(i);
        // gain may have begun to climb again by then, so need has the last word and no sample
        // passes the ceiling.
        const float keep = std::min(sum / static_cast<float>(ahead), need[i]);
        sound.left[i] *= keep, sound.right[i] *= keep;
    }
}

void write(const std::filesystem::path& file, const Stereo& sound, bool song) {
    SF_INFO info{};
    info.samplerate = RATE;
    info.channels = song ? 2 : 1;
    info.format = song ? SF_FORMAT_OGG | SF_FORMAT_VORBIS : SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    SNDFILE* out = sf_open(file.c_str(), SFM_WRITE, &info);
    if (!out) throw std::runtime_error(file.string() + " can't be written");
    double quality = 0.5;
    // This only works before the first samples are written.
    if (song) sf_command(out, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    Samples both;
    for (size_t i = 0; i < sound.size(); ++i) {
        if (song)
            both.insert(both.end(), {sound.left[i], sound.right[i]});
        else
            both.push_back((sound.left[i] + sound.right[i]) / 2);
    }
    // Lengths are counted in single floats, so a piece has to be a multiple of the channels or it
    // would split a pair.
    const size_t piece = 4096 * static_cast<size_t>(info.channels);
    for (size_t i = 0; i < both.size(); i += piece)
        sf_write_float(out, both.data() + i, static_cast<sf_count_t>(std::min(piece, both.size() - i)));
    sf_close(out);
}

}  // namespace Band
