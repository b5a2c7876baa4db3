/*
 * Works out which awards of a season are open to a player and merges award lists. Progress is
 * turned into a count of finished tiers, and a tier's index is held against that count.
 */
#include "features/rewards/PassRules.h"

#include <algorithm>

#include "protocol/Awards.h"
#include "protocol/BattlePass.h"

namespace Korvath::Rewards {

using Generated::Korvath::Common::AwardKindEnum;
using Generated::Korvath::Messages::Structures::GenericAwardStructure;

// The index of the tier in progress equals the number of tiers before it: with tier 3 in progress,
// 0 to 2 are finished. No current tier counts as the whole season being done.
int32_t FinishedTiers(const BattleSeason& season, int32_t taskProgress) {
    const auto current = season.GetTierByProgress(taskProgress);
    return current ? current->tierIx : static_cast<int32_t>(season.tiers.size());
}

bool IsAwardLocked(const BattleSeason& season, const BattlePassStructure& pass, int32_t tierIx, BattlePassGrade grade) {
    return tierIx >= FinishedTiers(season, pass.taskProgress) || !pass.IsUnlocked(grade);
}

List<Shared<GenericAwardStructure>> StackAwards(
    const List<Shared<Generated::Korvath::Battlepass::Model::BattlePassReward>>& rewards) {
    List<Shared<GenericAwardStructure>> stacked = Empty{};
    for (const auto& reward : rewards) {
        if (!reward) continue;
        for (const auto& award : reward->awards) {
            if (!award) continue;
            const auto same = std::ranges::find_if(stacked, [&](const auto& other) {
                return other->awardKind == award->awardKind && other->itemId == award->itemId;
            });
            // Equipment gets an entry of its own even when kind and id agree. The first award of a
            // sort is copied, so adding to its count leaves the season's own data as it was.
            if (same != stacked.end() && award->awardKind != AwardKindEnum::EQUIPMENT)
                (*same)->count += award->count;
            else
                stacked.push_back(makeShared<GenericAwardStructure>(*award));
        }
    }
    return stacked;
}

}  // namespace Korvath::Rewards
