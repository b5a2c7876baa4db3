#pragma once

#include <vector>

#include "protocol/BinarySerializer.h"
#include "runtime/base/Bytes.h"

namespace Quorvane::Serialization {

// Commands as the body of an HTTP request, and the frames of an answer's body as commands.
class CommandHttpMessageConverter {
public:
    using Commands = std::vector<Shared<BasicCommand>>;

    CommandHttpMessageConverter(Logging::ILogger& log, const BinarySerializer& serializer)
        : log(log), _serializer(serializer) {}

    // The helper's content is overwritten.
    Runtime::Bytes serializeToBytes(const BasicCommand& message, Ported::Buffers::ChannelBuffer& helperStream) const;
    Runtime::Bytes serializeToBytes(const Commands& outcomingMessages,
                                    Ported::Buffers::ChannelBuffer& helperStream) const;

    // Appends the commands of the body. What was read before an error stays in the list, and `headerIx` is where the
    // frame in question begins. A frame that is cut off ends the list without an error.
    void readFromStream(ByteStream& stream, int64_t& headerIx, Commands& incomingMessages) const;

private:
    Logging::ILogger& log;
    const BinarySerializer& _serializer;
};

}  // namespace Quorvane::Serialization
