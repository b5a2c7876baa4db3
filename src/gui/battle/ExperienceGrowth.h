#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace Korvath::GUI::Scene {

// How full the player's experience bars are. The highest level needs no more, and is always full.
float ShareOfLevel(int32_t level, int32_t experience);

// One movement of the player's experience bars: to a share of the level, which ends it when that is all.
struct ExperienceStep {
    float share = 0;
    bool boosted = false;  // by a booster: only its own bar moves
    int32_t newLevel = 0;  // 0 while the level stays

    bool operator==(const ExperienceStep&) const = default;
};

struct ExperienceTable {
    std::function<int32_t(int32_t)> need;  // of a level
    int32_t maxLevel = 0;
};

// From the experience inside a level on: first what the run gave, then what boosters added.
std::vector<ExperienceStep> GrowExperience(const ExperienceTable& table, int32_t level, int32_t experience,
                                           int32_t fromRun, int32_t fromBoosters);

}  // namespace Korvath::GUI::Scene
