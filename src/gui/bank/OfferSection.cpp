/*
 * Fills the starter offer's section of the bank from one product and hands a tap on its button to
 * the bank's callback. InitByResource is the way in: it stores the product and the callback first,
 * because the three Show methods and the button's handler read them from the members. The cells
 * are all hidden and then filled again from the product's rewards, so the same section can take
 * another product later without keeping anything of the last one.
 */
#include "gui/bank/OfferSection.h"

#include <algorithm>

#include "data/DesignText.h"
#include "gui/economy/CommonRewardCell.h"
#include "gui/economy/IconsHelper.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameSettings.h"
#include "windows/CashPrice.h"
#include "windows/PaymentHelper.h"
#include "windows/RarityHelper.h"

namespace Korvath::GUI::Bank {

using ::Korvath::Common::ResourceRarity;
using Runtime::Localisation::translate;
using Utils::PaymentHelper;

void OfferCellBehaviour::describe(Runtime::Fields& fields) {
    BaseCellBehaviour::describe(fields);
    fields.ref("heroIcon", heroIcon);
    fields.ref("commonRewardCell", commonRewardCell);
    fields.ref("ValueText", ValueText);
    fields.optional("Effects", Effects);
}

void OfferCellBehaviour::Init(std::string_view key, std::string_view value, ResourceRarity rarity, int32_t heroId) {
    SetVisible(true);
    // A value of 5 is shown as "x5".
    ValueText->setText("x" + std::string(value));
    commonRewardCell->Init(key, value, rarity);
    const auto type = Runtime::parseEnum<Resources::Payments::PaymentType>(key);
    // This comes after commonRewardCell->Init, so that for equipment the text ends up active
    // whatever that call did to it. A key that names no payment type is left alone.
    if (type && PaymentHelper::IsEquipment(*type)) ValueText->object().setActive(true);
    heroIcon->setPicture(Utils::IconsHelper::GetHeroIcon(heroId));
    // An id of 0 or less means that the reward belongs to no hero.
    heroIcon->object().setActive(heroId > 0);
}

void OfferCellBehaviour::Hide() { SetVisible(false); }

void OfferCellBehaviour::SetVisible(bool visible) {
    object().setActive(visible);
    // The effects are switched one by one along with the cell's own object, or they would stay
    // behind when the cell is hidden.
    for (const auto& effect : Effects) effect->setActive(visible);
}

void OfferSection::describe(Runtime::Fields& fields) {
    BaseBankSection::describe(fields);
    fields.ref("TitleText", TitleText);
    fields.ref("DescriptionText", DescriptionText);
    fields.ref("SaleValueText", SaleValueText);
    fields.ref("BuyButtonText", BuyButtonText);
    fields.ref("DiscountPrice", DiscountPrice);
    fields.ref("Cells", Cells);
    fields.ref("coloredBackImages", coloredBackImages);
    fields.optional("offerButton", offerButton);
}

void OfferSection::InitByResource(const Product& product, const CellCallback& callback) {
    resource = product;
    buyCallback = callback;
    ShowPrice();
    // The button is optional in describe; without it the one on the section's own object is used.
    // One of the two has to exist, since the next line uses it unchecked.
    if (!offerButton) offerButton = object().get<Runtime::Button>();
    offerButton->setHandler({this, [this] { buyCallback(resource, Runtime::Vector2()); }});
    ShowContents();
    ShowNumber();
}

void OfferSection::ShowPrice() {
    SaleValueText->setText(Runtime::format("{0}x", SALE));
    DiscountPrice->setText(Utils::CashPrice(resource->cashPrice * SALE));
    // A product exactly at the limit still shows its old price; only above it the text is hidden.
    DiscountPrice->object().setActive(resource->defaultPrice * SALE <=
                                      Runtime::Decimal(Settings::GameSettings::MaxDiscountPriceForShowOldPrice));
    BuyButtonText->setText(translate("Buy") + " " + Utils::CashPrice(resource->cashPrice));
}

void OfferSection::ShowContents() {
    for (const auto& cell : Cells) cell->Hide();
    const auto rewards = PaymentHelper::ExtractPaymentParams(resource->paymentParams, 1);
    std::vector<std::string> contents;
    for (const auto& reward : rewards) {
        contents.push_back(translate(reward.Key) + " X" + reward.Value);
        // COMMON is left unsaid, any other rarity follows in brackets and in small letters.
        if (reward.MinRarityChance != ResourceRarity::COMMON)
            contents.back() += " (" + Runtime::toLower(Utils::RarityHelper::Localize(reward.MinRarityChance)) + ")";
    }
    // With 6 rewards and 4 cells the last 2 get no cell but are still named in the description;
    // with 3 rewards the fourth cell stays hidden.
    for (size_t i = 0; i < std::min(Cells.size(), rewards.size()); ++i)
        Cells[i]->Init(rewards[i].Key, rewards[i].Value, rewards[i].MinRarityChance, rewards[i].HeroId);
    DescriptionText->setText(translate("Contains") + " <b>" + Runtime::join(", ", contents) + "</b>");
}

// Each offer but the first one names its number, and every other one is green.
void OfferSection::ShowNumber() {
    const int32_t code = Resources::readWhole(resource->codePayment, resource->paymentKey);
    // Number 1 is odd and gets the default colour, number 2 the other one.
    for (const auto& back : coloredBackImages) back->setColor(code % 2 != 0 ? DEFAULT_BACK_COLOR : OTHER_BACK_COLOR);
    TitleText->setText(code == 1 ? translate("FirstStarterPackTitle")
                                 : Runtime::format(translate("OthersStarterPackTitle"), code));
}

}  // namespace Korvath::GUI::Bank

template struct Runtime::Registered<Korvath::GUI::Bank::OfferSection>;
template struct Runtime::Registered<Korvath::GUI::Bank::OfferCellBehaviour>;
