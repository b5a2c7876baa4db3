#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "data/HeroStructureEx.h"
#include "runtime/base/Names.h"

namespace Drund {
class KorvathGame;
}
namespace Drund::Agents {
class Hero;
}
namespace Korvath::Model {
struct SceneData;
}
namespace Korvath::Model::Skills::Heroic {
class IHeroSkill;
}

namespace Korvath::Game::Scene {

// Makes the stage's hero of the run's record, on the one object that he keeps for the whole run.
class HeroMaker {
public:
    using SceneObject = Runtime::SceneObject;
    using HeroRecord = Model::HeroStructureEx::Hero;
    using IHeroSkill = Model::Skills::Heroic::IHeroSkill;

    explicit HeroMaker(Drund::KorvathGame& game);

    void InitPlayer(SceneObject& heroObject, double x, double z);
    void ResetPlayerObject(SceneObject* heroObject);  // saves what the next stage begins with

    // Menus dress their figures, too.
    static void ApplyEquipment(SceneObject& object, const HeroRecord& hero, const IHeroSkill* weaponSkill, bool isMenu);
    static void ApplyEquipment(SceneObject& object, int16_t armorSetIndex, const std::string& weaponName,
                               const IHeroSkill* weaponSkill, bool isMenu);

private:
    Drund::Agents::Hero& CreatePlayerAgent();
    void ApplySavedState(Drund::Agents::Hero& hero);

    Drund::KorvathGame& game;
    std::shared_ptr<Model::SceneData> sceneData;
};

}  // namespace Korvath::Game::Scene
