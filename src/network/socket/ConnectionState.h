#pragma once

#include <array>
#include <deque>
#include <functional>
#include <string>

#include "common/ChannelBuffer.h"
#include "protocol/Commands.h"
#include "runtime/base/Bytes.h"

namespace Quorvane::Logging {
class ILogger;
}
namespace Quorvane::Serialization {
class BinarySerializer;
}

namespace Quorvane::Connection {

using AbstractCommand = Generated::Korvath::Tulvar::Messages::Commands::AbstractCommand;

// What a stream has brought and nobody has read yet. Reads end anywhere: inside a header, inside a body, or behind
// several commands.
class ConnectionState {
public:
    static constexpr int BufferSize = 1024;
    static constexpr size_t receiveHistLimit = 4;
    using Fire = std::function<void(const Shared<AbstractCommand>&)>;

    // Takes the first `count` bytes of the buffer and hands out the commands that are complete. What isn't a header is
    // passed over byte by byte, one in each pass. A command that can't be read raises; the next pass goes on behind it.
    void parse(int count, const Serialization::BinarySerializer& serializer, Logging::ILogger& trace,
               Logging::ILogger& log, const std::string& socket, const Fire& fire,
               const std::function<void(const std::exception&)>& onInvalidHeader = {});
    // Frees the room of what was read.
    void pack();
    void rememberReceive(Runtime::BytesView received);
    std::string ToString() const;

    std::array<uint8_t, BufferSize> buffer{};  // one read of the socket

private:
    bool readHeader(const Serialization::BinarySerializer& serializer, Logging::ILogger& trace, Logging::ILogger& log,
                    const std::string& socket, const std::function<void(const std::exception&)>& onInvalidHeader);
    bool readCommand(const Serialization::BinarySerializer& serializer, Logging::ILogger& trace, const Fire& fire);

    Ported::Buffers::DynamicChannelBufferBE channelBuffer{BufferSize};
    int16_t commandId = -1;
    int32_t commandLength = -1;
    bool needReadHeader = true;
    bool logIllegalCommandHeaderExecption = true;
    std::deque<Runtime::Bytes> receiveHist;
};

}  // namespace Quorvane::Connection
