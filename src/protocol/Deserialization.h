#pragma once

#include <memory>

#include "common/ConsoleLogger.h"
#include "protocol/MemoryLimit.h"
#include "protocol/Record.h"
#include "runtime/base/Error.h"

namespace Quorvane::Serialization {

// A record that couldn't be read from its binary form.
class DeserializationException : public Runtime::Error {
public:
    DeserializationException(std::string message, std::exception_ptr cause, std::shared_ptr<const Record> self)
        : Error(std::move(message), std::move(cause)), self(std::move(self)) {}

    std::shared_ptr<const Record> self;  // with the fields that were read so far
};

// A message that is being read.
struct BinaryInput {
    const uint8_t* at;
    const uint8_t* end;
    Logging::ILogger& logger;
    MemoryLimit memory{};
};

// Reads the fields of a new record. Damage is logged and raises DeserializationException.
void readRecord(const Shared<BinaryRecord>& record, Ported::Buffers::ChannelBuffer& buffer, Logging::ILogger& logger);

// Called while `cause` is being handled: logs it with the partly read record and raises DeserializationException.
[[noreturn]] void failReading(std::shared_ptr<const Record> self, const std::exception& cause,
                              Logging::ILogger& logger);
// What a read raises when it finds `left` bytes where it needs `width`.
[[noreturn]] void failShort(size_t width, size_t left);

}  // namespace Quorvane::Serialization
