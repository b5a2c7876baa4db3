#pragma once

#include <bit>
#include <cstring>

#include "protocol/Deserialization.h"
#include "protocol/Record.h"
#include "protocol/Recycled.h"
#include "runtime/base/Bytes.h"
#include "runtime/base/Text.h"

// The visitors behind the wire. Included by generated sources alone.
namespace Quorvane::Serialization {

constexpr size_t MOST_ELEMENTS = 0xFFFF;

// Measures a record before it is written: so there is room for all of it, and what can't be written raises first.
class BinaryMeasure {
public:
    template <Mark mark, class T>
    RECORD_INLINE void operator()(Field<mark>, const T& value) {
        if constexpr (mark == Mark::Low32)
            size += 4;
        else if constexpr (mark != Mark::Quiet && mark != Mark::Json)
            add(value);
    }
    template <class T, class Getter>
    void computed(Field<>, Getter, const T&) {}
    template <class T>
    RECORD_INLINE void reserved() {
        add(T{});
    }

    size_t size = 0;

private:
    template <class T>
    requires(std::is_arithmetic_v<T>) RECORD_INLINE void add(const T&) { size += sizeof(T); }
    template <class T>
    requires(std::is_enum_v<T>) RECORD_INLINE void add(const T&) { size += 2; }
    void add(const std::string& text) {
        const size_t length = Runtime::isAscii(text) ? text.size() : Runtime::validUtf8(text).size();
        if (length > MOST_ELEMENTS)
            throw Runtime::ArgumentError("encoded string too long: " + std::to_string(length) + " bytes", "str");
        size += 2 + length;
    }
    void add(const Bytes& bytes) { count(bytes), size += bytes.size(); }
    void add(const List<RawJson>& list) {
        if (!list.empty()) throw Runtime::NotSupportedError("Subscriptions have no binary form: send them as JSON.");
        size += 2;
    }
    template <class T>
    RECORD_INLINE void add(const Shared<T>& record) {
        size += 2;
        if (record) size += record->T::measureFields();
    }
    template <class T>
    RECORD_INLINE void add(const Slot<T>& record) {
        size += 2;
        if (record) T::fields(*this, *record);
    }
    template <class T>
    RECORD_INLINE void add(const List<T>& list) {
        count(list);
        for (const auto& element : list) add(element);
    }
    template <class T>
    void add(const Set<T>& set) {
        count(set);
        for (const auto& element : set) add(element);
    }
    template <class K, class V>
    void add(const Map<K, V>& map) {
        count(map);
        for (const auto& [key, value] : map) add(key), add(value);
    }
    template <class Elements>
    RECORD_INLINE void count(const Elements& all) {
        if (all.size() > MOST_ELEMENTS) tooMany(all.size());
        size += 2;
    }
    [[noreturn]] static void tooMany(size_t size) {
        throw Runtime::ArgumentError("A collection of " + std::to_string(size) +
                                     " elements can't be written: 65535 are the most.");
    }
};

// Writes into room that was measured.
class BinaryWrite {
public:
    explicit BinaryWrite(uint8_t* at) : at(at) {}

    template <Mark mark, class T>
    RECORD_INLINE void operator()(Field<mark>, const T& value) {
        if constexpr (mark == Mark::Low32)
            put(static_cast<uint32_t>(value));
        else if constexpr (mark != Mark::Quiet && mark != Mark::Json)
            write(value);
    }
    template <class T, class Getter>
    void computed(Field<>, Getter, const T&) {}
    template <class T>
    RECORD_INLINE void reserved() {
        write(T{});
    }

    uint8_t* position() const { return at; }

    RECORD_INLINE void write(bool value) { *at++ = value ? 0xFF : 0; }
    RECORD_INLINE void write(uint8_t value) { *at++ = value; }
    RECORD_INLINE void write(int16_t value) { put(static_cast<uint16_t>(value)); }
    RECORD_INLINE void write(int32_t value) { put(static_cast<uint32_t>(value)); }
    RECORD_INLINE void write(int64_t value) { put(static_cast<uint64_t>(value)); }
    RECORD_INLINE void write(float value) { put(std::bit_cast<uint32_t>(value)); }
    RECORD_INLINE void write(double value) { put(std::bit_cast<uint64_t>(value)); }

private:
    RECORD_INLINE void put(uint16_t value) {
        value = __builtin_bswap16(value);
        std::memcpy(at, &value, sizeof value);
        at += sizeof value;
    }
    RECORD_INLINE void put(uint32_t value) {
        value = __builtin_bswap32(value);
        std::memcpy(at, &value, sizeof value);
        at += sizeof value;
    }
    RECORD_INLINE void put(uint64_t value) {
        value = __builtin_bswap64(value);
        std::memcpy(at, &value, sizeof value);
        at += sizeof value;
    }
    void put(const std::string& text) {
        count(text.size());
        std::memcpy(at, text.data(), text.size());
        at += text.size();
    }
    RECORD_INLINE void count(size_t size) { put(static_cast<uint16_t>(size)); }

