/*
 * Carries out purchases: it finds the product behind a key, checks and takes the price, and grants
 * what was bought. BuyProduct makes an Order and hands it to buy, which picks the key's entry in
 * SPECIALS and runs its refusal, then pay, then give, so a refused order costs and grants nothing.
 * Waits for videos, daily tries, things given once and the countdown to a sure epic all live in
 * the player's profile. BuyProduct first fits these to the present tables and at the end copies
 * them into the response.
 */
#include "gameserver/Purchases.h"

#include <algorithm>

#include "data/DataProvider.h"
#include "data/Items.h"
#include "data/Products.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/economy/AdvertisingLimits.h"
#include "features/economy/FortuneWheelRewardService.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/SureEpic.h"
#include "gameserver/BattlePass.h"
#include "gameserver/Clock.h"
#include "gameserver/Gifts.h"
#include "gameserver/Offers.h"
#include "gameserver/Repeats.h"
#include "protocol/Handshake.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Random.h"

namespace GameServer {

using namespace Korvath::GUI::Bank;
using Generated::Korvath::Battlepass::Model::BattlePassGrade;
using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Messages::Structures::AdsAndOffersStructure;
using Generated::Korvath::Messages::Structures::GuaranteedEpicAwardStatus;
using Generated::Korvath::Messages::Structures::PaymentStructure;
using Korvath::Common::CurrencyType;
using Korvath::Common::ResourceRarity;
using Korvath::Resources::Payments::PaymentResource;
using Korvath::Resources::Payments::SpecialOfferResource;

namespace {

struct Order {
    // A reference, so an order must not outlive its player, and what is done to it changes him
    // directly.
    Player& player;
    std::string key;
    Product product;
    // 0 when the key doesn't end in a number, which exchangesNothing refuses.
    int32_t number = 0;  // behind the key's last point
    std::string today;   // where the player is
};

// Counters that are missing in an answer would be emptied by the client.
AdsAndOffersStructure& countersOf(Player& player) {
    // Returns the record in the profile itself, so callers change the player through it.
    auto& counters = player.profile->adsAndOffersStructure;
    if (!counters) counters = Quorvane::makeShared<AdsAndOffersStructure>();
    if (counters->advertisingPurchases == nullptr) counters->advertisingPurchases = Quorvane::Empty{};
    if (counters->advertisingCountPurchases == nullptr) counters->advertisingCountPurchases = Quorvane::Empty{};
    if (counters->offerPayments == nullptr) counters->offerPayments = Quorvane::Empty{};
    return *counters;
}

// The columns of the table that only the server reads: "REST:240;SURE:10".
int32_t serverNumber(const Product& product, const std::string& name) {
    for (const auto& row : DataProvider::Instance()->PaymentResources) {
        if (row.namePayment != product->namePayment || row.codePayment != product->codePayment) continue;
        const auto numbers = PaymentResource::ExtractPriceString(row.compensationParams);
        const std::string* number = numbers.get(name);
        // In "REST:240;SURE:10", SURE gives 10. A name that is missing or a number that can't be
        // read gives 0, which callers take as no such rule.
        return number ? Runtime::parseWhole<int32_t>(*number).value_or(0) : 0;
    }
    return 0;
}

// Products that are more than their row tells, by the beginning of their key.

struct Special {
    // Compared with the beginning of an order's key, not with the whole of it.
    std::string_view key;
    ErrorEnum (*refusal)(const Order&);  // before anything is paid
    int32_t (*credits)(const Order&);    // the price in credits, where it isn't the row's
    Awards (*give)(Order&);              // once it is paid
};

ErrorEnum never(const Order&) { return ErrorEnum::OK; }

ErrorEnum exchangesNothing(const Order& order) {
    return order.number < 1 ? ErrorEnum::INVALID_ARGUMENT : ErrorEnum::OK;
}
int32_t coinsPerCredit(const Player& player) {
    const Product pack = FindProduct(COINS_GROWING_1);
    // Whole coins only: a pack of 1000 coins for 30 credits gives a rate of 33. The pack is drawn
    // for this player's profile, so the rate can differ between players.
    return Draw(pack->paymentParams, *player.profile).at(0)->count / GetPriceByKind(pack, WithdrawKindEnum::CREDITS);
}
Awards exchange(Order& order) {
    // In 64 bits, so that the product can't overflow before it is cut to the range of a count.
    const int64_t rate = coinsPerCredit(order.player);
    return std::vector{Award(AwardKindEnum::COINS, Runtime::saturated(rate * order.number))};
}

Awards turnWheel(Order& order) {
    using Korvath::Services::FortuneWheelReward;
    auto sectors = resources().GetFortuneWheelResourcesByType(Korvath::Services::FortuneWheelType::ADVERTISING);
    // Shuffling and taking the first makes all sectors equally likely. The list is a copy, so the
    // order of the resources stays as it was.
    Runtime::Random::shuffle(sectors);
    const auto& sector = *sectors.at(0);
    const bool isCoins = sector.rewardType == FortuneWheelReward::Coins;
    // The number at the end of the key serves as the chapter.
    return std::vector{Award(isCoins ? AwardKindEnum::COINS : AwardKindEnum::CREDITS,
                             Korvath::Services::FortuneWheelRewardService::ValueInChapter(sector, order.number))};
}

ErrorEnum isSeasonDone(const Order& order) {
    // With no progress left to give, the order is refused before it is paid; finishTiers grants
    // that same amount.
    return ProgressToFinish(order.player, order.number) < 1 ? ErrorEnum::OFFER_NOT_FOUND_OR_EXPIRED : ErrorEnum::OK;
}
Awards finishTiers(Order& order) {
    return std::vector{Award(AwardKindEnum::BATTLE_PASS_PROGRESS, ProgressToFinish(order.player, order.number))};
}

// Both ways to repeat a run's coins use up a try of this one.
Product tries() { return FindProduct(REPEAT_CHAPTER_AWARD_PAYMENT_NAME); }
ErrorEnum isRunRepeated(const Order& order) {
    const auto& counters = countersOf(order.player).advertisingCountPurchases;
    // Takes both a last run that has a price and a try left today.
    const bool possible = PriceOfRunAgain(order.player) > 0 && GetBuyByAdAttempts(tries(), counters, order.today) > 0;
    return possible ? ErrorEnum::OK : ErrorEnum::REPEAT_AWARDS_ERROR;
}
Awards repeatRun(Order& order) {
    auto& counters = countersOf(order.player).advertisingCountPurchases;
    // Doesn't fall below 0, because isRunRepeated has already seen at least one try.
    const int32_t left = GetBuyByAdAttempts(tries(), counters, order.today) - 1;
    SetBuyByAdRemainingAttempts(left, tries(), counters, order.today);
    // Must come before ForgetLastRun, as the coins are worked out from that run. The price in
    // credits depends on it too and was taken earlier, in pay.
    Awards awards = RunCoinsAgain(order.player, order.key == REPEAT_CHAPTER_AWARD_ADS_PAYMENT_NAME);
    ForgetLastRun(order.player);
    return awards;
}
int32_t priceOfRun(const Order& order) { return PriceOfRunAgain(order.player); }

ErrorEnum hasNeverPaid(const Order& order) {
    return order.player.profile->lastPaymentTime == 0 ? ErrorEnum::FIRST_PAYMENT_REWARD_ERROR : ErrorEnum::OK;
}

// Declared ahead for takeOffer and SPECIALS; the body follows makeSure, which it calls.
Awards gifts(Order& order);

ErrorEnum isOfferGone(const Order& order) {
    const auto shelf = OffersOf(order.player)->specialOffers;
    // An offer that isn't on the shelf and one already taken today end in the same refusal.
    const bool there = std::ranges::any_of(
        shelf->offers, [&](const auto& offer) { return offer->paymentKey == order.key && offer->isActive; });
    return there ? ErrorEnum::OK : ErrorEnum::OFFER_ALREADY_CONSUMED;
}
Awards takeOffer(Order& order) {
    // The result can be ignored, as isOfferGone has looked at the same shelf before payment.
    TakeOffer(order.player, order.key);
    return gifts(order);
}

// Which pass a product turns the player's into, and from which.
struct PassSale {
    std::string_view key;
    BattlePassGrade from, to;
};
constexpr PassSale PASSES[] = {
    {BATTLE_PASS_BASE_TO_SILVER, BattlePassGrade::BASE, BattlePassGrade::SILVER},
    {BATTLE_PASS_SILVER_TO_GOLD, BattlePassGrade::SILVER, BattlePassGrade::GOLD},
    {BATTLE_PASS_BASE_TO_GOLD, BattlePassGrade::BASE, BattlePassGrade::GOLD},
};
const PassSale* passOf(const Order& order) {
    // Needs the whole key, while SPECIALS looks only at its beginning. A key that passes there but
    // isn't listed here is refused by isOtherPass, so raisePass can rely on finding one.
    const auto pass = std::ranges::find(PASSES, order.key, &PassSale::key);
    return pass == std::end(PASSES) ? nullptr : pass;
}
ErrorEnum isOtherPass(const Order& order) {
    const PassSale* pass = passOf(order);
    if (!pass) return ErrorEnum::INVALID_ARGUMENT;
    // The player must hold exactly the pass the sale starts from: with silver he can't buy the
    // step from base to gold.
    return PassOf(order.player)->grade == pass->from ? ErrorEnum::OK : ErrorEnum::ALREADY_PURCHASED;
}
Awards raisePass(Order& order) {
    const bool gold = passOf(order)->to == BattlePassGrade::GOLD;
    return std::vector{Award(gold ? AwardKindEnum::GOLD_PASS : AwardKindEnum::SILVER_PASS, 1)};
}

// The first entry that fits wins, so a more specific key has to stand before a more general one. A
// null in credits means that the row's own price holds.
constexpr Special SPECIALS[] = {
    {"qel.battle.pass.", isOtherPass, nullptr, raisePass},
    {"coin_exchange.", exchangesNothing, [](const Order& order) { return order.number; }, exchange},
    {WHEEL_BY_ADS_PAYMENT_NAME, never, nullptr, turnWheel},
    {"battle.pass.tier.", isSeasonDone, nullptr, finishTiers},
    {REPEAT_CHAPTER_AWARD_ADS_PAYMENT_NAME, isRunRepeated, nullptr, repeatRun},
    {REPEAT_CHAPTER_AWARD_CREDITS_PAYMENT_NAME, isRunRepeated, priceOfRun, repeatRun},
    {FIRST_PAYMENT_REWARD_PAYMENT_NAME, hasNeverPaid, nullptr, gifts},
    {OFFER_KEY_NAME, isOfferGone, nullptr, takeOffer},
    {"", never, nullptr, gifts},
};

// How many more chests of a kind until one surely holds something epic: at first as many as ever.
GuaranteedEpicAwardStatus& statusOf(Player& player, const Product& chest, int32_t openings) {
    auto& known = player.profile->guaranteedEpicAwardStatus;
    // Looked up by namePayment. A chest met for the first time gets an entry with the full count,
    // so merely asking can add to the profile.
    for (auto& status : known)
        if (status && status->namePayment == chest->namePayment) return *status;
    GuaranteedEpicAwardStatus fresh;
    fresh.namePayment = chest->namePayment;
    fresh.countsLeft = openings;
    return *known.emplace_back(fresh);
}

// What every so many openings surely holds, at whatever price. A lucky one begins the count anew.
void makeSure(Order& order, Awards& awards) {
    // Variants of a chest share the count of the usual one.
    const Product usual = GetUsualChestResource(order.product);
    const int32_t openings = serverNumber(usual, "SURE");
    if (openings < 1) return;
    // A reference into the profile, so counting down is already the saved state.
    int32_t& left = statusOf(order.player, usual, openings).countsLeft;
    for (auto& award : awards) {
        const auto isEpic = [&] {
            return resources().GetCurrencyResource(award->itemId).rarity >= ResourceRarity::EPIC;
        };
        // Each award counts as one opening. With 3 left and three plain awards, the count goes 2,
        // 1, 0 and the third is swapped for an epic one.
        if (--left < 1 && !isEpic()) award = Draw("RANDOM_EQUIP:{chances:[EPIC:1]}", *order.player.profile).at(0);
        // Asks again, since the award may just have been replaced. Either way an epic one sets the
        // count back: with SURE:10, a lucky find at 5 left makes it 10.
        if (isEpic()) left = openings;
    }
}

Awards gifts(Order& order) {
    Awards awards = Draw(order.product->paymentParams, *order.player.profile);
    makeSure(order, awards);
    return awards;
}

// Videos.

int32_t restOf(const Product& product) { return serverNumber(product, "REST") * 60; }

ErrorEnum rest(Order& order) {
    auto& due = countersOf(order.player).advertisingPurchases;
    const std::string name = order.product->namePayment;
    if (const int32_t* time = due.get(name); time && *time > Now()) return ErrorEnum::ADVERTISING_LIMIT_REACHED;
    // Without a REST in the table no new time is set, so the old entry must not stay behind.
    due.erase(name);
    // The table has minutes: REST:240 sets the next video 14400 seconds ahead.
    if (const int32_t seconds = restOf(order.product)) due.set(name, Now() + seconds);
    return ErrorEnum::OK;
}

ErrorEnum useTry(Order& order) {
    auto& counters = countersOf(order.player).advertisingCountPurchases;
    const int32_t left = GetBuyByAdAttempts(order.product, counters, order.today);
    if (left < 1) return ErrorEnum::ADVERTISING_LIMIT_REACHED;
    // Used up before anything is given; the count belongs to the day in order.today.
    SetBuyByAdRemainingAttempts(left - 1, order.product, counters, order.today);
    return ErrorEnum::OK;
}

ErrorEnum payByVideo(Order& order, WithdrawKindEnum kind) {
    // ADVERTISING makes the player wait between two videos, while the other kind has a number of
    // tries for the day.
    const ErrorEnum refusal = kind == WithdrawKindEnum::ADVERTISING ? rest(order) : useTry(order);
    // One total for both kinds, which BuyProduct reports as totalAdsViewsCount.
    if (refusal == ErrorEnum::OK) order.player.notes.set("videos", NotedNumber(order.player, "videos") + 1);
    return refusal;
}

// What has no price is given once.
ErrorEnum giveOnce(Order& order) {
    auto& given = countersOf(order.player).offerPayments;
    if (given.contains(order.key)) return ErrorEnum::ALREADY_PURCHASED;
    given.set(order.key, Now());
    return ErrorEnum::OK;
}

Product findProduct(const std::string& key) {
    // Every amount shares the row of number 1: coin_exchange.50 finds that row, and the 50 stays
    // in order.number as credits to pay and as the factor for the coins.
    if (key.starts_with("coin_exchange.")) return getPaymentResourceByTemplate(COIN_EXCHANGE_PAYMENT_KEY_TEMPLATE, 1);
    if (!key.starts_with(OFFER_KEY_NAME)) return FindProduct(key);
    for (const auto& offer : DataProvider::Instance()->SpecialOfferResources) {
        if (offer.paymentKey != key) continue;
        // A copy, so that InitProductsByParams fills in this product and not the row in the table.
        const auto product = Quorvane::makeShared<SpecialOfferResource>(offer);
        product->InitProductsByParams();
        return product;
    }
    return nullptr;
}

bool isPriceOf(const Product& product, WithdrawKindEnum kind) {
    // Products for money are asked for as FREE, since payWithMoney takes nothing for them.
    if (product->IsPayment()) return kind == WithdrawKindEnum::FREE;
    return product->priceString.empty() ? kind == WithdrawKindEnum::FREE : HasPriceByKind(product, kind);
}

// There is no store behind this server: what costs money is given away, and counts as paid.
ErrorEnum payWithMoney(Order& order) {
    // Opens the reward that hasNeverPaid guards.
    order.player.profile->lastPaymentTime = Now();
    // Only starter bundles are noted, so that nextStarter moves on to the next; other products for
    // money can be had again.
    if (order.key.starts_with(BUNDLE_STARTER_PAYMENT_NAME))
        countersOf(order.player).offerPayments.set(order.key, Now());
    return ErrorEnum::OK;
}

ErrorEnum pay(Order& order, const Special& special, WithdrawKindEnum kind) {
    using enum WithdrawKindEnum;
    // Must come before the check for FREE: isPriceOf lets products for money in under that kind,
    // and giveOnce would refuse them the second time.
    if (order.product->IsPayment()) return payWithMoney(order);
    if (kind == FREE) return giveOnce(order);
    if (kind == ADVERTISING || kind == ADS_PER_DAY) return payByVideo(order, kind);
    // A special price holds for credits alone; in another currency the row's price is taken.
    const bool own = kind == CREDITS && special.credits;
    return Pay(*order.player.profile, kind, own ? special.credits(order) : GetPriceByKind(order.product, kind));
}

// Not for real money, nor for a price that can't be read.
bool isSold(const Product& product, WithdrawKindEnum kind) {
    try {
        CheckPrice(product, kind);
        return true;
    } catch (const Runtime::Error&) {
        return false;
    }
}

ErrorEnum buy(Order& order, WithdrawKindEnum kind, Awards& awards) {
    // Comes first, because the checks below read the product.
    if (!order.product) return ErrorEnum::INVALID_ARGUMENT;
    if (!isSold(order.product, kind)) return ErrorEnum::PURCHASE_ERROR;
    if (!isPriceOf(order.product, kind)) return ErrorEnum::INVALID_ARGUMENT;
    // The result is used without a test for the end, so SPECIALS must have an entry that fits each
    // key.
    const auto& special =
        *std::ranges::find_if(SPECIALS, [&](const Special& other) { return order.key.starts_with(other.key); });
    ErrorEnum refusal = special.refusal(order);
    if (refusal == ErrorEnum::OK) refusal = pay(order, special, kind);
    if (refusal != ErrorEnum::OK) return refusal;
    // Worked out after payment, because giving also uses up tries, offers and the last run.
    awards = special.give(order);
    Grant(order.player, awards);
    return ErrorEnum::OK;
}

}  // namespace

// Fits stored waits to the table as it is now, in case its numbers have become smaller since they
// were saved.
void MendWaits(Player& player) {
    auto& due = countersOf(player).advertisingPurchases;
    for (const auto& [key, product] : resources().GetPaymentResources()) {
        // If REST went from 240 to 60, a time 200 minutes ahead is more than the table can set
        // today. It is dropped, and the video is free at once.
        const int32_t* time = due.get(product->namePayment);
        if (time && HasPriceByKind(product, WithdrawKindEnum::ADVERTISING) && *time > Now() + restOf(product))
            due.erase(product->namePayment);
        const int32_t openings = serverNumber(product, "SURE");
        if (openings < 1) continue;
        int32_t& left = statusOf(player, product, openings).countsLeft;
        // With 8 left and SURE now at 5, the count becomes 5; a smaller count is kept.
        left = std::min(left, openings);
    }
}

Shared<PaymentStructure> CoinExchange(const Player& player) {
    // Any number would find the same row; the rate is then filled in for this player in place of
    // the row's parameters.
    const Product exchange = findProduct("coin_exchange.1");
    const auto changed = Quorvane::makeShared<PaymentStructure>();
    changed->paymentKey = exchange->paymentKey;
    changed->priceString = exchange->priceString;
    changed->paymentParams = Runtime::format("COINS:{0}", coinsPerCredit(player));
    changed->isActive = exchange->isActive;
    return changed;
}

bool CostsMoney(const std::string& paymentKey) {
    const Product product = findProduct(paymentKey);
    // An unknown key costs no money.
    return product && product->IsPayment();
}

void BuyProduct(Player& player, const Generated::Korvath::Messages::Client::PurchaseRequest& request,
                Generated::Korvath::Messages::Server::PurchaseResponse& response) {
    // Before the purchase, so that rest doesn't refuse a video over an outdated wait.
    MendWaits(player);
    ChooseHero(*player.profile, request.currentHeroId);
    const std::string key = request.purchaseKey;
    // "battle.pass.tier.3" gives 3. Without a point, rfind's npos + 1 is 0, so the whole key is
    // tried as a number.
    const auto number = Runtime::parseWhole<int32_t>(std::string_view(key).substr(key.rfind('.') + 1));
    Order order{player, key, findProduct(key), number.value_or(0), request.clientLocalTime.substr(0, 10)};
    response.purchaseKey = key;
    // Stays empty when buy refuses, since awards are filled in only after payment.
    response.awards = Quorvane::Empty{};
    response.errCode = static_cast<int32_t>(buy(order, request.withdrawKind, response.awards));
    // Called for what it fills in, so that the answer carries no missing counters.
    countersOf(player);
    response.serverTime = Now();
    response.adsAndOffersStructure = player.profile->adsAndOffersStructure;
    response.guaranteedEpicAwardStatus = player.profile->guaranteedEpicAwardStatus;
    response.totalAdsViewsCount = NotedNumber(player, "videos");
}

}  // namespace GameServer
