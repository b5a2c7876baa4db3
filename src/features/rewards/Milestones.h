#pragma once

#include "data/Progress.h"

namespace Korvath::Rewards {

// By a player who has come this far in his latest chapter.
inline bool IsReached(const Resources::StageRewardResource& milestone, int32_t currentChapter,
                      int32_t chapterProgress) {
    if (milestone.chapter != currentChapter) return milestone.chapter < currentChapter;
    return milestone.stage <= chapterProgress;
}

}  // namespace Korvath::Rewards
