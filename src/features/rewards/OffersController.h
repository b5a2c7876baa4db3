#pragma once

#include "features/controllers/AbstractController.h"

namespace Korvath::Network::Controllers {

// Hears of the shop's current offers.
class OffersController : public AbstractController {
public:
    void Init();
    void HandleNotification(const Shared<BasicCommand>& command);
};

}  // namespace Korvath::Network::Controllers
