#pragma once

#include <cstdint>

#include "data/EnumsNames.h"
#include "runtime/base/Signal.h"
#include "services/DefaultPlayerSettings.h"

namespace Korvath::Game {
class GameContext;
}
namespace Korvath::Game::Behaviours {
enum class PickupType : int32_t;
}
namespace Korvath::Model {
class UserProfile;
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

    void Init();                 // once, at start-up
    void ResumeFromSavePoint();  // takes the level from the saved experience; gives neither health nor picks

    bool IsMaxLvl() const;
    int32_t MaxLevel() const;
    int32_t CurrentLvl() const { return adventureLvl; }
    void OnMaxLevelIncreased();
    void GiveAbilities(int32_t count);
    void OnNewAbilitySelected(AbilityType ability);
    void CheckAbilitiesToPick();  // the roulette was closed: more may wait for it
    bool IsChoiceDue() const;

    void SetMaxLevel();
    void GiveAbilitiesForCinematic(int32_t count);

    // For the screens of the fight.
    Runtime::Signal<int32_t, bool> OnLevelChanged;  // with whether it is the highest
    // How full the bar gets, whether that ends a level, whether one sees it grow, and what follows then.
    Runtime::Signal<float, bool, bool, Runtime::Action<>> OnExpProgress;
    Runtime::Signal<> OnExpCounted;              // all steps of the bar are known
    Runtime::Signal<int32_t, bool> OnChoiceDue;  // for this level, or −1; whether the roulette stops at once
    Runtime::Signal<AbilityType> OnAbilityChosen;
    Runtime::Signal<> OnCinematicChoices;  // the roulette is played for a camera from now on

private:
    void OnNewGameStart();
    void OnGameContextReinitialized();
    void UpdateExp(Behaviours::PickupType type);
    void IncreaseLevel();
    void GiveNewAbility(int32_t lvl);
    int32_t& ChoicesOwed() const;
    int32_t TotalExperience() const;

    int32_t adventureLvl = 1;
    int32_t adventureExp = 0;  // gathered within the level
    bool instantSpin = false;
    Resources::ResourceManager* resManager;
    GameContext* gameContext;
    Model::UserProfile* profile;
};

}  // namespace Korvath::Game::Player
