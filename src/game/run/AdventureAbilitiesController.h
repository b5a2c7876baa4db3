#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "data/Enums.h"
#include "data/ProgressNames.h"
#include "protocol/Values.h"
#include "runtime/base/Ordered.h"

namespace Korvath::Model {
class UserProfile;
}
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Game::Player {

// Which abilities a run may still offer, and what happens when one is taken.
class AdventureAbilitiesController {
public:
    using AbilityType = Model::Abilities::AbilityType;
    static constexpr std::string_view AngelNpcName = "Angel", TrainerNpcName = "Trainer", PetPrerequisiteName = "Pet";

    static constexpr std::array ConsumableAbilities{AbilityType::Heal};  // the hero doesn't own them afterwards

    AdventureAbilitiesController();

    void Init();  // once, at start-up
    std::vector<AbilityType> GetRandomCommonAbilities(int32_t count) const;
    bool IsAnyCommonAbilityLeft() const;
    AbilityType GetRandomAngelAbility() const;  // Heal when nothing else is left
    AbilityType GetRandomTrainerAbility() const;
    AbilityType GetRandomAbilityByNpc(std::string_view npcName) const;
    void OnAbilitySelected(AbilityType ability, bool apply);
    void ResumeFromSavePoint();
    void ResetAbilities();

    const List<int32_t>* stagesHistory = nullptr;  // of the current chapter's runs; the start sets it

private:
    // How often each may still be taken. A count of −1 stays.
    using Pool = Runtime::OrderedMap<AbilityType, int32_t>;

    static std::vector<AbilityType> GetRandomAbilities(const Pool& pool, int32_t count);
    static void Withdraw(Pool& pool, AbilityType ability);
    bool MeetsPrerequisites(const Resources::AbilityResource& ability) const;
    bool IsTopTierAbilityAvailable() const;

    Pool commonAbilitiesPool, angelAbilitiesPool, trainerAbilitiesPool, topTierAbilitiesPool;
    Resources::ResourceManager* resManager;
    Model::UserProfile* profile;
};

}  // namespace Korvath::Game::Player
