/*
 * Fetches the server's profile with a single check-in for however many callers are waiting, and
 * remembers a failure until the server is reachable again.
 */
#include "features/controllers/ProfileRenewal.h"

#include <utility>

#include "features/controllers/CheckInController.h"
#include "network/NetworkMonitor.h"
#include "protocol/Session.h"

namespace Korvath::Network::Controllers {

ProfileRenewal::ProfileRenewal() {
    GameRegister::Get<NetworkMonitor>()->ServerReachableEvent.add([this](auto&, const ServerMonitorEvent& event) {
        if (event.connected && isLost) Start();
    });
}

void ProfileRenewal::Start(Runtime::Action<bool> onEnd, bool sentFromBackground) {
    waiting.push_back(std::move(onEnd));
    if (waiting.size() > 1) return;
    isLost = false;
    const auto end = [this](bool renewed) {
        // The list is emptied before the calls, so a callback that calls `Start` begins a new
        // request instead of changing the list being walked.
        for (const auto& call : std::exchange(waiting, {})) call(renewed);
    };
    const auto refresh = [end](const auto&) {
        GameRegister::Get<CheckInController>()->OnProfileSynced.raise(true, true);
        end(true);
    };
    const auto fail = [this, end](const auto&) {
        isLost = true;
        end(false);
    };
    GameRegister::Get<CheckInController>()->SendRequest(false, refresh, fail, fail, sentFromBackground);
}

}  // namespace Korvath::Network::Controllers
