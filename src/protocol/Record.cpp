/*
 * Drives the virtual methods of a record to produce its JSON text or its binary fields.
 */
#include "protocol/Record.h"

#include "common/ChannelBuffer.h"
#include "protocol/JsonForm.h"

namespace Quorvane::Serialization {

std::string Record::toJson(JsonStyle style) const {
    JsonOut out;
    return out.finish(writeJson(out, out.begin(), style != JsonStyle::Message), style);
}

void BinaryRecord::writeFields(Ported::Buffers::ChannelBuffer& buffer) const {
    const size_t size = measureFields();
    if (size > INT32_MAX) throw Runtime::InvalidOperationError("Maximum size of 2gb exceeded");
    buffer.ensureWritableBytes(static_cast<int>(size));
    // Fetched only now, because ensureWritableBytes may replace the array. putFields gives the end
    // of what it wrote, from which the new writer index follows.
    uint8_t* start = buffer.array()->data();
    buffer.writerIndex(static_cast<int>(putFields(start + buffer.writerIndex()) - start));
}

}  // namespace Quorvane::Serialization
