#include "gameserver/Offers.h"

#include <algorithm>

#include "data/DataProvider.h"
#include "gameserver/Clock.h"

namespace GameServer {

using Generated::Korvath::Messages::Server::OffersNotification;
using Generated::Korvath::Messages::Structures::OfferStructure;
using Generated::Korvath::Messages::Structures::SpecialOffersStructure;
using Runtime::Value;

namespace {

constexpr int32_t DAY = 24 * 3600;

// The last day on which the player took each offer.
bool isTaken(const Player& player, const std::string& paymentKey) {
    const Value* days = player.notes.get("offers");
    const Value* day = days ? days->get(paymentKey) : nullptr;
    return day && day->toWhole() == Now() / DAY;
}

}  // namespace

Shared<OffersNotification> OffersOf(const Player& player) {
    const auto shelf = Quorvane::makeShared<SpecialOffersStructure>();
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
    return offers;
}

ErrorEnum TakeOffer(Player& player, std::string_view paymentKey) {
    const auto& rows = DataProvider::Instance()->SpecialOfferResources;
    if (std::ranges::none_of(rows, [&](const auto& row) { return row.paymentKey == paymentKey; }))
        return ErrorEnum::OFFER_NOT_FOUND_OR_EXPIRED;
    const std::string key(paymentKey);
    if (isTaken(player, key)) return ErrorEnum::OFFER_ALREADY_CONSUMED;
    Value& days = player.notes["offers"];
    if (!days.isMap()) days = Value::Map();
    days.toMap().set(key, Now() / DAY);
    return ErrorEnum::OK;
}

}  // namespace GameServer
