#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

#include "runtime/base/Enum.h"
#include "runtime/base/Vectors.h"

// How a single value is written in scene and template files. A type of your own joins by a readField and a showField
// beside it. readField gives false for a value of another kind; all but a look are left alone then.
namespace Runtime {

class JsonWriter;
class Picture;
class Value;
namespace Style {
struct Look;
}

bool readField(const Value& written, bool& value);
bool readField(const Value& written, int64_t& value);
bool readField(const Value& written, float& value);
bool readField(const Value& written, double& value);
bool readField(const Value& written, std::string& value);
bool readField(const Value& written, Vector2& value);   // [x, y]
bool readField(const Value& written, Vector3& value);   // [x, y, z]
bool readField(const Value& written, Rotation& value);  // [x, y, z], angles in degrees
bool readField(
    const Value& written,
    Color& value);  // [r, g, b] or [r, g, b, a], each 0 to 1, or a name or "#RRGGBB" for Style::find; or its name
bool readField(const Value& written, Box2& value);            // [x, y, width, height]
bool readField(const Value& written, const Picture*& value);  // its name
bool readField(const Value& written, const Style::Look*& value);

void showField(JsonWriter& out, bool value);
void showField(JsonWriter& out, int64_t value);
void showField(JsonWriter& out, float value);
void showField(JsonWriter& out, double value);
void showField(JsonWriter& out, const std::string& value);
void showField(JsonWriter& out, Vector2 value);
void showField(JsonWriter& out, Vector3 value);
void showField(JsonWriter& out, Rotation value);
void showField(JsonWriter& out, Color value);
void showField(JsonWriter& out, const Box2& value);
void showField(JsonWriter& out, const Picture* value);
void showField(JsonWriter& out, const Style::Look* value);

// The pieces of a list; nothing for any other value.
std::optional<std::vector<const Value*>> itemsOf(const Value& written);
void beginShownList(JsonWriter& out);
void endShownList(JsonWriter& out);

template <std::integral T>
requires(!std::same_as<T, bool> && !std::same_as<T, int64_t>) bool readField(const Value& written, T& value) {
    int64_t whole = 0;
    if (!readField(written, whole) || !std::in_range<T>(whole)) return false;
    value = static_cast<T>(whole);
    return true;
}
template <std::integral T>
requires(!std::same_as<T, bool> && !std::same_as<T, int64_t>) void showField(JsonWriter& out, T value) {
    showField(out, static_cast<int64_t>(value));
}

template <NamedEnum E>
bool readField(const Value& written, E& value) {
    std::string name;
    if (!readField(written, name)) return false;
    const auto parsed = parseEnum<E>(name);
    if (parsed) value = *parsed;
    return parsed.has_value();
}
template <NamedEnum E>
void showField(JsonWriter& out, E value) {
    const std::string_view name = nameOf(value);
    if (name.empty()) return showField(out, static_cast<int64_t>(value));
    showField(out, std::string(name));
}

template <class T>
bool readField(const Value& written, std::vector<T>& values) {
    const auto items = itemsOf(written);
    if (!items) return false;
    std::vector<T> read;
    for (const Value* item : *items) {
        T value{};
        if (!readField(*item, value)) return false;
        read.push_back(std::move(value));
    }
    values = std::move(read);
    return true;
}
template <class T>
void showField(JsonWriter& out, const std::vector<T>& values) {
    beginShownList(out);
    for (const auto& value : values) showField(out, value);
    endShownList(out);
}

// What an error says was expected: "a whole number", "[x, y, z]".
std::string expectedKind(const std::type_info& type);
template <class T>
std::string expectedKind() {
    if constexpr (NamedEnum<T>) {
        std::string names = "one of";
        for (const auto& row : valuesOf<T>()) names.append(" ").append(row.name);
        return names;
    } else if constexpr (std::integral<T> && !std::same_as<T, bool>) {
        return expectedKind(typeid(int64_t));
    } else {
        return expectedKind(typeid(T));
    }
}

}  // namespace Runtime
