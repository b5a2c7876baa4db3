/*
 * Reads typed values from parsed JSON. Getters look a key up through find or require and hand the
 * value to ParseBool, ParseInt or ParseFloat, which mostly convert by way of text so that 5 and
 * "5" read alike. A missing key gives the default or an error, depending on the getter, while a
 * value that is present but can't be converted raises an error in those parsers. PopulateParams
 * uses the same lookup to merge objects.
 */
#include "game/config/Cfg.h"

#include "runtime/base/Text.h"

namespace Korvath::Game::Config {

namespace {

void refuseNull(const Runtime::Value& value) {
    if (value.isNull()) throw Runtime::NullReferenceError("A value of the configuration is null.");
}

// What a number or flag reads as when it is written as text.
std::string textOf(const Runtime::Value& value) {
    // Text is trimmed, so " 12 " reads as 12. Lists and objects give the name of their kind, which
    // fails to parse and then shows up in the error message.
    if (value.isText()) return std::string(Runtime::trim(value.toText()));
    if (value.isBool()) return Runtime::toText(value.toBool());
    if (value.isWhole()) return Runtime::toText(value.toWhole());
    if (value.isNumber()) return Runtime::toText(value.toReal());
    return std::string(value.kindName());
}

// Turns a failed parse into an error that names both the expected form and the text found.
template <class T>
T converted(const std::optional<T>& read, const Runtime::Value& value, std::string_view expected) {
    if (read) return *read;
    throw Runtime::FormatError(Runtime::format("Expected {0}, found {1}.", expected, textOf(value)));
}

}  // namespace

// Null means that the key is missing; a null record raises an error instead, so the two can't be
// confused.
const Cfg::Value* Cfg::find(const Value& record, std::string_view key) {
    refuseNull(record);
    return record.get(key);
}

// The error text replaces the key in the message only when it isn't empty.
const Cfg::Value& Cfg::require(const Value& record, std::string_view key, std::string_view error) {
    if (const Value* value = find(record, key)) return *value;
    throw Runtime::KeyNotFoundError(std::string(error.empty() ? key : error));
}

Cfg::Value Cfg::GetObject(const Value& record, std::string_view key, Value missing) {
    const Value* value = find(record, key);
    return value ? *value : missing;
}

Cfg::Value Cfg::GetCollection(const Value& record, std::string_view key) {
    const Value* value = find(record, key);
    if (!value) return {};
    // 7 becomes [7], so callers can loop without caring how the value was written.
    return value->isList() ? *value : Value(Value::List{*value});
}

// Never converts: a number or a null under the key gives the default, unlike in GetInt, where a
// null raises an error.
std::string Cfg::GetString(const Value& record, std::string_view key, std::string missing) {
    const Value* value = find(record, key);
    return value && value->isText() ? value->toText() : missing;
}

bool Cfg::GetBool(const Value& record, std::string_view key, bool missing) {
    const Value* value = find(record, key);
    return value ? ParseBool(*value) : missing;
}

int32_t Cfg::GetInt(const Value& record, std::string_view key, int32_t missing) {
    const Value* value = find(record, key);
    return value ? ParseInt(*value) : missing;
}

float Cfg::GetFloat(const Value& record, std::string_view key, float missing) {
    const Value* value = find(record, key);
    return value ? ParseFloat(*value) : missing;
}

// The pointer leads into the record and is valid only as long as that is. Values that aren't
// objects count as missing.
const Cfg::Value* Cfg::GetRec(const Value& record, std::string_view key) {
    const Value* value = find(record, key);
    return value && value->isMap() ? value : nullptr;
}

std::string Cfg::GetStringOrThrow(const Value& record, std::string_view key, std::string_view error) {
    const Value& value = require(record, key, error);
    // The key must exist, but a null under it is accepted and reads as empty text.
    return value.isNull() ? std::string() : value.toText();
}

int32_t Cfg::GetIntOrThrow(const Value& record, std::string_view key, std::string_view error) {
    return ParseInt(require(record, key, error));
}

float Cfg::GetFloatOrThrow(const Value& record, std::string_view key, std::string_view error) {
    return ParseFloat(require(record, key, error));
}

bool Cfg::ParseBool(const Value& value) {
    refuseNull(value);
    if (value.isBool()) return value.toBool();
    if (value.isWhole()) return value.toWhole() != 0;
    return converted(Runtime::parseBool(textOf(value)), value, "true or false");
}

int32_t Cfg::ParseInt(const Value& value) {
    refuseNull(value);
    // Whole numbers take the detour through text too, so one beyond 32 bits is refused rather than
    // cut off.
    return converted(Runtime::parseWhole<int32_t>(textOf(value)), value, "a whole number of 32 bits");
}

float Cfg::ParseFloat(const Value& value) {
    refuseNull(value);
    // Real numbers are cast directly; whole ones and text are parsed.
    if (value.isNumber() && !value.isWhole()) return static_cast<float>(value.toReal());
    return converted(Runtime::parseFloat(textOf(value)), value, "a number");
}

void JsonHelper::PopulateParams(const Runtime::Value& record, Runtime::Value& parameters, std::string_view key) {
    // Done before the lookup, so the parameters become an object even when the key is missing.
    // Entries already there stay unless the record gives the same name: {a: 1, b: 2} merged with
    // {b: 3} is {a: 1, b: 3}.
    if (!parameters.isMap()) parameters = Runtime::Value::Map{};
    if (const Runtime::Value* given = Cfg::GetRec(record, key))
        for (const auto& [name, value] : given->toMap()) parameters.toMap().set(name, value);
}

}  // namespace Korvath::Game::Config
