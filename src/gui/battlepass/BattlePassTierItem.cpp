/*
 * Shows one tier of the season with its number, its progress marks and three reward cells, one for
 * each grade. reload takes an index from 0 and passes it on to the cells, while the number on
 * display counts from 1. hide switches off the cells' glow, which a later reload sets afresh.
 */
#include "gui/battlepass/BattlePassTierItem.h"

#include "features/rewards/BattlePassController.h"
#include "gui/battlepass/BattlePassRewardCell.h"
#include "protocol/BattlePass.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::BattlePass {

using Generated::Korvath::Battlepass::Model::BattlePassGrade;

void BattlePassTierItem::describe(Runtime::Fields& fields) {
    fields.ref("passed", passed);
    fields.ref("selector", selector);
    fields.ref("darkImage", darkImage);
    fields.ref("distant", distant);
    fields.ref("tierNumberText", tierNumberText);
    fields.ref("baseRewardCell", baseRewardCell);
    fields.ref("silverRewardCell", silverRewardCell);
    fields.ref("goldRewardCell", goldRewardCell);
}

void BattlePassTierItem::reload(int index) {
    const auto& controller = *GameRegister::Get<Network::Controllers::BattlePassController>();
    const auto& season = controller.GetBattleSeason();
    // Without a season, or past its last tier, the item keeps what it showed before. index must
    // not be negative.
    if (!season || index >= static_cast<int>(season->tiers.size())) return;
    const int tierNumber = index + 1;
    const int finished = controller.GetUnlockedTiersCount();
    tierNumberText->setText(std::to_string(tierNumber));
    // With 3 tiers finished, tier 3 is passed and selected and tier 4 is dark. Tier 5 has index 4
    // and is distant as well, since 3 < 4.
    passed->setActive(finished >= tierNumber);
    selector->setActive(finished == tierNumber);
    darkImage->setActive(finished < tierNumber);
    distant->setActive(finished < index);
    const auto& tier = season->tiers[index];
    baseRewardCell->Init(index, BattlePassGrade::BASE, tier->baseAward);
    silverRewardCell->Init(index, BattlePassGrade::SILVER, tier->silverAward);
    goldRewardCell->Init(index, BattlePassGrade::GOLD, tier->goldAward);
}

void BattlePassTierItem::hide() {
    for (const auto& cell : {baseRewardCell, silverRewardCell, goldRewardCell}) cell->Hide();
}

}  // namespace Korvath::GUI::BattlePass

template struct Runtime::Registered<Korvath::GUI::BattlePass::BattlePassTierItem>;
