/*
 * Sizes a chapter's pools by counting what its levels place. Init sets the two containers up,
 * counts level by level, keeps the largest number of each creature and piece, and creates the
 * pools from these. The largest is kept rather than the sum because one level stands at a time.
 */
#include "game/run/LocalGamePool.h"

#include <algorithm>

#include "battle/CreatureDef.h"
#include "common/Metric.h"
#include "game/config/ChaptersConfig.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonChapterDef.h"
#include "game/run/GameRandomizer.h"
#include "runtime/base/Console.h"
#include "scene/makers/CreatureMaker.h"
#include "services/DebugUtils.h"

namespace Korvath::Game::Local {

using Config::Chapter::CreatureInfo;
using Config::Chapter::MeshInfo;
using Config::Chapter::Json::JsonChapterStageLevel;

namespace {

template <class K>
void KeepLargerOf(Runtime::OrderedMap<K, int>& all, const Runtime::OrderedMap<K, int>& counted) {
    // A new key starts at 0. Levels with 3 and 5 of one creature ask for 5, not 8.
    for (const auto& [key, count] : counted) all[key] = std::max(all[key], count);
}

}  // namespace

LocalGamePool::LocalGamePool(Runtime::SceneObject& parent, const Config::Chapter::Json::JsonChapterDef& chapterDef,
                             Config::ConfigRepository& repository)
    : parent(parent), chapterDef(chapterDef), repository(repository) {}

void LocalGamePool::Init(::Korvath::Utils::IObjectPoolContainer* sceneCreatures) {
    const auto metric = ::Korvath::Utils::Metric::Start("game pool");
    // The creature pool is given the scene's own container too; the mesh pool has none to go with
    // it.
    creaturePool = std::make_unique<CreaturePool>(parent, sceneCreatures, "creature");
    meshPool = std::make_unique<MeshPool>(parent, nullptr, "mesh");
    creaturePool->Init();
    meshPool->Init();

    // One tally for all stage ranges. Levels of another kind than the json ones are passed over
    // and add nothing.
    Counts all;
    for (const auto& range : chapterDef.stageDefs)
        for (const auto& level : range.levels)
            if (const auto* json = dynamic_cast<const JsonChapterStageLevel*>(level.get()))
                all.KeepLarger(Count(*json));

    // The key is the def itself, so all placements of one monster id share a pool.
    for (const auto& [def, count] : all.creatures)
        creaturePool->CreatePool(def, Scene::CreatureMaker::BuildMonsterTemplatePath(*def), count);
    for (const auto& [id, count] : all.meshes) CreateMeshPool(id, count);
    metric.Stop();
}

void LocalGamePool::Counts::KeepLarger(const Counts& other) {
    KeepLargerOf(creatures, other.creatures);
    KeepLargerOf(meshes, other.meshes);
}

LocalGamePool::Counts LocalGamePool::Count(const JsonChapterStageLevel& level) const {
    Counts counts;
    const auto countCreature = [&](const CreatureInfo& placed) {
        // Ids below 1 and ids unknown to the repository are skipped silently here; GameRandomizer
        // is the one that throws for them.
        if (placed.monsterId < 1) return;
        const auto& known = repository.GetCreatures();
        if (const auto* def = known.get(placed.monsterId)) ++counts.creatures[def->get()];
    };
    const auto countMesh = [&](const MeshInfo& placed) {
        if (!placed.descriptor.id.empty()) ++counts.meshes[placed.descriptor.id];
    };
    // A level's placed creatures and all its waves are added up, as though they stood there
    // together: 4 placed and waves of 3 and 2 of the same kind make 9.
    std::ranges::for_each(level.creatures, countCreature);
    for (const auto& wave : level.waves) std::ranges::for_each(wave.creatures, countCreature);
    std::ranges::for_each(level.meshes, countMesh);
    // Both kinds of meshes go into one count because they share one pool.
    std::ranges::for_each(level.walkableMeshes, countMesh);
    return counts;
}

// A piece that doesn't exist is missing in its levels, too; the others stand.
void LocalGamePool::CreateMeshPool(const std::string& id, int count) {
    try {
        const auto& piece = repository.GetItemTemplate(chapterDef.name, id);
        // The count goes by the bare id, the pool by MeshKey's text, which is also what
        // RandomizeMeshRecord hands out.
        meshPool->CreatePoolObject(GameRandomizer::MeshKey(chapterDef.name, id), *piece.sceneTemplate, count);
    } catch (const std::exception& error) {
        Runtime::Console::exception(error);
        ::Korvath::Utils::DebugUtils::reportBug(error, false);
    }
}

}  // namespace Korvath::Game::Local
