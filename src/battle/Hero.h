#pragma once

#include <functional>
#include <vector>

#include "battle/Creature.h"
#include "battle/GamePlayStats.h"
#include "battle/SoundGroupEx.h"

namespace Client::Engine {
class HeroBehaviour;
}
namespace Drund::Skills {
class WeaponSkill;
}
namespace Korvath::Model::Agents {
struct HeroParams;
struct PetParams;
}  // namespace Korvath::Model::Agents
namespace Korvath::Model::Damage {
struct DamageModifiers;
}
namespace Korvath::Model::Effects {
class TemporalEffect;
}
namespace Korvath::Model::Skills {
class PeriodicSkill;
}
namespace Korvath::Model::Skills::Heroic {
class HeroMeleeSkill;
class HeroWeaponSkill;
class IHeroSkill;
}  // namespace Korvath::Model::Skills::Heroic
namespace Korvath::Model::Skills::Heroic::Active {
class ActiveSkill;
}
namespace Korvath::Model::Skills::Heroic::Features {
class IWeaponFeature;
}

namespace Drund::Agents {

// The player's creature. Made anew for each stage; what lasts longer lies in the run's data.
class Hero : public Creature, public ::Korvath::Model::Common::ISoundGroup {
public:
    using HeroParams = ::Korvath::Model::Agents::HeroParams;
    using PetParams = ::Korvath::Model::Agents::PetParams;
    using DamageInstance = ::Korvath::Model::Damage::DamageInstance;
    using DamageModifiers = ::Korvath::Model::Damage::DamageModifiers;
    using HeroView = ::Client::Engine::HeroBehaviour;
    using CreatureView = ::Client::Engine::CreatureBehaviour;

    Hero(int32_t id, std::shared_ptr<HeroParams> heroParams);
    ~Hero() override;

    void ReloadHeroParams();  // a new maximum of hit points, with the same share of them

    void SetWeapon(std::unique_ptr<Skills::WeaponSkill> value);
    void SetWeaponEffect(std::unique_ptr<::Korvath::Model::Skills::Heroic::Features::IWeaponFeature> value);
    void SetActiveSkill(std::unique_ptr<::Korvath::Model::Skills::Heroic::Active::ActiveSkill> value);

    // The same weapon by its kind; null if it is another.
    ::Korvath::Model::Skills::Heroic::HeroWeaponSkill* RangedWeapon() const;
    ::Korvath::Model::Skills::Heroic::HeroMeleeSkill* MeleeWeapon() const;
    ::Korvath::Model::Skills::Heroic::IHeroSkill* HeroWeapon() const;
    HeroView* HeroBehaviour() const;

    int32_t level = 0;
    int32_t xp = 0;
    float lastHitTime = -std::numeric_limits<float>::infinity();  // in its own lifetime
    std::shared_ptr<HeroParams> heroParams;
    std::shared_ptr<PetParams> petParams;
    bool lastChanceUsed = false;
    ::Korvath::Model::Agents::Utils::GamePlayStats stats;

    std::vector<std::shared_ptr<::Korvath::Model::Effects::TemporalEffect>> effectsOnHit;  // each hit puts on clones
    std::vector<std::function<void(HeroView&, CreatureView&)>> actionsOnHit;
    std::vector<std::function<void(HeroView&, CreatureView&)>> actionsOnKill;
    // By name, since effects take theirs out again.
    Runtime::Signal<HeroView&, const DamageInstance&> actionsOnDamaged;
    // Before a hit is resolved: listeners fill in what is special about it.
    Runtime::Signal<Hero&, Creature&, const DamageInstance&, DamageModifiers&> OnHit;

    std::unique_ptr<Skills::WeaponSkill> weapon;
    std::unique_ptr<::Korvath::Model::Skills::Heroic::Features::IWeaponFeature> weaponFeature;
    std::unique_ptr<::Korvath::Model::Skills::Heroic::Active::ActiveSkill> activeSkill;
    std::vector<std::unique_ptr<::Korvath::Model::Skills::PeriodicSkill>> passiveSkills;
};

}  // namespace Drund::Agents
