/*
 * Works out what idle coins cost in credits, and by how many percent a talent raises them.
 */
#include "features/rewards/IdleBonus.h"

#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/Prices.h"
#include "features/economy/ProductFamilies.h"
#include "runtime/base/Numbers.h"
#include "services/GameRegister.h"
#include "windows/PaymentHelper.h"

namespace Korvath::Rewards {

using GUI::Utils::PaymentHelper;

// An empty bonus means no offer: the chapter is unknown or doesn't allow it, or the coins are
// worth less than one credit.
IdleBonus IdleBonusOf(int32_t coins, int32_t chapter) {
    const auto* scene = GameRegister::Get<Resources::ResourceManager>()->GetChapterSceneByNumber(chapter);
    if (!scene || !scene->timeRewardBonusAllowed) return {};
    const auto pack = GUI::Bank::FindProduct(GUI::Bank::COINS_GROWING_3);
    const int32_t packPrice = GUI::Bank::GetPriceByKind(pack, GUI::Bank::WithdrawKindEnum::CREDITS);
    const int32_t price = PaymentHelper::CoinsToCredits(pack->paymentParams, chapter, coins, packPrice);
    if (price < 1) return {};
    // The coin limit is converted with the same pack, chapter and pack price as the price, so the
    // two agree.
    return {price, PaymentHelper::CreditsToCoins(pack->paymentParams, chapter, PaymentHelper::COINS_LIMIT_IN_CREDITS,
                                                 packPrice)};
}

int32_t IdleCoinsPercent(int32_t patience) {
    const auto* talent =
        GameRegister::Get<Resources::ResourceManager>()->GetTalentResource(Common::TalentType::TIME_REWARD);
    // A talent parameter of 15 gives 115; without the talent it stays at 100.
    return 100 + (talent ? Runtime::toInt(talent->GetCurLevelParam(patience)) : 0);
}

}  // namespace Korvath::Rewards
