#pragma once

#include "features/controllers/AbstractController.h"
#include "features/economy/ProductReceivingService.h"
#include "protocol/EnumsNames.h"
#include "protocol/EquipmentNames.h"
#include "protocol/ItemsNames.h"

namespace Korvath::GUI::Bank {
class LostPayments;
}
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Network::Controllers {

class CheckInController;

// Spends the game's own currencies on what isn't sold in the bank. Whoever asks learns of every end: what the player
// lacks and what the server refuses is shown to him first.
class SpendMoneyController : public AbstractController {
public:
    using ProductReceivingService = GUI::Bank::ProductReceivingService;
    using BuyCallback = ProductReceivingService::BuyCallback;
    using FailCallback = ProductReceivingService::FailCallback;
    using WithdrawKindEnum = Generated::Korvath::Common::WithdrawKindEnum;
    using EquipmentRef = Generated::Korvath::Model::EquipmentRef;
    using TalentCallback = Runtime::Action<ErrorEnum, int32_t>;  // how it ended, the talent
    using UpgradeCallback = Runtime::Action<ErrorEnum, bool>;    // how it ended, whether the profile may have changed

    SpendMoneyController();

    void BuyAbilitySpinByCredits(BuyCallback onSuccess, FailCallback onFail);
    void BuyAbilitySpinByToken(BuyCallback onSuccess, FailCallback onFail);
    // Without `showNetworkError` these two are sent whether the server is in reach or not.
    void BuyAbilitySpinByAds(BuyCallback onSuccess, FailCallback onFail, bool showNetworkError,
                             bool sentFromBackground);
    void BuyNpcAbilityByAds(BuyCallback onSuccess, FailCallback onFail, bool showNetworkError, bool sentFromBackground);
    void BuyNpcAbilityByCredits(BuyCallback onSuccess, FailCallback onFail);
    void BuyOneLifeByCredits(int32_t revivalAttemptNumber, BuyCallback onSuccess, FailCallback onFail);
    void BuyOneLifeByAds(BuyCallback onSuccess, FailCallback onFail);
    void BuyTenCreditsByAds(BuyCallback onSuccess, FailCallback onFail);
    void BuyBattlePassTierByCredits(int32_t tiersCount, BuyCallback onSuccess, FailCallback onFail);
    void Buy(WithdrawKindEnum priceKind, std::string_view paymentResourceName, BuyCallback onSuccess,
             FailCallback onFail, bool showNetworkError, bool sentFromBackground);
    void BuyCoins(int32_t needToBuy, Runtime::Action<bool> buyCoinsCallback);

    // The next level of a talent that the server chooses.
    void BuyTalent(TalentCallback buyTalentCallback);
    void BuyItemUpgrade(const EquipmentRef& itemRef, UpgradeCallback upgradeItemCallback);
    // On the device alone.
    void SpendMoneyOnTalent(int32_t level);

private:
    using UpgradeEquipResponse = Generated::Korvath::Messages::Server::UpgradeEquipResponse;
    using UpgradeTalentResponse = Generated::Korvath::Messages::Server::UpgradeTalentResponse;

    struct Purchase {
        GUI::Bank::Product product;
        WithdrawKindEnum priceKind;
        BuyCallback onSuccess;
        FailCallback onFail;
        bool sentFromBackground;

        void Give() const;
        void Fail(ErrorEnum error) const;
    };

    void Pay(const Purchase& purchase);
    bool Affords(WithdrawKindEnum kind, int32_t price, ErrorEnum lack, const FailCallback& onFail) const;
    ErrorEnum WhyNotUpgradable(const EquipmentRef& itemRef) const;  // OK when it can be upgraded
    void SendUpgrade(const EquipmentRef& itemRef, const UpgradeCallback& callback);
    void HandleBuyTalent(const UpgradeTalentResponse& response, const TalentCallback& callback);
    void HandleUpgradeItemResponse(const UpgradeEquipResponse& response, const EquipmentRef& itemRef,
                                   const UpgradeCallback& callback);

    Resources::ResourceManager* resourceManager;
    ProductReceivingService* productReceivingService;
    GUI::Bank::LostPayments* lostPayments;
    CheckInController* checkInController;
};

}  // namespace Korvath::Network::Controllers
