// Makes the game's sounds and music from two tables:
//   synth sounds.tsv music.tsv FOLDER
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <numeric>
#include <sstream>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace {

// Turns table rows into 16-bit WAV files. A row of the sounds table becomes a list of tones that
// are added into one buffer, echoed, levelled and written with one channel. Rows of the music
// table are first gathered by song name, because the parts of a song share one length, and then
// each song is rendered as a left and a right buffer that loop. Everything in between works on
// float samples at one fixed rate, and rendering adds to what a buffer already holds, so tones can
// overlap freely. Bad input throws, and main reports it.
constexpr int RATE = 32000;
constexpr float TURN = 6.2831853f;

using Samples = std::vector<float>;

struct Noise {
    // A fixed start makes each new Noise give the same sequence, so the same tables give the same
    // noise again.
    uint32_t state = 12345;
    float next() {
        state = state * 1664525u + 1013904223u;
        // The upper 24 bits fit a float exactly. Divided by 2^23 they run from 0 to just under 2,
        // so the result lies from -1 to just under 1.
        return static_cast<float>(state >> 8) / 8388608.0f - 1;
    }
};

// One tone: its pitch glides from `from` to `to`, it swells for `attack` seconds and then dies away.
struct Tone {
    std::string shape;
    float from = 440, to = 440, start = 0, length = 0.2f, volume = 0.5f;
    float attack = 0.004f;
};

// Seconds to a sample index: 0.05 gives 1600. Negative times become 0, since casting a negative
// float to an unsigned type is undefined.
size_t at(float seconds) { return static_cast<size_t>(std::max(seconds, 0.0f) * RATE); }

// Volume over a tone's life. Held shapes stay full until their last quarter, others fall with the
// square of the time left: halfway through, a bell is at 0.25 and a pad still at 1.
float fading(const Tone& tone, float time) {
    const float rise = std::min(time / tone.attack, 1.0f);
    const float left = 1 - time / tone.length;
    const bool held = tone.shape == "pad" || tone.shape == "flute";
    return rise * (held ? std::min(left * 4, 1.0f) : left * left);
}

// One sample of a shape. The phase counts whole turns and must not be wrapped to 0..1, because
// bell and pad use multiples such as 3.5 and 1.004 that would jump at the wrap. The time drives
// what changes within a tone, such as the bell losing its overtones.
float wave(const std::string& shape, float phase, float time) {
    const float turn = phase * TURN;
    if (shape == "sine" || shape == "drum") return std::sin(turn);
    if (shape == "soft") return std::sin(turn) + 0.3f * std::sin(2 * turn) + 0.1f * std::sin(3 * turn);
    if (shape == "hollow") return std::sin(turn) + std::sin(3 * turn) / 3 + std::sin(5 * turn) / 7;
    if (shape == "bell") return std::sin(turn + 2.4f * std::exp(-5 * time) * std::sin(3.5f * turn));
    if (shape == "brass") return std::sin(turn + 1.6f * std::min(time * 9, 1.0f) * std::sin(turn));
    if (shape == "flute") return std::sin(turn + 0.25f * std::sin(TURN * 5 * time)) + 0.15f * std::sin(2 * turn);
    if (shape == "pad") return 0.5f * (std::sin(turn) + std::sin(turn * 1.004f) + 0.4f * std::sin(turn * 2.003f));
    if (shape == "bass") return std::sin(turn) + 0.4f * std::sin(2 * turn) * std::exp(-6 * time);
    throw std::runtime_error("no tone is called \"" + shape + "\"");
}

// A string: a burst of noise that goes round and is smoothed each time.
void pluck(Samples& out, const Tone& tone) {
    Noise noise;
    // The ring's length sets the pitch: 440 Hz gives 32000 / 440, cut to 72 samples. The tone's
    // end pitch and attack play no part here.
    std::vector<float> string(static_cast<size_t>(RATE / tone.from));
    for (float& sample : string) sample = noise.next();
    const float middle = std::accumulate(string.begin(), string.end(), 0.0f) / static_cast<float>(string.size());
    for (float& sample : string) sample -= middle;  // or it would push the speaker aside
    const size_t first = at(tone.start), count = at(tone.length);
    for (size_t i = 0; i < count && first + i < out.size(); ++i) {
        const size_t here = i % string.size(), next = (i + 1) % string.size();
        const float left = 1 - static_cast<float>(i) / static_cast<float>(count);
        // Fades only over the last fifth, so that a string still sounding doesn't stop with a
        // click.
        out[first + i] += string[here] * tone.volume * std::min(left * 5, 1.0f);
        // Averaging neighbours dulls the high overtones first. The two weights add up to 0.996, so
        // the string also loses a little strength each round.
        string[here] = 0.498f * (string[here] + string[next]);
    }
}

