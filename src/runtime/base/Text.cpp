/*
 * Reads and writes UTF-8, turns numbers into text and back, and fills brace patterns with values.
 * Decoding goes through takeCharacter and encoding through appendCharacter, so counting, trimming,
 * cutting and case changes agree on what one character is, even in malformed input. formatList
 * hands each place between braces to fillPlace, which picks a value and lets formatNumber or
 * plainText write it. Digits holds a number in decimal, so that rounding happens there before
 * fixed, general or fillPicture lays it out. Parsers and place fillers report failure as an empty
 * optional, and formatList then leaves the place as written.
 */
#include "runtime/base/Text.h"

#include <langinfo.h>
#include <locale.h>
#include <wctype.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <utility>

namespace Runtime {

namespace {

constexpr char32_t REPLACEMENT = 0xFFFD;

// Takes one character off the front. A malformed sequence counts as one replacement character.
char32_t takeCharacter(std::string_view& text) {
    // The front byte is read unchecked, so the text must not be empty; callers test that first.
    const auto byte = [&](size_t i) { return static_cast<uint8_t>(text[i]); };
    const uint8_t lead = byte(0);
    if (lead < 0x80) {
        text.remove_prefix(1);
        return lead;
    }
    // The lead byte gives the length, and 0x7F >> size masks its payload. For E2 82 AC the size is
    // 3 and the payload 2; the loop then makes 2 << 6 | 2 = 130 and 130 << 6 | 0x2C = 0x20AC.
    const size_t size = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    char32_t character = lead & (0x7F >> size);
    // Stays 1 for a byte that can't start a sequence, such as a stray continuation byte or C0. As
    // size is at least 2 here, that byte alone becomes a replacement.
    size_t read = 1;
    if (lead >= 0xC2 && lead <= 0xF4)
        for (; read < size && read < text.size() && (byte(read) & 0xC0) == 0x80; ++read) {
            // The second byte alone shows whether a sequence is longer than its character needs,
            // encodes a surrogate (ED A0 and up) or passes 0x10FFFF (F4 90 and up), so later bytes
            // need no such test.
            const bool overlong = read == 1 && ((lead == 0xE0 && byte(1) < 0xA0) || (lead == 0xF0 && byte(1) < 0x90));
            const bool outside = read == 1 && ((lead == 0xED && byte(1) > 0x9F) || (lead == 0xF4 && byte(1) > 0x8F));
            if (overlong || outside) break;
            character = character << 6 | (byte(read) & 0x3F);
        }
    // Only bytes that fitted are taken: E2 82 41 gives one replacement and leaves 41 to be read as
    // "A". At least one byte goes each time, which is what ends the callers' loops.
    text.remove_prefix(read);
    return read == size ? character : REPLACEMENT;
}

void appendCharacter(std::string& out, char32_t c) {
    // Surrogates and numbers beyond Unicode have no UTF-8 form. Replacing them here keeps the
    // output well formed whatever the caller passes.
    if (c >= 0xD800 && (c <= 0xDFFF || c > 0x10FFFF)) c = REPLACEMENT;
    if (c < 0x80) {
        out += static_cast<char>(c);
    } else if (c < 0x800) {
        out += {static_cast<char>(0xC0 | c >> 6), static_cast<char>(0x80 | (c & 0x3F))};
    } else if (c < 0x10000) {
        out += {static_cast<char>(0xE0 | c >> 12), static_cast<char>(0x80 | (c >> 6 & 0x3F)),
                static_cast<char>(0x80 | (c & 0x3F))};
    } else {
        out += {static_cast<char>(0xF0 | c >> 18), static_cast<char>(0x80 | (c >> 12 & 0x3F)),
                static_cast<char>(0x80 | (c >> 6 & 0x3F)), static_cast<char>(0x80 | (c & 0x3F))};
    }
}

bool isSpace(char32_t c) {
    // The range ends at 0x200A, so the zero-width space 0x200B doesn't count as white space.
    return (c >= 9 && c <= 13) || c == ' ' || c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) ||
           c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

char lowerAscii(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }
char upperAscii(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; }

// Maps one character to one character, so a letter whose other case needs two letters can't grow.
// Malformed bytes come out as U+FFFD.
template <class OfAscii, class OfWide>
std::string changeCase(std::string_view text, OfAscii ofAscii, OfWide ofWide) {
    std::string result;
    result.reserve(text.size());
    // Made on first use and kept from then on. Where the system lacks this locale it is null, and
    // characters beyond ASCII pass unchanged.
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    while (!text.empty()) {
        const char32_t c = takeCharacter(text);
        if (c < 0x80 || !unicode)
            appendCharacter(result, c < 0x80 ? static_cast<char32_t>(ofAscii(static_cast<char>(c))) : c);
        else
            appendCharacter(result, static_cast<char32_t>(ofWide(static_cast<wint_t>(c), unicode)));
    }
    return result;
}

// A number as its significant decimal digits: 0.ddd × 10^point. Zero has none.
struct Digits {
    // Trailing zeros are not kept: 1250 is "125" with point 4, and 0.05 is "5" with point -1. Zero
    // has point 0.
    std::string digits;
    int point = 0;
    bool negative = false;

