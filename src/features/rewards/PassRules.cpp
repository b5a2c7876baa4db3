#include "features/rewards/PassRules.h"

#include "protocol/BattlePass.h"

namespace Korvath::Rewards {

int32_t FinishedTiers(const BattleSeason& season, int32_t taskProgress) {
    const auto current = season.GetTierByProgress(taskProgress);
    return current ? current->tierIx : static_cast<int32_t>(season.tiers.size());
}

bool IsAwardLocked(const BattleSeason& season, const BattlePassStructure& pass, int32_t tierIx, BattlePassGrade grade) {
    return tierIx >= FinishedTiers(season, pass.taskProgress) || !pass.IsUnlocked(grade);
}

}  // namespace Korvath::Rewards
