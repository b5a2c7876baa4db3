#pragma once

#include "features/controllers/AbstractController.h"

namespace Korvath::Network::Controllers {

// Takes the server's settings, for this session and the next start.
class HandshakeController : public AbstractController {
public:
    void Init();
    void HandleNotification(const Shared<BasicCommand>& command);
};

}  // namespace Korvath::Network::Controllers
