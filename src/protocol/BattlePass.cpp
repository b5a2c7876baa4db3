#include "protocol/BattlePass.h"

namespace Generated::Korvath::Battlepass::Model {

bool BattlePassStructure::IsAwardTaken(int32_t tierIx, BattlePassGrade grade) const {
    if (tierIx < 0 || static_cast<size_t>(tierIx) >= awardsTaken.size()) return false;
    return (awardsTaken[static_cast<size_t>(tierIx)] >> (static_cast<uint32_t>(grade) % 32) & 1) != 0;
}

std::optional<BattlePassTierInfo> BattleSeason::GetTierByProgress(int32_t progress) const {
    int64_t offset = 0;
    for (size_t i = 0; i < tiers.size(); ++i) {
        const int32_t amount = tiers[i]->amount;
        if (progress < offset + amount)
            return BattlePassTierInfo{static_cast<int32_t>(i), static_cast<int32_t>(offset), amount};
        offset += amount;
    }
    return std::nullopt;
}

}  // namespace Generated::Korvath::Battlepass::Model
