#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::Network {
class NetworkMonitor;
struct ServerMonitorEvent;
}  // namespace Korvath::Network

// A pulsing icon while the server is badly reached: yellow for now and then, red for hardly at all.
class NetworkIndicator : public Runtime::Component {
public:
    enum class Status { NORMAL, PERIODIC_PROBLEM, NETWORK_ERROR };
    static Status StatusOf(bool connected, double connectQuality);

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;

private:
    void OnServerReachable(Korvath::Network::NetworkMonitor& monitor,
                           const Korvath::Network::ServerMonitorEvent& event);
    void ShowStatus(Status status);

    Runtime::Ref<Runtime::Graphic> background, redIcon, yellowIcon;
    Runtime::Ref<Runtime::ClipAnimation> redIconAnim, yellowIconAnim;
};
