#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "data/Enums.h"
#include "runtime/base/Names.h"

namespace Korvath::Game::Config {

class IChapterDef;
class IChapterStagesDef;

namespace Chapter {

struct CreatureInfo;
struct MeshInfo;

// One level: who and what stands in it. Whoever builds it makes its scene object first.
class IChapterStageLevel {
public:
    virtual ~IChapterStageLevel() = default;

    virtual int32_t Height() const { return 0; }
    virtual Runtime::SceneObject* GetLevelObject(Runtime::SceneObject& root) const = 0;
    virtual Runtime::SceneObject& CreateLevelObject(Runtime::SceneObject& root) const = 0;
    virtual void IterateCreatures(const std::function<void(const CreatureInfo&)>&) const {}
    virtual void IterateMeshes(const std::function<void(const MeshInfo&)>&) const {}
    virtual void IterateWalkableMeshes(const std::function<void(const MeshInfo&)>&) const {}
    // To the depth that the level gives, or its range, or the chapter.
    virtual void ResizeWalkArea(const IChapterDef&, const IChapterStagesDef&, Runtime::BoxCollider&) const {}
    virtual std::unique_ptr<IChapterStageLevel> Copy() const = 0;
};
using StageLevels = std::vector<std::shared_ptr<const IChapterStageLevel>>;

// A range of stages, both ends included.
class IChapterRegularStageDef {
public:
    virtual ~IChapterRegularStageDef() = default;

    virtual int32_t FromStage() const = 0;
    virtual int32_t ToStage() const = 0;
    virtual Chapter::StageType StageType() const = 0;
};

// Single stages where a boss waits.
class IChapterBossStageDef {
public:
    virtual ~IChapterBossStageDef() = default;

    virtual const std::vector<int32_t>& Stages() const = 0;
};

}  // namespace Chapter

// Stages that draw from the same levels.
class IChapterStagesDef {
public:
    virtual ~IChapterStagesDef() = default;

    virtual const Chapter::StageLevels& Levels() const = 0;
    virtual Chapter::StageType StageType() const = 0;
    virtual int32_t Height() const { return 0; }
    virtual bool StageExists(int32_t stage) const = 0;
    bool IsMatchType(Chapter::StageType type) const { return StageType() == type; }
    bool IsMatchAnyType(std::span<const Chapter::StageType> types) const;
    virtual bool IsRandomOrder() const { return true; }
    virtual std::pair<float, float> GetExtraParams(int32_t stage) const = 0;  // factors of damage and hit points
};

// A chapter: a run of numbered stages. One comes from a JSON file, or stands in the battle scene itself.
class IChapterDef {
public:
    virtual ~IChapterDef() = default;

    virtual int32_t InitialDamageBonusPc() const = 0;
    virtual int32_t InitialHpBonusPc() const = 0;
    virtual int32_t InitialCoinBonusPc() const = 0;
    virtual int32_t DamageGrowthPc() const = 0;
    virtual int32_t HpGrowthPc() const = 0;
    virtual int32_t CoinGrowthPc() const = 0;
    virtual int32_t XpGrowthPc() const = 0;
    virtual int32_t Height() const = 0;
    virtual bool StageExists(int32_t stage) const = 0;
    virtual const IChapterStagesDef* GetChapterStagesDef(int32_t stage) const = 0;  // null behind the last stage
    // The hero's own tutorial, or the first; null when the chapter has none.
    virtual const IChapterStagesDef* GetTutorialDef(int32_t heroId) const = 0;
    virtual const Chapter::IChapterBossStageDef* BossDef() const = 0;
    virtual void IterateStageDefs(const std::function<void(const Chapter::IChapterRegularStageDef&)>&) const = 0;
};

}  // namespace Korvath::Game::Config
