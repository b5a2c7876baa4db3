#pragma once

#include <cstddef>

#include "protocol/Record.h"

namespace Quorvane::Serialization {

// How much may be made of one message: some bytes of it can ask for a thousand times their size.
class MemoryLimit {
public:
    explicit MemoryLimit(size_t bytes = 64u << 20) : left(bytes) {}

    RECORD_INLINE void spend(size_t bytes) {
        if (bytes > left) refuse();
        left -= bytes;
    }

private:
    [[noreturn]] static void refuse();

    size_t left;
};

}  // namespace Quorvane::Serialization
