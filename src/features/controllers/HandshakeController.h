#pragma once

#include "features/controllers/AbstractController.h"
#include "protocol/HandshakeNames.h"

namespace Korvath::Network::Controllers {

// Takes the server's settings, for this session and the next start.
class HandshakeController : public AbstractController {
public:
    void Init();
    void HandleNotification(const Shared<BasicCommand>& command);

    // The settings are taken. With whether the loot of the chapters is another one now.
    Runtime::Signal<const Generated::Korvath::Messages::Server::HandshakeNotification&, bool> OnConfigurationReceived;
};

}  // namespace Korvath::Network::Controllers
