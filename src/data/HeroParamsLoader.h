#pragma once

#include <memory>

#include "data/HeroStructureEx.h"

namespace Korvath::Game::Config {
class ConfigRepository;
}
namespace Korvath::Resources {
class ResourceManager;
}

namespace Korvath::Model {

class ITalentsProvider;
class UserProfile;

namespace Agents {

struct HeroParams;
struct PetParams;

// Derives a hero's parameters from talents and what the hero wears.
class HeroParamsLoader {
public:
    HeroParamsLoader();

    std::shared_ptr<HeroParams> FromUserProfile(const UserProfile& profile) const;
    // Without a hero, and before the design data is there, only talents count.
    std::shared_ptr<HeroParams> FromHeroStructure(const HeroStructureEx::Hero& hero,
                                                  const ITalentsProvider& talents) const;

private:
    void ApplyTalents(const ITalentsProvider& talents, HeroParams& params) const;
    void ApplyWeapon(const HeroStructureEx::Hero& hero, HeroParams& params) const;
    void ApplyArmor(const HeroStructureEx::Item& item, HeroParams& params) const;
    void ApplyRing(const HeroStructureEx::Item& item, HeroParams& params) const;
    void ApplyAmulet(const HeroStructureEx::Item& item, HeroParams& params) const;

    Resources::ResourceManager* resManager;
    const Game::Config::ConfigRepository* repo;
};

// Adds the properties rolled on a hero's items; the battle does so for the run's hero.
class ItemPropertyService {
public:
    ItemPropertyService();
    void ApplyToHeroParams(const HeroStructureEx::Hero& hero, HeroParams& params) const;

private:
    Resources::ResourceManager* resManager;
};

class PetParamLoader {
public:
    PetParamLoader();
    std::shared_ptr<PetParams> FromUserProfile(const UserProfile& profile) const;
    std::shared_ptr<PetParams> FromHeroStruct(const HeroStructureEx::Hero& hero) const;

private:
    std::shared_ptr<PetParams> Build(const HeroStructureEx::Item& pet) const;

    Resources::ResourceManager* resManager;
};

}  // namespace Agents
}  // namespace Korvath::Model
