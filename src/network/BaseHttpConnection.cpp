/*
 * Sends queued commands one at a time and hands out what comes back. SendMessage queues a parcel,
 * and TrySend starts the Send coroutine for the oldest if the connection is initialized and idle.
 * Send has BeginExchange put the request on its way, waits while the LagMonitor steps, then lets
 * TakeAnswer decode the body and pass its commands through Dispatch to HandleResponse. An Outcome
 * travels along these steps and decides at the end between InvokeOnResult and HandleError. The
 * flag serverIsCurrentlyProcessingMessage holds back further parcels until the answer has been
 * dealt with.
 */
#include "network/BaseHttpConnection.h"

#include <algorithm>

#include "common/ChannelBufferPool.h"
#include "common/DateTimeUtils.h"
#include "common/MobileLogger.h"
#include "common/NetworkUtils.h"
#include "network/KorvCommandTransformer.h"
#include "network/KorvHttpClient.h"
#include "protocol/ByteStream.h"
#include "protocol/CommandHttpMessageConverter.h"
#include "protocol/Deserialization.h"
#include "protocol/SecretCommands.h"
#include "protocol/Session.h"
#include "runtime/base/Console.h"
#include "runtime/base/Time.h"
#include "runtime/system/App.h"
#include "services/DebugUtils.h"

namespace Korvath::Network {

namespace Console = Runtime::Console;
namespace Time = Runtime::Time;
using Quorvane::Logging::MobileLogger;
using Quorvane::Serialization::CommandHttpMessageConverter;
using Quorvane::Serialization::DeserializationException;

namespace {

constexpr int64_t EMULATED_DISCONNECT_PERIOD = 35'000;
constexpr int ANSWER_IDS = 1000;             // a request's answer has its id and this
constexpr size_t LONGEST_DUMP = 256u << 10;  // more would hold up the game and flood its log

// Envelopes say nothing that their content doesn't say again.
bool isLogged(const BasicCommand& command) {
    // Taken through the reference, typeid gives the type of the object itself, so an envelope is
    // recognised though it comes as a BasicCommand.
    const std::type_info& type = typeid(command);
    return Runtime::Application::developmentBuild() && type != typeid(KorvCommandTransformer::HttpProtoCommand) &&
           type != typeid(generated::korvath::messages::server::Pong);
}

std::string shown(AuthHeader header, const std::string& value) {
    // The two tokens are masked whole and the two logins shortened. Other values are logged in
    // full, so a new header that holds a secret has to be added here.
    if (header == AuthHeader::USER_AUTH_TOKEN || header == AuthHeader::PLATFORM_AUTH_TOKEN) return "***";
    const bool login = header == AuthHeader::DEVICE_ID || header == AuthHeader::PLATFORM_USER_ID;
    return login ? Quorvane::Common::NetworkUtils::shortLogin(value) : value;
}

void logHeaders(const HeaderAuthenticator::RawHeaders& headers) {
    Console::info("Headers: ");
    for (const auto& [name, value] : headers)
        Console::info("    " + name + " : " + shown(AuthHeaderX::HeaderFor(name), value));
}

Runtime::Bytes serialized(const CommandHttpMessageConverter& converter, const BasicCommand& command) {
    namespace Pool = Quorvane::Utils::ChannelBufferPool;
    // Gives the buffer back whatever happens.
    struct Borrowed {
        Pool::Buffer buffer = Pool::get();
        ~Borrowed() { Pool::put(std::move(buffer)); }
    } borrowed;
    // The bytes are complete before borrowed is destroyed, so the buffer isn't back in the pool
    // while it is still being written.
    return converter.serializeToBytes(command, *borrowed.buffer);
}

}  // namespace

// An exchange that tells when it takes long.
class BaseHttpConnection::LagMonitor : public Runtime::Stepper {
public:
    // Members initialise in the order of their declaration: exchange before sender, which calls
    // Send on it, and startTime before checkTime, which adds the threshold to it. The parameter
    // exchange is already moved from, hence this->exchange.
    LagMonitor(std::unique_ptr<KorvHttpClient> exchange, int notifyThreshold, int checkPeriod,
               std::function<void(int, int)> notify)
        : exchange(std::move(exchange)),
          sender(this->exchange->Send()),
          checkPeriod(checkPeriod),
          notify(std::move(notify)),
          checkTime(startTime + notifyThreshold) {}
    // Members are destroyed after this body, so sender still exists while the exchange is disposed
    // of.
    ~LagMonitor() override { exchange->Dispose(); }

