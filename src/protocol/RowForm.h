/*
 * Carries record fields to and from worksheet text. FieldFromText looks for one field by name and
 * sets it through fromFieldText, while FieldsAsText hands the name and text of each field it can
 * show to a callback. Both work on numbers, truth values, enumerations and text; on other fields
 * reading raises an error and writing passes them over.
 */
#pragma once

#include "protocol/Record.h"
#include "runtime/base/Enum.h"

// The visitors behind worksheets: a field from its text, and back. Included by generated sources alone.
namespace Quorvane::Serialization {

template <class T>
concept OneText = std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_base_of_v<std::string, T>;

// An empty result means the text didn't parse. Text and enumeration names go in untrimmed, the
// rest is trimmed first. bool needs its own branch ahead of the last one, since it is arithmetic
// too and would be read as a whole number.
template <class T>
std::optional<T> fromFieldText(std::string_view text) {
    if constexpr (std::is_base_of_v<std::string, T>)
        return T(text);
    else if constexpr (std::is_enum_v<T>)
        return Runtime::parseEnum<T>(text, {.numbersToo = true});
    else if constexpr (std::is_same_v<T, bool>)
        return Runtime::parseBool(Runtime::trim(text));
    else if constexpr (std::is_same_v<T, float>)
        return Runtime::parseFloat(Runtime::trim(text));
    else if constexpr (std::is_same_v<T, double>)
        return Runtime::parseDouble(Runtime::trim(text));
    else
        return Runtime::parseWhole<T>(Runtime::trim(text));
}

// Wording for the error in FieldFromText. Text needs none, because reading it can't fail.
template <class T>
constexpr std::string_view expectedText() {
    if constexpr (std::is_enum_v<T>) return "a name of its enumeration";
    if constexpr (std::is_same_v<T, bool>) return "true or false";
    return std::is_floating_point_v<T> ? "a number" : "a whole number that fits";
}

// Holds only views, so the name and the text must outlive the visitor.
class FieldFromText {
public:
    FieldFromText(std::string_view name, std::string_view text) : name(name), text(text) {}

    template <Mark mark, class T>
    void operator()(Field<mark> field, T& value) {
        // Only the first field of that name is set.
        if (found || field.name() != name) return;
        found = true;
        if constexpr (OneText<T>) {
            auto read = fromFieldText<T>(text);
            if (!read)
                throw Runtime::FormatError(
                    Runtime::format("{0}: expected {1}, found \"{2}\".", name, expectedText<T>(), text));
            // Reached only after a successful parse, so a bad text leaves the field as it was.
            value = std::move(*read);
        } else {
            throw Runtime::NotSupportedError(Runtime::format("{0}: a worksheet can't hold this field.", name));
        }
    }
    // A computed field can't be set, and its name leaves `found` false.
    template <class T, class Getter>
    void computed(Field<>, Getter, const T&) {}
    template <class T>
    void reserved() {}

    bool found = false;

private:
    std::string_view name;
    std::string_view text;
};

class FieldsAsText {
public:
    explicit FieldsAsText(const std::function<void(std::string_view, std::string)>& visit) : visit(visit) {}

    template <Mark mark, class T>
    void operator()(Field<mark> field, const T& value) {
        if constexpr (std::is_same_v<T, Text>) {
            // A missing text is left out, whereas one that is present but empty is visited as "".
            if (value != nullptr) visit(field.name(), value);
        } else if constexpr (std::is_enum_v<T>) {
            // A value without a name goes out as its number, say "7", which fromFieldText accepts
            // again through numbersToo.
            const std::string_view known = Runtime::nameOf(value);
            visit(field.name(), known.empty() ? std::to_string(static_cast<int32_t>(value)) : std::string(known));
        } else if constexpr (std::is_same_v<T, bool>) {
            visit(field.name(), value ? "true" : "false");
        } else if constexpr (std::is_arithmetic_v<T>) {
            visit(field.name(), Runtime::toText(value));
        }
    }
    template <class T, class Getter>
    void computed(Field<>, Getter, const T&) {}
    template <class T>
    void reserved() {}

private:
    // Kept by reference: the callback must outlive the visitor.
    const std::function<void(std::string_view, std::string)>& visit;
};

}  // namespace Quorvane::Serialization
