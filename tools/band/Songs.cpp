/*
 * Turns a table of songs into stereo loops. perform walks through a song's sections in order:
 * harmonyOf lays out the chords, which also set the section's length, and a Player for each line
 * turns its notes into events. Times are in beats until strike makes them seconds. The orchestra
 * then plays all events at once, and mix balances the tracks and folds what rings past the end
 * back into the beginning. Chance comes from one generator seeded by the song's name, so a song
 * sounds the same each time.
 */
#include "Songs.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <numeric>
#include <random>
#include <sstream>
#include <stdexcept>

namespace Band {
namespace {

// "D4:2 F4+A4 -:1 [A3 C4]3": beats last until the next ones; brackets repeat.
std::string unfold(const std::string& notes) {
    const size_t close = notes.find(']');
    if (close == std::string::npos) return notes;
    // The first closing bracket and the last opening one before it are an innermost pair, so
    // nested brackets unfold from the inside: "[A3 [C4]2]2" becomes "[A3 C4 C4 ]2" first.
    const size_t open = notes.rfind('[', close);
    size_t end = close + 1;
    while (end < notes.size() && std::isdigit(static_cast<unsigned char>(notes[end]))) ++end;
    std::string repeated;
    // The space keeps one round's last note from running into the next one's first. Lengths are
    // read only after unfolding, so in "[A3 C4:2]2" the second A3 lasts 2 beats.
    for (int i = std::stoi(notes.substr(close + 1, end - close - 1)); i > 0; --i)
        repeated += notes.substr(open + 1, close - open - 1) + " ";
    return unfold(notes.substr(0, open) + repeated + notes.substr(end));
}

struct Chord {
    // root and bass are 0 to 11 without an octave; scale and tones are semitones above the root.
    // start and end are beats from the beginning of the section.
    int root = 0, bass = 0;
    std::array<int, 7> scale{0, 2, 4, 5, 7, 9, 10};
    std::vector<int> tones{0, 4, 7};
    double start = 0, end = 0;
};

// "Am7/C", "Gsus", "Fmaj7", "Cadd9", "Bdim", "E5"
Chord chordOf(const std::string& name) {
    Chord chord;
    const auto halves = split(name, '/');
    // A sharp or flat belongs to the root, so "Bb7" is Bb with the kind "7".
    const size_t body = halves[0].size() > 1 && (halves[0][1] == '#' || halves[0][1] == 'b') ? 2 : 1;
    chord.root = keyOf(halves[0].substr(0, body)) % 12;
    chord.bass = halves.size() > 1 ? keyOf(halves[1]) % 12 : chord.root;
    const std::string kind = halves[0].substr(body);
    // The default is major with a lowered seventh. Kinds change the scale where it would clash
    // with their tones: under "sus" step 3 is the fourth, so written melodies follow.
    if (kind == "maj7")
        chord.tones = {4, 7, 11}, chord.scale[6] = 11;
    else if (kind == "m")
        chord.tones = {0, 3, 7}, chord.scale = {0, 2, 3, 5, 7, 8, 10};
    else if (kind == "m7")
        chord.tones = {0, 3, 7, 10}, chord.scale = {0, 2, 3, 5, 7, 9, 10};
    else if (kind == "madd9")
        chord.tones = {0, 2, 3, 7}, chord.scale = {0, 2, 3, 5, 7, 8, 10};
    else if (kind == "7")
        chord.tones = {0, 4, 7, 10};
    else if (kind == "sus")
        chord.tones = {0, 5, 7}, chord.scale[2] = 5;
    else if (kind == "sus2")
        chord.tones = {0, 2, 7}, chord.scale[2] = 2;
    else if (kind == "add9")
        chord.tones = {0, 2, 4, 7};
    else if (kind == "dim")
        chord.tones = {0, 3, 6}, chord.scale = {0, 1, 3, 5, 6, 8, 9};
    else if (kind == "5")
        chord.tones = {0, 7};
    else if (!kind.empty())
        throw std::runtime_error("no chord is called \"" + name + "\"");
    return chord;
}

// The key that a drum channel plays for each letter. Any other letter makes keysOf throw.
const std::map<char, int> beaten{{'k', 36}, {'s', 38}, {'r', 37}, {'h', 42}, {'o', 46}, {'c', 49}, {'t', 54}, {'x', 70},
                                 {'f', 41}, {'m', 47}, {'b', 60}, {'d', 61}, {'w', 76}, {'v', 77}, {'j', 83}, {'i', 81},
                                 {'n', 69}, {'p', 39}, {'g', 64}, {'q', 63}, {'u', 51}, {'y', 73}, {'z', 74}};

// A note by name; a step of the chord's scale (1 is its root in the instrument's register); 0, its bass; *, all of it.
std::vector<int> keysOf(const std::string& token, const Chord& chord, const Instrument& who) {
    // The lowest key of that tone that isn't below the register: tone 9 above 48 gives 57. The
    // second remainder is needed because the first is negative when tone is less than lowest.
    const auto from = [&](int tone, int lowest) { return lowest + ((tone - lowest) % 12 + 12) % 12; };
    if (who.drums) return {beaten.at(token[0])};
    if (token == "*") {
        std::vector<int> keys;
        for (const int tone : chord.tones) keys.push_back(from(chord.root + tone, who.lowest));
        return keys;
    }
    if (token == "0") return {from(chord.bass, who.lowest)};
    if (!std::isdigit(static_cast<unsigned char>(token[0]))) return {keyOf(token)};
    const int step = std::stoi(token) - 1;
    // Steps past 7 go on in the next octave. Over Am with a lowest key of 48, step 9 is 57 + 12 +
    // 2 = 71.
    return {from(chord.root, who.lowest) + 12 * (step / 7) + chord.scale[static_cast<size_t>(step % 7)]};
}

std::vector<Chord> harmonyOf(const Song& song, char section) {
    std::vector<Chord> chords;
    double end = 0, beats = 4;
    // Several chord lines for one section follow each other instead of sounding together. A length
    // holds until another is given, also from line to line.
    for (const Line& line : song.lines) {
        if (line.who != "chords" || !line.playsIn(section)) continue;
        std::stringstream names(unfold(line.notes));
        for (std::string word; names >> word;) {
            const auto parts = split(word, ':');
            if (parts.size() > 1) beats = std::stod(parts[1]);
            chords.push_back(chordOf(parts[0]));
            chords.back().start = end;
            chords.back().end = end += beats;
        }
    }
    // The section's length is taken from its last chord, so there has to be one.
    if (chords.empty()) throw std::runtime_error(std::string("section ") + section + " has no chords");
    return chords;
}

struct Note {
    std::string pitch;
    double beats;
    // Added to the line's force: "!" gives 18 more and "?" 20 less, and they add up, so "C4!!"
    // gives 36.
    float force = 0;
    bool brief = false;
};

bool isMark(char letter) { return letter == '!' || letter == '?' || letter == '\''; }

std::vector<Note> readNotes(const std::string& text) {
    std::vector<Note> notes;
    std::stringstream stream(unfold(text));
    double beats = 1;
    for (std::string word; stream >> word;) {
        const auto parts = split(word, ':');
        if (parts.size() > 1) beats = std::stod(parts[1]);
        Note note{parts[0], beats};
        // Marks stand before the colon, as in "C4!':2", in either order. The first character is
        // never taken for a mark, so a pitch can't become empty.
        for (; note.pitch.size() > 1 && isMark(note.pitch.back()); note.pitch.pop_back()) {
            if (note.pitch.back() == '\'')
                note.brief = true;
            else
                note.force += note.pitch.back() == '!' ? 18 : -20;
        }
        notes.push_back(note);
    }
    return notes;
}

// Writes down what an instrument plays in a section.
struct Player {
    // References, because all players of a song add to the same events and draw from the same
    // chance. Events needn't be in order of time; the orchestra sorts them.
    const Song& song;
    const Instrument& who;
    int channel;
    Random& random;
    std::vector<Event>& events;

