#pragma once

#include <cstdint>
#include <vector>

#include "data/EnumsNames.h"
#include "data/ProgressNames.h"
#include "protocol/Values.h"
#include "runtime/base/Signal.h"

namespace Korvath::Game {
class GameContext;
}
namespace Korvath::Game::Player {
class AdventureAbilitiesController;
class AdventureLevelUpController;
}  // namespace Korvath::Game::Player
namespace Korvath::Model {
class UserProfile;
}
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Services {

// What the wheel that a run offers can bring, and how the hero gets it.
class FortuneWheelRewardService {
public:
    using Sector = Resources::FortuneWheelResource;

    FortuneWheelRewardService();

    // Copies, with their values for this moment of the run.
    std::vector<Shared<Sector>> GetWheelRewards(FortuneWheelType wheelType) const;
    // Coins and credits of the second wheel come with the server's answer.
    void ProduceReward(const Sector& sector);
    Runtime::Signal<Model::Abilities::AbilityType> OnAbility;  // that the hero got

    // Of a sector with coins or credits.
    static int32_t ValueInChapter(const Sector& sector, int32_t chapter);

private:
    int32_t ValueOf(const Sector& sector) const;
    int32_t ExperienceOfLevel() const;
    int32_t RunChapter() const;

    Game::Player::AdventureAbilitiesController* abilitiesController;
    Game::Player::AdventureLevelUpController* levelUpController;
    Resources::ResourceManager* resManager;
    Game::GameContext* gameContext;
    Model::UserProfile* profile;
};

}  // namespace Korvath::Services
