/*
 * Sorts out which special offers can be shown and fills the cell of one. DropUnreadable puts each
 * active structure to the test and sets those that fail to null, ActiveOffers makes resources of
 * the rest, and Offer::Init shows such a resource with its sale, price and rewards. Whether it is
 * paid for with money or a video decides how the price looks. A tap hands the resource to the
 * stored callback.
 */
#include "gui/bank/Offer.h"

#include <algorithm>

#include "data/Products.h"
#include "data/ResourceManager.h"
#include "features/advertising/Videos.h"
#include "gui/Shortcuts.h"
#include "gui/economy/IconsHelper.h"
#include "protocol/Shop.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Style.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameSettings.h"
#include "windows/CashPrice.h"
#include "windows/NotificationLabel.h"
#include "windows/PaymentHelper.h"
#include "windows/RarityHelper.h"

namespace Korvath::GUI::Offers {

using ::Korvath::Common::ResourceRarity;
using Resources::Payments::SpecialOfferResource;
using Runtime::Localisation::translate;
using Utils::PaymentHelper;

namespace {

Runtime::Color GlowOf(ResourceRarity rarity) {
    constexpr std::pair<ResourceRarity, Runtime::Color> GLOW_COLORS_BY_RARITY[] = {
        {ResourceRarity::COMMON, {1, 0.9411765f, 0.02745098f}},
        {ResourceRarity::GREAT, {1, 0.9411765f, 0.02745098f}},
        {ResourceRarity::RARE, {0.1960784f, 1, 0.827451f}},
        {ResourceRarity::EPIC, {0.6627451f, 0.6196079f, 1}},
        {ResourceRarity::ANCIENT, {0.9960784f, 0.2431373f, 0.9607843f}},
    };
    // These colours go before those of RarityHelper, which is asked only about a rarity that isn't
    // in the table.
    for (const auto& [known, color] : GLOW_COLORS_BY_RARITY)
        if (known == rarity) return color;
    return Utils::RarityHelper::GetGlowColor(rarity);
}

void CheckOffer(const Generated::Korvath::Messages::Structures::OfferStructure& structure) {
    using Generated::Korvath::Common::WithdrawKindEnum;
    // A resource made only for the test, so that whatever throws while it is built does so here
    // and not in the middle of filling a cell.
    const auto offer = makeShared<SpecialOfferResource>(structure);
    // The result isn't needed. The call has the same arguments as the one in ShowContents, so
    // rewards that can't be read come to light now.
    PaymentHelper::ExtractPaymentParams(offer->paymentParams, 1);
    if (!offer->IsPayment() && !Bank::HasPriceByKind(Bank::Product(offer), WithdrawKindEnum::ADVERTISING))
        throw Runtime::ArgumentError("it can be had neither for money nor for a video");
}

}  // namespace

void DropUnreadable(const SpecialOffers& offers) {
    if (!offers) return;
    for (auto& offer : offers->offers) {
        // Inactive offers aren't tested, as ActiveOffers passes over them too.
        if (!offer || !offer->isActive) continue;
        try {
            CheckOffer(*offer);
        } catch (const Runtime::Error& error) {
            Runtime::Console::error("The offer {0} can't be shown: {1}", offer->paymentKey, error.what());
            // Set to null and not erased, which would upset the loop over the list; ActiveOffers
            // skips nulls. The message above still needs the key, so this comes last.
            offer = nullptr;
        }
    }
}

OfferResources ActiveOffers(const SpecialOffers& offers) {
    OfferResources active;
    if (!offers) return active;
    for (const auto& offer : offers->offers)
        if (offer && offer->isActive) active.push_back(makeShared<SpecialOfferResource>(*offer));
    // Without videos an offer that isn't paid for with money couldn't be bought, so it isn't
    // listed.
    if (!Advertising::AreVideosOffered()) std::erase_if(active, [](const auto& offer) { return !offer->IsPayment(); });
    return active;
}

void RemoveByKey(OfferResources& offers, std::string_view paymentKey) {
    const auto found = std::ranges::find_if(offers, [&](const auto& offer) { return offer->paymentKey == paymentKey; });
    // Takes out the first match only; an unknown key changes nothing.
    if (found != offers.end()) offers.erase(found);
}

void OfferCell::describe(Runtime::Fields& fields) {
    CommonRewardCell::describe(fields);
    fields.ref("heroIcon", heroIcon);
}

void OfferCell::Init(std::string_view key, std::string_view value, ResourceRarity rarity, int32_t heroId) {
    CommonRewardCell::Init(key, value, rarity);
    heroIcon->setPicture(Utils::IconsHelper::GetHeroIcon(heroId));
    // An id of 0 or less stands for a reward without a hero, and the icon is hidden.
    heroIcon->object().setActive(heroId > 0);
}

void OfferCell::Hide() { object().setActive(false); }

void Offer::describe(Runtime::Fields& fields) {
    fields.ref("Title", Title);
    fields.ref("Button", Button);
    fields.ref("Back", Back);
    fields.ref("GlowSprite", GlowSprite);
    fields.ref("Price", Price);
    fields.ref("SaleValue", SaleValue);
    fields.ref("DiscountPrice", DiscountPrice);
    fields.ref("PriceIcon", PriceIcon);
    fields.ref("label", label);
    fields.ref("Cells", Cells);
    fields.optional("Effects", Effects);
}

void Offer::Init(const Resource& offer, const Bank::CellCallback& callback) {
    // The resource has to be in place before ShowSale, ShowPrice and ShowContents, which all read
    // it.
    resource = offer;
    buyCallback = callback;
    ShowSale();
    const std::string rarity = Runtime::toLower(Runtime::nameOf(resource->value));
    Back->setPicture(resources().GetSprite("offer_back_" + rarity));
    GlowSprite->setColor(GlowOf(resource->value));
    Title->setText(translate(resource->nameKey));
    ShowPrice();
    Button->setHandler({this, &Offer::OnButtonClick});
    ShowContents();
}

void Offer::ShowSale() {
    const int32_t multiplier = PaymentHelper::GetSaleMultiplier(*resource);
    SaleValue->setText(Runtime::format("{0}x", multiplier));
    // The old price is worked out backwards from the present one: at 5.00 and a multiplier of 3
    // the label reads "3x" and the old price 15.00.
    DiscountPrice->setText(Utils::CashPrice(resource->cashPrice * multiplier));
    // The limit is held against defaultPrice, not the cashPrice that is displayed. If it were 100,
    // a default price of 40 with multiplier 3 would come to 120 and hide the old price.
    DiscountPrice->object().setActive(resource->defaultPrice * multiplier <=
                                      Runtime::Decimal(Settings::GameSettings::MaxDiscountPriceForShowOldPrice));
    // This switches the parents, so for a video offer the old price disappears even if the line
    // above made it active.
    for (const auto& text : {SaleValue, DiscountPrice}) text->object().parent()->setActive(resource->IsPayment());
}

void Offer::ShowPrice() {
    const bool byVideo = !resource->IsPayment();
    Price->setText(byVideo ? translate("Get") : Utils::CashPrice(resource->cashPrice));
    PriceIcon->object().setActive(byVideo);
    Button->object().get<Runtime::Image>()->look = Runtime::Style::look(byVideo ? "video" : "secondary");
    label->SetActive(byVideo);
    // Icon and label were switched off above for an offer paid for with money, so they need no
    // contents.
    if (!byVideo) return;
    PriceIcon->setPictureAndSize(Utils::IconsHelper::GetAdsOrPremiumIcon());
    label->SetMessageOnRedBubble("!");
}

void Offer::ShowContents() {
    // Hidden first, so that a cell filled for an earlier offer with more rewards doesn't stay on.
    for (const auto& cell : Cells) cell->Hide();
    const auto rewards = PaymentHelper::ExtractPaymentParams(resource->paymentParams, 1);
    // The shorter list sets the end: with 4 cells and 6 rewards the last 2 rewards aren't shown,
    // with 2 rewards the last 2 cells stay hidden.
    for (size_t i = 0; i < std::min(Cells.size(), rewards.size()); ++i)
        Cells[i]->Init(rewards[i].Key, rewards[i].Value, rewards[i].MinRarityChance, rewards[i].HeroId);
}

void Offer::ReturnEffects() {
    // Hangs the effects under the offer's own object again, wherever they were moved in the
    // meantime.
    for (const auto& effect : Effects) effect->setParent(&object());
}

void Offer::OnButtonClick() { buyCallback(Bank::Product(resource), Runtime::Vector2()); }

// Needs an earlier Init, and the reference points into the resource, so it shouldn't be kept
// beyond the next one.
const Text& Offer::GetPaymentKey() const { return resource->paymentKey; }

}  // namespace Korvath::GUI::Offers

template struct Runtime::Registered<Korvath::GUI::Offers::Offer>;
template struct Runtime::Registered<Korvath::GUI::Offers::OfferCell>;
