#pragma once

#include <functional>
#include <optional>
#include <string>
#include <typeinfo>

#include "network/HeaderAuthenticator.h"
#include "protocol/Enums.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"

namespace Korvath::Network {

using Quorvane::Serialization::BasicCommand;

// Callbacks of screens end with their screen; a request whose callback is gone is answered all the same.
using CommandCallback = Runtime::Action<const Shared<BasicCommand>&>;
using NetworkErrorCallback = Runtime::Action<Generated::Korvath::Messages::ErrorEnum>;
using ResponseMatcher = std::function<bool(const BasicCommand&)>;
using ServiceHeaders = Runtime::OrderedMap<AuthHeader, std::string>;

// The request, what became of it, and how many milliseconds and frames that took.
using ResultSignal = Runtime::Signal<const BasicCommand&, Common::HttpErrorEnum, int, int>;
using LagSignal = Runtime::Signal<const BasicCommand&, int, int>;

// The way to the game server.
class IConnection {
public:
    virtual ~IConnection() = default;

    virtual ResultSignal& OnResult() = 0;
    // Raised again and again while an answer is late.
    virtual LagSignal& OnLag() = 0;

    // Without more than the command nobody waits for an answer.
    virtual void SendMessage(Shared<BasicCommand> command) = 0;
    // The callback gets every received command that the matcher accepts, all without one. When none comes, the other
    // callback gets the reason.
    virtual void SendMessage(Shared<BasicCommand> command, CommandCallback callback, ResponseMatcher responseMatcher,
                             NetworkErrorCallback networkErrorCallback = {}, ServiceHeaders serviceHeaders = {}) = 0;

    virtual bool IsInitialized() const = 0;
    virtual bool IsAuthorized() const = 0;
    virtual std::optional<std::string> GetSessionKey() const = 0;
    virtual void SetSessionKey(std::optional<std::string> key) = 0;
    // Nothing is sent before. The component hosts the routines.
    virtual void Initialize(Runtime::Component& host) = 0;

    // For received commands of exactly that class; BasicCommand stands for all.
    virtual void AddListener(const std::type_info& type, CommandCallback callback) = 0;
    virtual bool RemoveListener(const std::type_info& type, const CommandCallback& callback) = 0;
};

}  // namespace Korvath::Network