// Noise through a filter that opens up to the tone's pitch.
void hiss(Samples& out, const Tone& tone) {
    Noise noise;
    const size_t first = at(tone.start), count = at(tone.length);
    float low = 0, band = 0;
    for (size_t i = 0; i < count && first + i < out.size(); ++i) {
        const float time = static_cast<float>(i) / RATE;
        // Glides by equal ratios, not equal steps: from 400 to 1600 it is at 800 halfway. Both
        // ends must be above zero.
        const float pitch = tone.from * std::pow(tone.to / tone.from, time / tone.length);
        // The cap takes hold at about 4750 Hz. Without it the factor could come near 2, where this
        // filter feeds itself and runs away.
        const float open = std::min(2 * std::sin(TURN / 2 * pitch / RATE), 0.9f);
        low += open * band;
        band += open * (noise.next() - low - 0.6f * band);
        // Both shapes share the filter: "thud" takes what lies below the pitch, "hiss" the band
        // around it.
        out[first + i] += (tone.shape == "thud" ? low : band) * tone.volume * fading(tone, time);
    }
}

// Adds one tone to the buffer and cuts off whatever would pass its end, so callers must make the
// buffer long enough.
void add(Samples& out, const Tone& tone) {
    if (tone.shape == "pluck") return pluck(out, tone);
    if (tone.shape == "hiss" || tone.shape == "thud") return hiss(out, tone);
    const size_t first = at(tone.start), count = at(tone.length);
    float phase = 0;
    for (size_t i = 0; i < count && first + i < out.size(); ++i) {
        const float time = static_cast<float>(i) / RATE;
        out[first + i] += wave(tone.shape, phase, time) * tone.volume * fading(tone, time);
        // Summing the phase step by step keeps the wave unbroken while the pitch glides.
        // Multiplying time by the current pitch would give wrong pitches.
        phase += tone.from * std::pow(tone.to / tone.from, time / tone.length) / RATE;
    }
}

// A small room: four echoes that feed themselves, each of another length. Music goes round, so its end reaches
// into its beginning.
void room(Samples& samples, float share, bool round) {
    const Samples dry = samples;
    for (const size_t delay : {1116u, 1356u, 1557u, 1787u}) {
        std::vector<float> line(delay);
        float dull = 0;
        // When the sound loops, a first pass only fills the echo line, so that the second, audible
        // one starts with the echoes of the end.
        for (int pass = round ? 0 : 1; pass < 2; ++pass)
            for (size_t i = 0; i < dry.size(); ++i) {
                float& echo = line[i % delay];
                if (pass == 1) samples[i] += echo * share / 4;
                dull += 0.5f * (echo - dull);
                // The echo was read before this overwrites it, one delay later. The factor 0.8
                // must stay below 1 or the echoes would never die, and the smoothed value makes
                // each return duller.
                echo = dry[i] + dull * 0.8f;
            }
    }
}

// Ears judge a sound by its loudest twentieth of a second.
void bringTo(Samples& samples, float loudness) {
    const size_t window = at(0.05f);
    // The floor for the loudest window keeps silence from dividing by zero.
    double sum = 0, most = 1e-6;
    for (size_t i = 0; i < samples.size(); ++i) {
        sum += samples[i] * samples[i];
        // Drops the sample that leaves the window, so each step costs the same whatever the
        // window's length.
        if (i >= window) sum -= samples[i - window] * samples[i - window];
        most = std::max(most, sum);
    }
    // Scales by the root mean square: a loudest window of 0.2 with a wanted loudness of 0.1 gives
    // 0.5. A sound shorter than the window is still divided by the full window.
    const float gain = loudness / static_cast<float>(std::sqrt(most / static_cast<double>(window)));
    for (float& sample : samples) sample *= gain;
}

