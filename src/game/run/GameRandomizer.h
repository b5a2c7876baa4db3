/*
 * Turns a level's placements into creature defs and mesh templates through methods that a subclass
 * may override. It keeps references to the repository and the chapter, so both must outlive it. A
 * placement that can't be resolved is answered by an exception.
 */
#pragma once

#include <optional>
#include <string>

#include "runtime/base/Error.h"
#include "runtime/base/Vectors.h"

namespace Korvath::Config::Chapter {
struct ChapterItemTemplateRecord;
}
namespace Korvath::Game::Config {
class ConfigRepository;
namespace Chapter {
struct CreatureInfo;
struct MeshInfo;
namespace Json {
struct JsonChapterDef;
}
}  // namespace Chapter
}  // namespace Korvath::Game::Config
namespace Korvath::Model::Agents {
struct CreatureDef;
}

namespace Korvath::Game::Local {

// Finds what a level's placements stand for.
class GameRandomizer {
public:
    struct NoRandomForTargetException : Runtime::Error {
        NoRandomForTargetException(std::string message, bool creature)
            : Error(std::move(message)), creature(creature) {}
        // True for a creature, false for a map piece.
        bool creature;
    };
    struct MeshRecord {
        // Refers to the repository's template and doesn't own it.
        const ::Korvath::Config::Chapter::ChapterItemTemplateRecord& piece;
        std::optional<Runtime::Vector3> offset;
        std::string poolKey;
    };

    GameRandomizer(Config::ConfigRepository& repository, const Config::Chapter::Json::JsonChapterDef& chapterDef)
        : configRepository(repository), chapterDef(chapterDef) {}
    virtual ~GameRandomizer() = default;

    // Chapter "c1" and piece "wall" give "c1:wall". Pools are created and looked up by this text,
    // so both sides must use this method.
    static std::string MeshKey(const std::string& chapterName, const std::string& id) { return chapterName + ":" + id; }

    virtual void PrepareForNewVariation() {}
    virtual const Model::Agents::CreatureDef& RandomizeCreature(const Config::Chapter::CreatureInfo& info) const;
    virtual MeshRecord RandomizeMeshRecord(const Config::Chapter::MeshInfo& info) const;

private:
    Config::ConfigRepository& configRepository;
    const Config::Chapter::Json::JsonChapterDef& chapterDef;
};

}  // namespace Korvath::Game::Local
