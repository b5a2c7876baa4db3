#pragma once

#include "network/BaseHttpConnection.h"
#include "runtime/scene/Component.h"

namespace Korvath::Network {

class ConnectionReportService;
class NetworkMonitor;

// The game's one connection. It tells players and the network monitor what becomes of requests, and renews the
// player's credentials when the server no longer takes them.
class MainConnection : public BaseHttpConnection {
public:
    using BaseHttpConnection::BaseHttpConnection;

    // Takes the settings that an earlier session's handshake stored.
    void Initialize(Runtime::Component& host) override;
    bool IsInitialized() const override { return Authenticator != nullptr; }

    // Anew from what is stored.
    void InitializeAuthenticator();

    // Failures of background requests are logged too.
    bool ErrorPopupEnabled = false;

protected:
    void StartRoutine(Runtime::Routine routine) override;
    void HandleError(const Shared<BasicCommand>& command, const Outcome& outcome,
                     const NetworkErrorCallback& networkErrorCallback) override;

private:
    static void SetPlatformCredentials(HeaderAuthenticator& authenticator);
    static bool IsSevere(HttpErrorEnum httpError);
    static void InvokeErrorCallback(const NetworkErrorCallback& callback, ErrorEnum error);
    std::vector<NetworkErrorCallback> EmptyQueue();

    void OnHttpResult(const BasicCommand& command, HttpErrorEnum httpError, int elapsedTime, int elapsedFrames);
    void OnHttpLag(const BasicCommand& command, int elapsedTime, int elapsedFrames);
    void AuthErrorHandler(const Shared<BasicCommand>& command);
    void OnOutdatedVersionNotification(const Shared<BasicCommand>& command);

    NetworkMonitor* networkMonitor = nullptr;
    ConnectionReportService* reportService = nullptr;
    Runtime::Ref<Runtime::Component> routineHost;
    bool UserNotifiedOfConnectionLost = false;
};

namespace MainConnectionFactory {

// The registry's way to make the only one: everybody else asks the registry.
std::shared_ptr<MainConnection> createConnection();

}  // namespace MainConnectionFactory
}  // namespace Korvath::Network
