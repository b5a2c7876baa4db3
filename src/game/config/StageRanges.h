/*
 * Answers which set of stages a stage number belongs to and which damage and health factors apply
 * there. A chapter holds regular ranges, up to two boss sets and tutorials; a lookup asks the
 * regular ranges and then the bosses whether they have the stage, and the caller takes the factors
 * from the set it gets. The templates add this to whatever base class holds the levels, so
 * different sources of levels share the same rules.
 */
#pragma once

#include <algorithm>
#include <concepts>
#include <optional>

#include "game/config/IChapterDef.h"

// What chapters from files and chapters in scenes have in common. Base holds the levels.
namespace Korvath::Game::Config::Chapter {

template <std::derived_from<IChapterStagesDef> Base>
struct RegularStages : Base, IChapterRegularStageDef {
    int32_t fromStage = 0;
    int32_t toStage = 0;
    float extraDamage = 1;
    float extraHp = 1;

    int32_t FromStage() const override { return fromStage; }
    int32_t ToStage() const override { return toStage; }
    // The base depends on a template parameter, so its member is found only through this->.
    Chapter::StageType StageType() const override { return this->stageType; }
    // Both ends belong to the range: 1 to 10 holds stages 1 and 10. With the default bounds it
    // holds just stage 0.
    bool StageExists(int32_t stage) const override { return fromStage <= stage && stage <= toStage; }
    std::pair<float, float> GetExtraParams(int32_t) const override { return {extraDamage, extraHp}; }
};

// The stages are listed one by one and may have gaps, while the two factor lists run on without
// gaps from stage 1.
template <std::derived_from<IChapterStagesDef> Base>
struct BossStages : Base, IChapterBossStageDef {
    std::vector<int32_t> stages;
    std::vector<float> extraDamage;  // of stage 1 first
    std::vector<float> extraHp;

    const std::vector<int32_t>& Stages() const override { return stages; }
    const std::vector<float>& ExtraDamage() const { return extraDamage; }
    const std::vector<float>& ExtraHp() const { return extraHp; }
    bool StageExists(int32_t stage) const override {
        return std::find(stages.begin(), stages.end(), stage) != stages.end();
    }
    std::pair<float, float> GetExtraParams(int32_t stage) const override {
        // The index comes from the stage number, not from its place in stages: with stages 5 and
        // 10, stage 10 reads entry 9 of both lists. A stage below 1, or one that either list
        // doesn't reach, gets the neutral factors 1 and 1. Stage 0 would wrap to a huge index
        // here, which the next line turns away.
        const auto at = static_cast<size_t>(stage - 1);
        if (stage < 1 || at >= extraDamage.size() || at >= extraHp.size()) return {1.0f, 1.0f};
        return {extraDamage[at], extraHp[at]};
    }
};

// Tutorials take place on stage 0 alone and leave damage and health unchanged.
template <std::derived_from<IChapterStagesDef> Base>
struct TutorialStages : Base {
    int32_t requiredHeroId = 0;

    int32_t RequiredHeroId() const { return requiredHeroId; }
    bool StageExists(int32_t stage) const override { return stage == 0; }
    bool IsRandomOrder() const override { return false; }
    std::pair<float, float> GetExtraParams(int32_t) const override { return {1.0f, 1.0f}; }
};

template <class Regular, class Boss, class Tutorial>
struct ChapterOf : IChapterDef {
    std::vector<Regular> stageDefs;
    std::vector<Tutorial> tutorialDefs;
    std::optional<Boss> bossDef;
    std::optional<Boss> lastBossDef;
    int32_t initialDamageBonusPc = 0;
    int32_t initialHpBonusPc = 0;
    int32_t initialCoinBonusPc = 0;
    int32_t damageGrowthPc = 32;
    int32_t hpGrowthPc = 25;
    int32_t coinGrowthPc = 15;
    int32_t xpGrowthPc = 15;
    int32_t height = 0;

    int32_t InitialDamageBonusPc() const override { return initialDamageBonusPc; }
    int32_t InitialHpBonusPc() const override { return initialHpBonusPc; }
    int32_t InitialCoinBonusPc() const override { return initialCoinBonusPc; }
    int32_t DamageGrowthPc() const override { return damageGrowthPc; }
    int32_t HpGrowthPc() const override { return hpGrowthPc; }
    int32_t CoinGrowthPc() const override { return coinGrowthPc; }
    int32_t XpGrowthPc() const override { return xpGrowthPc; }
    int32_t Height() const override { return height; }
    bool StageExists(int32_t stage) const override { return GetChapterStagesDef(stage); }

    // The first match wins, so a regular range goes before a boss that lists the same stage, and
    // bossDef before lastBossDef. Tutorials aren't searched. The result points into this chapter,
    // so it must not outlive it or a change of its lists; null means that no set has the stage.
    const IChapterStagesDef* GetChapterStagesDef(int32_t stage) const override {
        for (const Regular& range : stageDefs)
            if (range.StageExists(stage)) return &range;
        for (const auto* boss : {&bossDef, &lastBossDef})
            if (*boss && (*boss)->StageExists(stage)) return &**boss;
        return nullptr;
    }
    // A hero without a tutorial of his own gets the first one; null comes back only when there are
    // none.
    const IChapterStagesDef* GetTutorialDef(int32_t heroId) const override {
        for (const Tutorial& range : tutorialDefs)
            if (range.requiredHeroId == heroId) return &range;
        return tutorialDefs.empty() ? nullptr : &tutorialDefs.front();
    }
    const IChapterBossStageDef* BossDef() const override { return bossDef ? &*bossDef : nullptr; }
    const IChapterBossStageDef* LastBossDef() const { return lastBossDef ? &*lastBossDef : nullptr; }
    const std::vector<Tutorial>& TutorialDefs() const { return tutorialDefs; }
    // Passes the regular ranges in their stored order; bosses and tutorials are left out.
    void IterateStageDefs(const std::function<void(const IChapterRegularStageDef&)>& consumer) const override {
        for (const Regular& range : stageDefs) consumer(range);
    }
};

}  // namespace Korvath::Game::Config::Chapter
