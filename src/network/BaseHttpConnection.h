#pragma once

#include <deque>
#include <map>
#include <memory>
#include <typeindex>
#include <vector>

#include "network/IConnection.h"
#include "runtime/scene/Routine.h"

namespace Quorvane::Serialization {
struct ApplicationContext;
class CommandHttpMessageConverter;
}  // namespace Quorvane::Serialization

namespace Korvath::Network {

class ICommandTransformer;
class KorvHttpClient;

// A queue of commands that go out one at a time, each as one HTTP exchange. Whatever the answer brings reaches the
// listeners first, then the callback of the request.
class BaseHttpConnection : public IConnection {
public:
    using ErrorEnum = Generated::Korvath::Messages::ErrorEnum;
    using HttpErrorEnum = Common::HttpErrorEnum;

    BaseHttpConnection(std::function<std::string()> serverUrl, int connectTimeout, int timeout);
    ~BaseHttpConnection() override;

    ResultSignal& OnResult() override { return onResult; }
    LagSignal& OnLag() override { return onLag; }
    void SendMessage(Shared<BasicCommand> command) override;
    void SendMessage(Shared<BasicCommand> command, CommandCallback callback, ResponseMatcher responseMatcher,
                     NetworkErrorCallback networkErrorCallback = {}, ServiceHeaders serviceHeaders = {}) override;
    bool IsAuthorized() const override { return Authenticator && Authenticator->IsAuthorized(); }
    std::optional<std::string> GetSessionKey() const override;
    void SetSessionKey(std::optional<std::string> key) override;
    void AddListener(const std::type_info& type, CommandCallback callback) override;
    bool RemoveListener(const std::type_info& type, const CommandCallback& callback) override;
    template <class T>
    void AddListener(CommandCallback callback) {
        AddListener(typeid(T), std::move(callback));
    }

    // Hands out one received command. True when it reached the callback.
    virtual bool HandleResponse(const Shared<BasicCommand>& command, const CommandCallback& callback,
                                const ResponseMatcher& responseMatcher);

    // For trials: from the second call on, raises at most every 35 seconds.
    void emulateIOExeption();

    std::unique_ptr<Quorvane::Serialization::ApplicationContext> Context;
    std::unique_ptr<Quorvane::Serialization::CommandHttpMessageConverter> Converter;
    std::unique_ptr<HeaderAuthenticator> Authenticator;
    std::unique_ptr<ICommandTransformer> Transformer;  // none: commands travel in binary form
    int ThresholdLag = 500;                            // milliseconds, like all times here
    int LagCheckPeriod = 100;
    std::function<std::string()> ServerUrl;
    int ConnectTimeout;
    int Timeout;

protected:
    struct Parcel {
        Shared<BasicCommand> command;
        CommandCallback callback;
        ResponseMatcher responseMatcher;
        NetworkErrorCallback networkErrorCallback;
        ServiceHeaders serviceHeaders;
    };
    // How an exchange ended.
    struct Outcome {
        ErrorEnum error = ErrorEnum::OK;
        HttpErrorEnum httpError = HttpErrorEnum::OK;
        std::string details;
        int elapsedTime = 0;
        int elapsedFrames = 0;
    };

    virtual void TrySend();
    // The first step runs inside the call.
    virtual void StartRoutine(Runtime::Routine routine) = 0;
    virtual void HandleError(const Shared<BasicCommand>& command, const Outcome& outcome,
                             const NetworkErrorCallback& networkErrorCallback) = 0;
    void InvokeOnResult(const BasicCommand& command, const Outcome& outcome);

    std::deque<Parcel> commandQueue;

private:
    struct Listeners {
        Runtime::Signal<const Shared<BasicCommand>&> signal;
        std::vector<std::pair<CommandCallback, Runtime::Subscription>> added;
    };
    class LagMonitor;

    static Runtime::Routine Send(BaseHttpConnection* connection, Parcel parcel);
    std::shared_ptr<LagMonitor> BeginExchange(const Parcel& parcel, Outcome& outcome);
    void TakeAnswer(const Parcel& parcel, KorvHttpClient& exchange, Outcome& outcome);
    bool Dispatch(const Parcel& parcel, const Shared<BasicCommand>& received);
    void CallListeners(const std::type_info& type, const Shared<BasicCommand>& command);

    ResultSignal onResult;
    LagSignal onLag;
    std::map<std::type_index, Listeners> callbacksMap;
    int64_t lastEmulatedDisconnectTime = 0;
    bool serverIsCurrentlyProcessingMessage = false;
};

}  // namespace Korvath::Network
