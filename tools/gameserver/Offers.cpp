/*
 * Puts together the offers a player is shown and notes which daily ones he has taken. OffersOf
 * joins three sources: the special offers table, the numbered starter bundles and the reward for a
 * first payment. TakeOffer writes the day into the player's notes, and OffersOf reads it back to
 * switch that offer off until the next day. Bundles and the reward depend on the profile's
 * offerPayments instead.
 */
#include "gameserver/Offers.h"

#include <algorithm>

#include "data/DataProvider.h"
#include "data/Products.h"
#include "data/ResourceManager.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "gameserver/Clock.h"
#include "protocol/Profile.h"
#include "services/GameRegister.h"

namespace GameServer {

using Generated::Korvath::Messages::Server::OffersNotification;
using Generated::Korvath::Messages::Structures::OfferStructure;
using Generated::Korvath::Messages::Structures::SpecialOffersStructure;
using Runtime::Value;
using namespace Korvath::GUI::Bank;

namespace {

const auto& allProducts() {
    return Korvath::GameRegister::Get<Korvath::Resources::ResourceManager>()->GetPaymentResources();
}

// The last day on which the player took each offer.
bool isTaken(const Player& player, const std::string& paymentKey) {
    const Value* days = player.notes.get("offers");
    const Value* day = days ? days->get(paymentKey) : nullptr;
    // Compares day numbers, so nothing has to be cleared at midnight: an offer noted on day 100 is
    // free again on day 101.
    return day && day->toWhole() == Now() / DAY;
}

Shared<OfferStructure> offerOf(const Product& product) {
    const auto offer = Quorvane::makeShared<OfferStructure>();
    offer->id = product->id;
    offer->paymentKey = product->paymentKey;
    offer->nameKey = product->nameKey;
    offer->priceString = product->priceString;
    offer->paymentParams = product->paymentParams;
    offer->isActive = true;
    return offer;
}

bool isBought(const Player& player, const std::string& paymentKey) {
    const auto& counters = player.profile->adsAndOffersStructure;
    return counters && counters->offerPayments.contains(paymentKey);
}

// The first one that he hasn't bought; none when he has them all.
Shared<OfferStructure> nextStarter(const Player& player) {
    // Stops at the first number without a product, so bundles must be numbered without gaps: if 2
    // were missing, 3 would not be reached.
    for (int32_t number = 1;; ++number) {
        const std::string key = BUNDLE_STARTER_PAYMENT_NAME + ("." + std::to_string(number));
        const auto* product = allProducts().get(key);
        if (!product) return nullptr;
        if (!isBought(player, key)) return offerOf(*product);
    }
}

Shared<OfferStructure> rewardForPaying(const Player& player) {
    if (isBought(player, FIRST_PAYMENT_REWARD_PAYMENT_NAME)) return nullptr;
    const auto offer = offerOf(FindProduct(FIRST_PAYMENT_REWARD_PAYMENT_NAME));
    // Until he has paid, he sees the reward but can't take it.
    offer->isActive = player.profile->lastPaymentTime != 0;
    return offer;
}

}  // namespace

Shared<OffersNotification> OffersOf(const Player& player) {
    const auto shelf = Quorvane::makeShared<SpecialOffersStructure>();
    // The start of the next day, which is also when isTaken lets go of today's offers.
    shelf->expireTime = (Now() / DAY + 1) * DAY;
    for (const auto& row : DataProvider::Instance()->SpecialOfferResources) {
        const auto offer = Quorvane::makeShared<OfferStructure>();
        offer->id = row.id;
        offer->paymentKey = row.paymentKey;
        offer->nameKey = row.nameKey;
        offer->priceString = row.priceString;
        offer->paymentParams = row.paymentParams;
        offer->value = row.value;
        offer->isActive = !isTaken(player, row.paymentKey);
        shelf->offers.push_back(offer);
    }
    const auto offers = Quorvane::makeShared<OffersNotification>();
    offers->specialOffers = shelf;
    offers->actualStarterOffer = nextStarter(player);
    offers->firsPaymentRewardOffer = rewardForPaying(player);
    return offers;
}

// Only notes the offer as taken; paying and granting are left to the caller.
ErrorEnum TakeOffer(Player& player, std::string_view paymentKey) {
    const auto& rows = DataProvider::Instance()->SpecialOfferResources;
    if (std::ranges::none_of(rows, [&](const auto& row) { return row.paymentKey == paymentKey; }))
        return ErrorEnum::OFFER_NOT_FOUND_OR_EXPIRED;
    const std::string key(paymentKey);
    if (isTaken(player, key)) return ErrorEnum::OFFER_ALREADY_CONSUMED;
    Value& days = player.notes["offers"];
    // The first offer he takes finds no map here yet.
    if (!days.isMap()) days = Value::Map();
    // Replaces the day of an earlier taking, so the map holds one entry for each offer.
    days.toMap().set(key, Now() / DAY);
    return ErrorEnum::OK;
}

}  // namespace GameServer
