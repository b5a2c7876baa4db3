/*
 * Turns experience into the fill of a bar, and a gain into the list of bar movements that show it.
 */
#include "gui/battle/ExperienceGrowth.h"

#include <algorithm>

#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"

namespace Korvath::GUI::Scene {

float ShareOfLevel(int32_t level, int32_t experience) {
    const auto* row = resources().GetExpResource(level);
    const int32_t need = row ? row->experience : 1;
    // The cap keeps surplus experience from overfilling the bar: 150 of 100 gives 1, not 1.5.
    return need < 1 ? 1 : std::min(static_cast<float>(experience) / static_cast<float>(need), 1.0f);
}

std::vector<ExperienceStep> GrowExperience(const ExperienceTable& table, int32_t level, int32_t experience,
                                           int32_t fromRun, int32_t fromBoosters) {
    std::vector<ExperienceStep> steps;
    const auto grow = [&](int32_t gain, bool boosted) {
        while (gain > 0 && level < table.maxLevel) {
            const int32_t need = table.need(level);
            if (gain + experience < need) {
                experience += gain;
                steps.push_back({static_cast<float>(experience) / static_cast<float>(need), boosted});
                return;
            }
            // Only what the level still lacked is used up. With 80 of 100 and a gain of 50, 30 is
            // left for the next level, which starts from 0.
            gain += experience - need;
            experience = 0;
            steps.push_back({1, boosted, ++level});
        }
    };
    // Both calls share level and experience, so the boosters go on where the run's gain ended.
    grow(fromRun, false);
    grow(fromBoosters, true);
    return steps;
}

}  // namespace Korvath::GUI::Scene
