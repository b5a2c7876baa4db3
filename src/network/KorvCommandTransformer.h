#pragma once

#include <atomic>
#include <deque>
#include <set>
#include <typeindex>

#include "protocol/BinarySerializer.h"
#include "protocol/Commands.h"

namespace Korvath::Network {

// Gives commands the form in which they travel, and back. Null means that there is nothing to hand on.
class ICommandTransformer {
public:
    using BasicCommand = Quorvane::Serialization::BasicCommand;

    virtual ~ICommandTransformer() = default;
    virtual Shared<BasicCommand> TransformRequest(Shared<BasicCommand> command) = 0;
    virtual Shared<BasicCommand> TransformResponse(Shared<BasicCommand> command) = 0;
};

struct KorvMessageCompressor {
    static Runtime::Bytes Compress(Runtime::BytesView data);
    static Runtime::Bytes Decompress(Runtime::BytesView data);
};

// Wraps commands as JSON, numbers the requests and finds the request that an answer belongs to.
class KorvCommandTransformer : public ICommandTransformer {
public:
    using AbstractRequest = Generated::Korvath::Tulvar::Messages::Commands::AbstractRequest;
    using HttpProtoCommand = Generated::Com::Quorvane::Connections::Http::HttpProtoCommand;

    static constexpr size_t historyDepth = 20;

    explicit KorvCommandTransformer(const Quorvane::Serialization::ICommandResolver& commandResolver)
        : commandResolver(commandResolver) {}

    Shared<BasicCommand> TransformRequest(Shared<BasicCommand> command) override;
    // Raises for what can't be unwrapped.
    Shared<BasicCommand> TransformResponse(Shared<BasicCommand> command) override;

    static bool NeedCompress(size_t payloadLength);
    static void AssignId(AbstractRequest& request) { request.id = ++nextRequestId; }
    void EnqToHistory(Shared<AbstractRequest> request);
    Shared<BasicCommand> FillInRequest(Shared<BasicCommand> command) const;

    bool JsonDisabled() const { return !JsonEnabled; }

    bool JsonEnabled = true;                   // off: commands keep their binary form
    std::set<std::type_index> NonTransformed;  // classes that do so in any case

private:
    Shared<BasicCommand> Wrap(const BasicCommand& command) const;
    Shared<BasicCommand> Unwrap(const HttpProtoCommand& envelope) const;

    static inline std::atomic<int32_t> nextRequestId = 0;

    const Quorvane::Serialization::ICommandResolver& commandResolver;
    std::deque<Shared<AbstractRequest>> requestHistory;  // newest first
};

}  // namespace Korvath::Network
