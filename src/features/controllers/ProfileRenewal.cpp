#include "features/controllers/ProfileRenewal.h"

#include <utility>

#include "features/controllers/CheckInController.h"
#include "protocol/Session.h"

namespace Korvath::Network::Controllers {

void ProfileRenewal::Start(Runtime::Action<bool> onEnd, bool sentFromBackground) {
    waiting.push_back(std::move(onEnd));
    if (waiting.size() > 1) return;
    const auto end = [this](bool renewed) {
        for (const auto& call : std::exchange(waiting, {}))
            if (call.alive()) call(renewed);
    };
    const auto refresh = [end](const auto&) {
        GameRegister::Get<CheckInController>()->OnProfileSynced.raise(true, true);
        end(true);
    };
    const auto fail = [end](const auto&) { end(false); };
    GameRegister::Get<CheckInController>()->SendRequest(false, refresh, fail, fail, sentFromBackground);
}

}  // namespace Korvath::Network::Controllers
