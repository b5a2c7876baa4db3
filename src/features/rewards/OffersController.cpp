#include "features/rewards/OffersController.h"

#include "features/dao/GameSettingsDao.h"
#include "gui/bank/BankMenu.h"
#include "gui/bank/OffersPopup.h"
#include "gui/framework/AppMenu.h"
#include "gui/menu/MainMenu.h"
#include "gui/offers/FirstPaymentOfferPopup.h"
#include "network/MainConnection.h"
#include "protocol/Shop.h"
#include "services/GameSettings.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Messages::Server::OffersNotification;

void OffersController::Init() {
    mainConnection->AddListener<OffersNotification>({this, &OffersController::HandleNotification});
}

void OffersController::HandleNotification(const Shared<BasicCommand>& command) {
    const auto offers = command.as<OffersNotification>();
    if (!offers) return;
    endTime = offers->specialOffers ? offers->specialOffers->expireTime : 0;
    Get<Dao::GameSettingsDao>()->StoreGameSettings();
    const auto& menu = *Get<GUI::AppMenu>()->mainMenu;
    GUI::Offers::DropUnreadable(offers->specialOffers);
    if (Settings::GameSettings::OfferButtonInMapMenu) menu.offersPopup->InitByNotify(offers->specialOffers);
    menu.bankMenu->InitSpecialOfferSection(offers->specialOffers);
    menu.bankMenu->InitStarterOfferResource(offers->actualStarterOffer);
    menu.firstPaymentOfferPopup->InitByNotify(offers->firsPaymentRewardOffer);
}

}  // namespace Korvath::Network::Controllers
