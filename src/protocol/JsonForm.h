/*
 * Writes records as JSON and reads them back by handing small visitors to a record's static
 * fields(), which shows them its fields one by one. JsonWrite learns from JsonRoom at compile time
 * how much room a record needs, gets it from JsonOut, and then puts keys and numbers without
 * asking again. JsonRead pulls from a JsonReader; nested reads share its position, its memory
 * budget and the field named in errors. Both sides rely on the key holding its quotes and colon,
 * exactly as it stands in compact text.
 */
#pragma once

#include <array>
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

// The longest 64-bit whole number, -9223372036854775808, takes 20 characters and the longest
// double in its shortest form 24, so the comma and brackets still fit.
constexpr size_t ROOM = 40;  // for a number with its comma and brackets

// The most that a record takes while each of its fields is no longer than a number.
struct JsonRoom {
    template <Mark mark>
    constexpr void operator()(Field<mark> field) {
        // The key counts with its quotes and colon: a field "id" adds 5 + 40 = 45.
        size += field.key.size() + ROOM;
    }
    // Counted for every style, though only lean text has it, because the room is fixed before the
    // style is known.
    template <class Getter>
    constexpr void computed(Field<> field, Getter) {
        (*this)(field);
    }
    template <class T>
    constexpr void reserved() {}

    template <class T>
    static constexpr size_t of() {
        // No record is needed, as only the keys are asked for. With "id" as its one field, a
        // record gives 42 + 45 = 87.
        JsonRoom room;
        T::fields(room);
        return room.size;
    }

    size_t size = ROOM + 2;  // behind it, and its brackets
};

// The text being written. It grows without clearing what is about to be written, and leaves its room to the next one.
class JsonOut {
public:
    JsonOut();
    ~JsonOut();
    JsonOut(const JsonOut&) = delete;
    JsonOut& operator=(const JsonOut&) = delete;

    char* begin() const { return start.get(); }
    // Growing may move the text, so go on with the returned pointer and drop any older one.
    RECORD_INLINE char* room(char* at, size_t count) {
        return static_cast<size_t>(end - at) < count ? grow(at, count) : at;
    }
    char* text(char* at, std::string_view text);
    char* raw(char* at, std::string_view text);
    std::string finish(const char* at, JsonStyle style) const;

private:
    char* grow(char* at, size_t count);

    std::unique_ptr<char[]> start;
    char* end;
};

// The digits of 0 to 999. Those from 100 also give two digits, a leading zero among them.
constexpr auto SHORT_NUMBERS = [] {
    std::array<std::array<char, 4>, 1000> all{};
    for (size_t i = 0; i < all.size(); ++i) {
        size_t digit = 0;
        // 305 starts at unit 100 and gives 3, 0, 5; 42 starts at unit 10. The fourth character
        // stays zero.
        for (size_t unit = i > 99 ? 100 : i > 9 ? 10 : 1; unit > 0; unit /= 10)
            all[i][digit++] = static_cast<char>('0' + i / unit % 10);
    }
    return all;
}();

// The place to write is handed from call to call, so that it stays in a register. Room is found once for all fields of
// a record, and again behind a field that may be longer than a number.
class JsonWrite {
public:
    JsonWrite(JsonOut& out, char* at, bool lean) : out(out), at(at), lean(lean) {}

    template <class T>
    RECORD_INLINE void object(const T& record) {
        constexpr size_t size = JsonRoom::of<T>();
        at = out.room(at, size);
        *at++ = '{';
        Members<size> members{*this};
        T::fields(members, record);
        close('}');
    }
    char* position() const { return at; }

private:
    template <size_t SIZE>
    struct Members {
        template <Mark mark, class T>
        RECORD_INLINE void operator()(Field<mark> field, const T& value) {
            // Only lean text drops defaults; a message keeps the member, with null or zero as its
            // value.
            if (write.lean && isDefault(value)) return;
            write.at = put(write.at, field.key);
            write.write(value);
            *write.at++ = ',';
            // A text, list or record may have used up the room of the fields still to come. The
            // size of the whole record is more than they need, but it is a constant and spares
            // counting what is left.
            if constexpr (!isNumber<T>) write.at = write.out.room(write.at, SIZE);
        }
        // The getter runs before the key is put, so one that throws leaves no half-written member.
        // Its result passes the default check as well: a computed zero or null is left out.
        template <class T, class Getter>
        void computed(Field<> field, Getter getter, const T& record) {
            if (!write.lean) return;
            try {
                (*this)(field, (record.*getter)());
            } catch (const Runtime::NullReferenceError&) {
                // What it is computed from is missing, and no reason to lose the table.
            }
        }
        template <class T>
        RECORD_INLINE void reserved() {}

