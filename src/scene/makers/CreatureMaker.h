#pragma once

#include <string>

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"

namespace Drund {
class KorvathGame;
}
namespace Drund::Agents {
class AiCreature;
}
namespace Korvath::Game::Config {
class ConfigRepository;
}
namespace Korvath::Game::Local {
struct LevelParams;
}
namespace Korvath::Model::Agents {
struct CreatureDef;
}
namespace Korvath::Utils {
class IObjectPoolContainer;
}

namespace Korvath::Game::Scene {

// Makes monsters, pets and neutral characters. Their objects come from the creature pool, which knows them by
// definition or by the name of their template, or else are copies of the template. A creature that can't be made is an
// error and leaves nothing behind.
class CreatureMaker {
public:
    using SceneObject = Runtime::SceneObject;
    using CreatureDef = Model::Agents::CreatureDef;
    using AiCreature = Drund::Agents::AiCreature;

    static constexpr const char* MonsterTemplatePath = "Prefabs/Creatures/Chapter{0}/";
    static constexpr const char* PetTemplatePath = "Prefabs/Creatures/Pets/";

    CreatureMaker(Drund::KorvathGame& game, const Local::LevelParams& levelParams, SceneObject& root,
                  ::Korvath::Utils::IObjectPoolContainer& pool);

    SceneObject* CreateNeutral(const std::string& name, float x, float z);
    SceneObject& CreateNeutralNoPool(const std::string& path, Runtime::Vector3 position);
    SceneObject& CreateMonster(const CreatureDef& def, double x, double z) {
        return CreateMonster(def, x, z, root, true);
    }
    SceneObject& CreateMonster(const CreatureDef& def, double x, double z, SceneObject& parent, bool active);
    SceneObject& CreateMonsterAndAddToCreatures(const CreatureDef& def, double x, double z, bool active);
    SceneObject& CreatePet(const CreatureDef& def, double x, double z);
    void InitMonsterSceneObject(SceneObject& monster);
    void ReturnPoolObjects();

    static std::string BuildMonsterTemplatePath(const CreatureDef& def);

private:
    SceneObject& CreateCreature(AiCreature& agent, const std::string& path, SceneObject& parent, bool active);
    SceneObject* TakeFromPool(const CreatureDef& def, bool active);
    void Enliven(SceneObject& object, AiCreature& agent);
    void InitMonster(SceneObject& object, AiCreature& agent);
    void InitSkills(AiCreature& agent);
    void InitAi(SceneObject& object, AiCreature& agent);

    Drund::KorvathGame& game;
    const Local::LevelParams& levelParams;
    SceneObject& root;
    const Config::ConfigRepository& repo;
    ::Korvath::Utils::IObjectPoolContainer& pool;
};

}  // namespace Korvath::Game::Scene
