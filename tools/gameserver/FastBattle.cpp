/*
 * Sells the loot of chapters that the player has finished, without a battle. FightFast checks the
 * chapter and the number of battles, has price and energy paid, then draws and grants the loot of
 * each battle by itself. What a chapter costs and gives comes from parameters that are loaded once
 * and serve all calls. Nothing is drawn before the payment has gone through.
 */
#include "gameserver/FastBattle.h"

#include <algorithm>

#include "data/DropSlotParams.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/economy/FastBattleService.h"
#include "gameserver/Energy.h"
#include "gameserver/Gifts.h"
#include "runtime/base/Random.h"
#include "services/GameRegister.h"
#include "windows/PriceHelper.h"

namespace GameServer {

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Messages::Structures::BattleLoot;
using Korvath::GUI::Utils::PriceHelper;
using Korvath::Services::FastBattle::FastBattleParams, Korvath::Services::FastBattle::FastBattleService;

namespace {

constexpr int32_t MOST_BATTLES = 10;

// The service loads once, at the first call, and then lives on as a static. FightFast takes null
// to mean that the chapter has no such battles.
const FastBattleParams* paramsOf(int32_t chapter) {
    static const FastBattleService service = [] {
        FastBattleService loaded;
        loaded.OnAppInit();
        return loaded;
    }();
    return service.GetFastBattleByChapter(chapter);
}

// With currentChapter 5, chapter 4 is finished and 6 isn't; 5 itself counts once chapterProgress
// has reached the number of its stages.
bool hasFinished(const UserProfileStructure& profile, int32_t chapter) {
    if (chapter != profile.currentChapter) return chapter < profile.currentChapter;
    const auto* scene =
        Korvath::GameRegister::Get<Korvath::Resources::ResourceManager>()->GetChapterSceneByNumber(chapter);
    return scene && profile.chapterProgress >= scene->stages;
}

ErrorEnum pay(Player& player, const FastBattleParams& params, WithdrawKindEnum kind, int32_t battles) {
    const int32_t price = PriceHelper::GetPriceAmount(params.priceSet, kind) * battles;
    const int32_t energy = PriceHelper::GetPriceAmount(params.priceSet, WithdrawKindEnum::ENERGY) * battles;
    // Energy is charged in any case, so it can't be the chosen kind as well. A price or an energy
    // below 1 would let battles go for nothing.
    if (price < 1 || energy < 1 || kind == WithdrawKindEnum::ENERGY) return ErrorEnum::INVALID_ARGUMENT;
    if (RestoreEnergy(player) < energy) return ErrorEnum::NOT_ENOUGH_ENERGY;
    // Energy was compared before this and goes only after Pay has said OK, so neither is spent
    // when the other is lacking.
    const ErrorEnum lack = Pay(*player.profile, kind, price);
    if (lack == ErrorEnum::OK) TakeEnergy(player, energy);
    return lack;
}

void draw(Awards& loot, const FastBattleParams::DropSlot& slot, int32_t heroId) {
    if (!slot || !slot->dropChances) return;
    const auto suiting = Suiting(*slot, heroId);
    for (int32_t left = slot->DiceDropAmount(); left > 0; --left) {
        // Only scrolls pile up: draws of A, A and B give A with a count of 2 and B with 1.
        // Equipment stays apart, as each piece has properties of its own.
        const auto award = NewItem(suiting->dropChances->Dice(), 1);
        const auto same = std::ranges::find_if(loot, [&](const auto& other) {
            return award->awardKind == AwardKindEnum::SCROLL && other->itemId == award->itemId;
        });
        if (same != loot.end())
            ++(*same)->count;
        else
            loot.push_back(award);
    }
}

Awards lootOf(const FastBattleParams& params, int32_t heroId) {
    Awards loot = std::vector{Award(AwardKindEnum::COINS, params.coinsLoot)};
    for (const auto& slot : {params.scrollDropSlot, params.equipDropSlot, params.finalBossDropSlot})
        draw(loot, slot, heroId);
    const int32_t runes = params.rerollRuneDropSlot ? params.rerollRuneDropSlot->DiceDropAmount() : 0;
    if (runes > 0) loot.push_back(Award(AwardKindEnum::EQUIP_REROLL_RUNE, runes));
    return loot;
}

}  // namespace

void FightFast(Player& player, const Generated::Korvath::Messages::Client::FastBattleRequest& request,
               Generated::Korvath::Messages::Server::FastBattleResponse& response) {
    UserProfileStructure& profile = *player.profile;
    const auto* params = paramsOf(request.chapterNumber);
    const bool possible =
        params && hasFinished(profile, request.chapterNumber) && request.amount >= 1 && request.amount <= MOST_BATTLES;
    const ErrorEnum reason =
        possible ? pay(player, *params, request.withdrawKind, request.amount) : ErrorEnum::INVALID_ARGUMENT;
    response.errCode = static_cast<int32_t>(reason);
    if (reason != ErrorEnum::OK) return;

    // Comes before the draw, as the current hero decides which equipment suits.
    ChooseHero(profile, request.heroId);
    response.chapterNumber = request.chapterNumber;
    response.loots = Quorvane::Empty{};
    for (int32_t i = 0; i < request.amount; ++i) {
        const auto battle = Quorvane::makeShared<BattleLoot>();
        battle->loot = lootOf(*params, profile.currentHeroId);
        Grant(profile, battle->loot);
        response.loots.push_back(battle);
    }
}

}  // namespace GameServer
