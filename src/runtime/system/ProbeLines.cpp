/*
 * Turns one line of text into a call on a probe and its result into a map with either "value" or
 * "error". The line is cut into words, the first of which picks an entry from a table; the number
 * of remaining words is checked against that entry before its function runs. These functions
 * convert the words and call the probe, and what they throw becomes the error text. A new command
 * needs just one more entry in the table, and help lists it from there.
 */
#include "runtime/system/ProbeLines.h"

#include <algorithm>

#include "runtime/base/Error.h"
#include "runtime/base/Random.h"
#include "runtime/base/Text.h"
#include "runtime/system/Probe.h"
#include "runtime/system/Window.h"

namespace Runtime {

namespace {

using Words = std::vector<std::string>;

struct Command {
    std::string_view name;
    std::string_view usage;
    size_t least, most;  // words behind the name
    // A plain function pointer, so entries can be lambdas without captures. It may use the first
    // `least` words unchecked, since performLine() has counted them; later ones may be absent.
    Value (*run)(Probe& probe, const Words& words);
};

// A word that begins with a brace is JSON and takes the rest of the line.
Words wordsOf(std::string_view line) {
    Words words;
    // `quoted` suspends splitting at blanks, and `open` tells that the current letter continues a
    // word. So tap "Gui/My Button" gives two words, the second with its blank and without its
    // marks, and a bare pair of marks gives an empty word.
    bool quoted = false, open = false;
    for (size_t i = 0; i < line.size(); ++i) {
        const char letter = line[i];
        // A carriage return counts as a blank, so lines that end in CR and LF read the same.
        const bool space = !quoted && (letter == ' ' || letter == '\t' || letter == '\r');
        // Only at the start of a word: in a{b the brace is an ordinary letter. Quotation marks
        // inside the JSON stay untouched, because the rest is taken as it stands.
        if (!space && !open && letter == '{') {
            words.emplace_back(line.substr(i));
            break;
        }
        if (letter == '"') quoted = !quoted;
        if (!space && !open) words.emplace_back();
        open = !space;
        if (!space && letter != '"') words.back() += letter;
    }
    return words;
}

float number(const Words& words, size_t index, float otherwise = 0) {
    // An absent word takes the default, whereas one that is there but unreadable is an error.
    if (index >= words.size()) return otherwise;
    const auto value = parseFloat(words[index]);
    if (!value) throw ArgumentError("\"" + words[index] + "\" is no number.");
    return *value;
}

template <class T>
T whole(const Words& words, size_t index) {
    // The index isn't checked here, so use this for words that the command requires.
    const auto value = parseWhole<T>(words[index]);
    if (!value) throw ArgumentError("\"" + words[index] + "\" is no whole number.");
    return *value;
}

// How a value reads in a line: a text without quotation marks, anything else as JSON.
std::string written(const Value& value) { return value.isText() ? value.toText() : toJson(value); }

Value until(Probe& probe, const Words& words) {
    const auto reached = [&] {
        try {
            // The comparison is between texts: the number 3 matches the word 3, and a text has to
            // match exactly. It is repeated before each frame, and once more after the last.
            return written(probe.read(words[0], words[1])) == words[2];
        } catch (const KeyNotFoundError&) {
            return false;  // not there yet
        }
    };
    return probe.runUntil(reached, number(words, 3, 30));
}

// JSON as it is, anything else as a text.
Value answer(Probe& probe, const Words& words) {
    const bool json = words[1] == "null" || words[1].starts_with('{');
    // The comma gives true as the answer, since the call itself returns nothing. Many entries of
    // the table do the same.
    return probe.setSdkAnswer(words[0], json ? parseJson(words[1]) : Value(words[1])), true;
}

Value console(Probe& probe, const Words&) {
    Value::List entries;
    for (const Console::Entry& entry : probe.console())
        entries.push_back(Value::Map{{"kind", std::string(nameOf(entry.kind))}, {"message", entry.message}});
    return entries;
}

// Declared ahead because the table refers to it, while its body reads the table.
Value help(Probe& probe, const Words&);

constexpr Command COMMANDS[] = {
    {"step", "[SECONDS]", 0, 1,
     [](Probe& probe, const Words& words) -> Value { return probe.step(number(words, 0, Probe::FRAME)), true; }},
    {"run", "SECONDS [STEP]", 1, 2,
     [](Probe& probe, const Words& words) -> Value {
         return probe.run(number(words, 0), number(words, 1, Probe::FRAME)), true;
     }},
    {"until", "PATH FIELD VALUE [LIMIT]", 3, 4, until},
    {"clock", "UTC-MILLISECONDS", 1, 1,
     [](Probe& probe, const Words& words) -> Value { return probe.setWallClock(whole<int64_t>(words, 0)), true; }},
    {"seed", "NUMBER", 1, 1,
     [](Probe&, const Words& words) -> Value { return Random::seed(whole<uint64_t>(words, 0)), true; }},
    {"tap", "PATH", 1, 1, [](Probe& probe, const Words& words) -> Value { return probe.tap(words[0]); }},
    {"drag", "PATH X Y [SECONDS]", 3, 4,
     [](Probe& probe, const Words& words) -> Value {
         // "drag Gui/Map 40 0" passes three words, so the duration falls back to 0.2 seconds.
         return probe.drag(words[0], {number(words, 1), number(words, 2)}, number(words, 3, 0.2f));
     }},
    {"hold", "KEY", 1, 1, [](Probe& probe, const Words& words) -> Value { return probe.holdKey(words[0]), true; }},
    {"release", "KEY", 1, 1,
     [](Probe& probe, const Words& words) -> Value { return probe.releaseKey(words[0]), true; }},
    {"back", "", 0, 0, [](Probe& probe, const Words&) -> Value { return probe.back(), true; }},
    {"joystick", "X Y PHASE", 3, 3,
     [](Probe& probe, const Words& words) -> Value {
         return probe.joystick({number(words, 0), number(words, 1)}, words[2]), true;
     }},
    {"pause", "", 0, 0, [](Probe& probe, const Words&) -> Value { return probe.pauseApp(true), true; }},
    {"resume", "", 0, 0, [](Probe& probe, const Words&) -> Value { return probe.pauseApp(false), true; }},
    {"read", "PATH FIELD", 2, 2,
     [](Probe& probe, const Words& words) -> Value { return probe.read(words[0], words[1]); }},
    {"visible", "PATH", 1, 1, [](Probe& probe, const Words& words) -> Value { return probe.visible(words[0]); }},
    {"answer", "SDK-CALL ANSWER", 2, 2, answer},
    {"console", "", 0, 0, console},
    {"record", "WHAT", 1, 1, [](Probe& probe, const Words& words) -> Value { return probe.record(words[0]); }},
    {"screenshot", "FILE", 1, 1,
     [](Probe&, const Words& words) -> Value { return Window::photograph(words[0]), true; }},
    {"quit", "", 0, 0, [](Probe& probe, const Words&) -> Value { return Application::quit(), probe.step(), true; }},
    {"help", "", 0, 0, help},
};

// trim removes the blank left behind a name whose usage is empty.
Value help(Probe&, const Words&) {
    Value::List lines;
    for (const Command& command : COMMANDS)
        lines.push_back(std::string(trim(std::string(command.name) + " " + std::string(command.usage))));
    return lines;
}

}  // namespace

Value performLine(Probe& probe, std::string_view line) {
    Words words = wordsOf(line);
    // A copy, because the first word is erased below while the name is still needed for the usage
    // message. An empty line gives an empty name, which matches no command, so it returns before
    // that erase.
    const std::string name = words.empty() ? "" : words.front();
    const auto* command =
        std::find_if(std::begin(COMMANDS), std::end(COMMANDS), [&](auto& c) { return c.name == name; });
    if (command == std::end(COMMANDS))
        return Value::Map{{"error", "There is no command \"" + name + "\"; \"help\" lists them all."}};
    words.erase(words.begin());
    if (words.size() < command->least || words.size() > command->most)
        return Value::Map{{"error", "Write it as: " + name + " " + std::string(command->usage)}};
    try {
        return Value::Map{{"value", command->run(probe, words)}};
    } catch (const std::exception& error) {
        // Wrong numbers, missing objects and the like end here as an answer, so that one failing
        // line doesn't stop the loop in serve().
        return Value::Map{{"error", error.what()}};
    }
}

}  // namespace Runtime
