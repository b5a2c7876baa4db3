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
using Korvath::Resources::Merchant::MerchantSlotResource;
using Quorvane::makeShared;

namespace {

constexpr int32_t FEWEST_GOODS = 2, MOST_GOODS = 4;

const MerchantSlotResource* drawRow(MerchantType type, int32_t slot) {
    std::vector<const MerchantSlotResource*> rows;  // each as often as its weight says
    for (const auto& row : DataProvider::Instance()->MerchantSlotResources)
        if (row.merchantType == type && row.slot == slot)
            rows.insert(rows.end(), static_cast<size_t>(row.slotWeight), &row);
    return rows.empty() ? nullptr
                        : rows[static_cast<size_t>(Runtime::Random::whole(0, static_cast<int32_t>(rows.size())))];
}

Shared<GenericAwardStructure> drawGood(const MerchantSlotResource& row, const UserProfileStructure& profile) {
    const std::string items = "RANDOM_EQUIP:{count:1, chances:[" + std::string(Runtime::nameOf(row.rarity)) + ":1]}";
    auto good = Draw(row.merchantType == MerchantType::SCROLL ? "RANDOM_SCROLL:1" : items, profile).at(0);
    good->count = row.countBase + row.countChapterStep * (profile.currentChapter - 1);
    return good;
}

Shared<MerchantSlotStructure> newSlot(const MerchantSlotResource& row, const UserProfileStructure& profile) {
    const auto slot = makeShared<MerchantSlotStructure>();
    const auto good = drawGood(row, profile);
    const auto unitPrice = Korvath::Model::Price::Price().ParseText(row.unitPriceString).Item(0);
    slot->withdraw = GenericWithdrawStructure();
    slot->withdraw->withdrawKind = unitPrice.priceKind;
    slot->withdraw->count = unitPrice.amount * good->count;
    slot->awards = std::vector{good};
    return slot;
}

Shared<MerchantStructure> newMerchant(MerchantType type, const UserProfileStructure& profile) {
    const auto offer = makeShared<MerchantChapterStructure>();  // for every chapter and hero
    const int32_t goods = Runtime::Random::whole(FEWEST_GOODS, MOST_GOODS + 1);
    for (int32_t slot = 1; slot <= goods; ++slot)
        if (const auto* row = drawRow(type, slot)) offer->slots.push_back(newSlot(*row, profile));
    const auto merchant = makeShared<MerchantStructure>();
    merchant->type = type;
    merchant->slotsByChapter = std::vector{offer};
    return merchant;
}

Shared<MerchantSlotStructure> findSlot(const Player& player,
                                       const Generated::Korvath::Messages::Client::MerchantPurchaseRequest& request) {
    for (const auto& merchant : player.profile->merchants) {
        if (!merchant || merchant->type != request.merchantType) continue;
        for (const auto& offer : merchant->slotsByChapter) {
            const bool fits = (offer->chapter == 0 || offer->chapter == request.chapter) &&
                              (offer->heroId == 0 || offer->heroId == request.heroId);
            const auto index = static_cast<size_t>(request.slotNum) - 1;
            if (fits) return index < offer->slots.size() ? offer->slots[index] : nullptr;
        }
    }
    return nullptr;
}

}  // namespace

void SendMerchants(Player& player) {
    auto& merchants = player.profile->merchants;
    for (const auto& sent : DataProvider::Instance()->MerchantResources)
        if (std::ranges::none_of(merchants, [&](const auto& other) { return other && other->type == sent.type; }))
            merchants.push_back(newMerchant(sent.type, *player.profile));
}

void BuyFromMerchant(Player& player, const Generated::Korvath::Messages::Client::MerchantPurchaseRequest& request,
                     Generated::Korvath::Messages::Server::MerchantPurchaseResponse& response) {
    response.merchantType = request.merchantType;
    response.slotNum = request.slotNum;
    response.awards = Quorvane::Empty{};
    const auto slot = findSlot(player, request);
    ErrorEnum error = !slot            ? ErrorEnum::INVALID_ARGUMENT
                      : slot->consumed ? ErrorEnum::ALREADY_PURCHASED
                                       : ErrorEnum::OK;
    if (error == ErrorEnum::OK) error = Pay(*player.profile, slot->withdraw->withdrawKind, slot->withdraw->count);
    response.errCode = static_cast<int32_t>(error);
    if (error != ErrorEnum::OK) return;
    slot->consumed = true;
    response.awards = slot->awards;
    Grant(*player.profile, response.awards);
}

}  // namespace GameServer
