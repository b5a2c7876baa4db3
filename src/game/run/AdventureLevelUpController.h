#pragma once

#include <cstdint>

#include "runtime/base/Ref.h"
#include "services/DefaultPlayerSettings.h"

namespace Korvath::GUI::Ability {
class NewAbilityWindow;
}
namespace Korvath::GUI::Battle {
class BattleUI;
}
namespace Korvath::Game {
class GameContext;
}
namespace Korvath::Game::Behaviours {
enum class PickupType : int32_t;
}
namespace Korvath::Model {
class UserProfile;
}
namespace Korvath::Model::Abilities {
enum class AbilityType : int32_t;
}
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Game::Player {

// The hero's level within a run: coins raise it, and each new one heals him and lets him pick an ability.
class AdventureLevelUpController {
public:
    using AbilityType = Model::Abilities::AbilityType;
    static constexpr int32_t DefaultMaxLevel = Settings::DefaultPlayerSettings::MaxLevel;

    AdventureLevelUpController();

    void Init(GUI::Battle::BattleUI& hud, GUI::Ability::NewAbilityWindow& roulette);  // once, at start-up
    void ResumeFromSavePoint();  // takes the level from the saved experience; gives neither health nor picks

    bool IsMaxLvl() const;
    int32_t MaxLevel() const;
    int32_t CurrentLvl() const { return adventureLvl; }
    void OnMaxLevelIncreased();
    void GiveAbilities(int32_t count);
    void CheckAbilitiesToPick();  // the roulette was closed: more may wait for it
    bool IsChoiceDue() const { return needToPickAbilities > 0; }

    void SetMaxLevel();
    void GiveAbilitiesForCinematic(int32_t count);

private:
    void OnNewGameStart();
    void OnGameContextReinitialized();
    void UpdateExp(Behaviours::PickupType type);
    void IncreaseLevel();
    void GiveNewAbility(int32_t lvl);
    void OnNewAbilitySelected(AbilityType ability);
    int32_t TotalExperience() const;

    int32_t adventureLvl = 1;
    int32_t adventureExp = 0;         // gathered within the level
    int32_t needToPickAbilities = 0;  // levels whose ability isn't picked yet
    bool instantSpin = false;
    Runtime::Ref<GUI::Battle::BattleUI> battleUI;
    Runtime::Ref<GUI::Ability::NewAbilityWindow> newAbilityWindow;
    Resources::ResourceManager* resManager;
    GameContext* gameContext;
    Model::UserProfile* profile;
};

}  // namespace Korvath::Game::Player