    void play(const std::vector<Note>& notes, const std::vector<Chord>& chords, double start, float force) {
        const double length = chords.back().end;
        double time = 0;
        // Repeats the line until the section is full. The small margins here and below absorb
        // rounding in beats such as 0.333.
        for (size_t i = 0; time < length - 0.001; time += notes[i++ % notes.size()].beats) {
            // When the line starts over for the first time, time is its whole length, which has to
            // divide the section: 4 beats fit into 16, 6 don't.
            if (i == notes.size() && std::abs(std::remainder(length, time)) > 0.001)
                throw std::runtime_error(std::to_string(time) + " beats don't fit into " + std::to_string(length));
            const Note& note = notes[i % notes.size()];
            if (note.pitch == "-") continue;
            auto chord =
                std::find_if(chords.begin(), chords.end(), [&](const Chord& c) { return time < c.end - 0.001; });
            // The beginning of a chord is played harder and what falls between beats softer, by 6
            // each.
            const bool first = time - chord->start < 0.001, beat = std::abs(std::remainder(time, 1)) < 0.01;
            const float hard = force + note.force + (first ? 6.0f : beat ? 0.0f : -6.0f);
            // What follows the harmony changes with it.
            const bool follows =
                !who.drums && (note.pitch == "*" || std::isdigit(static_cast<unsigned char>(note.pitch[0])));
            const double end = time + note.beats;
            // A note that follows the harmony is struck again at each change: 4 beats over two
            // chords of 2 become two notes of 2. Others are struck once at full length, since
            // until is then already the end.
            for (double from = time; from < end - 0.001 && chord != chords.end(); ++chord) {
                const double until = follows ? std::min(chord->end, end) : end;
                strike(note, *chord, start + from, until - from, hard);
                from = until;
            }
        }
    }