    static Digits of(int64_t value, bool isUnsigned) {
        Digits result;
        result.negative = !isUnsigned && value < 0;
        // Working unsigned lets 0 - size give the magnitude of the lowest int64_t, where a signed
        // negation would overflow. The same cast restores an unsigned value that was stored as a
        // negative int64_t.
        const auto size = static_cast<uint64_t>(value);
        result.digits = std::to_string(result.negative ? 0 - size : size);
        result.point = static_cast<int>(result.digits.size());
        result.trim();
        return result;
    }

    static Digits of(double value, int significant) {
        char text[40];
        // The value must be finite: infinity and NaN are written without the 'e' that is searched
        // for below. Callers sort them out first.
        const auto end =
            std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific, significant - 1)
                .ptr;
        const std::string_view written(text, static_cast<size_t>(end - text));
        const size_t exponent = written.find('e');
        Digits result;
        result.negative = value < 0;
        result.digits = written[0];
        // With one significant digit there is no decimal point, as in "5e-02", and 'e' stands at
        // index 1.
        if (exponent > 2) result.digits += written.substr(2, exponent - 2);
        // Scientific form has one digit before its point and Digits has none, hence the + 1: 5e-02
        // becomes 0.5 × 10^-1.
        result.point = *parseWhole<int>(written.substr(exponent + 1)) + 1;
        result.trim();
        return result;
    }

    // Halves go away from zero.
    void round(int decimals) { keep(point + decimals); }

    // Keeps that many leading digits and rounds by the first one dropped. The count is negative
    // when the value lies too far below the last place to reach it: 0.05 to no decimals gives -1
    // and becomes zero.
    void keep(int count) {
        if (count >= static_cast<int>(digits.size())) return;
        const bool up = count >= 0 && digits[static_cast<size_t>(count)] >= '5';
        digits.resize(static_cast<size_t>(std::max(count, 0)));
        if (up) {
            while (!digits.empty() && digits.back() == '9') digits.pop_back();
            // The carry ran through all kept digits. 9.96 to one decimal keeps "99", loses both
            // nines and becomes "1" with point 2, which is 10. A count of 0 also ends here: 0.5 to
            // no decimals becomes 1.
            if (digits.empty()) {
                digits = "1";
                ++point;
            } else {
                ++digits.back();
            }
        }
        trim();
    }

