/*
 * Gives the chapters read from JSON their behaviour: building a level's scene object, visiting its
 * creatures and meshes, sizing its walk area and printing definitions as text. An ordinary level
 * is copied from a shared stub, while a tutorial takes an object of the scene or a hero's
 * template. The ToString methods nest through textOf, from the chapter down to the creatures of a
 * wave.
 */
#include "game/config/JsonChapterDef.h"

#include <algorithm>

#include "battle/levels/TutorialHolder.h"
#include "runtime/base/Error.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/SceneObject.h"

namespace Korvath::Game::Config {

// An empty list of types matches nothing.
bool IChapterStagesDef::IsMatchAnyType(std::span<const Chapter::StageType> types) const {
    return std::any_of(types.begin(), types.end(), [this](Chapter::StageType type) { return IsMatchType(type); });
}

}  // namespace Korvath::Game::Config

namespace Korvath::Game::Config::Chapter::Json {

using Model::Levels::TutorialHolder;
using Runtime::format;
using Runtime::SceneObject;

namespace {

template <class T>
void each(const std::vector<T>& items, const std::function<void(const T&)>& consumer) {
    for (const T& item : items) consumer(item);
}

// Chosen at compile time: an item's own ToString comes first, then whatever a pointer-like item
// holds, with "<null>" for an empty one, and last the runtime's plain conversion.
template <class T>
std::string textOf(const T& item) {
    if constexpr (requires { item.ToString(); })
        return item.ToString();
    else if constexpr (requires { *item; })
        return item ? textOf(*item) : "<null>";
    else
        return Runtime::toText(item);
}
// The level interface has no ToString, so levels need this overload with its cast. A null pointer
// and a level of another class both print as "<null>".
std::string textOf(const std::shared_ptr<const IChapterStageLevel>& level) {
    const auto* json = dynamic_cast<const JsonChapterStageLevel*>(level.get());
    return json ? json->ToString() : "<null>";
}

// Stages 1, 2 and 3 become "[1, 2, 3]", and an empty list "[]".
template <class T>
std::string textOf(const std::vector<T>& items) {
    std::vector<std::string> texts;
    for (const T& item : items) texts.push_back(textOf(item));
    return "[" + Runtime::join(", ", texts) + "]";
}

}  // namespace

std::string JsonChapterStageLevelWave::ToString() const {
    return format("{{name={0}, creatures={1}}}", name, textOf(creatures));
}

// CreateLevelObject of this class makes a fresh copy and doesn't search the root, unlike that of
// the tutorial level.
SceneObject* JsonChapterStageLevel::GetLevelObject(SceneObject&) const {
    throw Runtime::InvalidOperationError("never called");
}

SceneObject& JsonChapterStageLevel::CreateLevelObject(SceneObject& root) const {
    const auto* stub = TutorialHolder::Instance().levelStub;
    if (!stub)
        throw Runtime::NullReferenceError("TutorialHolder has no levelStub to build the level " + name + " from.");
    // The stub is shared by the levels, so only the copy is renamed and put under the root.
    SceneObject& level = Runtime::copy(*stub, {.parent = &root});
    level.setName(name + "(Clone)");
    return level;
}

void JsonChapterStageLevel::IterateCreatures(const std::function<void(const CreatureInfo&)>& consumer) const {
    each(creatures, consumer);
}
void JsonChapterStageLevel::IterateMeshes(const std::function<void(const MeshInfo&)>& consumer) const {
    each(meshes, consumer);
}
void JsonChapterStageLevel::IterateWalkableMeshes(const std::function<void(const MeshInfo&)>& consumer) const {
    each(walkableMeshes, consumer);
}

void JsonChapterStageLevel::ResizeWalkArea(const IChapterDef& chapter, const IChapterStagesDef& range,
                                           Runtime::BoxCollider& walkArea) const {
    // The first depth of at least 1 wins, the most specific first. Heights of 0, 12 and 20 give a
    // size of 12 and a centre of -6, so the area runs from 0 back to -12. If none is set, the
    // collider keeps its size.
    for (const int32_t depth : {height, range.Height(), chapter.Height()}) {
        if (depth < 1) continue;
        walkArea.size.z = static_cast<float>(depth);
        walkArea.center.z = -walkArea.size.z / 2;
        return;
    }
}

// Each level class copies its own type, so a copy made through the interface keeps its behaviour.
std::unique_ptr<IChapterStageLevel> JsonChapterStageLevel::Copy() const {
    return std::make_unique<JsonChapterStageLevel>(*this);
}

// Walkable meshes and the height are left out of this text.
std::string JsonChapterStageLevel::ToString() const {
    return format("{{name={0}, TotalWaves={1}, WaveCooldownSec={2}, creatures={3}, meshes={4}, waves={5}}}", name,
                  TotalWaves, WaveCooldownSec, textOf(creatures), textOf(meshes), textOf(waves));
}

SceneObject* JsonTutorialChapterStageLevel::GetLevelObject(SceneObject& root) const { return root.child(objectName); }

SceneObject& JsonTutorialChapterStageLevel::CreateLevelObject(SceneObject& root) const {
    // With an object name the level is the scene's own object, not a copy; without one it is
    // copied from the template of the hero.
    if (!objectName.empty()) {
        // Each run loads its scene anew and plays the tutorial once: the object itself will do.
        SceneObject* level = GetLevelObject(root);
        if (!level) throw Runtime::KeyNotFoundError("The scene has no tutorial \"" + objectName + "\".");
        // Detached first, so that the zero position and rotation place it at the origin of the
        // scene and not of its former parent. From then on the root no longer has it as a child.
        level->setParent(nullptr);
        level->setPosition({});
        level->setRotation({});
        return *level;
    }
    // The first entry for the hero wins. This copy is made without a parent, so the root plays no
    // part here.
    for (const auto& tutorial : TutorialHolder::Instance().tutorialDefs)
        if (tutorial.heroId == heroId) return Runtime::copy(*tutorial.sceneTemplate);
    throw Runtime::NotSupportedError(format("There no tutorial for hero {0}", heroId));
}

std::unique_ptr<IChapterStageLevel> JsonTutorialChapterStageLevel::Copy() const {
    return std::make_unique<JsonTutorialChapterStageLevel>(*this);
}

std::string JsonChapterStageDef::ToString() const {
    return format("{{stageType={0}, fromStage={1}, toStage={2}, extraDamage={3}, extraHp={4}, levels={5}}}",
                  Runtime::nameOf(stageType), fromStage, toStage, extraDamage, extraHp, textOf(levels));
}

std::string JsonChapterBossDef::ToString() const {
    return format("{{stages={0}, extraDamage={1}, extraHp={2}}}", textOf(stages), textOf(extraDamage), textOf(extraHp));
}

// The parameter hides the field of the same name, hence "this->". The range gets a single level,
// made for the same hero.
JsonTutorialChapterStageDef::JsonTutorialChapterStageDef(int32_t requiredHeroId) {
    this->requiredHeroId = requiredHeroId;
    stageType = Chapter::StageType::Tutorial;
    levels.push_back(std::make_shared<JsonTutorialChapterStageLevel>("", requiredHeroId));
}

// A difficulty without values leaves its place blank: with only easy set to 1 and 5, the text
// reads "easy (1, 5)" and then the bare words normal and hard.
std::string JsonHpLevelRange::ToString() const {
    const auto minMax = [this](JsonHpDifficulty difficulty) {
        const MinMax* found = values.get(difficulty);
        return found ? format("({0}, {1})", found->first, found->second) : "";
    };
    return format("easy {0} normal {1} hard {2}", minMax(JsonHpDifficulty::easy), minMax(JsonHpDifficulty::normal),
                  minMax(JsonHpDifficulty::hard));
}

// Stages and bosses are printed in full through textOf, so the text grows with the whole chapter.
std::string JsonChapterDef::ToString() const {
    return format(
        "{{name={0}, initialDamageBonusPc={1}, initialHpBonusPc={2}, initialCoinBonusPc={3}, "
        "damageGrowthPc={4}, hpGrowthPc={5}, coinGrowthPc={6}, xpGrowthPc={7}, bossDef={8}, lastBossDef={9}, "
        "stageDefs={10}}}",
        name, initialDamageBonusPc, initialHpBonusPc, initialCoinBonusPc, damageGrowthPc, hpGrowthPc, coinGrowthPc,
        xpGrowthPc, textOf(bossDef), textOf(lastBossDef), textOf(stageDefs));
}

}  // namespace Korvath::Game::Config::Chapter::Json