        JsonWrite& write;
    };

    template <class T>
    static constexpr bool isNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;

    template <class T>
    RECORD_INLINE static bool isDefault(const T& value) {
        // False and an enum's 0 count as defaults, and so does minus zero, which compares equal to
        // T{}.
        if constexpr (isNumber<T>)
            return value == T{};
        else if constexpr (std::is_same_v<T, Runtime::Date>)
            return value.ticks() == 0;
        else if constexpr (std::is_same_v<T, RawJson>)
            return value.text == "null";
        else
            return value == nullptr;
    }

    // Checks no room: the caller must have it already.
    RECORD_INLINE static char* put(char* at, std::string_view text) {
        std::memcpy(at, text.data(), text.size());
        return at + text.size();
    }
    RECORD_INLINE static char* number(char* at, int64_t value) {
        // As unsigned, a negative value is far above 9999 and takes the general way, so the short
        // ways below see 0 to 9999 alone.
        const auto size = static_cast<uint64_t>(value);
        if (size > 9999) return longNumber(at, value);
        const auto small = static_cast<uint32_t>(size);
        if (small < 10) {
            *at = static_cast<char>('0' + small);
            return at + 1;
        }
        if (small < 100) return pair(at, small);
        // 1205 is split into 12 and 5, which pair() writes as 12 and 05.
        if (small > 999) return pair(pair(at, small / 100), small % 100);
        // Four characters are copied in one go. The fourth is a zero that the next write covers,
        // since the end moves by three.
        std::memcpy(at, SHORT_NUMBERS[small].data(), 4);
        return at + 3;
    }
    RECORD_INLINE static char* pair(char* at, uint32_t value) {
        // Takes a value below 100. 7 leads to the entry of 107, whose last two digits are 07.
        std::memcpy(at, &SHORT_NUMBERS[100 + value][1], 2);
        return at + 2;
    }
    static char* longNumber(char* at, int64_t value) { return std::to_chars(at, at + ROOM, value).ptr; }
    template <class T>
    static char* real(char* at, T value) {
        // JSON has no numbers for these, so they go as quoted text. NaN is asked for first: it is
        // not below zero and would pass for Infinity.
        if (!std::isfinite(value))
            return put(at, std::isnan(value) ? "\"NaN\"" : value < 0 ? "\"-Infinity\"" : "\"Infinity\"");
        char* end = std::to_chars(at, at + ROOM, value).ptr;
        // Keeps a whole value recognizable as a real one: 3.0 comes out of to_chars as 3 and gets
        // its .0 back, while 0.5 and 1e+22 stay as they are.
        return std::string_view(at, end).find_first_of(".e") == std::string_view::npos ? put(end, ".0") : end;
    }

    // Takes the place of the last comma.
    RECORD_INLINE void close(char bracket) {
        // {"a":1, becomes {"a":1}. When nothing was written, the opening bracket stands before and
        // stays, which gives {}.
        if (at[-1] == ',') --at;
        *at++ = bracket;
    }
    RECORD_INLINE void null() { at = put(at, "null"); }

