#pragma once

#include <functional>
#include <string_view>

#include "gui/bank/BankCells.h"
#include "gui/menu/MainMenuTab.h"
#include "protocol/EnumsNames.h"
#include "protocol/ShopNames.h"
#include "runtime/scene/Routine.h"

namespace Korvath::Advertising {
struct Placement;
}
namespace Korvath::GUI::Common {
class NestedScrollRect;
}

namespace Korvath::GUI::Bank {

class BaseBankSection;
class ChestSection;
class CoinsSection;
class CrystalsSection;
class OfferSection;
class PremiumSubscriptionBehaviour;
class RunesSection;
class SpecialOfferSection;

// The shop. Its goods, and whatever costs money anywhere, are bought through it.
class BankMenu : public Main::MainMenuTab {
public:
    using OfferStructure = Generated::Korvath::Messages::Structures::OfferStructure;
    using SpecialOffersStructure = Generated::Korvath::Messages::Structures::SpecialOffersStructure;
    static constexpr float REFRESH_INTERVAL = 60, ONE_SECOND_INTERVAL = 1;
    static constexpr float BUTTON_TWEEN_TIME = 0.4f;  // from the answer to the chest

    // The shelves follow the profile and the products. While nobody sees them they are only marked.
    void Init();
    void Refresh();

    // Pays with what the product offers first. The position is that of the cell, or zero.
    void OnCellClick(const Product& product, Runtime::Vector2 cellPosition);
    void BuyByPriceKind(const Product& product, Runtime::Vector2 cellPosition, WithdrawKindEnum priceKind);
    // What came: a popup, or a chest that opens. Nothing during a run.
    void ShowAward(const Product& product, const Awards& awards, Runtime::Vector2 cellPosition,
                   WithdrawKindEnum priceKind, Runtime::Action<> closeCallback = {});

    void HoldPriceBack(const Product& chest);  // whose last key is gone

    // What the server offers. Without a starter offer the last one stays.
    void InitStarterOfferResource(const Shared<OfferStructure>& offer);
    void InitSpecialOfferSection(const Shared<SpecialOffersStructure>& offers);
    const Product& GetStarterOfferResource() const { return starterOfferResource; }
    void RemoveStarterOfferAfterBuy(const Product& product);
    int32_t GetFreeSpecialOffersCount() const;

    bool OffersScrolls(::Korvath::Common::CurrencyType scroll) const;  // of this kind or of any, today

    // For who sends the player here to buy.
    void ScrollToTop();
    void ScrollToOffers();  // of the day. Without any it stays
    void ScrollToCrystals();
    void ScrollToCoins();
    void ScrollToRunes();

    void OnOfferwallClick();
    void UpdatePremiumSubscriptionItem();

    void describe(Runtime::Fields& fields) override;
    void onEnabled() override;
    void onStarted() override;
    void onFrame() override;

private:
    using ErrorEnum = Generated::Korvath::Messages::ErrorEnum;

    bool IsSeen() const;
    void Fill();
    void Watch(const Advertising::Placement& placement, const std::function<void()>& watched);
    void Pay(const Product& product, Runtime::Vector2 cellPosition, WithdrawKindEnum priceKind);
    void ReceiveByVideo(const Product& product, Runtime::Vector2 cellPosition, WithdrawKindEnum priceKind);
    void Receive(const Product& product, WithdrawKindEnum priceKind,
                 const std::function<void(const Awards&)>& onReceived);
    void OnReceiveProductFail(ErrorEnum error);
    void SellAgain();
    void RemoveOffer(std::string_view paymentKey);
    void PresentChest(const Product& chest, const Awards& awards, WithdrawKindEnum priceKind,
                      const Runtime::Action<>& closeCallback);
    void ScrollTo(BaseBankSection& section, bool toItsHead = false);
    Runtime::Routine Tick();
    Runtime::Routine Scroll(Runtime::Ref<BaseBankSection> section, bool toItsHead);

    Runtime::Ref<Runtime::SceneObject> content;  // hidden while the tab is out of view
    Runtime::Ref<OfferSection> StarterOfferSection;
    Runtime::Ref<Bank::SpecialOfferSection> SpecialOfferSection;
    Runtime::Ref<Bank::ChestSection> ChestSection;
    Runtime::Ref<Bank::CrystalsSection> CrystalsSection;
    Runtime::Ref<Bank::CoinsSection> CoinsSection;
    Runtime::Ref<Bank::RunesSection> RunesSection;
    Runtime::Ref<Common::NestedScrollRect> scrollRect;
    Runtime::Ref<PremiumSubscriptionBehaviour> PremiumSubscriptionItem;
    Runtime::Ref<Runtime::SceneObject> OfferwallItem;

    float refreshIntervalCounter = REFRESH_INTERVAL;
    Product starterOfferResource;
    bool canReceiveProduct = true;  // nobody pays twice
    bool stale = true;              // the shelves are older than the profile
};

}  // namespace Korvath::GUI::Bank
