#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "runtime/base/Ordered.h"

namespace Runtime {

// A parsed JSON value. Whole numbers are those written without "." and "e"; maps keep the order of their keys.
class Value {
public:
    using List = std::vector<Value>;
    using Map = OrderedMap<std::string, Value>;

    Value();
    Value(const Value&);
    Value(Value&&) noexcept;
    Value& operator=(const Value&);
    Value& operator=(Value&&) noexcept;
    ~Value();
    Value(std::nullptr_t) {}
    Value(bool value) : content(value) {}
    Value(int32_t value) : content(static_cast<int64_t>(value)) {}
    Value(int64_t value) : content(value) {}
    Value(double value) : content(value) {}
    Value(const char* value) : content(std::string(value)) {}
    Value(std::string value) : content(std::move(value)) {}
    Value(List value) : content(std::move(value)) {}
    Value(Map value) : content(std::move(value)) {}

    bool isNull() const { return std::holds_alternative<std::monostate>(content); }
    bool isBool() const { return std::holds_alternative<bool>(content); }
    bool isWhole() const { return std::holds_alternative<int64_t>(content); }
    bool isNumber() const { return isWhole() || std::holds_alternative<double>(content); }
    bool isText() const { return std::holds_alternative<std::string>(content); }
    bool isList() const { return std::holds_alternative<List>(content); }
    bool isMap() const { return std::holds_alternative<Map>(content); }

    // Another kind raises InvalidCastError that names both kinds.
    bool toBool() const;
    int64_t toWhole() const;  // a real number is truncated
    double toReal() const;
    const std::string& toText() const;
    const List& toList() const;
    List& toList();
    const Map& toMap() const;
    Map& toMap();

    // The member of a map, or nullptr when this is no map or has none of that name.
    const Value* get(std::string_view key) const;
    std::string_view kindName() const;  // "text", "list", …

    friend bool operator==(const Value& a, const Value& b);

private:
    std::variant<std::monostate, bool, int64_t, double, std::string, List, Map> content;
};

extern template class OrderedMap<std::string, Value>;

// Malformed text raises FormatError, which tells the place but never quotes the text.
Value parseJson(std::string_view text);
std::string toJson(const Value& value, bool indented = false);

// Writes JSON straight into a text, without a tree. Reals take the shortest form that reads back in their own
// precision; whole ones end in ".0"; characters beyond ASCII stay as they are.
class JsonWriter {
public:
    explicit JsonWriter(std::string& out, bool indented = false) : out(out), indented(indented) {}

    void beginMap();
    void endMap();
    void beginList();
    void endList();
    void key(std::string_view name);
    void null();
    void value(bool value);
    void value(int64_t value);
    void value(int32_t value) { this->value(static_cast<int64_t>(value)); }
    void value(float value);
    void value(double value);
    void value(std::string_view text);
    void value(const char* text) { value(std::string_view(text)); }
    void value(const Value& value);

private:
    void begin(char bracket);
    void end(char bracket);
    void separate();
    void breakLine();

    std::string& out;
    bool indented;
    bool first = true;
    bool afterKey = false;
    int depth = 0;
};

// `text` as a JSON string, quotes included.
void appendJsonText(std::string& out, std::string_view text);

}  // namespace Runtime
