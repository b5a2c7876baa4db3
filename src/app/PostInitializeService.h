#pragma once

#include <cstdint>
#include <string>

#include "protocol/HandshakeNames.h"

namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::Services {

// What the rest of the game does when the player's profile stands, when the server is reached, has sent the profile, or
// its settings.
class PostInitializeService {
public:
    void OnProfileInitialized(::Korvath::Utils::ObjectPool& damageContainersPool);  // once
    void OnServerConnectionEstablished();
    void OnProfileSyncedWithServer(bool updateCoins, bool updateCredits);
    void OnConfigurationReceived(const Generated::Korvath::Messages::Server::HandshakeNotification& notification,
                                 bool needReinitLoot);
    void RefreshSettingsMenu();  // who the player is

    bool InitialSyncSucceeded = false;

private:
    void StartAds();
    void InitAdsByProfileId();
    void RefreshMenu(bool updateCoins, bool updateCredits);
    void ShowSubscriptionNotice(const std::string& term);
    void LogInAtPublisher();

    bool profileInitialized = false;
    bool adsInitialized = false;  // for a known player; else each sync starts them anew
    bool subsInformerShowed = false;
    bool isNewcomer = false;     // whom the publisher doesn't know yet
    int32_t publishersUser = 0;  // named since the last handshake
};

}  // namespace Korvath::Services
