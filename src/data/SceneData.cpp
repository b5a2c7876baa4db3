/*
 * Records what a run collects and how long its stages take. Each scroll, bonus and item becomes an
 * entry with its stage, and the summaries count those entries on request, so no separate totals
 * have to be kept in step. The stage timer works in pairs of calls, one at the start and one at
 * the end.
 */
#include "data/SceneData.h"

#include "protocol/Items.h"
#include "protocol/Profile.h"

namespace Korvath::Model {

// Fields not named here keep their values, among them hero, dropLayout and duration, so a new run
// has to set those itself.
void SceneData::Reset() {
    sceneId = MAIN_MENU_SCENE_ID;
    coins = experience = 0;
    abilities.clear();
    equipAbilities.clear();
    choicesOwed = 0;
    scrolls.clear();
    items.clear();
    bonuses.clear();
    passedLevelsId.clear();
    passedLayouts.clear();
    stageProgress = 0;
    // Hit points are carried on only when above 0, so -1 means there are none to carry.
    lastChapterHp = -1;
    lastChapterCharge = 0;
    lastChanceUsed = false;
    wastedLives = 0;
}

// Adds one entry for each piece: a count of 3 at stage 5 gives three entries for stage 5, which
// GetScrollSummary counts as 3. A count of 0 or less adds nothing. Stage and type are cut to 16
// bits, so they must not exceed 32767.
void SceneData::AddScrolls(int32_t stage, ::Korvath::Common::CurrencyType scroll, int32_t count) {
    for (int32_t i = 0; i < count; ++i) {
        auto& added = scrolls.emplace_back();
        added.stage = static_cast<int16_t>(stage);
        added.currency = static_cast<int16_t>(scroll);
    }
}

void SceneData::AddBonuses(int32_t stage, ::Korvath::Common::BonusType bonus, int32_t count) {
    for (int32_t i = 0; i < count; ++i) {
        auto& added = bonuses.emplace_back();
        added.stage = static_cast<int16_t>(stage);
        added.bonusType = static_cast<int16_t>(bonus);
    }
}

void SceneData::AddItem(int32_t stage, ::Korvath::Common::CurrencyType item, int32_t level) {
    auto& added = items.emplace_back();
    added.stage = static_cast<int16_t>(stage);
    added.currency = static_cast<int16_t>(item);
    added.level = static_cast<int16_t>(level);
}

Runtime::OrderedMap<::Korvath::Common::CurrencyType, int32_t> SceneData::GetScrollSummary() const {
    Runtime::OrderedMap<::Korvath::Common::CurrencyType, int32_t> counts;
    // A type is entered when its first scroll is met, so types that weren't collected are absent
    // from the result and not listed with 0.
    for (const auto& scroll : scrolls) ++counts[static_cast<::Korvath::Common::CurrencyType>(scroll.currency)];
    return counts;
}

Runtime::OrderedMap<::Korvath::Common::BonusType, int32_t> SceneData::GetBonusSummary() const {
    Runtime::OrderedMap<::Korvath::Common::BonusType, int32_t> counts;
    for (const auto& bonus : bonuses) ++counts[static_cast<::Korvath::Common::BonusType>(bonus.bonusType)];
    return counts;
}

// stageProgress counts cleared stages, so the current one is the next: with 3 cleared, the drops
// of stage 4 are looked up.
const Resources::Loot::DropLayout::Drops& SceneData::GetPredefinedDropForCurStage(bool isStartingLevel) const {
    return isStartingLevel ? Resources::Loot::DropLayout::NoItems : dropLayout.GetDropByStage(stageProgress + 1);
}

// A start only sets the mark and gives 0. Started at 10 and called again at 25, it returns 15,
// adds 15 to duration and moves the mark to 25, so no time is counted twice.
float SceneData::RememberStageTime(float nowTime, bool isStart) {
    const float passed = isStart ? 0 : nowTime - stageStartTime;
    duration += passed;
    stageStartTime = nowTime;
    return passed;
}

}  // namespace Korvath::Model
