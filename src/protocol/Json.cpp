/*
 * Reads JSON by moving a position through the text, and writes it into a buffer that grows.
 * JsonReader's methods consume one value and leave the position behind it; unexpected input raises
 * FormatError. JsonOut's methods take a write position and return the next one, which callers must
 * use because growing moves the buffer. The table functions combine such pieces into a document
 * with a header and body rows.
 */
#include "protocol/Json.h"

#include <algorithm>
#include <charconv>

#include "protocol/JsonForm.h"
#include "runtime/base/Text.h"

namespace Quorvane::Serialization {

void JsonReader::fail(std::string_view expected) const {
    const std::string where = field.empty() ? "" : " in \"" + std::string(field) + "\"";
    throw Runtime::FormatError("JSON at byte " + std::to_string(at - begin) + where + ": expected " +
                               std::string(expected) + ".");
}

void JsonReader::failExpecting(char character) const { fail(std::string("\"") + character + "\""); }

void JsonReader::finish() {
    // peek gives '\0' for the end, but a zero byte in the text looks the same, so the position is
    // checked too.
    if (peek() != '\0' || at != end) fail("the end");
}

bool JsonReader::boolean() {
    const char first = peek();
    if (first == 't') return word("true"), true;
    if (first != 'f') fail("true or false");
    return word("false"), false;
}

// Checks the grammar and returns the characters unconverted. After a leading 0 no more whole
// digits are taken: of 012 only the 0 is read, and the caller then meets the 1.
std::string_view JsonReader::number() {
    space();
    const char* start = at;
    const auto digits = [&] {
        const char* first = at;
        while (at != end && *at >= '0' && *at <= '9') ++at;
        // At least one digit is needed, so a lone minus or 1. fails.
        if (at == first) fail("a value");
    };
    take("-");
    if (!take("0")) digits();
    if (take(".")) digits();
    if (take("e") || take("E")) {
        if (!take("+")) take("-");
        digits();
    }
    return {start, static_cast<size_t>(at - start)};
}

int64_t JsonReader::whole(int64_t low, int64_t high) {
    const std::string_view digits = number();
    const auto value = Runtime::parseWhole<int64_t>(digits);
    // The limits are checked in 64 bits: with 0 to 255 allowed, 300 is refused rather than
    // narrowed.
    if (!value || *value < low || *value > high)
        fail("a whole number from " + std::to_string(low) + " to " + std::to_string(high));
    return *value;
}

template <class T>
T JsonReader::real() {
    // What no number can say, such as infinity, is written as a text.
    const std::string word = peek() == '"' ? text() : std::string();
    const std::string_view digits = word.empty() ? number() : std::string_view(word);
    T value{};
    const auto [stop, problem] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    // from_chars stops without an error at the first character it can't use, so 1.5x shows only in
    // `stop`. A number too large for the type, such as 1e999, shows in `problem`.
    if (problem != std::errc{} || stop != digits.data() + digits.size()) fail("a number");
    return value;
}
// The template's body is in this source, so the types used elsewhere must be instantiated here.
template float JsonReader::real<float>();
template double JsonReader::real<double>();

void JsonReader::skipText() {
    expect('"');
    // A backslash takes the next character with it, so an escaped quote doesn't end the text.
    for (; at != end && *at != '"'; ++at)
        if (*at == '\\' && ++at == end) break;
    if (at == end) fail("the end of a text");
    ++at;
}

std::string JsonReader::text() {
    expect('"');
    const char* start = at;
    // Collects the bits of all bytes. Below 0x80 the text is plain ASCII and needs no UTF-8 check.
    unsigned char seen = 0;
    for (; at != end && *at != '"' && *at != '\\'; ++at) seen |= static_cast<unsigned char>(*at);
    if (at != end && *at == '\\') return escaped(start);
    if (at == end) fail("the end of a text");
    // The length is taken at the closing quote, and the same `at++` steps over it.
    const std::string_view plain(start, static_cast<size_t>(at++ - start));
    return seen < 0x80 ? std::string(plain) : Runtime::validUtf8(plain);
}

std::string JsonReader::escaped(const char* start) {
    std::string result(start, at);
    std::u32string characters;
    const auto unit = [&]() -> char32_t {
        unsigned value = 0;
        // Four characters must remain before from_chars may look at them, and it must use all
        // four: 12g4 stops after two.
        if (end - at < 4 || std::from_chars(at, at + 4, value, 16).ptr != at + 4) fail("four hexadecimal digits");
        at += 4;
        return value;
    };
    while (at != end && *at != '"') {
        if (*at != '\\') {
            result += *at++;
            continue;
        }
        if (++at == end) break;
        constexpr std::string_view letters = "bfnrt\"\\/", meanings = "\b\f\n\r\t\"\\/";
        const char letter = *at++;
        // Both strings keep the same order, so the place of a letter is the place of its meaning:
        // `n` and the line feed are both at 2.
        if (const size_t known = letters.find(letter); known != letters.npos) {
            result += meanings[known];
        } else if (letter == 'u') {
            char32_t character = unit();
            if (character >= 0xD800 && character < 0xDC00 && end - at >= 6 && at[0] == '\\' && at[1] == 'u') {
                at += 2;
                const char32_t low = unit();
                if (low >= 0xDC00 && low < 0xE000) character = 0x10000 + ((character - 0xD800) << 10) + (low - 0xDC00);
            }
            // A surrogate left without its partner is no character and becomes the replacement
            // character.
            if (character >= 0xD800 && character < 0xE000) character = 0xFFFD;
            result += Runtime::fromCharacters({&character, 1});
        } else {
            fail("a known escape");
        }
    }
    if (at == end) fail("the end of a text");
    ++at;
    return Runtime::validUtf8(result);
}

std::string JsonReader::key() {
    std::string name = text();
    expect(':');
    return name;
}

void JsonReader::skip() {
    // The closing brackets still awaited, innermost last. They replace recursion, so deep nesting
    // doesn't use up the call stack. Inside the list of {"a":[1]} it holds }].
    std::string closings;
    do {
        const char character = peek();
        if (character == '{' || character == '[') {
            ++at;
            closings += character == '{' ? '}' : ']';
            // In a container with content the loop goes on to the first value, past the first key
            // if it is an object. An empty one is closed by the loop further down.
            if (peek() != closings.back()) {
                if (closings.back() == '}') skipText(), expect(':');
                continue;
            }
        } else if (character == '"') {
            skipText();
        } else if (character == 't' || character == 'f') {
            boolean();
        } else if (!null()) {
            // Whatever is left must be a number; if it isn't, number raises the error.
            number();
        }
        // One value can end several containers: after the 1 in [[1]] both brackets are closed
        // here, before a comma is expected.
        while (!closings.empty() && peek() == closings.back()) {
            ++at;
            closings.pop_back();
        }
        if (closings.empty()) return;
        expect(',');
        if (closings.back() == '}') skipText(), expect(':');
    } while (true);
}

std::string_view JsonReader::raw() {
    space();
    const char* start = at;
    skip();
    // The result is a view into the text being read and is valid only as long as that text.
    return {start, static_cast<size_t>(at - start)};
}

namespace {

// The same JSON with a line for each member and element.
std::string indented(std::string_view json) {
    std::string result;
    size_t depth = 0;
    bool inText = false;
    const auto breakLine = [&] { result.append("\n").append(2 * depth, ' '); };
    for (size_t i = 0; i < json.size(); ++i) {
        const char character = json[i];
        if (inText) {
            result += character;
            // The character after a backslash is copied along with it, so an escaped quote doesn't
            // end the text.
            if (character == '\\') result += json[++i];
            inText = character != '"';
        } else if (character <= ' ') {
            continue;  // a piece that was carried through may bring its own lines
        } else if (character == '{' || character == '[') {
            result += character;
            // In ASCII each closing bracket is two above its opening one, as { is 0x7B and } is
            // 0x7D. An empty pair stays on one line.
            if (json[i + 1] == character + 2) {
                result += json[++i];
            } else {
                ++depth;
                breakLine();
            }
        } else if (character == '}' || character == ']') {
            --depth;
            breakLine();
            result += character;
        } else {
            result += character;
            inText = character == '"';
            if (character == ',') breakLine();
            if (character == ':') result += ' ';
        }
    }
    return result;
}

constexpr size_t FIRST_ROOM = 4096;
constexpr size_t MOST_KEPT = 1 << 20;

struct Room {
    std::unique_ptr<char[]> start;
    size_t size = 0;
};
// A spare buffer for each thread, which needs no lock.
thread_local Room kept;

}  // namespace

JsonOut::JsonOut() {
    // The exchange leaves `kept` empty, so a second JsonOut alive on the same thread gets memory
    // of its own.
    Room room = std::exchange(kept, {});
    if (!room.start) room = {std::make_unique_for_overwrite<char[]>(FIRST_ROOM), FIRST_ROOM};
    start = std::move(room.start);
    end = start.get() + room.size;
}

JsonOut::~JsonOut() {
    const auto size = static_cast<size_t>(end - start.get());
    // Of several buffers the largest stays, unless it is over MOST_KEPT, so one huge document
    // doesn't hold its memory for good.
    if (size <= MOST_KEPT && size > kept.size) kept = {std::move(start), size};
}

char* JsonOut::grow(char* at, size_t count) {
    const auto used = static_cast<size_t>(at - start.get());
    // Doubling keeps repeated growth cheap, and the other term covers a single large piece: with
    // 4000 of 4096 bytes used and 10000 needed, the size becomes 14000.
    const size_t size = std::max(2 * static_cast<size_t>(end - start.get()), used + count);
    auto bigger = std::make_unique_for_overwrite<char[]>(size);
    std::memcpy(bigger.get(), start.get(), used);
    start = std::move(bigger);
    end = start.get() + size;
    return start.get() + used;
}

std::string JsonOut::finish(const char* at, JsonStyle style) const {
    const std::string_view json(start.get(), at);
    return style == JsonStyle::IndentedTable ? indented(json) : std::string(json);
}

char* JsonOut::raw(char* at, std::string_view text) {
    // The extra ROOM lets short pieces be written after the text without another check.
    at = room(at, text.size() + ROOM);
    std::memcpy(at, text.data(), text.size());
    return at + text.size();
}

char* JsonOut::text(char* at, std::string_view text) {
    // The parameter is unsigned so that bytes from 0x80 up don't turn negative and pass for
    // control characters.
    const auto special = [](unsigned char letter) {
        return letter < ' ' || letter >= 0x80 || letter == '"' || letter == '\\';
    };
    if (std::any_of(text.begin(), text.end(), special)) {
        std::string quoted;
        Runtime::appendJsonText(quoted, text);
        return raw(at, quoted);
    }
    *at = '"';
    // Both quotes are written unchecked: the first needs a free byte at `at` on entry, the second
    // uses the ROOM that raw leaves.
    at = raw(at + 1, text);
    *at = '"';
    return room(at + 1, ROOM);
}

std::string tableJson(const Record& header, const std::vector<const Record*>& rows, bool asLines) {
    std::string json = "{\"header\":" + header.toJson(JsonStyle::Table) + ",\"body\":[";
    for (const Record* row : rows) {
        json += row ? row->toJson(JsonStyle::Table) : "null";
        json += ',';
    }
    // Removes the comma behind the last row; without rows this would remove the opening bracket.
    if (!rows.empty()) json.pop_back();
    json += "]}";
    return asLines ? indented(json) : json;
}

void readTableJson(std::string_view json, Record& header, const std::function<Record&()>& addRow) {
    JsonReader reader(json);
    bool found = false;
    for (bool more = reader.begins('{'); more; more = reader.next('}')) {
        const std::string key = reader.key();
        // A null member counts as missing, so a null body ends in the error below, while an empty
        // array is accepted.
        if (reader.null()) continue;
        if (key == "header") {
            header.readJson(reader);
        } else if (key == "body") {
            found = true;
            // addRow is called once for each element, before that element is read.
            for (bool rows = reader.begins('['); rows; rows = reader.next(']')) addRow().readJson(reader);
        } else {
            reader.skip();
        }
    }
    reader.finish();
    if (!found) throw Runtime::FormatError("The table document has no \"body\".");
}

}  // namespace Quorvane::Serialization