    template <class T>
    requires(std::is_integral_v<T>) RECORD_INLINE void write(T value) { at = number(at, value); }
    template <class T>
    requires(std::is_enum_v<T>) RECORD_INLINE void write(T value) { at = number(at, static_cast<int32_t>(value)); }
    // Being no template, this one is preferred for a bool over the integral one, which would write
    // 1 or 0.
    RECORD_INLINE void write(bool value) { at = value ? put(at, "true") : put(at, "false"); }
    template <class T>
    requires(std::is_floating_point_v<T>) RECORD_INLINE void write(T value) { at = real(at, value); }
    RECORD_INLINE void write(const std::string& value) { at = out.text(at, value); }
    RECORD_INLINE void write(const Text& value) { value == nullptr ? null() : void(at = out.text(at, value)); }
    RECORD_INLINE void write(const Runtime::Date& value) { at = out.text(at, value.iso()); }
    RECORD_INLINE void write(const Bytes& value) {
        value == nullptr ? null() : void(at = out.text(at, Runtime::toBase64(value)));
    }
    RECORD_INLINE void write(const RawJson& value) { at = out.raw(at, value.text); }
    template <class T>
    RECORD_INLINE void write(const Shared<T>& record) {
        // Naming T:: skips the virtual call: the members written are those of T, even if the
        // record is of a class derived from it.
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
            // Enough for a number, its comma and the closing bracket; longer elements must find
            // their own room.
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
            // The colon and the value follow without another check, so text() has to leave room
            // for a number behind what it writes.
            at = out.text(at, keyText(key));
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
        // JSON allows only text as a key, so number and enum keys are written as "12"; key() in
        // JsonRead turns them back.
        return std::to_string(static_cast<int64_t>(key));
    }

    JsonOut& out;
    char* at;
    const bool lean;
};

// Members mostly come in the order of the fields: then one pass over the fields reads them all. A member that is out of
// place, or spaced in another way, is looked up by its name, and a new pass begins behind it.
class JsonRead {
public:
    template <class T>
    RECORD_INLINE static void object(JsonReader& in, T& record) {
        if (!in.begins('{')) return;
        // With fields a, b, c and the text {"a":1,"c":2,"b":3}, the pass reads a, misses b and
        // reads c; memberByName then reads b and takes the closing bracket.
        do {
            InOrder members{in};
            T::fields(members, record);
            if (!members.more) return;
        } while (memberByName(in, record));
    }

private:
    // Reads the members that stand in the order of the fields.
    struct InOrder {
        template <Mark mark, class T>
        RECORD_INLINE void operator()(Field<mark> field, T& value) {
            // The key must match to the character, so a space before the colon sends the member to
            // memberByName. Once the closing bracket is taken, the remaining fields must not look
            // further: what follows belongs to the outer value.
            if (!more || !in.take(field.key)) return;
            in.field = field.name();
            // readApart tries the short way once more, which does no harm, as shortWhole moves
            // nothing when it fails.
            if (!readShort(in, value)) readApart(in, value);
            more = in.next('}');
        }
        template <class T, class Getter>
        RECORD_INLINE void computed(Field<>, Getter, const T&) {}
        template <class T>
        RECORD_INLINE void reserved() {}

        JsonReader& in;
        bool more = true;
    };
    // Reads the one member of this name.
    struct ByName {
        template <Mark mark, class T>
        RECORD_INLINE void operator()(Field<mark> field, T& value) {
            if (found || name != field.name()) return;
            found = true;
            in.field = field.name();
            readApart(in, value);
        }
        // Computed members are never stored: their names match nothing here, and memberByName
        // skips them.
        template <class T, class Getter>
        RECORD_INLINE void computed(Field<>, Getter, const T&) {}
        template <class T>
        RECORD_INLINE void reserved() {}

        JsonReader& in;
        std::string_view name;
        bool found = false;
    };

    // False when it was the last one.
    template <class T>
    [[gnu::noinline]] static bool memberByName(JsonReader& in, T& record) {
        // Must outlive the visitor, which holds only a view of it.
        const std::string name = in.key();
        ByName member{in, name};
        T::fields(member, record);
        // The field is cleared so that an error inside a skipped value doesn't name the one read
        // before.
        if (!member.found) in.field = {}, in.skip();
        return in.next('}');
    }