    // Empty for values below 1, so callers pad where they want a "0".
    std::string whole() const {
        std::string text = point > 0 ? digits.substr(0, static_cast<size_t>(point)) : "";
        // Puts back the zeros that trim() took: "125" with point 4 gives "1250".
        if (point > 0) text.resize(static_cast<size_t>(point), '0');
        return text;
    }
    std::string fraction() const {
        if (point >= static_cast<int>(digits.size())) return "";
        if (point >= 0) return digits.substr(static_cast<size_t>(point));
        // A negative point stands for zeros right after the decimal mark: "5" with point -1 gives
        // "05".
        return std::string(static_cast<size_t>(-point), '0') + digits;
    }

private:
    void trim() {
        while (!digits.empty() && digits.back() == '0') digits.pop_back();
        if (digits.empty()) point = 0;
    }
};

// Pads with zeros, so callers add the sign afterwards.
std::string padStart(const std::string& text, size_t size) {
    return text.size() < size ? std::string(size - text.size(), '0') + text : text;
}

std::string general(Digits number, int significant, char exponentMark = 'E') {
    // Rounding must come before the exponent is read, since a carry moves the point: 99.6 to two
    // digits becomes "1" with point 3 and prints as "1E+02".
    number.keep(significant);
    if (number.digits.empty()) return "0";
    std::string text = number.negative ? "-" : "";
    const int exponent = number.point - 1;
    // With 7 digits, 1234567 stays plain and 12345678 becomes "1.234568E+07"; 0.0001 stays plain
    // and 0.00001 becomes "1E-05".
    if (exponent > -5 && exponent < significant) {
        const std::string whole = number.whole(), fraction = number.fraction();
        return text + (whole.empty() ? "0" : whole) + (fraction.empty() ? "" : "." + fraction);
    }
    text += number.digits[0];
    if (number.digits.size() > 1) text += "." + number.digits.substr(1);
    return text + exponentMark + (exponent < 0 ? '-' : '+') + padStart(std::to_string(std::abs(exponent)), 2);
}

std::string grouped(const std::string& whole) {
    std::string text;
    for (size_t i = 0; i < whole.size(); ++i) {
        // A comma goes where the digits still to come divide into threes: in "1234567" before the
        // 2 and the 5.
        if (i > 0 && (whole.size() - i) % 3 == 0) text += ',';
        text += whole[i];
    }
    return text;
}

std::string fixed(Digits number, int decimals, bool inGroups) {
    number.round(decimals);
    const std::string whole = padStart(number.whole(), 1);
    std::string fraction = number.fraction();
    // round() has already limited the fraction, so this only adds zeros.
    fraction.resize(static_cast<size_t>(decimals), '0');
    // A negative number that rounds to zero loses its sign: -0.001 with two decimals is "0.00".
    return (number.negative && !number.digits.empty() ? "-" : "") + (inGroups ? grouped(whole) : whole) +
           (decimals > 0 ? "." + fraction : "");
}

bool isPlace(char c) { return c == '0' || c == '#'; }

size_t placesIn(std::string_view picture) {
    return static_cast<size_t>(std::count_if(picture.begin(), picture.end(), isPlace));
}

// The clamp lets callers pass a failed find() straight in; npos gives an empty rest.
std::string_view from(std::string_view text, size_t start) { return text.substr(std::min(start, text.size())); }

// The digits where the picture's section has its places, and whatever else it says.
std::string fillPicture(const Digits& number, std::string_view section) {
    const size_t mark = std::min(section.find('.'), section.size());
    const std::string_view before = section.substr(0, mark);
    // Places from the first '0' up to the decimal point set the least number of digits. "#,##0"
    // asks for one, so zero shows as "0"; "#" asks for none, so zero shows nothing. Padding
    // precedes grouping: 42 in "0,000" becomes "0,042".
    std::string whole = padStart(number.whole(), placesIn(from(before, before.find('0'))));
    if (before.find(',') != std::string_view::npos) whole = grouped(whole);
    const std::string fraction = number.fraction();
    const size_t lastZero = section.rfind('0');

    std::string text;
    bool wholeWritten = false;
    size_t decimal = 0;
    for (size_t i = 0; i < section.size(); ++i) {
        const char c = section[i];
        if (isPlace(c) && i < mark) {
            // The first place takes all whole digits, however many there are; the other places
            // before the point write nothing.
            if (!std::exchange(wholeWritten, true)) text += whole;
        } else if (isPlace(c)) {
            // A place at or before the last '0' is always written, a later '#' only while digits
            // remain. In "0.0#", 1 gives "1.0" and 1.25 gives "1.25".
            const bool forced = lastZero != std::string_view::npos && lastZero >= i;
            if (decimal >= fraction.size() && !forced) continue;
            // The point is written with the first decimal, not where the picture has it, so 3 in
            // "0.#" gives "3" and not "3.".
            if (decimal == 0) text += '.';
            text += decimal < fraction.size() ? fraction[decimal] : '0';
            ++decimal;
        } else if (c == '\\' && i + 1 < section.size()) {
            text += section[++i];
        } else if (c != '.' && !(c == ',' && i < mark)) {
            text += c;
        }
    }
    return text;
}

// Patterns such as "0.#", "+0;-#", "#,##0.00": up to three sections, for positive, negative and zero.
std::string byPicture(Digits number, std::string_view picture) {
    const auto sections = split(picture, ';');
    // An empty section counts as absent. split() returns at least one piece, so sections[0]
    // exists.
    const auto has = [&](size_t index) { return sections.size() > index && !sections[index].empty(); };
    std::string_view section = number.negative && has(1) ? sections[1] : sections[0];
    // A section for negative numbers brings its own sign: -5 in "+0;-#" takes its minus from "-#".
    bool sign = number.negative && !has(1);
    // Moving the point multiplies by 100 without a rounding error: 0.256 in "0.#%" gives "25.6%".
    // Zero is left out because its point has to stay 0.
    if (section.find('%') != std::string_view::npos && !number.digits.empty()) number.point += 2;
    number.round(static_cast<int>(placesIn(from(section, section.find('.')))));
    // Tested after rounding, so -0.04 in "0.0;(0.0)" counts as zero and gives "0.0" from the first
    // section.
    if (number.digits.empty()) {
        section = has(2) ? sections[2] : sections[0];
        sign = false;
    }
    return (sign ? "-" : "") + fillPicture(number, section);
}

std::optional<std::string> formatNumber(const TextArgument& value, std::string_view how) {
    using Kind = TextArgument::Kind;
    const bool real = value.kind == Kind::Single || value.kind == Kind::Double;
    if (real && !std::isfinite(value.real)) return toText(value.real);
    // Fewer digits for a float hide what widening to double brings out: 0.1f is about
    // 0.100000001490116, but 0.1 to 7 digits.
    const int precision = value.kind == Kind::Single ? 7 : 15;
    const Digits number =
        real ? Digits::of(value.real, precision) : Digits::of(value.whole, value.kind == Kind::Unsigned);

    // The format must not be empty, which fillPlace ensures. A letter alone or with a number up to
    // 255 is a standard format; anything else is read as a picture.
    const auto size = parseWhole<uint8_t>(how.substr(1));
    const bool standard = std::isalpha(static_cast<unsigned char>(how[0])) && (how.size() == 1 || size);
    if (!standard) return byPicture(number, how);
    switch (lowerAscii(how[0])) {
        case 'f':
            return fixed(number, size.value_or(2), false);
        case 'n':
            return fixed(number, size.value_or(2), true);
        case 'g': {
            // 20 digits hold the largest uint64_t, so a whole number without a given size is
            // neither rounded nor put in exponent form.
            const int digits = size.value_or(0) > 0 ? *size : real ? precision : 20;
            return general(number, digits, how[0] == 'g' ? 'e' : 'E');
        }
        case 'd':
            // Nothing for a real number, which makes formatList leave the place as written.
            if (real) return std::nullopt;
            return (number.negative ? "-" : "") + padStart(padStart(number.whole(), 1), size.value_or(0));
        case 'x': {
            if (real) return std::nullopt;
            char text[16];
            // A negative number that fits 32 bits is shown in 32 bits: -1 gives 8 digits
            // "ffffffff", not 16.
            const bool narrow = value.whole < 0 && value.whole >= INT32_MIN;
            const auto bits = narrow ? static_cast<uint32_t>(value.whole) : static_cast<uint64_t>(value.whole);
            const std::string hex(text, std::to_chars(text, text + sizeof text, bits, 16).ptr);
            return padStart(how[0] == 'X' ? toUpper(hex) : hex, size.value_or(0));
        }
        default:
            return std::nullopt;
    }
}

std::string plainText(const TextArgument& value) {
    switch (value.kind) {
        case TextArgument::Kind::Text:
            return std::string(value.text);
        case TextArgument::Kind::Bool:
            return toText(value.whole != 0);
        case TextArgument::Kind::Whole:
            return std::to_string(value.whole);
        case TextArgument::Kind::Unsigned:
            return std::to_string(static_cast<uint64_t>(value.whole));
        case TextArgument::Kind::Single:
            return toText(static_cast<float>(value.real));
        case TextArgument::Kind::Double:
            return toText(value.real);
    }
    return "";
}

// "0", "0:0.#", "0,5:X" between the braces.
std::optional<std::string> fillPlace(std::string_view place, std::initializer_list<TextArgument> values) {
    const size_t colon = std::min(place.find(':'), place.size());
    // Without the clamp, a place that has no colon would start past its end and substr would
    // throw.
    const std::string_view how = place.substr(std::min(colon + 1, place.size()));
    const auto head = split(place.substr(0, colon), ',');
    const auto index = parseWhole<uint16_t>(trim(head[0]));
    // No width counts as 0, while an unreadable one makes the whole place fail.
    const auto width = head.size() == 2 ? parseWhole<int8_t>(trim(head[1])) : std::optional<int8_t>(0);
    if (!index || *index >= values.size() || !width || head.size() > 2) return std::nullopt;

    const TextArgument& value = values.begin()[*index];
    // Texts and bools ignore a format after the colon.
    const bool number = value.kind != TextArgument::Kind::Text && value.kind != TextArgument::Kind::Bool;
    auto text = number && !how.empty() ? formatNumber(value, how) : plainText(value);
    if (!text) return std::nullopt;
    const size_t size = length(*text), wanted = static_cast<size_t>(std::abs(*width));
    if (size >= wanted) return text;
    const std::string gap(wanted - size, ' ');
    // A positive width aligns right and a negative one left: 7 in "{0,3}" gives two spaces and
    // "7". A longer text is never cut.
    return *width > 0 ? gap + *text : *text + gap;
}

std::string realText(double value, int significant) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    return general(Digits::of(value, significant), significant);
}

