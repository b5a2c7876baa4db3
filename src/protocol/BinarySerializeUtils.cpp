#include "protocol/BinarySerializeUtils.h"

#include "common/ByteArray.h"
#include "common/ChannelBuffer.h"
#include "common/StringUtils.h"

namespace Quorvane::Serialization::BinarySerializeUtils {

using Ported::Buffers::ChannelBuffer;

void writeUTF(ChannelBuffer& buffer, std::string_view str) {
    if (str.size() > 0xFFFF)
        throw Runtime::ArgumentError("encoded string too long: " + std::to_string(str.size()) + " bytes", "str");
    buffer.writeShort(static_cast<int>(str.size()));
    buffer.writeBytes(Common::StringUtils::GetBytes(str));
}

std::string readUTF(ChannelBuffer& buffer) {
    const int length = buffer.readUnsignedShort();
    return buffer.readUtf8(length);
}

void skipUTF(ChannelBuffer& buffer) {
    const int length = buffer.readUnsignedShort();
    buffer.skipBytes(length);
}

std::string arrayToString(const Bytes& arr, bool printLongArrays) {
    if (arr == nullptr) return "[]";
    if (arr.size() <= 128 || printLongArrays) return "0x" + arrayToHexString(arr);
    return Runtime::format("{0} bytes (0x{1}...)", arr.size(), arrayToHexString(arr, 0, 64));
}

std::string arrayToHexString(std::span<const uint8_t> array) {
    return arrayToHexString(array, 0, static_cast<int>(array.size()));
}

std::string arrayToHexString(std::span<const uint8_t> array, int offset, int length) {
    return array.empty() ? "<none>" : Collections::ByteArray::bytesToHex(array, offset, length);
}

std::vector<int8_t> arrayByteToSbyte(std::span<const uint8_t> src) { return {src.begin(), src.end()}; }
std::vector<uint8_t> arraySbyteToByte(std::span<const int8_t> src) { return {src.begin(), src.end()}; }

Runtime::Bytes getBytes(const ChannelBuffer& buf) {
    const auto start = buf.array()->begin();
    return {start + buf.readerIndex(), start + buf.writerIndex()};
}

std::shared_ptr<Runtime::Bytes> getBytes(const ChannelBuffer& buf, int start, int length, bool copy) {
    if (isOutOfBounds(start, length, buf.capacity()))
        throw Runtime::IndexRangeError(
            Runtime::format("expected: 0 <= start({0}) <= start + length({1}) <= buf.capacity({2})", start,
                            int64_t{start} + length, buf.capacity()));
    if (start == 0 && length == buf.capacity() && !copy) return buf.array();
    const auto from = buf.array()->begin() + start;
    return std::make_shared<Runtime::Bytes>(from, from + length);
}

bool isOutOfBounds(int index, int length, int capacity) {
    const int64_t last = int64_t{index} + length;
    return index < 0 || length < 0 || last > capacity;
}

}  // namespace Quorvane::Serialization::BinarySerializeUtils
