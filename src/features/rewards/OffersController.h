#pragma once

#include "features/controllers/AbstractController.h"
#include "protocol/ShopNames.h"

namespace Korvath::Network::Controllers {

// Hears of the shop's current offers.
class OffersController : public AbstractController {
public:
    void Init();
    void HandleNotification(const Shared<BasicCommand>& command);
    int32_t GetEndTime() const { return endTime; }  // of the day's offers, by the server's clock; 0: there are none

    Runtime::Signal<const Generated::Korvath::Messages::Server::OffersNotification&> OnOffers;

private:
    int32_t endTime = 0;
};

}  // namespace Korvath::Network::Controllers
