/*
 * Describes a chapter as plain fields that a JSON reader fills and that the IChapterStageLevel and
 * IChapterStagesDef interfaces expose. A chapter holds ranges of regular, boss and tutorial
 * stages, which share one base and differ by the template wrapped around it. A range carries a
 * list of levels, and a level places creatures and meshes, directly or in waves. Nothing here
 * checks the fields, so the reader has to complete them before it hands the chapter out as const.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/config/Placements.h"
#include "game/config/StageRanges.h"
#include "runtime/base/Ordered.h"

// Chapters as their JSON files tell them.
namespace Korvath::Game::Config::Chapter::Json {

// Creatures of a wave are kept apart from the level's own list, though both are read from the same
// kind of record.
struct JsonChapterStageLevelWave {
    std::string name;
    std::vector<CreatureInfo> creatures;

    std::string ToString() const;
};

// A level with its content spelt out in the file. If the file gives no waves, TotalWaves stays 1
// and WaveCooldownSec stays 15, since the reader sets these two only together with waves.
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

// Base of the regular, boss and tutorial ranges: each template takes it as a parameter, so a field
// added here reaches all three kinds.
struct JsonBaseChapterStagesDef : IChapterStagesDef {
    StageLevels levels;
    Chapter::StageType stageType{};
    int32_t height = 0;

    const StageLevels& Levels() const override { return levels; }
    Chapter::StageType StageType() const override { return stageType; }
    int32_t Height() const override { return height; }
};

struct JsonChapterStageDef : RegularStages<JsonBaseChapterStagesDef> {
    std::string ToString() const;
};

struct JsonChapterBossDef : BossStages<JsonBaseChapterStagesDef> {
    std::string ToString() const;
};

struct JsonTutorialChapterStageDef : TutorialStages<JsonBaseChapterStagesDef> {
    // Levels from the file are appended after construction and so follow that first one.
    explicit JsonTutorialChapterStageDef(int32_t requiredHeroId);  // with the hero's own level in front
};

// From the lowest to the highest hit-point level of each difficulty.
struct JsonHpLevelRange {
    using MinMax = std::pair<float, float>;
    // In a pair the minimum comes first, then the maximum.
    Runtime::OrderedMap<JsonHpDifficulty, MinMax> values;

    std::string ToString() const;
};

struct JsonChapterDef : ChapterOf<JsonChapterStageDef, JsonChapterBossDef, JsonTutorialChapterStageDef> {
    int32_t id = 0;
    std::string name;  // also that of its map pieces
    // Empty when the chapter's file has no record under this key.
    std::optional<JsonHpLevelRange> defaultHpLevelRange;
    std::optional<JsonHpLevelRange> eliteHpLevelRange;

    // Whose creatures and map pieces may stand in for its own.
    std::vector<std::string> RandomizeCreatureChapters() const { return {name}; }
    std::vector<std::string> RandomizeMeshChapters() const { return {name}; }
    std::string ToString() const;
};

}  // namespace Korvath::Game::Config::Chapter::Json
