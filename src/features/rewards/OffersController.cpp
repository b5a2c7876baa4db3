#include "features/rewards/OffersController.h"

#include "features/dao/GameSettingsDao.h"
#include "network/MainConnection.h"
#include "protocol/Shop.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Messages::Server::OffersNotification;

void OffersController::Init() {
    mainConnection->AddListener<OffersNotification>({this, &OffersController::HandleNotification});
}

void OffersController::HandleNotification(const Shared<BasicCommand>& command) {
    if (command.as<OffersNotification>()) Get<Dao::GameSettingsDao>()->StoreGameSettings();
}

}  // namespace Korvath::Network::Controllers
