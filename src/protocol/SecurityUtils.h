#pragma once

#include <string_view>

namespace Quorvane::Ported::Buffers {
class ChannelBuffer;
}

// A trailer of 16 bytes behind a command: the digest of its bytes and of a key that both sides know.
namespace Quorvane::Serialization::SecurityUtils {

void Init(std::string_view secret);

// Appends the trailer of the bytes from `cmdStartIndex` on.
void secure(Ported::Buffers::ChannelBuffer& buffer, int cmdStartIndex);

// Reads a command and its trailer, `commandLength` bytes in all, and tells whether they fit. Never raises.
bool isSecure(Ported::Buffers::ChannelBuffer& buffer, int commandLength);

}  // namespace Quorvane::Serialization::SecurityUtils
