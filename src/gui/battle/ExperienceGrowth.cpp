#include "gui/battle/ExperienceGrowth.h"

namespace Korvath::GUI::Scene {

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
            gain += experience - need;
            experience = 0;
            steps.push_back({1, boosted, ++level});
        }
    };
    grow(fromRun, false);
    grow(fromBoosters, true);
    return steps;
}

}  // namespace Korvath::GUI::Scene