    void strike(const Note& note, const Chord& chord, double beat, double beats, float force) {
        // Only notes near the middle between two beats swing: 1.5 is late by song.swing beats,
        // 1.25 isn't.
        const double late = std::abs(std::remainder(beat, 1)) > 0.4 ? song.swing : 0;
        const double length = beats * song.beat * (note.brief ? 0.45 : who.held ? 0.98 : 1);
        // The 0.02 seconds leave room for notes that chance moves up to 0.012 earlier, even at the
        // very beginning.
        double moment = (beat + late) * song.beat + 0.02;
        for (const std::string& tone : split(note.pitch, '+'))
            for (const int key : keysOf(tone, chord, who)) {
                const double begin = moment + std::clamp(0.006f * about(random), -0.012f, 0.012f);
                // The force stays at 12 or more, because 0 would mean letting go.
                events.push_back(
                    {at(begin), channel, key, std::clamp(static_cast<int>(force + 5 * about(random)), 12, 127)});
                // Two notes can drift towards each other by 0.024 seconds at most, so 0.026 lets
                // go of a key before it is struck again; later, it would silence the new note.
                events.push_back({at(begin + std::max(length - 0.026, 0.03)), channel, key, 0});  // before the next one
                if (!who.held && !who.drums) moment += 0.012;  // fingers are quick, not one
            }
    }