// Writes one channel per side, interleaved. There must be at least one side, and all need the
// length of the first.
void writeWav(const std::filesystem::path& file, const std::vector<Samples>& sides) {
    float loudest = 0.01f;
    for (const Samples& side : sides)
        for (const float sample : side) loudest = std::max(loudest, std::abs(sample));
    // Only turns down: a peak of 1.8 is halved to 0.9, a quiet file stays as it is. One gain for
    // all sides keeps the balance between left and right.
    const float gain = std::min(0.9f / loudest, 1.0f) * 32767;

    const auto channels = static_cast<uint16_t>(sides.size());
    const auto size = static_cast<uint32_t>(sides[0].size() * channels * 2);
    std::string out = "RIFF____WAVEfmt ";
    // Appends the raw bytes, so the type of the value decides the width of the field, hence the
    // casts below. WAV wants the low byte first, which this gives on machines that store numbers
    // that way.
    const auto put = [&out](auto value) { out.append(reinterpret_cast<const char*>(&value), sizeof value); };
    put(uint32_t{16});
    put(uint16_t{1});
    put(channels);
    put(uint32_t{RATE});
    put(uint32_t{RATE * 2u * channels});
    put(static_cast<uint16_t>(2 * channels));
    put(uint16_t{16});
    out += "data";
    put(size);
    // The size counts all that follows its own field: 36 bytes of header and the samples. It
    // replaces the four underscores.
    const uint32_t whole = 36 + size;
    std::memcpy(out.data() + 4, &whole, sizeof whole);
    for (size_t i = 0; i < sides[0].size(); ++i)
        for (const Samples& side : sides) put(static_cast<int16_t>(side[i] * gain));
    std::ofstream stream(file, std::ios::binary);
    stream << out;
    if (!stream) throw std::runtime_error(file.string() + " can't be written");
}

// Empty pieces between two separators are kept, but a separator at the end adds none, and empty
// text gives no pieces.
std::vector<std::string> split(const std::string& text, char separator) {
    std::vector<std::string> pieces;
    std::stringstream stream(text);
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
        // The first line that is neither blank nor a comment holds the column headings and is
        // dropped.
        if (!std::exchange(head, false)) rows.push_back(split(line, '\t'));
    }
    return rows;
}

// "bell 880>1320 0.05 0.3 0.5 0.01 3 0.2": shape, pitch, start, length, volume; how long it swells; how often it comes
// and after what time again. The last three may be left out.
std::vector<Tone> readTones(const std::string& text) {
    std::stringstream stream(text);
    Tone tone;
    std::string pitch;
    if (!(stream >> tone.shape >> pitch >> tone.start >> tone.length >> tone.volume))
        throw std::runtime_error("a tone needs shape, pitch, start, length and volume: \"" + text + "\"");
    const auto ends = split(pitch, '>');
    tone.from = std::stof(ends.front());
    // A pitch without ">" is one piece, so both ends are the same and the tone doesn't glide.
    tone.to = std::stof(ends.back());
    float swell = 0, gap = 0;
    int times = 1;
    if (stream >> swell) tone.attack = swell;
    // The count only holds together with its gap. A failed read may leave 0 in it, so it goes back
    // to 1.
    if (!(stream >> times >> gap)) times = 1;
    std::vector<Tone> tones(static_cast<size_t>(times), tone);
    // With start 0.05, three times and a gap of 0.2, the tones begin at 0.05, 0.25 and 0.45.
    for (size_t i = 0; i < tones.size(); ++i) tones[i].start += gap * static_cast<float>(i);
    return tones;
}

// "A4" is 440; "Bb3" and "F#5" work too.
float pitchOf(const std::string& note) {
    // Semitones from the A with the same octave number, which begins at C. Other letters make at()
    // throw.
    static const std::map<char, int> steps{{'C', -9}, {'D', -7}, {'E', -5}, {'F', -4}, {'G', -2}, {'A', 0}, {'B', 2}};
    int step = steps.at(note.at(0));
    for (const char mark : note) step += mark == '#' ? 1 : mark == 'b' ? -1 : 0;
    // The last character is the octave. "Bb3" is 2 - 1 - 12 = -11 semitones, about 233 Hz.
    return 440 * std::pow(2.0f, static_cast<float>(step + 12 * (note.back() - '4')) / 12);
}

// "D4:2 F4+A4 -:1 [A3 C4]3": pitches and beats, which last until the next ones; "-" is silence, brackets repeat.
std::string unfold(const std::string& notes) {
    const size_t close = notes.find(']');
    if (close == std::string::npos) return notes;
    // The first "]" and the nearest "[" before it are an innermost pair, so nested brackets unfold
    // from the inside out, one pair per call.
    const size_t open = notes.rfind('[', close);
    size_t end = close + 1;
    while (end < notes.size() && std::isdigit(static_cast<unsigned char>(notes[end]))) ++end;
    std::string repeated;
    for (int i = std::stoi(notes.substr(close + 1, end - close - 1)); i > 0; --i)
        repeated += notes.substr(open + 1, close - open - 1) + " ";
    return unfold(notes.substr(0, open) + repeated + notes.substr(end));
}

