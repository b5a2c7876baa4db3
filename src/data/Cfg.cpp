/*
 * Reads typed values out of JSON records. The getters look a key up through find(), which refuses
 * a null record and notes the key while an AskedKeys lives; the variants that throw go through
 * require() on top of that. What is found then passes to a Parse method, which takes a fitting
 * kind directly and tries numbers and flags as text otherwise. The notes are kept by the record's
 * address and shared by the whole file, and Misspelt compares them with the keys that a record
 * really has.
 */
#include "data/Cfg.h"

#include <functional>
#include <set>
#include <unordered_map>
#include <utility>

#include "runtime/base/Text.h"

namespace Korvath::Game::Config {

namespace {

// By record; nothing while nobody wants to know.
std::optional<std::unordered_map<const Runtime::Value*, std::set<std::string, std::less<>>>> asked;

// Walks the record and adds the path of each key that was never asked for. Lists add nothing to
// the path, so an item's key reads as if it stood in the list's owner. Only keys that were asked
// for are followed further down; an unknown one is reported once, without its contents.
void collectMisspelt(const Runtime::Value& value, const std::string& path, std::vector<std::string>& found) {
    if (value.isList())
        for (const Runtime::Value& item : value.toList()) collectMisspelt(item, path, found);
    // Found by address, so the record must be the very object that the getters read, not a copy of
    // it.
    const auto keys = asked->find(&value);
    if (keys == asked->end() || !value.isMap()) return;
    for (const auto& [key, member] : value.toMap())
        if (keys->second.contains(key))
            collectMisspelt(member, path + key + "/", found);
        else
            found.push_back(path + key);
}

// What a number or flag reads as when it is written as text.
std::string textOf(const Runtime::Value& value) {
    // Text is trimmed, so " 12 " reads as 12. Lists and maps give just the name of their kind, for
    // the error message.
    if (value.isText()) return std::string(Runtime::trim(value.toText()));
    if (value.isBool()) return Runtime::toText(value.toBool());
    if (value.isWhole()) return Runtime::toText(value.toWhole());
    if (value.isNumber()) return Runtime::toText(value.toReal());
    return std::string(value.kindName());
}

}  // namespace

// The start of an error message, such as "speed" in quotes and a colon. Parsers called without a
// key leave it out.
std::string Cfg::place(std::string_view key) { return key.empty() ? "" : Runtime::format("\"{0}\": ", key); }

const Cfg::Value* Cfg::find(const Value& record, std::string_view key) {
    if (record.isNull()) throw Runtime::NullReferenceError(place(key) + "There is no record to read it from.");
    // Noted before the lookup, so that an optional key counts as asked for even where this record
    // lacks it.
    if (asked) (*asked)[&record].emplace(key);
    return record.get(key);
}

const Cfg::Value& Cfg::require(const Value& record, std::string_view key, std::string_view error) {
    if (const Value* value = find(record, key)) return *value;
    // The caller's error text replaces the key as the message; it isn't added to it.
    throw Runtime::KeyNotFoundError(std::string(error.empty() ? key : error));
}

Cfg::Value Cfg::GetObject(const Value& record, std::string_view key, Value missing) {
    const Value* value = find(record, key);
    return value ? *value : missing;
}

std::optional<Cfg::Items> Cfg::GetCollection(const Value& record, std::string_view key) {
    const Value* value = find(record, key);
    if (!value) return std::nullopt;
    // The span of one points at the value inside the record, so nothing is copied, and the items
    // last only as long as the record does.
    return value->isList() ? Items(value->toList()) : Items(value, 1);
}

std::string Cfg::GetString(const Value& record, std::string_view key, std::string missing) {
    const Value* value = find(record, key);
    // A value of another kind counts as missing here and raises no error, whereas GetStringOrThrow
    // rejects it.
    return value && value->isText() ? value->toText() : missing;
}

bool Cfg::GetBool(const Value& record, std::string_view key, bool missing) {
    const Value* value = find(record, key);
    return value ? ParseBool(*value, key) : missing;
}

int32_t Cfg::GetInt(const Value& record, std::string_view key, int32_t missing) {
    const Value* value = find(record, key);
    return value ? ParseInt(*value, key) : missing;
}

float Cfg::GetFloat(const Value& record, std::string_view key, float missing) {
    const Value* value = find(record, key);
    return value ? ParseFloat(*value, key) : missing;
}

const Cfg::Value* Cfg::GetRec(const Value& record, std::string_view key) {
    const Value* value = find(record, key);
    // A value that isn't a map gives nullptr, just as a missing key does; GetRecOrThrow tells the
    // two apart.
    return value && value->isMap() ? value : nullptr;
}

std::string Cfg::GetStringOrThrow(const Value& record, std::string_view key, std::string_view error) {
    return ParseString(require(record, key, error), key);
}

int32_t Cfg::GetIntOrThrow(const Value& record, std::string_view key, std::string_view error) {
    return ParseInt(require(record, key, error), key);
}

float Cfg::GetFloatOrThrow(const Value& record, std::string_view key, std::string_view error) {
    return ParseFloat(require(record, key, error), key);
}

Cfg::Items Cfg::GetCollectionOrThrow(const Value& record, std::string_view key) {
    // Called for its error alone. Once it has passed, the key exists and the optional below is
    // filled.
    require(record, key, {});
    return *GetCollection(record, key);
}

const Cfg::Value& Cfg::GetRecOrThrow(const Value& record, std::string_view key) {
    const Value& value = require(record, key, {});
    if (value.isMap()) return value;
    throw Runtime::InvalidCastError(Runtime::format("{0}Expected a map, found {1}.", place(key), value.kindName()));
}

bool Cfg::ParseBool(const Value& value, std::string_view key) {
    if (value.isBool()) return value.toBool();
    // 0 is false and any other whole number is true, -1 included.
    if (value.isWhole()) return value.toWhole() != 0;
    return converted(Runtime::parseBool(textOf(value)), value, key, "true or false");
}

int32_t Cfg::ParseInt(const Value& value, std::string_view key) {
    // The range is tested before the cast, which would turn 3000000000 into -1294967296. A number
    // out of range goes on to the line below, where it ends in the error.
    if (value.isWhole() && std::in_range<int32_t>(value.toWhole())) return static_cast<int32_t>(value.toWhole());
    return converted(Runtime::parseWhole<int32_t>(textOf(value)), value, key, "a whole number of 32 bits");
}

float Cfg::ParseFloat(const Value& value, std::string_view key) {
    // Large whole numbers are rounded to what a float can hold: 16777217 reads as 16777216.
    if (value.isNumber()) return static_cast<float>(value.toReal());
    return converted(Runtime::parseFloat(textOf(value)), value, key, "a number");
}

// Stricter than the other parsers: a number or flag isn't turned into text but raises the error.
std::string Cfg::ParseString(const Value& value, std::string_view key) {
    if (value.isNull()) return {};
    if (value.isText()) return value.toText();
    throw Runtime::InvalidCastError(Runtime::format("{0}Expected text, found {1}.", place(key), textOf(value)));
}

// The common end of the number and flag parsers: hands on what was read, or raises the error that
// fits. Null gets an error type of its own, so a caller can tell an empty value from a malformed
// one.
template <class T>
T Cfg::converted(const std::optional<T>& read, const Value& value, std::string_view key, std::string_view expected) {
    if (read) return *read;
    if (value.isNull()) throw Runtime::NullReferenceError(Runtime::format("{0}Expected {1}.", place(key), expected));
    throw Runtime::FormatError(Runtime::format("{0}Expected {1}, found {2}.", place(key), expected, textOf(value)));
}

// Only one may live at a time: the notes are shared, so a second one would wipe those of the
// first, and whichever is destroyed first ends the noting for both.
AskedKeys::AskedKeys() { asked.emplace(); }
AskedKeys::~AskedKeys() { asked.reset(); }

// To be called after the getters have read the record; keys that they haven't reached yet would be
// reported too.
std::vector<std::string> AskedKeys::Misspelt(const Runtime::Value& record) const {
    std::vector<std::string> found;
    collectMisspelt(record, "", found);
    return found;
}

void JsonHelper::PopulateParams(const Runtime::Value& record, Runtime::Value& parameters, std::string_view key) {
    // Anything but a map is discarded, even if the record turns out to hold nothing under the key.
    if (!parameters.isMap()) parameters = Runtime::Value::Map{};
    // Given names win over those already there: {a: 1, b: 2} merged with {b: 3} becomes {a: 1, b:
    // 3}.
    if (const Runtime::Value* given = Cfg::GetRec(record, key))
        for (const auto& [name, value] : given->toMap()) parameters.toMap().set(name, value);
}

}  // namespace Korvath::Game::Config
