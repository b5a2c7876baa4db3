#include "protocol/BinaryCommandHeaderUtils.h"

#include <array>
#include <utility>

#include "common/ChannelBuffer.h"
#include "protocol/ByteStream.h"

namespace Quorvane::Serialization::BinaryCommandHeaderUtils {

void writeHeader(Ported::Buffers::ChannelBuffer& buffer, int16_t commandId, int32_t length) {
    if (commandId < 0 || length < 0 || length > MAX_LENGTH_VALUE) throw Runtime::Error("IllegalVarValuesException");
    int32_t flags = CONST_FLAGS, rawId = commandId, rawLength = length;
    const auto mark = [&](int32_t flag, int32_t& field, int32_t sync) {
        if (std::exchange(switcher, switcher ^ 1) == 1)
            field |= sync;
        else
            flags |= flag;
    };
    mark(E_FLAG, rawLength, E_SYNC);
    mark(D_FLAG, rawLength, D_SYNC);
    mark(B_FLAG, rawId, B_SYNC);
    buffer.writeByte(flags);
    buffer.writeShort(rawId);
    buffer.writeInt(rawLength);
}

int64_t readHeader(Ported::Buffers::ChannelBuffer& buffer) {
    const uint8_t flags = buffer.readUnsignedByte();
    const int16_t rawId = buffer.readShort();
    return extractHeader(flags, rawId, buffer.readInt());
}

int64_t readHeader(ByteStream& stream) {
    std::array<uint8_t, SIZE> bytes{};
    for (uint8_t& byte : bytes) byte = stream.readByte();
    const auto rawId = static_cast<int16_t>(bytes[1] << 8 | bytes[2]);
    const auto rawLength = static_cast<int32_t>(uint32_t{bytes[3]} << 24 | bytes[4] << 16 | bytes[5] << 8 | bytes[6]);
    return extractHeader(bytes[0], rawId, rawLength);
}

int64_t extractHeader(uint8_t flags, int16_t rawCommandId, int32_t rawLength) {
    const auto onePerPair = [&](int32_t flag, int32_t field, int32_t sync) {
        return ((flags & flag) != 0) != ((field & sync) != 0);
    };
    if ((flags & CONST_FLAGS) != CONST_FLAGS || !onePerPair(E_FLAG, rawLength, E_SYNC) ||
        !onePerPair(D_FLAG, rawLength, D_SYNC) || !onePerPair(B_FLAG, rawCommandId, B_SYNC))
        throw Runtime::Error("IllegalCommandHeaderException");
    return int64_t{rawCommandId & CLEAN_COMMAND_ID} << 32 | (rawLength & CLEAN_LENGTH);
}

}  // namespace Quorvane::Serialization::BinaryCommandHeaderUtils