// Both lists hold the same tones and differ only in volume, which places each part between the
// sides.
struct Song {
    std::vector<Tone> left, right;
    float length = 0;
};

void addPart(Song& song, const std::vector<std::string>& row) {
    const float beat = 60 / std::stof(row.at(1)), volume = std::stof(row.at(3)), side = std::stof(row.at(4));
    std::stringstream notes(unfold(row.at(5)));
    // The length is kept from note to note until another is given, and starts at one beat. At 120
    // beats a minute, "D4:2 F4" gives both notes one second.
    float time = 0, length = beat;
    for (std::string note; notes >> note;) {
        const auto parts = split(note, ':');
        if (parts.size() > 1) length = std::stof(parts[1]) * beat;
        for (const std::string& pitch : split(parts[0], '+')) {
            if (pitch == "-") continue;
            const float hertz = pitchOf(pitch);
            const bool held = row.at(2) == "pad" || row.at(2) == "flute";
            // Struck and plucked notes ring for at least 1.6 seconds over the ones that follow,
            // while held ones end on time.
            Tone tone{row.at(2), hertz, hertz, time, held ? length : std::max(length, 1.6f), volume};
            tone.attack = row.at(2) == "pad" ? 0.5f : held ? 0.06f : 0.004f;
            if (row.at(2) == "drum") {
                // A drum starts at 2.5 times its note and drops to it quickly, which makes the
                // thump.
                tone.from *= 2.5f;
                tone.length = 0.3f;
            }
            // The side runs from -1, all left, to 1, all right. At 0 each gets half the volume.
            tone.volume = volume * (1 - side) / 2;
            song.left.push_back(tone);
            tone.volume = volume * (1 + side) / 2;
            song.right.push_back(tone);
        }
        // Moves on once for a whole chord, and for a silence too.
        time += length;
    }
    // Parts that differ in length would drift apart when the song loops, so more than a hundredth
    // of a second stops the run.
    if (song.length > 0 && std::abs(song.length - time) > 0.01f)
        throw std::runtime_error(row[0] + ": its " + row[2] + " lasts " + std::to_string(time / beat) +
                                 " beats, the parts above " + std::to_string(song.length / beat));
    song.length = time;
}

Samples perform(const std::vector<Tone>& tones, float length) {
    // What sounds on after the end begins the next round.
    Samples samples(at(length + 4));
    for (const Tone& tone : tones) add(samples, tone);
    const size_t end = at(length);
    for (size_t i = end; i < samples.size(); ++i) samples[i - end] += samples[i];
    samples.resize(end);
    // Comes after the folding, so the echo also hears the tails that were laid over the beginning.
    room(samples, 0.35f, true);
    return samples;
}

void makeSounds(const std::string& table, const std::filesystem::path& folder) {
    for (const auto& row : readTable(table)) {
        std::vector<Tone> tones;
        float length = 0;
        for (const std::string& text : split(row.at(3), ';'))
            for (const Tone& tone : readTones(text)) {
                tones.push_back(tone);
                length = std::max(length, tone.start + tone.length);
            }
        const float echo = std::stof(row.at(2));
        // Echoed sounds get 0.35 seconds more for the echo to fade in.
        Samples samples(at(length + (echo > 0 ? 0.35f : 0)));
        for (const Tone& tone : tones) add(samples, tone);
        if (echo > 0) room(samples, echo, false);
        // Levelled after the echo, which adds loudness of its own.
        bringTo(samples, std::stof(row.at(1)));
        writeWav(folder / (row[0] + ".wav"), {samples});
    }
}

void makeMusic(const std::string& table, const std::filesystem::path& folder) {
    std::map<std::string, Song> songs;
    // Rows with the same name build up one song, in table order. All are read before the first
    // song is written, so a bad row leaves no music half made.
    for (const auto& row : readTable(table)) addPart(songs[row.at(0)], row);
    for (const auto& [name, song] : songs)
        writeWav(folder / (name + ".wav"), {perform(song.left, song.length), perform(song.right, song.length)});
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 4) {
        std::cerr << "synth sounds.tsv music.tsv FOLDER\n";
        return 2;
    }
    try {
        // Must come first, since opening a file for writing doesn't create its folder.
        std::filesystem::create_directories(arguments[3]);
        makeSounds(arguments[1], arguments[3]);
        makeMusic(arguments[2], arguments[3]);
    } catch (const std::exception& problem) {
        std::cerr << "synth: " << problem.what() << "\n";
        return 1;
    }
}
