#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "protocol/Values.h"
#include "runtime/base/Bytes.h"
#include "runtime/base/Date.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Text.h"

namespace Quorvane::Ported::Buffers {
class ChannelBuffer;
}

// Texts on the wire, and values as log texts show them.
namespace Quorvane::Serialization::BinarySerializeUtils {

void writeUTF(Ported::Buffers::ChannelBuffer& buffer, std::string_view str);
std::string readUTF(Ported::Buffers::ChannelBuffer& buffer);
void skipUTF(Ported::Buffers::ChannelBuffer& buffer);

// "0x0AFF", or the length and the first 64 bytes of a long array.
std::string arrayToString(const Bytes& arr, bool printLongArrays);
std::string arrayToHexString(std::span<const uint8_t> array);
std::string arrayToHexString(std::span<const uint8_t> array, int offset, int length);

inline std::string ecsape(std::string str) { return str; }
std::vector<int8_t> arrayByteToSbyte(std::span<const uint8_t> src);
std::vector<uint8_t> arraySbyteToByte(std::span<const int8_t> src);

// The readable bytes.
Runtime::Bytes getBytes(const Ported::Buffers::ChannelBuffer& buf);
// The buffer's own array where all of it is asked for and `copy` is false.
std::shared_ptr<Runtime::Bytes> getBytes(const Ported::Buffers::ChannelBuffer& buf, int start, int length, bool copy);
bool isOutOfBounds(int index, int length, int capacity);

// A value on its own: texts stand in quotes, a missing one reads null.
template <class T>
std::string toString(const T& v);
// In a collection: texts without quotes, nothing for a missing element.
template <class T>
std::string elementText(const T& v);

template <class Elements>
std::string elementsText(const Elements& all, bool printLongArrays) {
    if (all.size() > 100 && !printLongArrays) return std::to_string(all.size()) + " items";
    std::string text;
    for (const auto& element : all) text.append(text.empty() ? "[" : ", ").append(elementText(element));
    return text.empty() ? "[]" : text + "]";
}
template <class T>
std::string arrayToString(const List<T>& arr, bool printLongArrays) {
    return elementsText(arr, printLongArrays);
}
template <class T>
std::string toString(const Set<T>& arr, bool printLongArrays) {
    return elementsText(arr, printLongArrays);
}
template <class K, class V>
std::string toString(const Map<K, V>& map) {
    std::string text = "{";
    for (const auto& [key, value] : map)
        text.append(text.size() > 1 ? ", " : "").append(elementText(key)).append("=").append(elementText(value));
    return text + "}";
}

template <class T>
std::string elementText(const T& v) {
    if constexpr (std::is_arithmetic_v<T>) {
        return Runtime::toText(v);
    } else if constexpr (std::is_enum_v<T>) {
        const std::string_view name = Runtime::nameOf(v);
        return name.empty() ? std::to_string(static_cast<int32_t>(v)) : std::string(name);
    } else if constexpr (std::is_base_of_v<std::string, T>) {
        return v;
    } else if constexpr (std::is_same_v<T, RawJson>) {
        return v.text;
    } else if constexpr (std::is_same_v<T, Runtime::Date>) {
        return v.iso();
    } else if constexpr (requires { v->ToString(); }) {
        return v ? v->ToString() : "";
    } else {
        return toString(v);
    }
}

template <class T>
std::string toString(const T& v) {
    if constexpr (std::is_base_of_v<std::string, T>)
        return v == nullptr ? "null" : "\"" + v + "\"";
    else if constexpr (requires { v->ToString(); })
        return v ? v->ToString() : "null";
    else if constexpr (requires { arrayToString(v, false); })
        return arrayToString(v, false);
    else if constexpr (requires { toString(v, false); })
        return toString(v, false);
    else
        return elementText(v);
}

}  // namespace Quorvane::Serialization::BinarySerializeUtils