template <class T>
std::optional<T> parseReal(std::string_view text) {
    text = trim(text);
    // from_chars refuses a leading '+', so it is taken off here. In "+-5" it stays, which makes
    // the parse fail.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    T value{};
    const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars also reads "inf" and "nan"; isfinite turns them away.
    if (problem != std::errc{} || end != text.data() + text.size() || !std::isfinite(value)) return std::nullopt;
    return value;
}

}  // namespace

std::string formatList(std::string_view pattern, std::initializer_list<TextArgument> values) {
    std::string text;
    while (!pattern.empty()) {
        const size_t plain = std::min(pattern.find_first_of("{}"), pattern.size());
        text += pattern.substr(0, plain);
        pattern.remove_prefix(plain);
        if (pattern.empty()) break;

        // A doubled brace stands for one: "{{0}}" gives "{0}".
        const bool doubled = pattern.size() > 1 && pattern[1] == pattern[0];
        const size_t end = pattern[0] == '{' ? pattern.find('}') : std::string_view::npos;
        const auto filled =
            doubled || end == std::string_view::npos ? std::nullopt : fillPlace(pattern.substr(1, end - 1), values);
        // An unfilled place gives out just its brace, and the scan goes on right behind it. So
        // "{9}" without such a value comes out whole, and in "{a {0}" the inner place is still
        // filled.
        text += filled ? *filled : std::string(1, pattern[0]);
        pattern.remove_prefix(filled ? end + 1 : doubled ? 2 : 1);
    }
    return text;
}

