#pragma once

#include <memory>

#include "features/controllers/AbstractController.h"
#include "protocol/CommandsNames.h"
#include "protocol/ProfileNames.h"
#include "protocol/SessionNames.h"

namespace Korvath::Network {
class NetworkMonitor;
}

namespace Korvath::Network::Controllers {

class InitialCheckIn;

// Brings the played runs to the server and takes its profile. Several check-ins may be under way; each carries what
// the tables held when it was built.
class CheckInController : public AbstractController {
public:
    using CheckInResponse = Generated::Korvath::Messages::Server::CheckInResponse;
    using SuccessCallback = Runtime::Action<const Shared<CheckInResponse>&>;
    using ErrorCallback = Runtime::Action<const Shared<AbstractResponse>&>;
    using CheckInRequest = Generated::Korvath::Messages::Client::CheckInRequest;

    void Init();

    // With `handshake` the server sends its settings too.
    void SendRequest(bool handshake, SuccessCallback onSuccess, ErrorCallback onError,
                     NetworkErrorCallback networkErrorCallback, bool sentFromBackground);
    void HandleResponse(const Shared<BasicCommand>& response, const CheckInRequest& sent,
                        const SuccessCallback& onSuccess, const ErrorCallback& onError);

    // After a run.
    void BackgroundSyncProgress(SuccessCallback onSuccess = {});
    // For actions that the server must do on the state of this moment: syncs first if anything is new.
    void SyncIfNeedAndThen(Runtime::Action<> onSuccess, NetworkErrorCallback onError, bool changingEquipmentMatters,
                           bool switchingHeroMatters);
    bool ShouldSync(bool changingEquipmentMatters, bool switchingHeroMatters);

    // The first one of a session, repeated until it succeeds.
    void SendInitialCheckIn(SuccessCallback callback);
    void OnPlayerPrefsChange();

    // The server has changed the profile. The counters of coins and of credits follow at once where their flag says so.
    Runtime::Signal<bool, bool> OnProfileSynced;

private:
    friend class InitialCheckIn;

    void StoreEndedRuns();
    Shared<CheckInRequest> BuildRequest(bool handshake, bool sentFromBackground);
    void CatchUpEnergy(const CheckInRequest& sent,
                       Generated::Korvath::Messages::Structures::UserProfileStructure& answered) const;
    static Shared<Generated::Korvath::Messages::Structures::PlayerPrefsRecord> Prefs();
    void ApplyProfile(const Shared<Generated::Korvath::Messages::Structures::UserProfileStructure>& answered,
                      const CheckInRequest& sent);
    int32_t ChosenHero() const;
    bool HasEquipmentChanged();

    NetworkMonitor* networkMonitor = nullptr;
    std::shared_ptr<InitialCheckIn> initialCheckIn;  // until it is completed
};

}  // namespace Korvath::Network::Controllers
