/*
 * Takes in the shop's offers as the server announces them. The end time and the stored settings
 * are brought up to date before OnOffers is raised, so listeners that ask GetEndTime get the new
 * value.
 */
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
    const auto offers = command.as<OffersNotification>();
    if (!offers) return;
    // Without special offers the time falls back to 0, which RenewalService skips when it looks
    // for something that has ended.
    endTime = offers->specialOffers ? offers->specialOffers->expireTime : 0;
    Get<Dao::GameSettingsDao>()->StoreGameSettings();
    OnOffers.raise(*offers);
}

}  // namespace Korvath::Network::Controllers
