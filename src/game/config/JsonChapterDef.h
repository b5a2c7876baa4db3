#pragma once

#include <array>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/config/IChapterDef.h"
#include "game/config/Placements.h"
#include "runtime/base/Ordered.h"

// Chapters as their JSON files tell them.
namespace Korvath::Game::Config::Chapter::Json {

struct JsonChapterStageLevelWave {
    std::string name;
    std::vector<CreatureInfo> creatures;

    std::string ToString() const;
};

struct JsonChapterStageLevel : IChapterStageLevel {
    static constexpr int32_t DefaultWaveCooldownSec = 15;

    std::string name;
    std::vector<CreatureInfo> creatures;
    std::vector<MeshInfo> meshes;
    std::vector<MeshInfo> walkableMeshes;
    int32_t TotalWaves = 1;
    int32_t height = 0;
    int32_t WaveCooldownSec = DefaultWaveCooldownSec;
    std::vector<JsonChapterStageLevelWave> waves;

    int32_t Height() const override { return height; }
    Runtime::SceneObject* GetLevelObject(Runtime::SceneObject& root) const override;
    Runtime::SceneObject& CreateLevelObject(Runtime::SceneObject& root) const override;
    void IterateCreatures(const std::function<void(const CreatureInfo&)>& consumer) const override;
    void IterateMeshes(const std::function<void(const MeshInfo&)>& consumer) const override;
    void IterateWalkableMeshes(const std::function<void(const MeshInfo&)>& consumer) const override;
    void ResizeWalkArea(const IChapterDef& chapter, const IChapterStagesDef& range,
                        Runtime::BoxCollider& walkArea) const override;
    std::unique_ptr<IChapterStageLevel> Copy() const override;
    std::string ToString() const;
};

// A hero's tutorial: a named object of the scene, or without a name the template made for the hero.
struct JsonTutorialChapterStageLevel : IChapterStageLevel {
    JsonTutorialChapterStageLevel(std::string objectName, int32_t heroId)
        : objectName(std::move(objectName)), heroId(heroId) {}

    std::string objectName;
    int32_t heroId;

    Runtime::SceneObject* GetLevelObject(Runtime::SceneObject& root) const override;
    Runtime::SceneObject& CreateLevelObject(Runtime::SceneObject& root) const override;
    std::unique_ptr<IChapterStageLevel> Copy() const override;
};

struct JsonBaseChapterStagesDef : IChapterStagesDef {
    StageLevels levels;
    Chapter::StageType stageType{};
    int32_t height = 0;

    const StageLevels& Levels() const override { return levels; }
    Chapter::StageType StageType() const override { return stageType; }
    int32_t Height() const override { return height; }
};

struct JsonChapterStageDef : JsonBaseChapterStagesDef, IChapterRegularStageDef {
    int32_t fromStage = 0;
    int32_t toStage = 0;
    float extraDamage = 1;
    float extraHp = 1;

    int32_t FromStage() const override { return fromStage; }
    int32_t ToStage() const override { return toStage; }
    bool StageExists(int32_t stage) const override { return fromStage <= stage && stage <= toStage; }
    std::pair<float, float> GetExtraParams(int32_t) const override { return {extraDamage, extraHp}; }
    std::string ToString() const;
};

struct JsonChapterBossDef : JsonBaseChapterStagesDef, IChapterBossStageDef {
    std::vector<int32_t> stages;
    std::vector<float> extraDamage;  // of stage 1 first
    std::vector<float> extraHp;

    const std::vector<int32_t>& Stages() const override { return stages; }
    bool StageExists(int32_t stage) const override;
    std::pair<float, float> GetExtraParams(int32_t stage) const override;
    std::string ToString() const;
};

struct JsonTutorialChapterStageDef : JsonBaseChapterStagesDef {
    explicit JsonTutorialChapterStageDef(int32_t requiredHeroId);  // with the hero's own level in front

    int32_t RequiredHeroId;

    bool StageExists(int32_t stage) const override { return stage == 0; }
    bool IsRandomOrder() const override { return false; }
    std::pair<float, float> GetExtraParams(int32_t) const override { return {1.0f, 1.0f}; }
};

// From the lowest to the highest hit-point level of each difficulty.
struct JsonHpLevelRange {
    using MinMax = std::pair<float, float>;
    Runtime::OrderedMap<JsonHpDifficulty, MinMax> values;

    std::string ToString() const;
};

struct JsonChapterDef : IChapterDef {
    int32_t id = 0;
    std::string name;  // also that of its map pieces
    int32_t initialDamageBonusPc = 0;
    int32_t initialHpBonusPc = 0;
    int32_t initialCoinBonusPc = 0;
    int32_t damageGrowthPc = 32;
    int32_t hpGrowthPc = 25;
    int32_t coinGrowthPc = 15;
    int32_t xpGrowthPc = 15;
    int32_t height = 0;
    std::vector<std::shared_ptr<const JsonChapterStageDef>> stageDefs;
    std::vector<std::shared_ptr<const JsonTutorialChapterStageDef>> tutorialDefs;
    std::shared_ptr<const JsonChapterBossDef> bossDef;
    std::shared_ptr<const JsonChapterBossDef> lastBossDef;
    std::optional<JsonHpLevelRange> defaultHpLevelRange;
    std::optional<JsonHpLevelRange> eliteHpLevelRange;

    int32_t InitialDamageBonusPc() const override { return initialDamageBonusPc; }
    int32_t InitialHpBonusPc() const override { return initialHpBonusPc; }
    int32_t InitialCoinBonusPc() const override { return initialCoinBonusPc; }
    int32_t DamageGrowthPc() const override { return damageGrowthPc; }
    int32_t HpGrowthPc() const override { return hpGrowthPc; }
    int32_t CoinGrowthPc() const override { return coinGrowthPc; }
    int32_t XpGrowthPc() const override { return xpGrowthPc; }
    int32_t Height() const override { return height; }
    bool StageExists(int32_t stage) const override { return GetChapterStagesDef(stage); }
    const IChapterStagesDef* GetChapterStagesDef(int32_t stage) const override;
    const IChapterStagesDef* GetTutorialDef(int32_t heroId) const override;
    const IChapterBossStageDef* BossDef() const override { return bossDef.get(); }
    void IterateStageDefs(const std::function<void(const IChapterRegularStageDef&)>& consumer) const override;
    std::string ToString() const;
};

}  // namespace Korvath::Game::Config::Chapter::Json
