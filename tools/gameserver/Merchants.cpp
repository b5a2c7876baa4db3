/*
 * Stocks merchants for a player and sells from their shelves, all of it kept in the player's
 * profile. SendMerchants adds a merchant for each type that the profile lacks: each hero gets a
 * shelf, and each slot on it is filled from a row drawn by weight. Goods and prices are settled at
 * that moment, so BuyFromMerchant draws nothing: it picks the hero, finds his shelf, takes the
 * payment, marks the slot and grants what lies there.
 */
#include "gameserver/Merchants.h"

#include <algorithm>

#include "data/DataProvider.h"
#include "data/Price.h"
#include "data/Products.h"
#include "gameserver/Gifts.h"
#include "runtime/base/Random.h"

namespace GameServer {

using namespace Generated::Korvath::Messages::Structures;
using Generated::Korvath::Common::MerchantType;
using Generated::Korvath::Messages::Client::MerchantPurchaseRequest;
using Korvath::Resources::Merchant::MerchantSlotResource;
using Quorvane::makeShared;

namespace {

constexpr int32_t FEWEST_GOODS = 2, MOST_GOODS = 4;
// The cap ends the search when a row has too few different goods to offer; the last one drawn then
// stays, though it is a duplicate.
constexpr int MOST_DRAWS = 100;  // until one comes that doesn't lie there yet

// Weights 3 and 1 make a list of four pointers, so the first row comes up three times in four, and
// a row of weight 0 can't come up. A weight must not be negative, as the cast would make it
// enormous.
const MerchantSlotResource* drawRow(MerchantType type, int32_t slot) {
    std::vector<const MerchantSlotResource*> rows;  // each as often as its weight says
    for (const auto& row : DataProvider::Instance()->MerchantSlotResources)
        if (row.merchantType == type && row.slot == slot)
            rows.insert(rows.end(), static_cast<size_t>(row.slotWeight), &row);
    return rows.empty() ? nullptr
                        : rows[static_cast<size_t>(Runtime::Random::whole(0, static_cast<int32_t>(rows.size())))];
}

Shared<GenericAwardStructure> drawGood(const MerchantSlotResource& row, int32_t chapter, int32_t heroId) {
    const std::string items = "RANDOM_EQUIP:{count:1, chances:[" + std::string(Runtime::nameOf(row.rarity)) + ":1]}";
    auto good = Draw(row.merchantType == MerchantType::SCROLL ? "RANDOM_SCROLL:1" : items, chapter, heroId).at(0);
    // The drawn count is replaced: base 10 and step 5 make 20 in chapter 3.
    good->count = row.countBase + row.countChapterStep * (chapter - 1);
    return good;
}

Shared<MerchantSlotStructure> newSlot(const MerchantSlotResource& row, int32_t chapter, int32_t heroId) {
    const auto slot = makeShared<MerchantSlotStructure>();
    const auto good = drawGood(row, chapter, heroId);
    const auto unitPrice = Korvath::Model::Price::Price().ParseText(row.unitPriceString).Item(0);
    slot->withdraw = GenericWithdrawStructure();
    slot->withdraw->withdrawKind = unitPrice.priceKind;
    // The slot is sold whole, so a unit price of 5 for 20 pieces asks 100. Just the first price in
    // the row's text counts.
    slot->withdraw->count = unitPrice.amount * good->count;
    slot->awards = std::vector{good};
    return slot;
}

bool liesOn(const MerchantChapterStructure& shelf, const MerchantSlotStructure& slot) {
    return std::ranges::any_of(
        shelf.slots, [good = slot.awards[0]->itemId](const auto& other) { return other->awards[0]->itemId == good; });
}

// For whatever chapter he is met in.
Shared<MerchantChapterStructure> newShelf(MerchantType type, int32_t chapter, int32_t heroId) {
    const auto offer = makeShared<MerchantChapterStructure>();
    offer->heroId = static_cast<int16_t>(heroId);
    // The upper bound is exclusive, hence the + 1: two, three or four goods.
    const int32_t goods = Runtime::Random::whole(FEWEST_GOODS, MOST_GOODS + 1);
    for (int32_t slot = 1; slot <= goods; ++slot) {
        const auto* row = drawRow(type, slot);
        // A slot without rows leaves no hole. If slot 2 has none, the good of slot 3 lies second,
        // and sell counts by that position.
        if (!row) continue;
        auto drawn = newSlot(*row, chapter, heroId);
        // Draws again from the same row, so the slot keeps its rarity and price rule.
        for (int draws = 1; draws < MOST_DRAWS && liesOn(*offer, *drawn); ++draws)
            drawn = newSlot(*row, chapter, heroId);
        offer->slots.push_back(drawn);
    }
    return offer;
}

Shared<MerchantStructure> newMerchant(MerchantType type, const UserProfileStructure& profile) {
    const auto merchant = makeShared<MerchantStructure>();
    merchant->type = type;
    merchant->slotsByChapter = Quorvane::Empty{};
    for (const auto& hero : profile.heroes)
        if (hero) merchant->slotsByChapter.push_back(newShelf(type, profile.currentChapter, hero->id));
    return merchant;
}

// The shelf that the player sees.
Shared<MerchantChapterStructure> findOffer(const Player& player, const MerchantPurchaseRequest& request) {
    for (const auto& merchant : player.profile->merchants) {
        if (!merchant || merchant->type != request.merchantType) continue;
        for (const auto& offer : merchant->slotsByChapter)
            if ((offer->chapter == 0 || offer->chapter == request.chapter) &&
                (offer->heroId == 0 || offer->heroId == player.profile->currentHeroId))
                return offer;
    }
    return nullptr;
}

ErrorEnum sell(UserProfileStructure& profile, const Shared<MerchantChapterStructure>& offer, int32_t slotNum,
               Awards& awards) {
    if (!offer) return ErrorEnum::MERCHANT_NOT_FOUND;
    // Slots count from 1. A slotNum of 0 or less wraps round to a huge index, which the next check
    // refuses.
    const auto index = static_cast<size_t>(slotNum) - 1;
    if (index >= offer->slots.size()) return ErrorEnum::MERCHANTS_SLOT_NOT_FOUND;
    MerchantSlotStructure& slot = *offer->slots[index];
    if (slot.consumed) return ErrorEnum::MERCHANTS_SLOT_ALREADY_CONSUMED;
    const ErrorEnum lack = Pay(profile, slot.withdraw->withdrawKind, slot.withdraw->count);
    if (lack != ErrorEnum::OK) return lack;
    // Marked only after Pay has succeeded, so a player who lacks the money can come back for it.
    slot.consumed = true;
    awards = slot.awards;
    Grant(profile, awards);
    return ErrorEnum::OK;
}

}  // namespace

void SendMerchants(Player& player) {
    auto& merchants = player.profile->merchants;
    for (const auto& sent : DataProvider::Instance()->MerchantResources) {
        // Who can't reach his gear yet would spend his first coins on scrolls for nothing.
        if (sent.type == MerchantType::SCROLL && !player.profile->inventoryBeenUnlocked) continue;
        // A merchant who is there already stays as he is, with his consumed slots and the counts
        // of the chapter he was made in.
        if (std::ranges::none_of(merchants, [&](const auto& other) { return other && other->type == sent.type; }))
            merchants.push_back(newMerchant(sent.type, *player.profile));
    }
}

void BuyFromMerchant(Player& player, const MerchantPurchaseRequest& request,
                     Generated::Korvath::Messages::Server::MerchantPurchaseResponse& response) {
    // Has to come before findOffer, which looks for the shelf of the current hero.
    ChooseHero(*player.profile, request.heroId);
    response.merchantType = request.merchantType;
    response.slotNum = request.slotNum;
    response.awards = Quorvane::Empty{};
    response.errCode =
        static_cast<int32_t>(sell(*player.profile, findOffer(player, request), request.slotNum, response.awards));
}

}  // namespace GameServer
