#pragma once

#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

#include "protocol/Json.h"
#include "protocol/Recycled.h"
#include "runtime/base/Bytes.h"
#include "runtime/base/Json.h"
#include "runtime/base/Text.h"

// The two visitors behind JSON. Included by generated sources alone.
namespace Quorvane::Serialization {

constexpr size_t ROOM = 40;  // for a number with its comma and brackets

// The text being written. It grows without clearing what is about to be written, and leaves its room to the next one.
class JsonOut {
public:
    JsonOut();
    ~JsonOut();
    JsonOut(const JsonOut&) = delete;
    JsonOut& operator=(const JsonOut&) = delete;

    char* begin() const { return start.get(); }
    RECORD_INLINE char* room(char* at, size_t count) {
        return static_cast<size_t>(end - at) < count ? grow(at, count) : at;
    }
    std::string finish(const char* at, JsonStyle style) const;

private:
    char* grow(char* at, size_t count);

    std::unique_ptr<char[]> start;
    char* end;
};

// The place to write is handed from call to call, so that it stays in a register. Each of these finds room for a
// number there, and leaves as much behind what it wrote.
class JsonWrite {
public:
    JsonWrite(JsonOut& out, char* at, bool lean) : out(out), at(at), lean(lean) {}

    template <Mark mark, class T>
    RECORD_INLINE void operator()(Field<mark> field, const T& value) {
        if (lean && isDefault(value)) return;
        at = put(out.room(at, field.key.size() + ROOM), field.key);
        write(value);
        *at++ = ',';
    }
    template <class T, class Getter>
    RECORD_INLINE void computed(Field<> field, Getter getter, const T& record) {
        if (lean) (*this)(field, (record.*getter)());
    }
    template <class T>
    RECORD_INLINE void reserved() {}

    template <class T>
    RECORD_INLINE void object(const T& record) {
        *at++ = '{';
        T::fields(*this, record);
        close('}');
    }
    char* position() const { return at; }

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

    RECORD_INLINE static char* put(char* at, std::string_view text) {
        std::memcpy(at, text.data(), text.size());
        return at + text.size();
    }
    static char* number(char* at, int64_t value) {
        if (value < 0 || value > 9999) return std::to_chars(at, at + ROOM, value).ptr;
        const auto small = static_cast<uint32_t>(value);
        if (small > 999) *at++ = static_cast<char>('0' + small / 1000);
        if (small > 99) *at++ = static_cast<char>('0' + small / 100 % 10);
        if (small > 9) *at++ = static_cast<char>('0' + small / 10 % 10);
        *at++ = static_cast<char>('0' + small % 10);
        return at;
    }
    template <class T>
    static char* real(JsonOut& out, char* at, T value) {
        if (!std::isfinite(value))
            return text(out, at, std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity");
        char* end = std::to_chars(at, at + ROOM, value).ptr;
        if (std::string_view(at, end).find_first_of(".e") == std::string_view::npos) end = put(end, ".0");
        return out.room(end, ROOM);
    }
    static char* text(JsonOut& out, char* at, std::string_view text);
    static char* raw(JsonOut& out, char* at, std::string_view text) {
        return out.room(put(out.room(at, text.size()), text), ROOM);
    }

    // Takes the place of the last comma.
    RECORD_INLINE void close(char bracket) {
        if (at[-1] == ',') --at;
        *at++ = bracket;
        at = out.room(at, ROOM);
    }
    RECORD_INLINE void null() { at = put(at, "null"); }

    template <class T>
    requires(std::is_integral_v<T>) RECORD_INLINE void write(T value) { at = number(at, value); }
    template <class T>
    requires(std::is_enum_v<T>) RECORD_INLINE void write(T value) { at = number(at, static_cast<int32_t>(value)); }
    RECORD_INLINE void write(bool value) { at = value ? put(at, "true") : put(at, "false"); }
    template <class T>
    requires(std::is_floating_point_v<T>) RECORD_INLINE void write(T value) { at = real(out, at, value); }
    RECORD_INLINE void write(const std::string& value) { at = text(out, at, value); }
    RECORD_INLINE void write(const Text& value) { value == nullptr ? null() : void(at = text(out, at, value)); }
    RECORD_INLINE void write(const Runtime::Date& value) { at = text(out, at, value.iso()); }
    RECORD_INLINE void write(const Bytes& value) {
        value == nullptr ? null() : void(at = text(out, at, Runtime::toBase64(value)));
    }
    RECORD_INLINE void write(const RawJson& value) { at = raw(out, at, value.text); }
    template <class T>
    RECORD_INLINE void write(const Shared<T>& record) {
        record ? void(at = record->T::writeJson(out, at, lean)) : null();
    }
    template <class T>
    RECORD_INLINE void write(const Slot<T>& record) {
        record ? object(*record) : null();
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
        if (all == nullptr) return null();
        *at++ = '[';
        for (const auto& element : all) {
            at = out.room(at, ROOM);
            write(element);
            *at++ = ',';
        }
        close(']');
    }
    template <class K, class V>
    RECORD_INLINE void write(const Map<K, V>& map) {
        if (map == nullptr) return null();
        *at++ = '{';
        for (const auto& [key, value] : map) {
            at = text(out, at, keyText(key));
            *at++ = ':';
            write(value);
            *at++ = ',';
            at = out.room(at, ROOM);
        }
        close('}');
    }
    static const std::string& keyText(const std::string& key) { return key; }
    template <class K>
    static std::string keyText(K key) {
        return std::to_string(static_cast<int64_t>(key));
    }

    JsonOut& out;
    char* at;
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
            const std::string name = in.key();
            members.name = name;
            members.looking = Looking::ForName;
            T::fields(members, record);
            if (members.looking == Looking::ForName) in.field = {}, in.skip();
            members.looking = Looking::InOrder;
            if (!in.next('}')) return;
        }
    }

