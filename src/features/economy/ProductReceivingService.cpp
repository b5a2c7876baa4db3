#include "features/economy/ProductReceivingService.h"

#include <string>

#include "common/Compatibility.h"
#include "data/UserProfile.h"
#include "protocol/Awards.h"
#include "protocol/Items.h"
#include "runtime/base/Console.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Bank {

using Common::BonusType;
using Common::CurrencyType;
using Generated::Korvath::Model::EquipmentItem;

ProductReceivingService::ProductReceivingService() : profile(GameRegister::Get<Model::UserProfile>()) {}

void ProductReceivingService::AddAward(const Award& award) {
    using enum Generated::Korvath::Common::AwardKindEnum;
    Runtime::Console::info(award.ToString());
    const auto currency = static_cast<CurrencyType>(award.itemId);
    switch (award.awardKind) {
        case CREDITS:
            return profile->AddCredits(award.count);
        case COINS:
            return profile->AddCoins(award.count);
        case ENERGY:
            return profile->AddEnergy(award.count);
        case LIFE:
        case GOLD_CHEST_KEY:
        case EPIC_CHEST_KEY:
        case ABILITY_TOKEN:
        case FAST_BATTLE_TOKEN:
        case EQUIP_REROLL_RUNE:
            if (const auto bonus = Runtime::parseEnum<BonusType>(Runtime::nameOf(award.awardKind)))
                profile->AddBonus(*bonus, award.count);
            return;
        case SCROLL:
            return profile->AddScroll(currency, award.count);
        case EQUIPMENT: {
            auto item = makeShared<EquipmentItem>();
            item->currency = currency;
            item->props = award.props;
            item->level = static_cast<int16_t>(award.count);
            return profile->AddBackpack(item);
        }
        default:
            return;
    }
}

}  // namespace Korvath::GUI::Bank
