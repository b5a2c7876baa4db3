#pragma once

#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

#include "protocol/Json.h"
#include "runtime/Bytes.h"
#include "runtime/Json.h"
#include "runtime/Text.h"

// The two visitors behind JSON. Included by generated sources alone.
namespace Quorvane::Serialization {

// Grows like a text, but without clearing what is about to be written.
class JsonOut {
public:
    explicit JsonOut(size_t size = 4096)
        : start(std::make_unique_for_overwrite<char[]>(size)), at(start.get()), end(at + size) {}

    RECORD_INLINE void need(size_t count) {
        if (static_cast<size_t>(end - at) < count) grow(count);
    }
    // These need room that was asked for.
    RECORD_INLINE void put(char character) { *at++ = character; }
    RECORD_INLINE void put(std::string_view text) {
        std::memcpy(at, text.data(), text.size());
        at += text.size();
    }
    RECORD_INLINE void number(int64_t value) {
        if (value >= 0 && value < 10) return put(static_cast<char>('0' + value));
        at = std::to_chars(at, at + 24, value).ptr;
    }
    // A closing bracket takes the place of the last comma.
    RECORD_INLINE void close(char bracket) {
        if (at[-1] == ',') --at;
        put(bracket);
    }

    std::string finish(JsonStyle style);

private:
    void grow(size_t count) {
        const size_t used = static_cast<size_t>(at - start.get());
        const size_t size = std::max(2 * static_cast<size_t>(end - start.get()), used + count);
        auto bigger = std::make_unique_for_overwrite<char[]>(size);
        std::memcpy(bigger.get(), start.get(), used);
        start = std::move(bigger);
        at = start.get() + used;
        end = start.get() + size;
    }

    std::unique_ptr<char[]> start;
    char* at;
    char* end;
};

constexpr size_t ROOM_FOR_NUMBER = 40;

class JsonWrite {
public:
    JsonWrite(JsonOut& out, bool lean) : out(out), lean(lean) {}

    template <Mark mark, class T>
    RECORD_INLINE void operator()(Field<mark> field, const T& value) {
        if (lean && isDefault(value)) return;
        out.need(field.key.size() + ROOM_FOR_NUMBER);
        out.put(field.key);
        write(value);
        out.put(',');
    }
    template <class T, class Getter>
    void computed(Field<> field, Getter getter, const T& record) {
        if (lean) (*this)(field, (record.*getter)());
    }
    template <class T>
    void reserved() {}

    template <class T>
    RECORD_INLINE void object(const T& record) {
        out.need(ROOM_FOR_NUMBER);
        out.put('{');
        T::fields(*this, record);
        out.close('}');
    }

private:
    template <class T>
    RECORD_INLINE static bool isDefault(const T& value) {
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
            return value == T{};
        else if constexpr (std::is_same_v<T, Runtime::Date>)
            return value.ticks() == 0;
        else if constexpr (std::is_same_v<T, RawJson>)
            return value.text == "null";
        else
            return value == nullptr;
    }

    // Each leaves room for a comma and a bracket behind what it wrote.
    template <class T>
    requires(std::is_integral_v<T>) RECORD_INLINE void write(T value) {
        if constexpr (std::is_same_v<T, bool>)
            out.put(value ? std::string_view("true") : std::string_view("false"));
        else
            out.number(value);
    }
    template <class T>
    requires(std::is_enum_v<T>) RECORD_INLINE void write(T value) { out.number(static_cast<int32_t>(value)); }
    template <class T>
    requires(std::is_floating_point_v<T>) void write(T value) {
        if (!std::isfinite(value)) return write(std::isnan(value) ? "nan" : value < 0 ? "-inf" : "inf");
        char digits[ROOM_FOR_NUMBER];
        const auto written = std::to_chars(digits, digits + sizeof digits, value);
        const std::string_view text(digits, static_cast<size_t>(written.ptr - digits));
        out.need(text.size() + ROOM_FOR_NUMBER);
        out.put(text);
        if (text.find_first_of(".e") == text.npos) out.put(".0");
    }
    void write(const char* text) { write(std::string_view(text)); }
    void write(std::string_view text) {
        const auto special = [](unsigned char letter) { return letter < ' ' || letter == '"' || letter == '\\'; };
        if (std::none_of(text.begin(), text.end(), special)) {
            out.need(text.size() + ROOM_FOR_NUMBER);
            out.put('"');
            out.put(text);
            return out.put('"');
        }
        std::string quoted;
        Runtime::appendJsonText(quoted, text);
        out.need(quoted.size() + ROOM_FOR_NUMBER);
        out.put(quoted);
    }
    void write(const std::string& text) { write(std::string_view(text)); }
    void write(const Text& text) { text == nullptr ? out.put("null") : write(std::string_view(text)); }
    void write(const Runtime::Date& date) { write(date.iso()); }
    void write(const Bytes& bytes) { bytes == nullptr ? out.put("null") : write(Runtime::toBase64(bytes)); }
    void write(const RawJson& json) {
        out.need(json.text.size() + ROOM_FOR_NUMBER);
        out.put(json.text);
    }
    template <class T>
    RECORD_INLINE void write(const Shared<T>& record) {
        record ? object(*record) : out.put("null");
    }
    template <class T>
    RECORD_INLINE void write(const Slot<T>& record) {
        record ? object(*record) : out.put("null");
    }
    template <class T>
    RECORD_INLINE void write(const List<T>& list) {
        elements(list);
    }
    template <class T>
    RECORD_INLINE void write(const Set<T>& set) {
        elements(set);
    }
    template <class Elements>
    RECORD_INLINE void elements(const Elements& all) {
        if (all == nullptr) return out.put("null");
        out.put('[');
        for (const auto& element : all) {
            out.need(ROOM_FOR_NUMBER);
            write(element);
            out.put(',');
        }
        out.need(ROOM_FOR_NUMBER);
        out.close(']');
    }
    template <class K, class V>
    void write(const Map<K, V>& map) {
        if (map == nullptr) return out.put("null");
        out.put('{');
        for (const auto& [key, value] : map) {
            if constexpr (std::is_same_v<K, std::string>) {
                write(key);
            } else {
                out.need(2 * ROOM_FOR_NUMBER);
                out.put('"');
                write(key);
                out.put('"');
            }
            out.put(':');
            write(value);
            out.put(',');
        }
        out.need(ROOM_FOR_NUMBER);
        out.close('}');
    }

