#include "features/rewards/RenewalService.h"

#include <algorithm>

#include "data/SceneData.h"
#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "features/controllers/CheckInController.h"
#include "features/rewards/BattlePassController.h"
#include "features/rewards/OffersController.h"
#include "network/NetworkMonitor.h"
#include "runtime/base/Time.h"
#include "services/GameRegister.h"

namespace Korvath::Services {

using namespace Network::Controllers;

bool RenewalService::IsAnythingOutdated() const {
    const auto& pass = *GameRegister::Get<BattlePassController>();
    const int32_t seasonEnd = pass.GetSeasonEndTime();
    if (seasonEnd != 0 && pass.GetBattleSeason() && !pass.checkBattlePassAndSeason()) return true;
    const int64_t now = GameRegister::Get<Model::ServerTimeSynchronization>()->GetCurrentServerTime();
    const int32_t ends[] = {GameRegister::Get<OffersController>()->GetEndTime(), seasonEnd};
    // Not in that very second: the game's idea of the server's time may be half a second early.
    return std::ranges::any_of(ends, [now](int32_t end) { return end != 0 && end < now; });
}

void RenewalService::Tick(float) {
    if (Runtime::Time::realTime() < nextRequest || !IsAnythingOutdated()) return;
    if (!GameRegister::Get<Model::UserProfile>()->GetSceneData()->AtMainMenu()) return;
    if (!GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable()) return;
    nextRequest = Runtime::Time::realTime() + RETRY_INTERVAL;
    auto* checkIn = GameRegister::Get<CheckInController>();
    checkIn->SendRequest(
        true, [checkIn](const auto&) { checkIn->OnProfileSynced.raise(false, false); }, {}, {}, true);
}

}  // namespace Korvath::Services
