#include "features/controllers/ProfileRenewal.h"

#include <utility>

#include "features/controllers/CheckInController.h"
#include "protocol/Session.h"

namespace Korvath::Network::Controllers {

void ProfileRenewal::Start(Runtime::Action<> onEnd) {
    waiting.push_back(std::move(onEnd));
    if (waiting.size() > 1) return;
    const auto end = [this](const auto&) {
        for (const auto& call : std::exchange(waiting, {}))
            if (call.alive()) call();
    };
    const auto refresh = [end](const Shared<CheckInController::CheckInResponse>& response) {
        GameRegister::Get<CheckInController>()->OnProfileSynced.raise(true, true);
        end(response);
    };
    GameRegister::Get<CheckInController>()->SendRequest(false, refresh, end, end, true);
}

}  // namespace Korvath::Network::Controllers
