/*
 * Turns rows of a table into short sounds. makeTake reads an effect's layers, varies them for the
 * take, draws those named after a built-in shape with add and has the Orchestra play those named
 * after an instrument. All of it lands in one mono buffer, which is then roughened, freed of deep
 * lows, given its room, brought to its loudness, limited and trimmed, in that order. One random
 * generator, seeded from the take number, runs through the whole, so a take comes out the same
 * again, and an extra draw changes what is drawn after it.
 */
#include "Effects.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <numbers>
#include <random>
#include <sstream>
#include <stdexcept>

namespace Band {
namespace {

constexpr float TURN = 2 * std::numbers::pi_v<float>;

// One layer of an effect. Pitches are in hertz, times in seconds, and the shape is either one that
// isShape knows or the name of an instrument.
struct Tone {
    std::string shape;
    float from = 440, to = 440, start = 0, length = 0.2f, volume = 0.5f, attack = 0.002f;
};

// Where a mouth lets sound through, in hertz.
const std::map<std::string, std::array<float, 3>> vowels{
    {"ah", {750, 1200, 2600}}, {"oh", {480, 850, 2500}}, {"ee", {300, 2200, 3000}}, {"uh", {560, 1150, 2400}}};
// How the parts of a struck thing lie above its lowest: pitch, strength, how long they ring.
struct Mode {
    float pitch, strength, ring;
};
const std::map<std::string, std::vector<Mode>> struck{
    {"metal", {{1, 0.7f, 1}, {2.76f, 1, 0.7f}, {5.4f, 0.5f, 0.4f}, {8.93f, 0.25f, 0.2f}, {1.52f, 0.3f, 0.8f}}},
    {"wood", {{1, 1, 1}, {2.57f, 0.5f, 0.5f}, {4.95f, 0.25f, 0.25f}}},
    {"glass", {{1, 1, 1}, {2.32f, 0.6f, 0.7f}, {4.25f, 0.35f, 0.4f}, {6.63f, 0.15f, 0.25f}}}};

bool isNoise(const std::string& shape) { return shape == "hiss" || shape == "rumble" || shape == "crackle"; }

void add(Samples& out, const Tone& tone, Random& random) {
    const size_t first = at(tone.start), count = at(tone.length);
    const auto vowel = vowels.find(tone.shape);
    const auto body = struck.find(tone.shape);
    const bool noise = isNoise(tone.shape);
    if (!isShape(tone.shape)) throw std::runtime_error("no tone is called \"" + tone.shape + "\"");
    std::uniform_real_distribution<float> hiss(-1, 1);
    float phase = 0, low = 0, band = 0, wobble = 0;
    for (size_t i = 0; i < count && first + i < out.size(); ++i) {
        const float time = static_cast<float>(i) / RATE, share = time / tone.length;
        const float rise = std::min(time / tone.attack, 1.0f), fall = std::min((1 - share) * 12, 1.0f);
        // Shapes other than vowels die away to about a hundredth by their end. fall takes the last
        // twelfth down to zero, so that the cut doesn't click.
        float level = rise * fall * std::exp(-4.5f * std::max(time - tone.attack, 0.0f) / tone.length);
        // Glides by equal ratios: from 440 to 880, the middle lies at 622. A thump moves fast and
        // then settles, with 59% of the way done after a tenth of its length.
        const float pitch =
            tone.from * std::pow(tone.to / tone.from, tone.shape == "thump" ? 1 - std::exp(-9 * share) : share);
        float value = 0;
        if (noise) {
            // low and band are a filter's memory and carry over from sample to sample. The cap at
            // 7000 hertz keeps open at 0.96 or less.
            const float open = std::min(2 * std::sin(TURN / 2 * std::min(pitch, 7000.0f) / RATE), 1.0f);
            float in = hiss(random);
            // Lets through about 8 samples in a thousand, some 350 clicks a second.
            if (tone.shape == "crackle") in = std::abs(in) > 0.992f ? in * 9 : 0;
            low += open * band;
            band += open * (in - low - 0.55f * band);
            value = tone.shape == "rumble" ? low * 1.6f : band;
        } else if (vowel != vowels.end()) {
            wobble += 0.002f * (hiss(random) - wobble);
            const float base = pitch * (1 + 0.25f * wobble);
            // Adds up the voice's overtones, each the stronger the nearer it lies to one of the
            // vowel's three pitches. In "ah" the first gives 1 to an overtone at 750 hertz and
            // half as much at 840.
            for (int k = 1; base * static_cast<float>(k) < 4200; ++k) {
                const float hertz = base * static_cast<float>(k);
                float open = 0.04f;
                for (size_t f = 0; f < 3; ++f) {
                    const float off = (hertz - vowel->second[f]) / (90 + 50 * static_cast<float>(f));
                    open += (f == 0 ? 1.0f : f == 1 ? 0.6f : 0.25f) / (1 + off * off);
                }
                value += open * std::sin(TURN * phase * static_cast<float>(k)) / std::sqrt(static_cast<float>(k));
            }
            phase += base / RATE;
            value += 0.06f * hiss(random);
            // A voice holds on instead of dying away, so this replaces the level from above.
            level = rise * fall * std::sqrt(1 - share);
        } else if (body != struck.end()) {
            // Together with level, a part falls by about exp(-4.5 * share / ring), so a ring of
            // 0.5 dies twice as fast. phase isn't wrapped after a turn: a part at 2.76 times the
            // pitch would jump there.
            for (const Mode& mode : body->second)
                if (pitch * mode.pitch < 12000)
                    value += mode.strength * std::sin(TURN * phase * mode.pitch) *
                             std::exp(-4.5f * share * (1 / mode.ring - 1));
            phase += pitch / RATE;
        } else {
            value = std::sin(TURN * phase);
            phase += pitch / RATE;
        }
        out[first + i] += value * tone.volume * level;
    }
}

std::vector<Tone> readTones(const std::string& text) {
    std::stringstream stream(text);
    Tone tone;
    std::string pitch;
    if (!(stream >> tone.shape >> pitch >> tone.start >> tone.length >> tone.volume))
        throw std::runtime_error("a tone needs shape, pitch, start, length and volume: \"" + text + "\"");
    // "A4>220" glides from 440 to 220 hertz. Without ">" front and back are the same piece and the
    // pitch stays.
    const auto ends = split(pitch, '>');
    const auto hertz = [](const std::string& end) {
        return std::isalpha(static_cast<unsigned char>(end[0]))
                   ? 440 * std::pow(2.0f, static_cast<float>(keyOf(end) - 69) / 12)
                   : std::stof(end);
    };
    tone.from = hertz(ends.front());
    tone.to = hertz(ends.back());
    float swell = 0, gap = 0;
    int times = 1;
    // The floor keeps add from dividing by zero.
    if (stream >> swell) tone.attack = std::max(swell, 0.001f);
    // Repeats need both numbers: "3 0.1" gives copies 0, 0.1 and 0.2 seconds after the start,
    // while a count without a gap is ignored.
    if (!(stream >> times >> gap)) times = 1;
    std::vector<Tone> tones(static_cast<size_t>(times), tone);
    for (size_t i = 0; i < tones.size(); ++i) tones[i].start += gap * static_cast<float>(i);
    return tones;
}

// Each take is a little higher or lower than the last one, its layers a little earlier or later.
std::vector<Tone> tonesOf(const Effect& effect, int take, const Orchestra& orchestra, Random& random) {
    const auto share = static_cast<float>(take) / static_cast<float>(std::max(effect.takes - 1, 1));
    // Takes count from 0 and spread evenly over three semitones: of three, the first has 0.917
    // times the pitch, the second 1, the last 1.091.
    const float shift = effect.takes == 1 ? 1 : std::pow(2.0f, (share - 0.5f) * 3 / 12);
    std::uniform_real_distribution<float> about(-1, 1);
    std::vector<Tone> tones;
    for (const std::string& text : split(effect.tones, ';'))
        for (Tone tone : readTones(text)) {
            if (!orchestra.find(tone.shape)) tone.from *= shift, tone.to *= shift;  // tunes stay in tune
            if (effect.takes > 1) {
                tone.start = std::max(tone.start + 0.004f * about(random), 0.0f);
                tone.volume *= 1 + 0.15f * about(random);
            }
            tones.push_back(tone);
        }
    return tones;
}

void addPlayed(Samples& mono, const std::vector<Tone>& tones, Orchestra& orchestra) {
    std::vector<Event> events;
    std::map<int, float> volumes;
    for (const Tone& tone : tones) {
        const Instrument* who = orchestra.find(tone.shape);
        if (!who) continue;
        // Up to sixteen tones get a channel each, so that one's bend and volume don't touch
        // another's.
        const int channel = static_cast<int>(volumes.size()) % 16;
        orchestra.seat(channel, *who);
        volumes[channel] = tone.volume;
        // The nearest key is struck and the rest is bent: 450 hertz is 69.39, so key 69 and a bend
        // of 0.39. Only from counts here; a played tone doesn't glide.
        const float exact = 69 + 12 * std::log2(tone.from / 440);
        const int key = static_cast<int>(std::lround(exact));
        events.push_back({at(tone.start), channel, key, 100, exact - static_cast<float>(key)});
        events.push_back({at(tone.start + tone.length), channel, key, 0});
    }
    if (events.empty()) return;
    const auto tracks = orchestra.play(events, mono.size());
    for (const auto& [channel, volume] : volumes) {
        const Stereo& track = tracks.at(channel);
        // Instruments differ in loudness, so each track is first brought to -12 LUFS and then
        // scaled by its volume.
        const float gain = volume * gainOf(-12 - loudest(track));
        for (size_t i = 0; i < mono.size(); ++i) mono[i] += gain * (track.left[i] + track.right[i]) / 2;
    }
}

void roughen(Samples& mono, float drive) {
    // Measuring the peak makes drive work alike on quiet and loud sounds. The floor avoids a
    // division by zero in silence.
    float peak = 0.001f;
    for (const float sample : mono) peak = std::max(peak, std::abs(sample));
    for (float& sample : mono) sample = std::tanh(sample / peak * (1 + drive * 4));
}

// Ends where nothing is heard any more, without a click.
void trim(Stereo& sound) {
    size_t last = sound.size();
    while (last > 1 && std::abs(sound.left[last - 1] + sound.right[last - 1]) < 0.002f) --last;
    sound.resize(last);
    const size_t fade = std::min(last, at(0.02));
    for (size_t i = 0; i < fade; ++i) {
        // The fade runs backwards from the end, where keep is 0, so the last sample is exactly
        // silent.
        const float keep = static_cast<float>(i) / static_cast<float>(fade);
        sound.left[last - 1 - i] *= keep;
        sound.right[last - 1 - i] *= keep;
    }
}

}  // namespace

// A name that is added here without a branch in add sounds as a plain sine.
bool isShape(const std::string& name) {
    return isNoise(name) || vowels.contains(name) || struck.contains(name) || name == "thump" || name == "tone";
}

std::vector<Effect> readEffects(const std::string& table) {
    std::vector<Effect> effects;
    for (const auto& row : readTable(table))
        effects.push_back({row.at(0), std::stof(row.at(1)), std::stof(row.at(2)), std::stof(row.at(3)),
                           std::stoi(row.at(4)), row.at(5)});
    return effects;
}

Stereo makeTake(const Effect& effect, int take, Orchestra& orchestra) {
    Random random(static_cast<unsigned>(take * 7919 + 17));
    const auto tones = tonesOf(effect, take, orchestra, random);
    float length = 0;
    for (const Tone& tone : tones) length = std::max(length, tone.start + tone.length);
    // Leaves 50 milliseconds after the last layer, and 0.6 seconds more for echoes if there is a
    // room.
    Samples mono(at(length + 0.05 + (effect.room > 0 ? 0.6 : 0)));
    for (const Tone& tone : tones)
        if (!orchestra.find(tone.shape)) add(mono, tone, random);
    addPlayed(mono, tones, orchestra);
    if (effect.drive > 0) roughen(mono, effect.drive);
    float slow = 0;
    for (float& sample : mono) slow += 0.006f * (sample - slow), sample -= slow;  // below 40 hertz nothing is heard
    Stereo sound;
    sound.left = sound.right = mono;
    room(sound, effect.room, 0.5f, false);
    // The limiter comes after the loudness is set, so a take with sharp peaks can end quieter than
    // its row asks. trim needs the finished level, because its threshold is a fixed one.
    sound.amplify(gainOf(effect.loudness - loudest(sound)));
    limit(sound, 0.7f, false);
    trim(sound);
    return sound;
}

}  // namespace Band