    template <class T>
    RECORD_INLINE static bool readShort(JsonReader& in, T& value) {
        if constexpr (std::is_enum_v<T>) {
            int32_t number;
            if (!in.shortWhole(number)) return false;
            value = static_cast<T>(number);
            return true;
        } else if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
            // An int32_t of up to nine digits is read here. 2147483647 has ten and goes to read(),
            // which passes the type's range to whole().
            return in.shortWhole(value);
        } else {
            return false;
        }
    }
    template <class T>
    RECORD_INLINE static void readOrNull(JsonReader& in, T& value) {
        // After a null the value stays what it was, which for a new list element is its default.
        if (!readShort(in, value) && !in.null()) read(in, value);
    }
    // A call for each type: with all of them inlined, a record of fifty fields takes long to compile.
    template <class T>
    [[gnu::noinline]] static void readApart(JsonReader& in, T& value) {
        readOrNull(in, value);
    }

    template <class T>
    requires(std::is_integral_v<T>) RECORD_INLINE static void read(JsonReader& in, T& value) {
        if constexpr (std::is_same_v<T, bool>)
            value = in.boolean();
        else
            value = static_cast<T>(in.whole(std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    }
    template <class T>
    requires(std::is_enum_v<T>) RECORD_INLINE static void read(JsonReader& in, T& value) {
        int32_t number = 0;
        read(in, number);
        // Whether the enum has a name for this number is not asked.
        value = static_cast<T>(number);
    }
    template <class T>
    requires(std::is_floating_point_v<T>) static void read(JsonReader& in, T& value) { value = in.real<T>(); }
    static void read(JsonReader& in, std::string& text) { text = in.text(); }
    static void read(JsonReader& in, Text& text) { text = in.text(); }
    static void read(JsonReader& in, Bytes& bytes) { bytes = Runtime::fromBase64(in.text()); }
    static void read(JsonReader& in, RawJson& json) { json.text = in.raw(); }
    static void read(JsonReader& in, Runtime::Date& date) {
        const auto parsed = Runtime::Date::parse(in.text());
        if (!parsed) in.fail("a date");
        date = *parsed;
    }
    template <class T>
    RECORD_INLINE static void read(JsonReader& in, Shared<T>& record) {
        // Spent before the record is made, so that a refusal comes before the allocation.
        in.memory.spend(sizeof(T));
        auto made = std::allocate_shared<T>(Recycled<T>());
        made->T::readJson(in);
        // Handed over last: when reading fails halfway, the field keeps its former record.
        record = std::move(made);
    }
    template <class T>
    RECORD_INLINE static void read(JsonReader& in, Slot<T>& record) {
        // Filled in place, so an error leaves the slot with what was read so far.
        object(in, record.emplace());
    }
    template <class T>
    RECORD_INLINE static void read(JsonReader& in, List<T>& list) {
        std::vector<T> all;
        for (bool more = in.begins('['); more; more = in.next(']')) {
            in.memory.spend(sizeof(T));
            // Spares the first small steps of growth, while [] allocates nothing.
            if (all.empty()) all.reserve(4);
            readOrNull(in, all.emplace_back());
        }
        list.take(all);
    }
    template <class T>
    static void read(JsonReader& in, Set<T>& set) {
        Runtime::OrderedSet<T> all;
        for (bool more = in.begins('['); more; more = in.next(']')) {
            // Spent for repeated elements too.
            in.memory.spend(sizeof(T));
            T element{};
            // A null is not passed over as in a list, but goes to read() like anything else.
            if (!readShort(in, element)) read(in, element);
            all.insert(element);
        }
        set.take(all);
    }
    template <class K, class V>
    static void read(JsonReader& in, Map<K, V>& map) {
        Runtime::OrderedMap<K, V> all;
        for (bool more = in.begins('{'); more; more = in.next('}')) {
            in.memory.spend(sizeof(K) + sizeof(V));
            // The key, with its colon, is read before the value, since the argument is evaluated
            // before the call. A null value still leaves its key in the map.
            readOrNull(in, all[key<K>(in)]);
        }
        map.take(all);
    }
    template <class K>
    static K key(JsonReader& in) {
        std::string text = in.key();
        if constexpr (std::is_same_v<K, std::string>) {
            return text;
        } else {
            const auto number = Runtime::parseWhole<int32_t>(text);
            if (!number) in.fail("a number as key");
            return static_cast<K>(*number);
        }
    }
};

}  // namespace Quorvane::Serialization
