#pragma once

#include <string>
#include <vector>

#include "features/economy/BankMessage.h"
#include "features/economy/Prices.h"
#include "protocol/AwardsNames.h"
#include "protocol/Enums.h"
#include "protocol/RewardsNames.h"
#include "protocol/ShopNames.h"
#include "runtime/base/Signal.h"

namespace Korvath::Dao {
class UserProfileDao;
}
namespace Korvath::Model::Price {
struct PriceComponent;
}

namespace Korvath::GUI::Bank {

// The way by which products are bought, and by which everything that is given or paid changes the profile. What a
// product costs, and whether the player has it, stands in Prices.h; the keys of products in PaymentKeys.h.
class ProductReceivingService {
public:
    using ErrorEnum = Generated::Korvath::Messages::ErrorEnum;
    using PurchaseResponse = Generated::Korvath::Messages::Server::PurchaseResponse;
    using RepeatAwardResponse = Generated::Korvath::Messages::Server::RepeatAwardResponse;
    using Award = Generated::Korvath::Messages::Structures::GenericAwardStructure;
    using AdsAndOffers = Generated::Korvath::Messages::Structures::AdsAndOffersStructure;
    using EpicStatus = Generated::Korvath::Messages::Structures::GuaranteedEpicAwardStatus;
    using BuyCallback = Runtime::Action<const Shared<PurchaseResponse>&, const Product&>;
    using CoinsCallback = Runtime::Action<const Shared<PurchaseResponse>&>;
    using RepeatCallback = Runtime::Action<const Shared<RepeatAwardResponse>&>;
    using FailCallback = Runtime::Action<ErrorEnum>;

    ProductReceivingService();

    // Pays with that kind of the product's prices. `paymentKey` stands for the product's own; any number of purchases
    // may be under way. Real money isn't taken: such a product ends
    // with PURCHASE_ERROR at once, unless it is received for nothing.
    void ReceiveProduct(const Product& product, WithdrawKindEnum priceKind, BuyCallback onSuccess, FailCallback onFail,
                        std::string paymentKey = {}, bool sentFromBackground = false);

    // So many coins for credits. A refusal is shown to the player here.
    void CoinExchange(int32_t needToBuy, CoinsCallback onCoinExchangeSucces, FailCallback onFail);
    int32_t GetCoinExchangePrice(int32_t needToBuy) const;
    Product CoinExchangeResource() const;

    // Awards once more: those of the last run, and those of player levels. Failures are shown to the player here,
    // unless `onFail` does it.
    void RepeatLastChapterRunAwardByAdsRequest(BuyCallback onSuccess, FailCallback onFail = BankMessage::onError);
    void RepeatLastChapterRunAwardByCreditsRequest(BuyCallback onSuccess, FailCallback onFail = BankMessage::onError);
    // When only the answer got lost, and the crystals have come, an empty one is handed on.
    void RepeatLevelUpAwardRequest(const std::vector<int32_t>& levels, RepeatCallback onSuccesRepeatAward,
                                   FailCallback onFail = BankMessage::onError);

    // What the server gave. Counters and statuses that are missing stay as they are. Stores the profile and refreshes
    // the screens.
    void InitProfile(const List<Shared<Award>>& awards, const Shared<AdsAndOffers>& adsAndOffers,
                     const List<Slot<EpicStatus>>& guaranteedEpicAwardStatus, bool updateCredits,
                     bool sendEarnVirtualCurrencyEventByExp);
    void AddAward(const Award& award);  // the caller stores the profile

    // Each stores the profile. After a purchase some kinds stay until the next check-in brings the server's numbers.
    void SubtractPrice(const Product& product, WithdrawKindEnum priceKind);
    void SubtractPrice(const Product& product, int32_t priceValue, WithdrawKindEnum priceKind);
    void SubtractPrice(const Model::Price::Price& price);
    void SubtractPriceComponent(const Model::Price::PriceComponent& priceComponent);

    static std::string GetClientLocalTime();

    Runtime::Signal<const List<Shared<Award>>&> OnAwardsReceived;  // to show to the player

private:
    using PurchaseRequest = Generated::Korvath::Messages::Client::PurchaseRequest;

    Shared<PurchaseRequest> NewRequest(std::string paymentKey, WithdrawKindEnum priceKind) const;
    void OnPurchaseResponse(const Shared<PurchaseResponse>& response, const Product& product,
                            WithdrawKindEnum priceKind, const BuyCallback& onSuccess, const FailCallback& onFail);
    static void OnResponseFailed(ErrorEnum error, std::string_view errorMessage, const FailCallback& onFail);
    void OnCoinExchangeResponse(const Shared<PurchaseResponse>& response, int32_t price, const CoinsCallback& onSuccess,
                                const FailCallback& onFail);
    static void OnCoinExchangeFailed(ErrorEnum error, std::string_view errorMessage, const FailCallback& onFail);
    void Withdraw(const Product& product, int32_t value, WithdrawKindEnum kind);
    void UseAttempt(const Product& product);
    void Withdraw(const Model::Price::PriceComponent& component);

    UserProfile* profile;
    Dao::UserProfileDao* userProfileDao;
};

}  // namespace Korvath::GUI::Bank
