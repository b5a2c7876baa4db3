#include "protocol/Commands.h"

#include <algorithm>

#include "common/ChannelBuffer.h"
#include "protocol/BinarySerializeUtils.h"
#include "protocol/Deserialization.h"

namespace Generated::Com::Quorvane::Connections::Http {

using ::Quorvane::Ported::Buffers::ChannelBuffer;
namespace BinarySerializeUtils = ::Quorvane::Serialization::BinarySerializeUtils;

// Account requests and their answers carry tokens: of their payload only the length may reach a log.
std::string HttpProtoCommand::ToString() const {
    constexpr int16_t secret[] = {16, 17, 1017};
    const bool masked = std::find(std::begin(secret), std::end(secret), commandId) != std::end(secret);
    return Runtime::format(
        "{\"COMMAND\": \"HttpProtoCommand\", \"commandId\": {0}, \"encoding\": {1}, \"payload\": {2}}", commandId,
        BinarySerializeUtils::toString(encoding),
        masked ? Runtime::format("{0} bytes", payload.size()) : BinarySerializeUtils::arrayToString(payload, false));
}

void HttpProtoCommand::writeFields(ChannelBuffer& buffer) const {
    buffer.ensureWritableBytes(static_cast<int>(7 + payload.size()));
    buffer.writeShort(commandId);
    buffer.writeByte(static_cast<int>(encoding));
    buffer.writeInt(static_cast<int32_t>(payload.size()));
    buffer.writeBytes(payload);
}

void HttpProtoCommand::readFields(ChannelBuffer& buffer, ::Quorvane::Logging::ILogger& logger) {
    try {
        commandId = buffer.readShort();
        encoding = static_cast<HttpProtoEncoding>(buffer.readUnsignedByte());
        const int32_t length = buffer.readInt();
        const int from = buffer.readerIndex();
        buffer.skipBytes(length);
        payload = std::vector<uint8_t>(buffer.array()->begin() + from, buffer.array()->begin() + from + length);
    } catch (const std::exception& cause) {
        ::Quorvane::Serialization::failReading(std::make_shared<HttpProtoCommand>(*this), cause, logger);
    }
}

}  // namespace Generated::Com::Quorvane::Connections::Http