std::string toText(float value) { return realText(value, 7); }
std::string toText(double value) { return realText(value, 15); }
std::string toText(bool value) { return value ? "True" : "False"; }

std::string deviceDecimalMark() {
    const locale_t own = newlocale(LC_NUMERIC_MASK, "", nullptr);
    if (!own) return ".";
    // Copied into a string before freelocale, as the pointer may not outlive the locale.
    std::string mark = nl_langinfo_l(RADIXCHAR, own);
    freelocale(own);
    return mark;
}

// Unlike the parsers for reals and bools, this doesn't trim: " 5" gives nothing. So does a number
// outside the range of T, such as 300 for uint8_t.
template <class T>
std::optional<T> parseWhole(std::string_view text) {
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    T value{};
    const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (problem != std::errc{} || end != text.data() + text.size() || text.empty()) return std::nullopt;
    return value;
}
// The template's body is visible only here, so other sources can link only against the types
// listed.
template std::optional<int8_t> parseWhole(std::string_view);
template std::optional<uint8_t> parseWhole(std::string_view);
template std::optional<int16_t> parseWhole(std::string_view);
template std::optional<uint16_t> parseWhole(std::string_view);
template std::optional<int32_t> parseWhole(std::string_view);
template std::optional<uint32_t> parseWhole(std::string_view);
template std::optional<int64_t> parseWhole(std::string_view);
template std::optional<uint64_t> parseWhole(std::string_view);

std::optional<float> parseFloat(std::string_view text) { return parseReal<float>(text); }
std::optional<double> parseDouble(std::string_view text) { return parseReal<double>(text); }
std::optional<bool> parseBool(std::string_view text) {
    text = trim(text);
    if (equalsCaseBlind(text, "true")) return true;
    if (equalsCaseBlind(text, "false")) return false;
    return std::nullopt;
}

std::string_view trim(std::string_view text) { return trimEnd(trimStart(text)); }

std::string_view trimStart(std::string_view text) {
    while (!text.empty()) {
        std::string_view rest = text;
        if (!isSpace(takeCharacter(rest))) break;
        text = rest;
    }
    return text;
}

