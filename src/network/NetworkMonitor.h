#pragma once

#include <memory>
#include <mutex>
#include <string>

#include "runtime/base/Date.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Signal.h"
#include "services/ITickable.h"

namespace Korvath::Network {

enum class ConnectionStateChange { Undefined = -1, Initial, Connect, Quality };
constexpr auto enumRows(ConnectionStateChange) {
    return std::to_array<Runtime::EnumRow<ConnectionStateChange>>({{ConnectionStateChange::Undefined, "Undefined"},
                                                                   {ConnectionStateChange::Initial, "Initial"},
                                                                   {ConnectionStateChange::Connect, "Connect"},
                                                                   {ConnectionStateChange::Quality, "Quality"}});
}

struct ServerMonitorEvent {
    bool connected;
    double connectQuality;  // 0 to 1
    ConnectionStateChange connectionStateChange;
};

// What became of one try to reach the server.
struct ServerPingResult {
    Runtime::Date time;
    bool success;
    std::string errorMessage;
    double elapsed;  // milliseconds
    bool monitored;  // a probe of the monitor's own

    std::string ToString() const;
};

// How well the server is reached, learnt from the game's own traffic and, when there is none, from probes.
class NetworkMonitor : public Korvath::Common::ITickable {
public:
    NetworkMonitor();

    void Init();
    void Tick(float delta) override;
    // Any thread may tell.
    void OnResult(bool success, double elapsed, std::string errorMessage, bool monitored);

    static bool IsInternet();
    bool IsServerReachable() const;
    double GetConnectQuality() const { return connectQuality; }

    // As the server set them, times in seconds. The interval is at least 1, and no timeout means the usual one.
    static bool PingEnabled();
    static int MonitorInterval();
    static int PingTimeout();
    // Where pings go.
    static std::string GetServerUrl();

    Runtime::Signal<NetworkMonitor&, const ServerMonitorEvent&> ServerReachableEvent;

private:
    void CheckServer();
    void Ping();
    void ProcessPing();

    int64_t serverCheckTime;  // of the last probe or of the last traffic
    mutable std::mutex lock;  // for the two results
    std::shared_ptr<const ServerPingResult> lastReceivedPing;
    std::shared_ptr<const ServerPingResult> lastProcessedPing;
    double connectQuality = 0;
    bool asyncStarted = false;
};

}  // namespace Korvath::Network
