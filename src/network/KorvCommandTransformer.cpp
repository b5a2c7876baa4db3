/*
 * Turns outgoing commands into envelopes that hold their JSON, gzipped from a configured size on,
 * and turns received envelopes back into commands. On the way out, an AbstractRequest is numbered
 * and put into a short history before it is wrapped. On the way back, an AbstractResponse is
 * matched against that history by its requestId and gets a pointer to its request.
 */
#include "network/KorvCommandTransformer.h"

#include "common/GZipUtils.h"
#include "protocol/Json.h"
#include "runtime/base/Error.h"
#include "runtime/base/Text.h"
#include "services/GameSettings.h"

namespace Korvath::Network {

using Generated::Com::Quorvane::Connections::Http::HttpProtoEncoding;
using Generated::Korvath::Tulvar::Messages::Commands::AbstractCommand;
using Generated::Korvath::Tulvar::Messages::Commands::AbstractResponse;

Runtime::Bytes KorvMessageCompressor::Compress(Runtime::BytesView data) { return Utils::GZipUtils::GZip(data); }
Runtime::Bytes KorvMessageCompressor::Decompress(Runtime::BytesView data) { return Utils::GZipUtils::GUnzip(data); }

Shared<ICommandTransformer::BasicCommand> KorvCommandTransformer::TransformRequest(Shared<BasicCommand> command) {
    if (auto request = command.as<AbstractRequest>()) {
        // The id has to be set before Wrap writes the JSON. The history shares the same object, so
        // FillInRequest later compares with this very id.
        AssignId(*request);
        EnqToHistory(std::move(request));
    }
    // An envelope is not wrapped a second time. The set is asked for the dynamic type, so a class
    // derived from a listed one is still wrapped.
    const bool sentAsItIs =
        JsonDisabled() || command.as<HttpProtoCommand>() || NonTransformed.contains(std::type_index(typeid(*command)));
    return sentAsItIs ? command : Wrap(*command);
}

Shared<ICommandTransformer::BasicCommand> KorvCommandTransformer::Wrap(const BasicCommand& command) const {
    const auto envelope = makeShared<HttpProtoCommand>();
    envelope->commandId = commandResolver.GetCommandId(typeid(command));
    const std::string json = command.toJson();
    const auto bytes = Runtime::asBytes(json);
    const bool compressed = NeedCompress(bytes.size());
    envelope->encoding = compressed ? HttpProtoEncoding::COMPRESSED_JSON : HttpProtoEncoding::JSON;
    envelope->payload =
        compressed ? KorvMessageCompressor::Compress(bytes) : Runtime::Bytes(bytes.begin(), bytes.end());
    return envelope;
}

void KorvCommandTransformer::EnqToHistory(Shared<AbstractRequest> request) {
    // With 20 entries the deque is cut to 19, which drops the oldest at the back, and the new
    // request makes it 20 again.
    if (requestHistory.size() >= historyDepth) requestHistory.resize(historyDepth - 1);
    requestHistory.push_front(std::move(request));
}

bool KorvCommandTransformer::NeedCompress(size_t payloadLength) {
    const int threshold = Settings::GameSettings::UncompressedThresholdInBytes;
    // With a threshold of 1000, 999 bytes stay plain and 1000 are compressed. Zero turns
    // compression off; without the first test it would compress everything.
    return threshold > 0 && payloadLength >= static_cast<size_t>(threshold);
}

Shared<ICommandTransformer::BasicCommand> KorvCommandTransformer::TransformResponse(Shared<BasicCommand> command) {
    if (JsonEnabled && !command.as<AbstractCommand>()) {
        const auto envelope = command.as<HttpProtoCommand>();
        if (!envelope) throw Runtime::InvalidCastError(command->getClassName() + " is no envelope.");
        command = Unwrap(*envelope);
    }
    return FillInRequest(std::move(command));
}

Shared<ICommandTransformer::BasicCommand> KorvCommandTransformer::Unwrap(const HttpProtoCommand& envelope) const {
    const auto& type = commandResolver.GetCommandType(envelope.commandId);
    const bool compressed = envelope.encoding == HttpProtoEncoding::COMPRESSED_JSON;
    if (!compressed && envelope.encoding != HttpProtoEncoding::JSON)
        throw Runtime::ArgumentError(
            Runtime::format("Unsupported encoding type {0}", static_cast<int>(envelope.encoding)));
    const Runtime::Bytes unpacked = compressed ? KorvMessageCompressor::Decompress(envelope.payload) : Runtime::Bytes();
    const std::string json = Runtime::validUtf8(Runtime::asText(compressed ? unpacked : envelope.payload));
    Quorvane::Serialization::JsonReader reader(json);
    Shared<BasicCommand> command;
    // A JSON null leaves the command null, the sign for nothing to hand on; finish is called in
    // that case too.
    if (!reader.null()) {
        command = type.make();
        command->readJson(reader);
    }
    reader.finish();
    return command;
}

Shared<ICommandTransformer::BasicCommand> KorvCommandTransformer::FillInRequest(Shared<BasicCommand> command) const {
    const auto response = command.as<AbstractResponse>();
    if (!response || response->requestId == 0) return command;
    // Once 20 newer requests have pushed a request out, its answer is returned without the link.
    for (const auto& request : requestHistory)
        if (request->id == response->requestId) {
            response->request = request;
            break;
        }
    return command;
}

}  // namespace Korvath::Network
