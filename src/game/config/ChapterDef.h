/*
 * Declares chapter definitions whose levels are templates held by the scene. BaseChapterStagesDef
 * keeps the templates and wraps them as stage levels, and the regular, boss and tutorial variants
 * add their own fields on top. ChapterDef gathers the three kinds into one component.
 */
#pragma once

#include <string>
#include <vector>

#include "game/config/StageRanges.h"
#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

// Chapters that stand in the battle scene itself: their levels are objects of the scene.
namespace Korvath::Game::Config {

namespace Chapter {

// Names the chapter's file.
class ChapterId : public Runtime::Component {
public:
    std::string id;

    void describe(Runtime::Fields& fields) override;
};

struct ObsoleteChapterStageLevel : IChapterStageLevel {
    explicit ObsoleteChapterStageLevel(const Runtime::Template& levelObject) : levelObject(levelObject) {}

    // A reference, not a copy: the template must outlive this wrapper.
    const Runtime::Template& levelObject;

    Runtime::SceneObject* GetLevelObject(Runtime::SceneObject& root) const override;
    Runtime::SceneObject& CreateLevelObject(Runtime::SceneObject& root) const override;
    std::unique_ptr<IChapterStageLevel> Copy() const override;
};

}  // namespace Chapter

struct BaseChapterStagesDef : IChapterStagesDef {
    // Plain pointers that are not owned here. Their order is the order of the list that Levels
    // returns.
    std::vector<const Runtime::Template*> levelObjects;
    Chapter::StageType stageType{};

    const Chapter::StageLevels& Levels() const override;
    Chapter::StageType StageType() const override { return stageType; }

protected:
    // Not virtual: a derived describe hides it and has to call it for the shared fields.
    void describe(Runtime::Fields& fields);

private:
    // Mutable because Levels is const but fills it. Callers get a reference to it, so it lives no
    // longer than this definition.
    mutable Chapter::StageLevels wrappedLevels;  // made when first asked for
};

struct ChapterStagesDef : Chapter::RegularStages<BaseChapterStagesDef> {
    void describe(Runtime::Fields& fields);
};

struct ChapterBossDef : Chapter::BossStages<BaseChapterStagesDef> {
    void describe(Runtime::Fields& fields);
};

struct TutorialStagesDef : Chapter::TutorialStages<BaseChapterStagesDef> {
    void describe(Runtime::Fields& fields);
};

class ChapterDef : public Runtime::Component,
                   public Chapter::ChapterOf<ChapterStagesDef, ChapterBossDef, TutorialStagesDef> {
public:
    ChapterDef();

    void describe(Runtime::Fields& fields) override;
};

}  // namespace Korvath::Game::Config
