/*
 * Declares a bank section that shows one starter offer, and the cells for the things in it. The
 * section drives its cells through Init and Hide, and keeps what InitByResource was given for the
 * taps that come later.
 */
#pragma once

#include <string_view>
#include <vector>

#include "data/Products.h"
#include "gui/bank/BankSections.h"

namespace Korvath::GUI {
class CommonRewardCell;
}

namespace Korvath::GUI::Bank {

// One of the things in a starter offer.
class OfferCellBehaviour : public BaseCellBehaviour {
public:
    void Init(std::string_view key, std::string_view value, ::Korvath::Common::ResourceRarity rarity, int32_t heroId);
    void Hide();

    void describe(Runtime::Fields& fields) override;

private:
    using BaseCellBehaviour::Init;
    void SetVisible(bool visible);

    Runtime::Ref<Runtime::Image> heroIcon;
    Runtime::Ref<CommonRewardCell> commonRewardCell;
    Runtime::Ref<Runtime::Text> ValueText;
    std::vector<Runtime::Ref<Runtime::SceneObject>> Effects;
};

// The starter offer.
class OfferSection : public BaseBankSection {
public:
    // White and green, chosen by whether the offer's number is odd or even.
    static constexpr Runtime::Color DEFAULT_BACK_COLOR{1, 1, 1, 1}, OTHER_BACK_COLOR{0, 1, 0, 1};

    void InitByResource(const Product& product, const CellCallback& buyCallback);

    void describe(Runtime::Fields& fields) override;

private:
    // Multiplies the real price into the old one: a price of 5 stands beside 20, under the label
    // "4x".
    static constexpr int32_t SALE = 4;

    void ShowPrice();
    void ShowContents();
    void ShowNumber();

    Runtime::Ref<Runtime::Text> TitleText, DescriptionText, SaleValueText, BuyButtonText, DiscountPrice;
    std::vector<Runtime::Ref<OfferCellBehaviour>> Cells;
    std::vector<Runtime::Ref<Runtime::Image>> coloredBackImages;
    // May be empty until InitByResource has run.
    Runtime::Ref<Runtime::Button> offerButton;
    CellCallback buyCallback;
    Product resource;
};

}  // namespace Korvath::GUI::Bank
