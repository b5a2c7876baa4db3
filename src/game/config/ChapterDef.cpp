/*
 * Connects chapter definitions to the component system: the describe methods bind names to fields,
 * and the level objects of the scene are offered through the common stage level interface.
 * ChapterDef is the root and describes its stage, boss and tutorial records in turn. Levels wraps
 * the templates on first use, and the wrappers then find or copy their object.
 */
#include "game/config/ChapterDef.h"

#include "runtime/base/Error.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"

namespace Korvath::Game::Config {

using Runtime::Fields;
using Runtime::SceneObject;

namespace Chapter {

void ChapterId::describe(Fields& fields) { fields.value("id", id); }

// The lookup goes by the template's name, so the child of root must carry that name to be found.
SceneObject* ObsoleteChapterStageLevel::GetLevelObject(SceneObject& root) const {
    return root.child(Runtime::templateName(levelObject));
}

// The root isn't used: the copy is placed at the zero position, and attaching it elsewhere is up
// to the caller.
SceneObject& ObsoleteChapterStageLevel::CreateLevelObject(SceneObject&) const {
    return Runtime::copy(levelObject, {.position = Runtime::Vector3::ZERO});
}

std::unique_ptr<IChapterStageLevel> ObsoleteChapterStageLevel::Copy() const {
    throw Runtime::NotSupportedError("The levels of a scene can't be copied.");
}

}  // namespace Chapter

const Chapter::StageLevels& BaseChapterStagesDef::Levels() const {
    // An empty list stands for "not wrapped yet", so levelObjects must be filled before the first
    // call; later changes to it don't show once wrappers exist.
    if (wrappedLevels.empty())
        for (const auto* level : levelObjects)
            wrappedLevels.push_back(std::make_shared<Chapter::ObsoleteChapterStageLevel>(*level));
    return wrappedLevels;
}

void BaseChapterStagesDef::describe(Fields& fields) {
    fields.value("levelObjects", levelObjects);
    fields.value("stageType", stageType);
}

void ChapterStagesDef::describe(Fields& fields) {
    // The shared fields are described by an explicit call, because the base method isn't virtual;
    // without it levelObjects and stageType would not be bound.
    BaseChapterStagesDef::describe(fields);
    fields.value("fromStage", fromStage);
    fields.value("toStage", toStage);
    fields.value("extraDamage", extraDamage);
    fields.value("extraHp", extraHp);
}

void ChapterBossDef::describe(Fields& fields) {
    BaseChapterStagesDef::describe(fields);
    fields.value("stages", stages);
    fields.value("extraDamage", extraDamage);
    fields.value("extraHp", extraHp);
}

void TutorialStagesDef::describe(Fields& fields) {
    BaseChapterStagesDef::describe(fields);
    fields.value("requiredHeroId", requiredHeroId);
}

ChapterDef::ChapterDef() {
    // Both bosses must exist from the start, since describe dereferences them without a check.
    bossDef.emplace();
    lastBossDef.emplace();
}

void ChapterDef::describe(Fields& fields) {
    fields.record("stageDefs", stageDefs);
    fields.record("bossDef", *bossDef);
    fields.record("lastBossDef", *lastBossDef);
    fields.record("tutorialDefs", tutorialDefs);
    fields.value("initialDamageBonusPc", initialDamageBonusPc);
    fields.value("initialHpBonusPc", initialHpBonusPc);
    fields.value("initialCoinBonusPc", initialCoinBonusPc);
    fields.value("damageGrowthPc", damageGrowthPc);
    fields.value("hpGrowthPc", hpGrowthPc);
    fields.value("coinGrowthPc", coinGrowthPc);
    fields.value("xpGrowthPc", xpGrowthPc);
}

}  // namespace Korvath::Game::Config

// Only the two component classes are registered; the stage records are reached through ChapterDef.
template struct Runtime::Registered<Korvath::Game::Config::Chapter::ChapterId>;
template struct Runtime::Registered<Korvath::Game::Config::ChapterDef>;