std::string_view trimEnd(std::string_view text) {
    while (!text.empty()) {
        size_t start = text.size() - 1;
        while (start > 0 && (static_cast<uint8_t>(text[start]) & 0xC0) == 0x80) --start;
        std::string_view last = text.substr(start);
        // Bytes left in last mean stray continuation bytes behind the character. They are not
        // white space, so trimming stops and keeps them.
        if (!isSpace(takeCharacter(last)) || !last.empty()) break;
        text = text.substr(0, start);
    }
    return text;
}

std::vector<std::string_view> split(std::string_view text, char separator) {
    return split(text, std::string_view(&separator, 1));
}

// The pieces point into text and must not outlive it. There is at least one: empty text gives one
// empty piece, and an empty separator gives the whole text.
std::vector<std::string_view> split(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> pieces;
    for (size_t at; !separator.empty() && (at = text.find(separator)) != std::string_view::npos;) {
        pieces.push_back(text.substr(0, at));
        text.remove_prefix(at + separator.size());
    }
    pieces.push_back(text);
    return pieces;
}

std::string join(std::string_view separator, const std::vector<std::string>& pieces) {
    std::string text;
    for (const auto& piece : pieces) {
        // Compares addresses, not contents, so a later piece equal to the first still gets its
        // separator.
        if (&piece != pieces.data()) text += separator;
        text += piece;
    }
    return text;
}

std::string replaceAll(std::string_view text, std::string_view from, std::string_view to) {
    std::string result;
    // Goes on behind each match and never searches what it inserted, so a replacement containing
    // the searched text can't loop. An empty search text changes nothing.
    for (size_t at; !from.empty() && (at = text.find(from)) != std::string_view::npos;) {
        result += text.substr(0, at);
        result += to;
        text.remove_prefix(at + from.size());
    }
    return result += text;
}

bool equalsCaseBlind(std::string_view a, std::string_view b) {
    // Beyond ASCII both sides are decoded, so different malformed bytes can compare equal as
    // U+FFFD.
    if (!isAscii(a) || !isAscii(b)) return toLower(a) == toLower(b);
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](char x, char y) { return lowerAscii(x) == lowerAscii(y); });
}

std::string toLower(std::string_view text) { return changeCase(text, lowerAscii, towlower_l); }
std::string toUpper(std::string_view text) { return changeCase(text, upperAscii, towupper_l); }

bool isAscii(std::string_view text) {
    return std::all_of(text.begin(), text.end(), [](char c) { return static_cast<uint8_t>(c) < 0x80; });
}

// Counts code points, with a malformed sequence as one, just as substring() steps.
size_t length(std::string_view text) {
    size_t count = 0;
    for (; !text.empty(); ++count) takeCharacter(text);
    return count;
}

// Positions past the end give an empty or shorter text. The original bytes are copied, malformed
// ones included.
std::string substring(std::string_view text, size_t from, size_t count) {
    for (; from > 0 && !text.empty(); --from) takeCharacter(text);
    std::string_view rest = text;
    for (; count > 0 && !rest.empty(); --count) takeCharacter(rest);
    return std::string(text.substr(0, text.size() - rest.size()));
}

std::string cutUtf16(std::string_view text, size_t units) {
    std::string_view rest = text;
    while (!rest.empty()) {
        std::string_view next = rest;
        // Characters above 0xFFFF take a surrogate pair in UTF-16. With 2 units left, "a" fits and
        // a following emoji doesn't, so the cut falls before it.
        const size_t needed = takeCharacter(next) > 0xFFFF ? 2 : 1;
        if (needed > units) break;
        units -= needed;
        rest = next;
    }
    return std::string(text.substr(0, text.size() - rest.size()));
}

std::string validUtf8(std::string_view bytes) {
    if (isAscii(bytes)) return std::string(bytes);
    std::string text;
    // Only a first guess: one malformed byte grows to the three bytes of U+FFFD.
    text.reserve(bytes.size());
    while (!bytes.empty()) appendCharacter(text, takeCharacter(bytes));
    return text;
}

std::u32string toCharacters(std::string_view text) {
    std::u32string characters;
    // Enough for any text, as each character takes at least one byte.
    characters.reserve(text.size());
    while (!text.empty()) characters += takeCharacter(text);
    return characters;
}

std::string fromCharacters(std::u32string_view characters) {
    std::string text;
    text.reserve(characters.size());
    for (const char32_t c : characters) appendCharacter(text, c);
    return text;
}

}  // namespace Runtime
