/*
 * Turns JSON text into Value trees and back. nlohmann's parser reports what it reads to Builder,
 * which keeps a stack of open lists and maps and hands each one to its parent when it closes.
 * Malformed or too deeply nested text raises FormatError. A Value holds one of seven kinds, and
 * asking for one that doesn't fit raises InvalidCastError. JsonWriter appends to a string call by
 * call and keeps track of commas and line breaks in `first`, `afterKey` and `depth`, so begins and
 * ends must pair up and a map's values need their keys first.
 */
#include "runtime/base/Json.h"

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

#include "runtime/base/Error.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"

namespace Runtime {

namespace {

constexpr size_t DEEPEST_JSON = 500;  // texts come from outside; deeper ones could exhaust the stack

// Builds a value from the parser's events.
class Builder : public nlohmann::json_sax<nlohmann::json> {
public:
    explicit Builder(std::string_view text) : text(text) {}

    Value result;

    bool null() override { return add(Value()); }
    bool boolean(bool value) override { return add(value); }
    bool number_integer(number_integer_t value) override { return add(int64_t{value}); }
    bool number_unsigned(number_unsigned_t value) override {
        // Numbers up to 9223372036854775807 stay whole; from 9223372036854775808 on they no longer
        // fit int64_t and become real ones.
        return value <= INT64_MAX ? add(static_cast<int64_t>(value)) : add(static_cast<double>(value));
    }
    bool number_float(number_float_t value, const string_t&) override { return add(value); }
    bool string(string_t& value) override { return add(std::move(value)); }
    // JSON text has no binary values, and false would stop the parser.
    bool binary(binary_t&) override { return false; }

    bool start_object(std::size_t) override { return open(Value::Map()); }
    bool key(string_t& name) override {
        // The key waits at the innermost open map until add() brings its value.
        open_.back().key = std::move(name);
        return true;
    }
    bool end_object() override { return close(); }
    bool start_array(std::size_t) override { return open(Value::List()); }
    bool end_array() override { return close(); }

    bool parse_error(std::size_t position, const std::string&, const nlohmann::detail::exception&) override {
        const std::string_view before = text.substr(0, position > 0 ? position - 1 : 0);
        const size_t lineStart = before.rfind('\n') + 1;  // npos + 1 is 0
        throw FormatError("Malformed JSON at line " +
                          std::to_string(std::count(before.begin(), before.end(), '\n') + 1) + ", column " +
                          std::to_string(length(before.substr(lineStart)) + 1) + ".");
    }

private:
    struct Open {
        Value value;
        std::string key;
    };

    // With nothing open the value is the whole document; otherwise it goes to the innermost
    // container, under the waiting key if that is a map. True tells the parser to go on.
    bool add(Value value) {
        if (open_.empty())
            result = std::move(value);
        else if (Open& parent = open_.back(); parent.value.isMap())
            parent.value.toMap().set(parent.key, std::move(value));
        else
            parent.value.toList().push_back(std::move(value));
        return true;
    }
    bool open(Value value) {
        // Checked before the push: 500 levels pass, the next one is refused.
        if (open_.size() == DEEPEST_JSON)
            throw FormatError("JSON nested deeper than " + std::to_string(DEEPEST_JSON) + " levels.");
        open_.push_back({std::move(value), {}});
        return true;
    }
    bool close() {
        // Taken off the stack before add(), which would otherwise take the container for its own
        // parent.
        Value value = std::move(open_.back().value);
        open_.pop_back();
        return add(std::move(value));
    }

