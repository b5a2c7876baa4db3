/*
 * Turns the raw bytes of a stream into commands, however the reads cut them. parse copies what the
 * socket brought from buffer into channelBuffer and then alternates between readHeader and
 * readCommand. needReadHeader tells which of the two comes next, and commandId and commandLength
 * carry the header's result over to the body. A step that lacks bytes consumes nothing and ends
 * the pass, so the same step is tried again when more has come. receiveHist stands apart from this
 * and only feeds ToString.
 */
#include "network/socket/ConnectionState.h"

#include <span>

#include "common/ConsoleLogger.h"
#include "protocol/BinaryCommandHeaderUtils.h"
#include "protocol/BinarySerializeUtils.h"
#include "protocol/BinarySerializer.h"
#include "runtime/base/Text.h"

namespace Quorvane::Connection {

namespace Headers = Serialization::BinaryCommandHeaderUtils;
using Serialization::BinarySerializer;
using Serialization::BinarySerializeUtils::arrayToHexString;

namespace {

// Takes a function rather than a string, so that the hex dumps are built only when tracing is on.
void writeTrace(Logging::ILogger& trace, const std::function<std::string()>& text) {
    if (trace.isTraceEnabled()) trace.trace(text());
}

}  // namespace

// The caller fills buffer first and passes the number of bytes it got. That count must lie between
// 0 and BufferSize, as first() doesn't check it.
void ConnectionState::parse(int count, const BinarySerializer& serializer, Logging::ILogger& trace,
                            Logging::ILogger& log, const std::string& socket, const Fire& fire,
                            const std::function<void(const std::exception&)>& onInvalidHeader) {
    channelBuffer.writeBytes(std::span<const uint8_t>(buffer).first(static_cast<size_t>(count)));
    bool going = true;
    // One pass may fire several commands: with two whole frames and half a header waiting, the
    // steps run header, body, header, body, and the third header returns false and ends the loop.
    while (going && channelBuffer.readable())
        going = needReadHeader ? readHeader(serializer, trace, log, socket, onInvalidHeader)
                               : readCommand(serializer, trace, fire);
}

bool ConnectionState::readHeader(const BinarySerializer& serializer, Logging::ILogger& trace, Logging::ILogger& log,
                                 const std::string& socket,
                                 const std::function<void(const std::exception&)>& onInvalidHeader) {
    const int available = channelBuffer.readableBytes();
    // Returns before the reader index moves, so the part of a header that is there stays for the
    // next pass.
    if (available < Headers::SIZE) {
        writeTrace(trace, [&] {
            return "waiting for the missing bytes of the header, available=" + std::to_string(available);
        });
        return false;
    }
    writeTrace(trace, [&] {
        return "reading the header: " +
               arrayToHexString(*channelBuffer.array(), channelBuffer.readerIndex(), Headers::SIZE);
    });
    // Deserializing moves the reader index, also when it raises halfway. The mark lets the catch
    // block return to where this header began.
    channelBuffer.markReaderIndex();
    try {
        const int64_t header = serializer.deserializeHeader(channelBuffer);
        commandId = Headers::getCommandIdFrom(header);
        commandLength = Headers::getCommandLengthFrom(header);
    } catch (const std::exception& error) {
        if (onInvalidHeader) onInvalidHeader(error);
        // commandId starts at -1, so nothing is logged before a header has given an id of 1 or
        // more. After one error the flag keeps the log quiet while the search goes on byte by
        // byte, and the next good header sets it again.
        if (logIllegalCommandHeaderExecption && commandId >= 1) {
            log.error(Runtime::format("{0} IllegalCommandHeader! available={1} lastCommandId={2} lastCommandLength={3}",
                                      socket, channelBuffer.readableBytes(), commandId, commandLength));
            logIllegalCommandHeaderExecption = false;
        }
        // Back to the mark first, then one byte on: if the attempt began at index 40, the next one
        // begins at 41, wherever the failed read stopped.
        channelBuffer.resetReaderIndex();
        channelBuffer.skipBytes(1);
        return false;
    }
    logIllegalCommandHeaderExecption = true;
    writeTrace(trace, [&] {
        return Runtime::format("header read: commandId={0}, comandLength={1}", commandId, commandLength);
    });
    needReadHeader = false;
    return true;
}

bool ConnectionState::readCommand(const BinarySerializer& serializer, Logging::ILogger& trace, const Fire& fire) {
    const int available = channelBuffer.readableBytes();
    // With commandLength 10 and 7 bytes there, nothing is taken and needReadHeader stays false, so
    // the next pass comes straight back here with the same id and length.
    if (available < commandLength) {
        writeTrace(trace, [&] {
            return "waiting for the missing bytes of the command, available=" + std::to_string(available);
        });
        return false;
    }
    // Set before the steps that may raise. As the body is also taken out of channelBuffer first,
    // an error in deserializing, in the cast or in fire leaves the state ready for the next
    // header.
    needReadHeader = true;
    // A body of its own: whatever its reader makes of it, the next frame begins where this one ends.
    const auto body = std::make_shared<Runtime::Bytes>(static_cast<size_t>(commandLength));
    channelBuffer.readBytes(std::span(*body));
    writeTrace(trace, [&] { return Runtime::format("commandData: ({0}) {1}", body->size(), arrayToHexString(*body)); });
    Ported::Buffers::DynamicChannelBufferBE slice(body);
    const auto command = serializer.deserializeCommand(slice, commandId, commandLength).as<AbstractCommand>();
    if (!command) throw Runtime::InvalidCastError(Runtime::format("Command {0} belongs to no stream.", commandId));
    fire(command);
    return true;
}

void ConnectionState::pack() { channelBuffer.pack(); }

// Keeps copies, so the caller may reuse its memory. With a limit of 4, the fifth read pushes out
// the first.
void ConnectionState::rememberReceive(Runtime::BytesView received) {
    receiveHist.emplace_back(received.begin(), received.end());
    while (receiveHist.size() > receiveHistLimit) receiveHist.pop_front();
}

// Changes nothing. The channel data are shown from index 0 up to the writer index, so bytes that
// are already read but still lie in the array appear too; readerIndex tells where the unread ones
// begin.
std::string ConnectionState::ToString() const {
    std::string text = Runtime::format(
        "commandId={0}, commandLength={1}, needReadHeader={2}, logIllegalCommandHeaderExecption={3}\nbuffer={4}\n"
        "channelBuffer={readerIndex={5}, writerIndex={6}, channelData={7}\nreceiveHist=[",
        commandId, commandLength, needReadHeader, logIllegalCommandHeaderExecption, arrayToHexString(buffer),
        channelBuffer.readerIndex(), channelBuffer.writerIndex(),
        arrayToHexString(std::span(*channelBuffer.array()).first(static_cast<size_t>(channelBuffer.writerIndex()))));
    for (const auto& received : receiveHist) text += "\n\t" + arrayToHexString(received);
    return text + "\n]}";
}

}  // namespace Quorvane::Connection
