/*
 * Looks up what a placement names by its id; nothing is drawn by chance here, and a placement
 * without a match ends in an exception.
 */
#include "game/run/GameRandomizer.h"

#include "battle/CreatureDef.h"
#include "common/Compatibility.h"
#include "game/config/ChaptersConfig.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonChapterDef.h"
#include "runtime/base/Text.h"

namespace Korvath::Game::Local {

const Model::Agents::CreatureDef& GameRandomizer::RandomizeCreature(const Config::Chapter::CreatureInfo& info) const {
    // An id of 0 or less and an id that the repository doesn't know end in the same exception,
    // flagged as a creature's.
    if (info.monsterId > 0)
        if (const auto* def = configRepository.GetCreatureDef(info.monsterId)) return *def;
    throw NoRandomForTargetException(
        Runtime::format("There no mob for randomize: {0} hp {1}", Model::Agents::toText(info.tags),
                        Quorvane::Common::Compatibility::name(info.hpDifficulty)),
        true);
}

GameRandomizer::MeshRecord GameRandomizer::RandomizeMeshRecord(const Config::Chapter::MeshInfo& info) const {
    const auto& id = info.descriptor.id;
    if (id.empty()) throw NoRandomForTargetException("No meshes for descriptor " + info.descriptor.ToString(), false);
    // LocalGamePool names its mesh pools with the same key, so the piece can be taken from there.
    return {configRepository.GetItemTemplate(chapterDef.name, id), Runtime::Vector3::ZERO,
            MeshKey(chapterDef.name, id)};
}

}  // namespace Korvath::Game::Local