    template <class T>
    requires(std::is_enum_v<T>) RECORD_INLINE void write(T value) { put(static_cast<uint16_t>(value)); }
    void write(const std::string& text) {
        if (!Runtime::isAscii(text)) return put(Runtime::validUtf8(text));
        put(text);
    }
    void write(const Bytes& bytes) {
        count(bytes.size());
        at = std::copy(bytes.begin(), bytes.end(), at);
    }
    void write(const List<RawJson>&) { count(0); }
    template <class T>
    RECORD_INLINE void write(const Shared<T>& record) {
        count(record != nullptr);
        if (record) at = record->T::putFields(at);
    }
    template <class T>
    RECORD_INLINE void write(const Slot<T>& record) {
        count(record != nullptr);
        if (record) T::fields(*this, *record);
    }
    template <class T>
    RECORD_INLINE void write(const List<T>& list) {
        count(list.size());
        for (const auto& element : list) write(element);
    }
    template <class T>
    void write(const Set<T>& set) {
        count(set.size());
        for (const auto& element : set) write(element);
    }
    template <class K, class V>
    void write(const Map<K, V>& map) {
        count(map.size());
        for (const auto& [key, value] : map) write(key), write(value);
    }

    uint8_t* at;
};

class BinaryRead {
public:
    explicit BinaryRead(BinaryInput& in) : at(in.at), end(in.end), in(in) {}

    template <Mark mark, class T>
    RECORD_INLINE void operator()(Field<mark>, T& value) {
        if constexpr (mark == Mark::Low32)
            value = take<uint32_t>();
        else if constexpr (mark != Mark::Quiet && mark != Mark::Json)
            read(value);
    }
    template <class T, class Getter>
    void computed(Field<>, Getter, const T&) {}
    template <class T>
    RECORD_INLINE void reserved() {
        T ignored{};
        read(ignored);
    }

    RECORD_INLINE void finish() { in.at = at; }

    RECORD_INLINE void read(bool& value) { value = take<uint8_t>() != 0; }
    RECORD_INLINE void read(uint8_t& value) { value = take<uint8_t>(); }
    RECORD_INLINE void read(int16_t& value) { value = static_cast<int16_t>(take<uint16_t>()); }
    RECORD_INLINE void read(int32_t& value) { value = static_cast<int32_t>(take<uint32_t>()); }
    RECORD_INLINE void read(int64_t& value) { value = static_cast<int64_t>(take<uint64_t>()); }
    RECORD_INLINE void read(float& value) { value = std::bit_cast<float>(take<uint32_t>()); }
    RECORD_INLINE void read(double& value) { value = std::bit_cast<double>(take<uint64_t>()); }
    std::span<const uint8_t> bytes(size_t length) {
        need(length);
        at += length;
        return {at - length, length};
    }

private:
    RECORD_INLINE void need(size_t width) const {
        if (static_cast<size_t>(end - at) < width) failShort(width, static_cast<size_t>(end - at));
    }
    template <class T>
    RECORD_INLINE T take() {
        need(sizeof(T));
        T value;
        std::memcpy(&value, at, sizeof value);
        at += sizeof value;
        if constexpr (sizeof value == 2) value = __builtin_bswap16(value);
        if constexpr (sizeof value == 4) value = __builtin_bswap32(value);
        if constexpr (sizeof value == 8) value = __builtin_bswap64(value);
        return value;
    }

    template <class T>
    requires(std::is_enum_v<T>) RECORD_INLINE void read(T& value) {
        value = static_cast<T>(static_cast<int16_t>(take<uint16_t>()));
    }
    std::string text() {
        const size_t length = take<uint16_t>();
        return Runtime::validUtf8(Runtime::asText(bytes(length)));
    }
    void read(std::string& value) { value = text(); }
    void read(Text& value) { value = text(); }
    void read(Bytes& value) {
        const size_t length = take<uint16_t>();
        const auto all = bytes(length);
        value = std::vector<uint8_t>(all.begin(), all.end());
    }
    void read(List<RawJson>& value) {
        if (take<uint16_t>() != 0) throw Runtime::NotSupportedError("Subscriptions have no binary form: ask for JSON.");
        value = Empty{};
    }
    template <class T>
    RECORD_INLINE void read(Shared<T>& value) {
        if (take<uint16_t>() == 0) return;
        in.memory.spend(sizeof(T));
        auto record = std::allocate_shared<T>(Recycled<T>());
        in.at = at;
        try {
            record->T::takeFields(in);
        } catch (const std::exception& cause) {
            failReading(record, cause, in.logger);
        }
        at = in.at;
        value = std::move(record);
    }
    template <class T>
    RECORD_INLINE void read(Slot<T>& value) {
        if (take<uint16_t>() == 0) return;
        T& self = value.emplace();
        try {
            T::fields(*this, self);
        } catch (const std::exception& cause) {
            const auto partly = std::make_shared<AsRecord<T>>(self);
            value = nullptr;  // whoever holds it shows whole values alone
            failReading(partly, cause, in.logger);
        }
    }
    template <class T>
    RECORD_INLINE void read(List<T>& value) {
        const size_t count = take<uint16_t>();
        std::vector<T> all;
        // An element takes two bytes or more: a lying count gets no more room than the bytes left could fill.
        const size_t room = std::min(count, static_cast<size_t>(end - at) / 2);
        in.memory.spend(room * sizeof(T));
        all.reserve(room);
        for (size_t i = 0; i < count; ++i) read(all.emplace_back());
        value.take(all);
    }
    template <class T>
    void read(Set<T>& value) {
        Runtime::OrderedSet<T> all;
        for (size_t left = take<uint16_t>(); left > 0; --left) {
            T element{};
            read(element);
            all.insert(element);
        }
        value.take(all);
    }
    template <class K, class V>
    void read(Map<K, V>& value) {
        Runtime::OrderedMap<K, V> all;
        for (size_t left = take<uint16_t>(); left > 0; --left) {
            K key{};
            read(key);
            read(all[key]);
        }
        value.take(all);
    }

    const uint8_t* at;
    const uint8_t* end;
    BinaryInput& in;  // knows the place only between records
};

}  // namespace Quorvane::Serialization
