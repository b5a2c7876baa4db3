#pragma once

namespace Generated::Korvath::Messages::Server {
struct HandshakeNotification;
}

namespace Korvath::Services {

// What the rest of the game does when the server is reached, has sent the profile, or its settings.
class PostInitializeService {
public:
    void OnServerConnectionEstablished();
    void OnProfileSyncedWithServer(bool updateCoins, bool updateCredits);
    void OnConfigurationReceived(const Generated::Korvath::Messages::Server::HandshakeNotification& notification,
                                 bool needReinitLoot);

    bool InitialSyncSucceeded = false;
};

}  // namespace Korvath::Services
