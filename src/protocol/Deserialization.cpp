/*
 * Reads a record's fields straight from the buffer's array and turns a standard exception into a
 * logged DeserializationException that carries the partly read record.
 */
#include "protocol/Deserialization.h"

#include "common/ChannelBuffer.h"

namespace Quorvane::Serialization {

void readRecord(const Shared<BinaryRecord>& record, Ported::Buffers::ChannelBuffer& buffer, Logging::ILogger& logger) {
    const uint8_t* start = buffer.array()->data();
    BinaryInput in{start + buffer.readerIndex(), start + buffer.writerIndex(), logger};
    try {
        record->takeFields(in);
    } catch (const std::exception& cause) {
        failReading(record, cause, logger);
    }
    // Reached only on success, since failReading doesn't return: after an error the reader index
    // stays where it was.
    buffer.readerIndex(static_cast<int>(in.at - start));
}

void failReading(std::shared_ptr<const Record> self, const std::exception& cause, Logging::ILogger& logger) {
    std::string message = "in deserialization [" + self->getClassName() + "]: " + Runtime::errorText(cause);
    const std::string partly = "self: " + self->ToString();
    logger.error(message, cause);
    logger.error(partly);
    // Other records show their partly read fields only in the log and in the exception's `self`.
    if (dynamic_cast<const BasicCommand*>(self.get())) message += "\n" + partly;
    // current_exception gives the cause only while its handler is running.
    throw DeserializationException(std::move(message), std::current_exception(), std::move(self));
}

void failShort(size_t width, size_t left) {
    throw Runtime::IndexRangeError("Not enough readable bytes - Need " + std::to_string(width) + ", maximum is " +
                                   std::to_string(left));
}

}  // namespace Quorvane::Serialization
