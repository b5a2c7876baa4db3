#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Texts are UTF-8 in std::string. Lengths count characters, not bytes, unless a name says otherwise.
namespace Runtime {

// One value for format(). It refers to texts, so it lives as long as the call.
class TextArgument {
public:
    enum class Kind { Text, Bool, Whole, Unsigned, Single, Double };

    TextArgument(std::string_view value) : kind(Kind::Text), text(value) {}
    TextArgument(const std::string& value) : kind(Kind::Text), text(value) {}
    TextArgument(const char* value) : kind(Kind::Text), text(value ? value : "") {}
    TextArgument(bool value) : kind(Kind::Bool), whole(value) {}
    TextArgument(float value) : kind(Kind::Single), real(value) {}
    TextArgument(double value) : kind(Kind::Double), real(value) {}
    template <class T>
    requires(std::is_integral_v<T>&& std::is_signed_v<T>) TextArgument(T value) : kind(Kind::Whole), whole(value) {}
    template <class T>
    requires(std::is_integral_v<T>&& std::is_unsigned_v<T> && !std::is_same_v<T, bool>) TextArgument(T value)
        : kind(Kind::Unsigned), whole(static_cast<int64_t>(value)) {}

    Kind kind;
    std::string_view text;
    int64_t whole = 0;
    double real = 0;
};

// "{0}", "{0:0.#}", "{0:0.0000}", "{0:f2}", "{0:X}", "{1:+0;-#}". Patterns come from translations and the server,
// so this never fails: what it can't fill stays as written.
std::string formatList(std::string_view pattern, std::initializer_list<TextArgument> values);
template <class... A>
std::string format(std::string_view pattern, const A&... values) {
    return formatList(pattern, {TextArgument(values)...});
}

// Numbers as text: decimal point, at most 7 significant digits for float and 15 for double.
std::string toText(float value);
std::string toText(double value);
std::string toText(bool value);  // "True", "False"
template <class T>
requires(std::is_integral_v<T> && !std::is_same_v<T, bool>) std::string toText(T value) {
    return std::to_string(value);
}

// The decimal mark of the player's own system, for the few texts that use it.
std::string deviceDecimalMark();

// These take the whole text or give nothing; the decimal mark is always a point.
template <class T>
std::optional<T> parseWhole(std::string_view text);
std::optional<float> parseFloat(std::string_view text);
std::optional<double> parseDouble(std::string_view text);
std::optional<bool> parseBool(std::string_view text);  // "true", "False", …

std::string_view trim(std::string_view text);  // all white space
std::string_view trimStart(std::string_view text);
std::string_view trimEnd(std::string_view text);
std::vector<std::string_view> split(std::string_view text, char separator);  // keeps empty pieces
std::vector<std::string_view> split(std::string_view text, std::string_view separator);
std::string join(std::string_view separator, const std::vector<std::string>& pieces);
std::string replaceAll(std::string_view text, std::string_view from, std::string_view to);
bool equalsCaseBlind(std::string_view a, std::string_view b);
std::string toLower(std::string_view text);
std::string toUpper(std::string_view text);

bool isAscii(std::string_view text);
size_t length(std::string_view text);
std::string substring(std::string_view text, size_t from, size_t count = std::string_view::npos);
std::string cutUtf16(std::string_view text, size_t units);  // at most that many 16-bit units, no pair split
std::string validUtf8(std::string_view bytes);              // malformed bytes become U+FFFD
std::u32string toCharacters(std::string_view text);
std::string fromCharacters(std::u32string_view characters);

}  // namespace Runtime
