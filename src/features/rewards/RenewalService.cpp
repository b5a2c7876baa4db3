/*
 * Decides on each tick whether a new check-in is due, because an offer or season has ended or
 * because a finished run is still waiting to be told. The request goes out at the main menu while
 * the server is reachable. Two timers space the requests, and they run on different clocks, so
 * their values must not be mixed.
 */
#include "features/rewards/RenewalService.h"

#include <algorithm>
#include <utility>

#include "data/SceneData.h"
#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "features/controllers/CheckInController.h"
#include "features/dao/ChapterRunDao.h"
#include "features/rewards/BattlePassController.h"
#include "features/rewards/OffersController.h"
#include "features/run/UserProgressController.h"
#include "network/NetworkMonitor.h"
#include "protocol/Session.h"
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

bool RenewalService::IsARunUntold() {
    const int32_t runs = GameRegister::Get<Dao::ChapterRunDao>()->RowCount();
    const float now = Runtime::Time::realTime();
    // A changed count of runs starts the wait again: a run seen at second 100 is due at 110, which
    // leaves its own check-in time to clear it.
    if (runs != std::exchange(untoldRuns, runs)) nextReminder = now + PATIENCE;
    return runs > 0 && now >= nextReminder;
}

void RenewalService::Tick(float) {
    const float now = Runtime::Time::sinceStart();  // days also turn while the machine sleeps
    // IsARunUntold comes first and unconditionally, since it also tracks the count.
    const bool untold = IsARunUntold(), outdated = now >= nextRequest && IsAnythingOutdated();
    if (!untold && !outdated) return;
    if (!GameRegister::Get<Model::UserProfile>()->GetSceneData()->AtMainMenu()) return;
    if (!GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable()) return;
    // Set before sending, so that a lost request isn't repeated on the next tick. The returns
    // above leave the timers alone, and a due request goes out as soon as the menu and server
    // allow.
    nextReminder = Runtime::Time::realTime() + RETRY_INTERVAL;
    if (outdated) nextRequest = now + RETRY_INTERVAL;
    const auto renew = [](const auto& response) {
        GameRegister::Get<CheckInController>()->OnProfileSynced.raise(false, false);
        GameRegister::Get<UserProgressController>()->RememberStages(*response);
    };
    GameRegister::Get<CheckInController>()->SendRequest(outdated, renew, {}, {}, true);
}

}  // namespace Korvath::Services