    JsonOut& out;
    bool lean;
};

// Members mostly come in the order of the fields: then one pass over the fields reads them all. A member that is out
// of place, or spaced in another way, is looked up by its name, and a new pass begins behind it.
class JsonRead {
public:
    explicit JsonRead(JsonReader& in) : in(in) {}

    template <class T>
    RECORD_INLINE void object(T& record) {
        in.open('{');
        if (in.closes('}')) return;
        JsonRead members(in);
        for (;;) {
            T::fields(members, record);
            if (members.closed) return;
            members.name = in.key();
            members.looking = Looking::ForName;
            T::fields(members, record);
            if (members.looking == Looking::ForName) in.skip();
            members.looking = Looking::InOrder;
            if (!in.next('}')) return;
        }
    }

    template <Mark mark, class T>
    RECORD_INLINE void operator()(Field<mark> field, T& value) {
        if (closed) return;
        if (!(looking == Looking::InOrder ? in.take(field.key) : looking == Looking::ForName && name == field.name()))
            return;
        in.field = field.name();
        if (!in.null()) read(value);
        if (looking == Looking::InOrder)
            closed = !in.next('}');
        else
            looking = Looking::Nowhere;
    }
    template <class T, class Getter>
    void computed(Field<>, Getter, const T&) {}
    template <class T>
    void reserved() {}

private:
    template <class T>
    requires(std::is_integral_v<T>) void read(T& value) {
        if constexpr (std::is_same_v<T, bool>)
            value = in.boolean();
        else
            value = static_cast<T>(in.whole(std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    }
    template <class T>
    requires(std::is_enum_v<T>) void read(T& value) {
        int32_t number = 0;
        read(number);
        value = static_cast<T>(number);
    }
    template <class T>
    requires(std::is_floating_point_v<T>) void read(T& value) { value = in.real<T>(); }
    void read(std::string& text) { text = in.text(); }
    void read(Text& text) { text = in.text(); }
    void read(Bytes& bytes) { bytes = Runtime::fromBase64(in.text()); }
    void read(RawJson& json) { json.text = in.raw(); }
    void read(Runtime::Date& date) {
        const auto parsed = Runtime::Date::parse(in.text());
        if (!parsed) in.fail("a date");
        date = *parsed;
    }
    template <class T>
    RECORD_INLINE void read(Shared<T>& record) {
        auto made = std::make_shared<T>();
        object(*made);
        record = std::move(made);
    }
    template <class T>
    RECORD_INLINE void read(Slot<T>& record) {
        object(record.emplace());
    }
    template <class T>
    RECORD_INLINE void read(List<T>& list) {
        std::vector<T> all;
        elements(']', [&] {
            T& element = all.emplace_back();
            if (!in.null()) read(element);
        });
        list = std::move(all);
    }
    template <class T>
    void read(Set<T>& set) {
        Runtime::OrderedSet<T> all;
        elements(']', [&] {
            T element{};
            read(element);
            all.insert(element);
        });
        set = std::move(all);
    }
    template <class K, class V>
    void read(Map<K, V>& map) {
        Runtime::OrderedMap<K, V> all;
        elements('}', [&] {
            V& value = all[key<K>()];
            if (!in.null()) read(value);
        });
        map = std::move(all);
    }
    template <class Each>
    RECORD_INLINE void elements(char closing, const Each& each) {
        in.open(closing == ']' ? '[' : '{');
        for (bool more = !in.closes(closing); more; more = in.next(closing)) each();
    }
    template <class K>
    K key() {
        std::string text = in.key();
        if constexpr (std::is_same_v<K, std::string>) {
            return text;
        } else {
            const auto number = Runtime::parseWhole<int32_t>(text);
            if (!number) in.fail("a number as key");
            return static_cast<K>(*number);
        }
    }

    enum class Looking { InOrder, ForName, Nowhere };

    JsonReader& in;
    std::string name;
    Looking looking = Looking::InOrder;
    bool closed = false;
};

}  // namespace Quorvane::Serialization
