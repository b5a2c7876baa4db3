/*
 * Owns the creature and mesh pools for a whole chapter. Init has to run before either getter,
 * since both dereference pointers that it fills. The counting in between is private, so callers
 * see nothing but finished pools.
 */
#pragma once

#include <memory>
#include <string>

#include "battle/CreatureDef.h"
#include "common/ObjectPoolContainerEx.h"
#include "runtime/base/Ordered.h"

namespace Korvath::Game::Config {
class ConfigRepository;
namespace Chapter::Json {
struct JsonChapterDef;
struct JsonChapterStageLevel;
}  // namespace Chapter::Json
}  // namespace Korvath::Game::Config
namespace Korvath::Model::Agents {
struct CreatureDef;
}

namespace Korvath::Game::Local {

// As many creatures and map pieces as the fullest level of a chapter needs, made before its first stage.
class LocalGamePool {
public:
    using CreatureDef = Model::Agents::CreatureDef;
    using CreaturePool = ::Korvath::Utils::ObjectPoolContainerExImpl<const CreatureDef*>;
    using MeshPool = ::Korvath::Utils::ObjectPoolContainerExImpl<std::string>;

    // Stores references and creates nothing yet; the parent, the chapter and the repository must
    // outlive the pool.
    LocalGamePool(Runtime::SceneObject& parent, const Config::Chapter::Json::JsonChapterDef& chapterDef,
                  Config::ConfigRepository& repository);

    void Init(::Korvath::Utils::IObjectPoolContainer* sceneCreatures);
    CreaturePool& GetCreaturePool() const { return *creaturePool; }
    MeshPool& GetMeshPool() const { return *meshPool; }

private:
    // Serves twice: as the sum of one level, and in Init as the largest numbers over all levels.
    struct Counts {
        // The defs are the repository's and are not owned here.
        Runtime::OrderedMap<const CreatureDef*, int> creatures;
        Runtime::OrderedMap<std::string, int> meshes;  // by the piece's id

        void KeepLarger(const Counts& other);
    };
    Counts Count(const Config::Chapter::Json::JsonChapterStageLevel& level) const;
    // Failures are reported inside, so Init goes on with the next piece.
    void CreateMeshPool(const std::string& id, int count);

    Runtime::SceneObject& parent;
    const Config::Chapter::Json::JsonChapterDef& chapterDef;
    Config::ConfigRepository& repository;
    // Empty until Init.
    std::unique_ptr<CreaturePool> creaturePool;
    std::unique_ptr<MeshPool> meshPool;
};

}  // namespace Korvath::Game::Local