    // True asks for another step. In the return, sender->step() stands first so that it also runs
    // in the starting frame; the other order would skip it there.
    bool step() override {
        if (const int64_t now = Time::realMillis(); now >= checkTime) {
            // Counted from now, so a long frame gives one notice and no burst. With a threshold of
            // 500 and a period of 100, a first step at 730 ms notifies and sets the next check to
            // 830.
            checkTime = now + checkPeriod;
            notify(ElapsedTime(), ElapsedFrames());
        }
        // However fast the server is, no answer comes inside the call that sent the request.
        return sender->step() || ElapsedFrames() == 0;
    }
    int ElapsedTime() const { return static_cast<int>(Time::realMillis() - startTime); }
    int ElapsedFrames() const { return static_cast<int>(Time::frameNumber() - startFrame); }
    KorvHttpClient& Exchange() { return *exchange; }

private:
    std::unique_ptr<KorvHttpClient> exchange;
    std::shared_ptr<Runtime::Stepper> sender;
    int checkPeriod;
    std::function<void(int, int)> notify;
    int64_t startTime = Time::realMillis();
    int64_t checkTime;
    int64_t startFrame = Time::frameNumber();
};

BaseHttpConnection::BaseHttpConnection(std::function<std::string()> serverUrl, int connectTimeout, int timeout)
    : ServerUrl(std::move(serverUrl)), ConnectTimeout(connectTimeout), Timeout(timeout) {}

BaseHttpConnection::~BaseHttpConnection() = default;

// Without a callback, a successful exchange that brings no commands still ends as OK.
void BaseHttpConnection::SendMessage(Shared<BasicCommand> command) { SendMessage(std::move(command), {}, {}); }

void BaseHttpConnection::SendMessage(Shared<BasicCommand> command, CommandCallback callback,
                                     ResponseMatcher responseMatcher, NetworkErrorCallback networkErrorCallback,
                                     ServiceHeaders serviceHeaders) {
    commandQueue.push_back({std::move(command), std::move(callback), std::move(responseMatcher),
                            std::move(networkErrorCallback), std::move(serviceHeaders)});
    TrySend();
}

void BaseHttpConnection::TrySend() {
    // Whatever can't go yet stays queued. Once the connection becomes initialized, something has
    // to call TrySend, or the queue waits for the next SendMessage.
    if (!IsInitialized() || serverIsCurrentlyProcessingMessage || commandQueue.empty()) return;
    // The parcel leaves the queue before its routine starts, and this class doesn't put it back
    // after a failure; a repeat needs another SendMessage.
    Parcel oldest = std::move(commandQueue.front());
    commandQueue.pop_front();
    StartRoutine(Send(this, std::move(oldest)));
}

// The parcel comes by value because it must live in the coroutine's frame; a reference would
// dangle once TrySend returns. The connection is a plain pointer and has to outlive the routine.
Runtime::Routine BaseHttpConnection::Send(BaseHttpConnection* connection, Parcel parcel) {
    // Since the first step runs inside StartRoutine, the flag is up before TrySend returns.
    // Otherwise two calls of SendMessage in a row would start two exchanges.
    connection->serverIsCurrentlyProcessingMessage = true;
    Outcome outcome;
    std::shared_ptr<LagMonitor> monitor = connection->BeginExchange(parcel, outcome);
    if (monitor) {
        co_await stepped(monitor);
        outcome.elapsedTime = monitor->ElapsedTime();
        outcome.elapsedFrames = monitor->ElapsedFrames();
        connection->TakeAnswer(parcel, monitor->Exchange(), outcome);
        // Comes after TakeAnswer, which still reads headers and body from the exchange, and before
        // the result is reported and the next parcel starts.
        monitor.reset();
    } else {
        // A callback that sends the same again at once would never return.
        co_await Runtime::nextFrame();
    }
    // First of all: callbacks of a failure may send, and what they send must go.
    connection->serverIsCurrentlyProcessingMessage = false;
    // An exception from a handler must not skip the TrySend below, or the queue would stand still.
    // An exchange that never started comes here with both elapsed values at 0.
    Runtime::guarded([&] {
        if (outcome.error == ErrorEnum::OK)
            connection->InvokeOnResult(*parcel.command, outcome);
        else
            connection->HandleError(parcel.command, outcome, parcel.networkErrorCallback);
    });
    // If a handler above has already started the next parcel, the flag is up again and this does
    // nothing.
    connection->TrySend();
}

// Gives null when preparation throws, with the reason in outcome, so a command that can't be
// serialized ends in HandleError like a failed exchange.
std::shared_ptr<BaseHttpConnection::LagMonitor> BaseHttpConnection::BeginExchange(const Parcel& parcel,
                                                                                  Outcome& outcome) {
    try {
        const Shared<BasicCommand>& command = parcel.command;
        // Just the body is made from the transformed command. Authentication headers, lag notices
        // and the reported result go by the original.
        const auto sent = Transformer ? Transformer->TransformRequest(command) : command;
        Runtime::Bytes body = serialized(*Converter, *sent);
        Console::info("MAIN-SERVER-URL: " + ServerUrl());
        auto headers = Authenticator->GetRawAuthHeaders(*command);
        logHeaders(headers);
        // Added after logHeaders, so they don't appear in its list.
        for (const auto& [header, value] : parcel.serviceHeaders)
            headers.set(AuthHeaderX::RawHeaderName(header), value);
        // The address is asked for anew, so a change of server takes hold with the next parcel and
        // leaves the one under way alone.
        auto exchange =
            KorvHttpClientFactory::CreateHttpClient(ServerUrl(), ConnectTimeout, Timeout, std::move(body), headers);
        if (isLogged(*command))
            Console::info("[{0}] SENT {1},  waiting for server... ", Runtime::simpleTypeName(typeid(*exchange)),
                          command->ToString());
        // Building the monitor sends the request, so preparation that may fail belongs above. The
        // lambda shares the command but holds the connection by a plain this.
        return std::make_shared<LagMonitor>(
            std::move(exchange), ThresholdLag, LagCheckPeriod,
            [this, command](int elapsed, int frames) { onLag.raiseGuarded(*command, elapsed, frames); });
    } catch (const std::exception& error) {
        outcome = {ErrorEnum::NET_RUNTIME_ERROR, HttpErrorEnum::RUNTIME_ERROR, Runtime::errorText(error)};
        return nullptr;
    }
}

void BaseHttpConnection::TakeAnswer(const Parcel& parcel, KorvHttpClient& exchange, Outcome& outcome) {
    // Declared outside the try because the handler below prints it: 120 with a body of 300 bytes
    // gives headerIx=120/300.
    int64_t headerIx = 0;
    try {
        if (!exchange.IsSuccess()) {
            outcome.error = ErrorEnum::NET_CONNECT_ERROR;
            outcome.httpError = exchange.ErrorCode();
            outcome.details = Runtime::simpleTypeName(typeid(exchange)) + " failed";
            return;
        }
        // Done before the dispatch, so a listener that asks for the session key finds the state
        // after this answer. It also holds if the body then proves unreadable.
        Authenticator->UpdateAuthHeaders(exchange.ResponseHeaders());
        Quorvane::Serialization::ByteStream stream(exchange.ResponseData());
        CommandHttpMessageConverter::Commands received;
        // The whole body is decoded before the first command is handed out, so an error near its
        // end means that no command is delivered.
        Converter->readFromStream(stream, headerIx, received);
        bool handled = false;
        // Unlike ||, the |= calls Dispatch even after a command was handled, so later ones still
        // reach their listeners. Without a matcher the callback may run several times.
        for (const auto& command : received) handled |= Dispatch(parcel, command);
        // Covers an empty answer as well as one whose commands the matcher refused. The transport
        // worked, so httpError stays OK.
        if (parcel.callback && !handled) {
            outcome.error = ErrorEnum::NET_NO_RESPONSE;
            outcome.details = "no response from server";
        }
    } catch (const DeserializationException& error) {
        outcome.error = ErrorEnum::NET_RUNTIME_ERROR;
        outcome.httpError = HttpErrorEnum::DESERIALIZATION_EXCEPTION;
        const Runtime::Bytes& body = exchange.ResponseData();
        outcome.details = Runtime::format("{0}\nheaderIx={1}/{2}", Runtime::errorText(error), headerIx, body.size());
        // A request with id 37 has its answer at 1037. If that type has secrets the dump is left
        // out, because details go on to HandleError. The sum has to fit into 16 bits for the cast.
        const int answerId = Context->serializer.GetCommandId(typeid(*parcel.command)) + ANSWER_IDS;
        if (!Quorvane::Serialization::hasSecrets(static_cast<int16_t>(answerId)))
            outcome.details +=
                ", dump=" + Runtime::toHex(Runtime::BytesView(body).first(std::min(body.size(), LONGEST_DUMP)));
    } catch (const std::exception& error) {
        outcome.error = ErrorEnum::NET_RUNTIME_ERROR;
        outcome.httpError = HttpErrorEnum::RUNTIME_ERROR;
        outcome.details = Runtime::errorText(error);
    }
}

bool BaseHttpConnection::Dispatch(const Parcel& parcel, const Shared<BasicCommand>& received) {
    if (isLogged(*received)) Console::info("RECEIVED " + received->ToString());
    Shared<BasicCommand> command = received;
    try {
        if (Transformer) command = Transformer->TransformResponse(received);
    } catch (const std::exception& error) {
        MobileLogger::logError(Runtime::format("transformer failed on {0}: {1}",
                                               Runtime::simpleTypeName(typeid(*received)), Runtime::errorText(error)),
                               true);
        // Failing here costs this command alone; the loop in TakeAnswer goes on with the rest.
        return false;
    }
    // A null from the transformer means there is nothing to hand out, and the command counts as
    // unhandled.
    if (!command) return false;
    if (command != received && isLogged(*command)) Console::info("RECEIVED TRANSFORMED " + command->ToString());
    return HandleResponse(command, parcel.callback, parcel.responseMatcher);
}

bool BaseHttpConnection::HandleResponse(const Shared<BasicCommand>& command, const CommandCallback& callback,
                                        const ResponseMatcher& responseMatcher) {
    const std::type_info& type = typeid(*command);
    bool handled = false;
    try {
        // Listeners for BasicCommand get commands of other types too. The check keeps a plain
        // BasicCommand from reaching them twice.
        if (type != typeid(BasicCommand)) CallListeners(typeid(BasicCommand), command);
        // The lookup goes by exact type, so listeners for a base class in between aren't called.
        CallListeners(type, command);
        if (!callback || (responseMatcher && !responseMatcher(*command))) return false;
        // Set before the call, so a callback that throws still counts as answered and its request
        // doesn't end as NET_NO_RESPONSE.
        handled = true;
        callback(command);
    } catch (const std::exception& error) {
        MobileLogger::logError(Runtime::format("response handler failed on {0}: {1}", Runtime::simpleTypeName(type),
                                               Runtime::errorText(error)),
                               true);
        Utils::DebugUtils::reportBug(error, false);
    }
    return handled;
}

void BaseHttpConnection::CallListeners(const std::type_info& type, const Shared<BasicCommand>& command) {
    const auto found = callbacksMap.find(type);
    if (found != callbacksMap.end()) found->second.signal.raise(command);
}

void BaseHttpConnection::AddListener(const std::type_info& type, CommandCallback callback) {
    Listeners& listeners = callbacksMap[type];
    // The callback is kept beside its subscription so that RemoveListener can find the entry by
    // comparison.
    listeners.added.emplace_back(callback, listeners.signal.connect(callback));
}

bool BaseHttpConnection::RemoveListener(const std::type_info& type, const CommandCallback& callback) {
    const auto found = callbacksMap.find(type);
    if (found == callbacksMap.end()) return false;
    auto& added = found->second.added;
    const auto listener = std::ranges::find(added, callback, [](const auto& entry) { return entry.first; });
    if (listener == added.end()) return false;
    // Erasing the entry destroys its subscription. One match goes at a time, so a callback added
    // twice has to be removed twice.
    added.erase(listener);
    return true;
}

void BaseHttpConnection::InvokeOnResult(const BasicCommand& command, const Outcome& outcome) {
    onResult.raiseGuarded(command, outcome.httpError, outcome.elapsedTime, outcome.elapsedFrames);
}

std::optional<std::string> BaseHttpConnection::GetSessionKey() const {
    // IsAuthorized is false without an Authenticator, so the dereference below doesn't meet null.
    if (!IsAuthorized()) return std::nullopt;
    return (*Authenticator)[AuthHeader::USER_AUTH_TOKEN];
}

void BaseHttpConnection::SetSessionKey(std::optional<std::string> key) {
    // Without an Authenticator the key is dropped silently, so that has to be set first.
    if (Authenticator) Authenticator->Set(AuthHeader::USER_AUTH_TOKEN, std::move(key));
}

void BaseHttpConnection::emulateIOExeption() {
    const int64_t now = Quorvane::Common::DateTimeUtils::currentTimeMillis();
    const bool first = lastEmulatedDisconnectTime == 0;
    // If the first call comes at 100,000, one at 135,000 still returns and one at 135,001 throws,
    // which starts the next period.
    if (!first && now <= lastEmulatedDisconnectTime + EMULATED_DISCONNECT_PERIOD) return;
    lastEmulatedDisconnectTime = now;
    if (!first) throw Runtime::Error("Emulate main connect IO exception");
}

}  // namespace Korvath::Network
