#pragma once

#include <algorithm>

#include "runtime/base/Bytes.h"
#include "runtime/base/Error.h"

namespace Quorvane::Serialization {

// Received bytes, read from front to back. They belong to whoever received them.
class ByteStream {
public:
    explicit ByteStream(Runtime::BytesView bytes) : bytes(bytes) {}

    size_t position() const { return at; }
    size_t length() const { return bytes.size(); }
    uint8_t readByte() {
        if (at == bytes.size()) throw Runtime::EndOfStreamError("The stream has ended.");
        return bytes[at++];
    }
    // As many bytes as there are, but no more than `count`.
    Runtime::BytesView read(size_t count) {
        const auto part = bytes.subspan(at, std::min(count, bytes.size() - at));
        at += part.size();
        return part;
    }

private:
    Runtime::BytesView bytes;
    size_t at = 0;
};

}  // namespace Quorvane::Serialization
