#pragma once

#include <vector>

#include "data/ProductsNames.h"
#include "gui/bank/BankCells.h"
#include "gui/economy/CommonRewardCell.h"
#include "protocol/EnumsNames.h"
#include "protocol/ShopNames.h"

namespace Korvath::GUI::Offers {

using OfferResources = std::vector<Shared<Resources::Payments::SpecialOfferResource>>;
using SpecialOffers = Shared<Generated::Korvath::Messages::Structures::SpecialOffersStructure>;

// Takes out what no cell could show, and says so.
void DropUnreadable(const SpecialOffers& offers);
OfferResources ActiveOffers(const SpecialOffers& offers);
void RemoveByKey(OfferResources& offers, std::string_view paymentKey);  // the first one

class OfferCell : public CommonRewardCell {
public:
    void Init(std::string_view key, std::string_view value, ::Korvath::Common::ResourceRarity rarity, int32_t heroId);
    void Hide();

    void describe(Runtime::Fields& fields) override;

private:
    using CommonRewardCell::Init;

    Runtime::Ref<Runtime::Image> heroIcon;
};

// One special offer, in the bank and in its popup.
class Offer : public Runtime::Component {
public:
    using Resource = Shared<Resources::Payments::SpecialOfferResource>;

    void Init(const Resource& resource, const Bank::CellCallback& buyCallback);
    // What reaches beyond the offer and may lie in front of its neighbours.
    const std::vector<Runtime::Ref<Runtime::SceneObject>>& GetEffects() const { return Effects; }
    void ReturnEffects();
    void OnButtonClick();
    const Text& GetPaymentKey() const;

    void describe(Runtime::Fields& fields) override;

private:
    void ShowSale();
    void ShowPrice();
    void ShowContents();

    Runtime::Ref<Runtime::Text> Title, Price, SaleValue, DiscountPrice;
    Runtime::Ref<Runtime::Button> Button;
    Runtime::Ref<Runtime::Image> Back, GlowSprite, PriceIcon;
    Runtime::Ref<Common::NotificationLabel> label;
    std::vector<Runtime::Ref<OfferCell>> Cells;
    std::vector<Runtime::Ref<Runtime::SceneObject>> Effects;
    Bank::CellCallback buyCallback;
    Resource resource;
};

}  // namespace Korvath::GUI::Offers