    std::string_view text;
    std::vector<Open> open_;
};

[[noreturn]] void refuse(const Value& value, std::string_view wanted) {
    throw InvalidCastError("A JSON value is " + std::string(value.kindName()) + " where " + std::string(wanted) +
                           " was expected.");
}

// A template, so that a float is written with the digits a float needs: 0.1f gives "0.1", while as
// a double it would give "0.10000000149011612".
template <class T>
void appendReal(std::string& out, T value) {
    if (!std::isfinite(value)) {  // JSON has no form for these
        out += "null";
        return;
    }
    char text[64];
    const T size = std::abs(value);
    // Other sizes get an exponent, which keeps the text within the buffer: 1e300 written plainly
    // would take 301 digits.
    const bool plain = size == 0 || (size >= T(1e-5) && size < T(1e15));
    const auto format = plain ? std::chars_format::fixed : std::chars_format::scientific;
    const std::string_view written(text, std::to_chars(text, text + sizeof text, value, format).ptr - text);
    out += written;
    // Keeps a real number real when it is read again: 3 is written as "3.0", since "3" would come
    // back whole. "1e+20" has its exponent and stays.
    if (written.find_first_of(".e") == std::string_view::npos) out += ".0";
}

}  // namespace

// Here and not in the header: nearly every source includes that, and would compile them anew.
Value::Value() = default;
Value::Value(const Value&) = default;
Value::Value(Value&&) noexcept = default;
Value& Value::operator=(const Value&) = default;
Value& Value::operator=(Value&&) noexcept = default;
Value::~Value() = default;
// Values of different kinds are never equal: the whole number 1 differs from the real number 1.0.
bool operator==(const Value& a, const Value& b) { return a.content == b.content; }
template class OrderedMap<std::string, Value>;

bool Value::toBool() const {
    if (const auto* value = std::get_if<bool>(&content)) return *value;
    refuse(*this, "true or false");
}
int64_t Value::toWhole() const {
    if (const auto* value = std::get_if<int64_t>(&content)) return *value;
    if (const auto* value = std::get_if<double>(&content)) return toInt<int64_t>(*value);
    refuse(*this, "a whole number");
}
double Value::toReal() const {
    if (const auto* value = std::get_if<double>(&content)) return *value;
    // Beyond 2^53 not every whole number has its own double: 9007199254740993 becomes
    // 9007199254740992.
    if (const auto* value = std::get_if<int64_t>(&content)) return static_cast<double>(*value);
    refuse(*this, "a number");
}
const std::string& Value::toText() const {
    if (const auto* value = std::get_if<std::string>(&content)) return *value;
    refuse(*this, "a text");
}
const Value::List& Value::toList() const {
    if (const auto* value = std::get_if<List>(&content)) return *value;
    refuse(*this, "a list");
}
// The cast only takes away the const added on this line, so one check serves both forms.
Value::List& Value::toList() { return const_cast<List&>(std::as_const(*this).toList()); }
const Value::Map& Value::toMap() const {
    if (const auto* value = std::get_if<Map>(&content)) return *value;
    refuse(*this, "a map");
}
Value::Map& Value::toMap() { return const_cast<Map&>(std::as_const(*this).toMap()); }

// Null stands for a missing key and also for a value that is no map, so callers needn't check the
// kind first.
const Value* Value::get(std::string_view key) const {
    const auto* map = std::get_if<Map>(&content);
    return map ? map->get(std::string(key)) : nullptr;
}

std::string_view Value::kindName() const {
    // Indexed by the variant's position, so the order here must match that of its alternatives.
    constexpr std::string_view NAMES[] = {"null",   "a truth value", "a whole number", "a real number",
                                          "a text", "a list",        "a map"};
    return NAMES[content.index()];
}

Value parseJson(std::string_view text) {
    Builder builder(text);
    // The returned flag needs no look, because Builder throws on malformed text.
    nlohmann::json::sax_parse(text, &builder);
    return std::move(builder.result);
}

std::string toJson(const Value& value, bool indented) {
    std::string text;
    JsonWriter(text, indented).value(value);
    return text;
}

// Runs before each key and each value. A value behind a key needs nothing, as the key has already
// placed the comma. In [1,2] the bracket sets `first`, the 1 clears it without a comma, and the 2
// finds it cleared and adds one.
void JsonWriter::separate() {
    if (std::exchange(afterKey, false)) return;
    if (!std::exchange(first, false)) out += ',';
    // At depth 0 a break would begin the document with an empty line.
    if (depth > 0) breakLine();
}

void JsonWriter::breakLine() {
    if (!indented) return;
    out += '\n';
    out.append(static_cast<size_t>(depth) * 2, ' ');
}

void JsonWriter::begin(char bracket) {
    // Before ++depth, because the bracket is itself an element of the container around it and
    // belongs at that indentation.
    separate();
    out += bracket;
    ++depth;
    first = true;
}

void JsonWriter::end(char bracket) {
    // Lowered before the break, so that the closing bracket lines up with the line that opened it.
    --depth;
    // An empty container gets no break and stays "[]" or "{}".
    if (!first) breakLine();
    out += bracket;
    // What was just closed is an element of its parent, so whatever follows there needs a comma.
    first = false;
}

void JsonWriter::beginMap() { begin('{'); }
void JsonWriter::endMap() { end('}'); }
void JsonWriter::beginList() { begin('['); }
void JsonWriter::endList() { end(']'); }

void JsonWriter::key(std::string_view name) {
    separate();
    appendJsonText(out, name);
    out += indented ? ": " : ":";
    afterKey = true;
}

void JsonWriter::null() {
    separate();
    out += "null";
}
void JsonWriter::value(bool value) {
    separate();
    out += value ? "true" : "false";
}
void JsonWriter::value(int64_t value) {
    separate();
    out += std::to_string(value);
}
void JsonWriter::value(float value) {
    separate();
    appendReal(out, value);
}
void JsonWriter::value(double value) {
    separate();
    appendReal(out, value);
}
void JsonWriter::value(std::string_view text) {
    separate();
    appendJsonText(out, text);
}

void JsonWriter::value(const Value& value) {
    if (value.isNull()) {
        null();
    } else if (value.isBool()) {
        // The parameter hides the methods of the same name, hence `this->`.
        this->value(value.toBool());
    } else if (value.isWhole()) {
        this->value(value.toWhole());
    } else if (value.isNumber()) {
        this->value(value.toReal());
    } else if (value.isText()) {
        this->value(std::string_view(value.toText()));
    } else if (value.isList()) {
        beginList();
        for (const Value& element : value.toList()) this->value(element);
        endList();
    } else {
        beginMap();
        for (const auto& [name, member] : value.toMap()) {
            key(name);
            this->value(member);
        }
        endMap();
    }
}

void appendJsonText(std::string& out, std::string_view text) {
    // Declared outside the condition because `text` may point into it until the loop is done; pure
    // ASCII is read in place without a copy.
    std::string repaired;  // malformed bytes would make the whole document unreadable
    if (!isAscii(text)) text = repaired = validUtf8(text);
    out += '"';
    for (const char c : text) {
        switch (c) {
            case '"':
                out += "\\\"";
                break;
            case '\\':
                out += "\\\\";
                break;
            case '\n':
                out += "\\n";
                break;
            case '\r':
                out += "\\r";
                break;
            case '\t':
                out += "\\t";
                break;
            case '\b':
                out += "\\b";
                break;
            case '\f':
                out += "\\f";
                break;
            default:
                // Where char is signed, the bytes of characters beyond ASCII are negative and
                // would pass for control characters without the cast.
                if (static_cast<uint8_t>(c) >= 0x20) {
                    out += c;
                } else {
                    constexpr std::string_view DIGITS = "0123456789abcdef";
                    out += {'\\', 'u', '0', '0', DIGITS[static_cast<uint8_t>(c) >> 4], DIGITS[c & 15]};
                }
        }
    }
    out += '"';
}

}  // namespace Runtime
