/*
 * Turns commands into the bytes of a body and a body back into commands. Outgoing commands are
 * written one after another into a helper buffer, which is cleared first and then copied out.
 * Incoming frames are taken in a loop: the header, as many bytes as the header tells, then the
 * command with the header's id.
 */
#include "protocol/CommandHttpMessageConverter.h"

#include "protocol/BinaryCommandHeaderUtils.h"
#include "protocol/BinarySerializeUtils.h"
#include "protocol/ByteStream.h"

namespace Quorvane::Serialization {

using Ported::Buffers::ChannelBuffer;

Runtime::Bytes CommandHttpMessageConverter::serializeToBytes(const BasicCommand& message,
                                                             ChannelBuffer& helperStream) const {
    if (log.isInfoEnabled()) log.info("OUT >> " + message.ToString());
    helperStream.clear();
    _serializer.serializeCommand(message, helperStream);
    // After the clear the writer index is the number of bytes written, so the array has exactly
    // the size that readBytes fills.
    Runtime::Bytes bytes(static_cast<size_t>(helperStream.writerIndex()));
    helperStream.readBytes(std::span(bytes));
    return bytes;
}

Runtime::Bytes CommandHttpMessageConverter::serializeToBytes(const Commands& outcomingMessages,
                                                             ChannelBuffer& helperStream) const {
    helperStream.clear();
    for (size_t i = 0; i < outcomingMessages.size(); ++i) {
        const BasicCommand& message = *outcomingMessages[i];
        if (log.isInfoEnabled())
            log.info(Runtime::format("OUT >> #{0}/{1}: {2}", i, outcomingMessages.size(), message.ToString()));
        _serializer.serializeCommand(message, helperStream);
    }
    return BinarySerializeUtils::getBytes(helperStream);
}

void CommandHttpMessageConverter::readFromStream(ByteStream& stream, int64_t& headerIx,
                                                 Commands& incomingMessages) const {
    // The position is noted before each frame. If a first frame takes 20 bytes and the second one
    // throws, `headerIx` is left at 20.
    for (headerIx = static_cast<int64_t>(stream.position()); stream.position() < stream.length();
         headerIx = static_cast<int64_t>(stream.position())) {
        const int64_t header = _serializer.deserializeHeader(stream);
        const int32_t length = BinaryCommandHeaderUtils::getCommandLengthFrom(header);
        const auto body = stream.read(static_cast<size_t>(length));
        // The stream gives fewer bytes at its end instead of throwing, so a cut-off body shows
        // here: length 10 with 6 bytes left gives 6. A negative length becomes a huge size_t and
        // ends the loop here too.
        if (body.size() < static_cast<size_t>(length)) {
            log.error(Runtime::format("readCount [{0}] < commandData.length [{1}]", body.size(), length));
            return;
        }
        Ported::Buffers::DynamicChannelBufferBE buffer(std::make_shared<Runtime::Bytes>(body.begin(), body.end()));
        incomingMessages.push_back(
            _serializer.deserializeCommand(buffer, BinaryCommandHeaderUtils::getCommandIdFrom(header), length));
        if (log.isInfoEnabled())
            log.info(Runtime::format("IN << #{0}: {1}", incomingMessages.size(), incomingMessages.back()->ToString()));
    }
}

}  // namespace Quorvane::Serialization