    // Only the comparison melts into each field: reading is a call, or a record of fifty fields takes long to compile.
    template <Mark mark, class T>
    RECORD_INLINE void operator()(Field<mark> field, T& value) {
        if (closed) return;
        if (looking == Looking::InOrder ? in.take(field.key) : looking == Looking::ForName && name == field.name())
            member(field.name(), value);
    }
    template <class T, class Getter>
    void computed(Field<>, Getter, const T&) {}
    template <class T>
    void reserved() {}

private:
    // A number is read on the spot.
    template <class T>
    requires(std::is_arithmetic_v<T> || std::is_enum_v<T>) RECORD_INLINE void member(std::string_view field, T& value) {
        readMember(field, value);
    }
    template <class T>
    void member(std::string_view field, T& value) {
        readMember(field, value);
    }
    template <class T>
    RECORD_INLINE void readMember(std::string_view field, T& value) {
        in.field = field;
        if (!in.null()) read(value);
        if (looking == Looking::InOrder)
            closed = !in.next('}');
        else
            looking = Looking::Nowhere;
    }

    template <class T>
    requires(std::is_integral_v<T>) RECORD_INLINE void read(T& value) {
        if constexpr (std::is_same_v<T, bool>)
            value = in.boolean();
        else
            value = static_cast<T>(in.whole(std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    }
    template <class T>
    requires(std::is_enum_v<T>) RECORD_INLINE void read(T& value) {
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
        in.memory.spend(sizeof(T));
        auto made = std::allocate_shared<T>(Recycled<T>());
        made->T::readJson(in);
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
            in.memory.spend(sizeof(T));
            if (all.empty()) all.reserve(4);
            T& element = all.emplace_back();
            if (!in.null()) read(element);
        });
        list.take(all);
    }
    template <class T>
    void read(Set<T>& set) {
        Runtime::OrderedSet<T> all;
        elements(']', [&] {
            in.memory.spend(sizeof(T));
            T element{};
            read(element);
            all.insert(element);
        });
        set.take(all);
    }
    template <class K, class V>
    void read(Map<K, V>& map) {
        Runtime::OrderedMap<K, V> all;
        elements('}', [&] {
            in.memory.spend(sizeof(K) + sizeof(V));
            V& value = all[key<K>()];
            if (!in.null()) read(value);
        });
        map.take(all);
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
    std::string_view name;
    Looking looking = Looking::InOrder;
    bool closed = false;
};

}  // namespace Quorvane::Serialization
