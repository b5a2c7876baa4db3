#pragma once

#include "protocol/Values.h"
#include "runtime/base/Bytes.h"

namespace Korvath::Resources {

// The binary form of design records, from which their digest is made: low byte first, texts behind their length.
class DesignWriter {
public:
    void write(int16_t value) { whole(value, 2); }
    void write(int32_t value) { whole(value, 4); }
    void write(float value);
    void write(const Text& text);  // a missing one raises ArgumentError

    const Runtime::Bytes& bytes() const { return written; }

private:
    void whole(int64_t value, int size);

    Runtime::Bytes written;
};

}  // namespace Korvath::Resources