    std::normal_distribution<float> about{};
};

// Brings each instrument to its loudness and all of them into one room. What sounds on after the end begins the next
// round.
Stereo mix(const Orchestra& orchestra, const std::map<std::string, int>& seats, const std::map<int, Stereo>& tracks,
           std::map<std::string, float>& levels, size_t end, float seconds) {
    Stereo mixed(end), sent(end);
    for (const auto& [who, channel] : seats) {
        const float share = orchestra.find(who)->room;
        const Stereo& track = tracks.at(channel);
        // Soundfonts are uneven. What clicks now and then counts by its loudest moment.
        const float gain = gainOf(levels[who] - 26 - std::max(loudness(track), loudest(track) - 6));
        // to starts over at the end, so tails are added to the beginning of the loop.
        for (size_t i = 0, to = 0; i < track.size(); ++i, to = to + 1 == end ? 0 : to + 1) {
            const float left = track.left[i] * gain, right = track.right[i] * gain;
            mixed.left[to] += left, mixed.right[to] += right;
            sent.left[to] += left * share, sent.right[to] += right * share;
        }
    }
    // room adds echoes to what it is given, so sent is subtracted again below and only the echoes
    // reach the mix.
    Stereo echo = sent;
    room(echo, 1, seconds, true);
    for (size_t i = 0; i < end; ++i) {
        mixed.left[i] += echo.left[i] - sent.left[i];
        mixed.right[i] += echo.right[i] - sent.right[i];
    }
    // The soundfont is a little dull: what lies above 3500 hertz is raised by 4 dB.
    for (Samples* side : {&mixed.left, &mixed.right}) {
        // Starting from the last sample makes the filter run smoothly across the loop's seam.
        // Highs end up 1.6 times as strong, which is the 4 dB.
        float low = side->back();
        for (float& sample : *side) low += 0.39f * (sample - low), sample += 0.6f * (sample - low);
    }
    return mixed;
}

}  // namespace

Songs readSongs(const std::string& table) {
    Songs songs;
    for (const auto& row : readTable(table)) {
        // Rows with the same name build one song, and its "order" row may stand anywhere among
        // them.
        Song& song = songs[row.at(0)];
        if (row.at(1) == "order") {
            // From beats a minute to seconds a beat: 120 gives 0.5.
            song.beat = 60 / std::stod(row.at(2));
            std::stringstream(row.at(3)) >> song.room >> song.swing;
            song.order = row.at(4);
        } else {
            song.lines.push_back({row.at(1), row.at(2), row.at(4), row.at(3).empty() ? 0 : std::stof(row.at(3))});
        }
    }
    return songs;
}

// Notes that ring alone stay below the hero's pain.
constexpr float LOUDEST_NOTE = 0.3f;

Stereo perform(const std::string& name, const Song& song, Orchestra& orchestra) {
    Random random(static_cast<unsigned>(std::accumulate(name.begin(), name.end(), 1)));
    std::map<std::string, float> levels;  // of an instrument's loudest line
    for (const Line& line : song.lines) {
        float& level = levels.try_emplace(line.who, line.level).first->second;
        level = std::max(level, line.level);
    }
    std::map<std::string, int> seats;
    std::vector<Event> events;
    double start = 0;
    for (const char section : song.order) {
        if (section == ' ') continue;
        const auto chords = harmonyOf(song, section);
        for (const Line& line : song.lines) {
            if (line.who == "chords" || !line.playsIn(section)) continue;
            const Instrument* who = orchestra.find(line.who);
            if (!who) throw std::runtime_error("nobody plays \"" + line.who + "\"");
            // The next free channel goes to an instrument when it first plays, and it keeps that
            // one in all sections.
            const int channel = seats.try_emplace(line.who, static_cast<int>(seats.size())).first->second;
            if (channel > 15) throw std::runtime_error("more than 16 instruments");
            // An instrument has one track and one gain, set by its loudest line, so its quieter
            // lines must be struck more softly: 10 dB less gives 47 instead of 84. Dividing by 40
            // counts on loudness growing with the square of the force.
            const float force = 84 * std::pow(10.0f, (line.level - levels[line.who]) / 40);
            Player{song, *who, channel, random, events}.play(readNotes(line.notes), chords, start, force);
        }
        start += chords.back().end;
    }
    const size_t end = at(start * song.beat);
    for (const auto& [who, channel] : seats) orchestra.seat(channel, *orchestra.find(who));
    // Seven seconds more let the last notes ring out; mix folds them into the start.
    Stereo mixed = mix(orchestra, seats, orchestra.play(events, end + at(7)), levels, end, song.room);
    const auto bringToLoudness = [&mixed] { mixed.amplify(gainOf(SONGS - loudness(mixed))); };
    bringToLoudness();
    limit(mixed, LOUDEST_NOTE, true);
    // Limiting takes away loudness, so it is made up for afterwards, which can lift peaks slightly
    // above LOUDEST_NOTE again.
    bringToLoudness();
    return mixed;
}

}  // namespace Band
