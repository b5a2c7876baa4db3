/*
 * Appends and checks the 16-byte MD5 trailer of a command. Both directions go through digest,
 * which hashes the command's bytes followed by the key set by Init. The key is shared by the whole
 * process, so Init must come before the first command, with the same secret on both sides.
 */
#include "protocol/SecurityUtils.h"

#include <array>

#include "common/ChannelBuffer.h"
#include "runtime/base/Console.h"

namespace Quorvane::Serialization::SecurityUtils {

using Ported::Buffers::ChannelBuffer;

namespace {

constexpr int TRAILER = 16;

Runtime::Bytes key;

// Moves the reader index past the hashed bytes; isSecure relies on this to find the trailer next.
std::array<uint8_t, TRAILER> digest(ChannelBuffer& buffer, int length) {
    const int from = buffer.readerIndex();
    buffer.skipBytes(length);
    Runtime::Md5 md5;
    md5.add(Runtime::BytesView(*buffer.array()).subspan(static_cast<size_t>(from), static_cast<size_t>(length)));
    md5.add(key);
    return md5.finish();
}

}  // namespace

void Init(std::string_view secret) { key.assign(secret.begin(), secret.end()); }

void secure(ChannelBuffer& buffer, int cmdStartIndex) {
    buffer.markReaderIndex();
    buffer.readerIndex(cmdStartIndex);
    // The length is taken before digest moves the reader, and the trailer lands at the writer
    // index, right behind the hashed bytes.
    buffer.writeBytes(digest(buffer, buffer.readableBytes()));
}

bool isSecure(ChannelBuffer& buffer, int commandLength) {
    try {
        // With a commandLength of 50, 34 bytes are hashed and the last 16 are the trailer.
        if (buffer.readableBytes() < commandLength - TRAILER)
            throw Runtime::Error("readableBytes [" + std::to_string(buffer.readableBytes()) + "] < commandLength [" +
                                 std::to_string(commandLength) + "]");
        const auto expected = digest(buffer, commandLength - TRAILER);
        std::array<uint8_t, TRAILER> trailer{};
        for (uint8_t& byte : trailer) byte = buffer.readUnsignedByte();
        return trailer == expected;
    } catch (const std::exception& error) {
        Runtime::Console::error(std::string("in secure check: ") + error.what());
        return false;
    }
}

}  // namespace Quorvane::Serialization::SecurityUtils
