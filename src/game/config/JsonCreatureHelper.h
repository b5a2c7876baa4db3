/*
 * Declares the stateless reader that turns a JSON record into a creature definition; its tag
 * parsing is public because chapter loading needs it too.
 */
#pragma once

#include <string_view>

#include "battle/CreatureDef.h"
#include "data/Cfg.h"

namespace Korvath::Game::Config {

class ConfigRepository;

// Reads the records of creatures and pets.
class JsonCreatureHelper {
public:
    using CreatureDef = Model::Agents::CreatureDef;
    // Has no closing dot, since the record's text follows directly.
    static constexpr std::string_view AiTypePrefix = "Korvath.Game.Ai.Fsm";

    static CreatureDef MakeCreatureDef(const Runtime::Value& record, const ConfigRepository& repository);
    static Model::Agents::CreatureTag ParseTags(Cfg::Items names);

private:
    static void PopulateDefBody(const Runtime::Value& record, CreatureDef& def, const ConfigRepository& repository);
    static void PopulateAi(const Runtime::Value& record, CreatureDef& def);
};

}  // namespace Korvath::Game::Config
