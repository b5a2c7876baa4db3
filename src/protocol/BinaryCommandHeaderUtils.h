#pragma once

#include <cstdint>

namespace Quorvane::Ported::Buffers {
class ChannelBuffer;
}

namespace Quorvane::Serialization {

class ByteStream;

// The seven bytes ahead of every command: flags, id, length. Three pairs of marker bits tell a header from other
// bytes: of each pair exactly one bit is set.
namespace BinaryCommandHeaderUtils {

constexpr int SIZE = 7;
constexpr int32_t CONST_FLAGS = 0x57;
constexpr int32_t B_FLAG = 0x80;
constexpr int32_t B_SYNC = 0x8000;
constexpr int32_t D_FLAG = 0x20;
constexpr int32_t D_SYNC = 0x40000000;
constexpr int32_t E_FLAG = 0x08;
constexpr int32_t E_SYNC = INT32_MIN;
constexpr int16_t CLEAN_COMMAND_ID = 0x7FFF;
constexpr int32_t CLEAN_LENGTH = 0x3FFFFFFF;
constexpr int32_t MAX_COMMAND_ID_VALUE = 0x7FFF;
constexpr int32_t MAX_LENGTH_VALUE = 0x3FFFFFFF;

// Decides which bit of the next pair is set; flips with every pair that is written, in each thread for itself.
inline thread_local uint8_t switcher = 0;

void writeHeader(Ported::Buffers::ChannelBuffer& buffer, int16_t commandId, int32_t length);

// Each gives the id in bits 32 to 47 and the length in bits 0 to 31.
int64_t readHeader(Ported::Buffers::ChannelBuffer& buffer);
int64_t readHeader(ByteStream& stream);
int64_t extractHeader(uint8_t flags, int16_t rawCommandId, int32_t rawLength);

constexpr int16_t getCommandIdFrom(int64_t header) { return static_cast<int16_t>(header >> 32); }
constexpr int32_t getCommandLengthFrom(int64_t header) { return static_cast<int32_t>(header); }

}  // namespace BinaryCommandHeaderUtils
}  // namespace Quorvane::Serialization
