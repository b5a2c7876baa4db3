/*
 * Builds fighting parameters for a hero and a pet from talents and worn items. FromHeroStructure
 * starts with the defaults, applies talents, then weapon, armour, both rings and amulet, each step
 * changing the same HeroParams, so the order is part of the result. ItemPropertyService adds the
 * rolled properties in a pass of its own that the loader doesn't run. Pets take a separate path
 * through PetParamLoader::Build. Items are looked up by currency in the ResourceManager, and in
 * the loaders one without a fitting record adds nothing.
 */
#include "data/HeroParamsLoader.h"

#include <algorithm>
#include <cmath>

#include "battle/skills/SkillDef.h"
#include "common/Compatibility.h"
#include "data/Cfg.h"
#include "data/HeroParams.h"
#include "data/ItemEnumsX.h"
#include "data/Items.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "game/config/ConfigRepository.h"
#include "protocol/Profile.h"
#include "runtime/base/Console.h"
#include "runtime/base/Numbers.h"
#include "services/GameRegister.h"

namespace Korvath::Model::Agents {

using ::Korvath::Common::ItemProperty;
using ::Korvath::Common::TalentType;
using ::Korvath::Common::TalentTypeX;
using Resources::ResourceManager;
using namespace Resources::Items::Currency;
using Quorvane::Common::Compatibility::name;
using Runtime::toInt;

namespace {

constexpr float PERCENT = 0.01f;
constexpr int32_t MELEE_PROTECTION = 60;

// Rounds halves to the even neighbour, so 2.5 gives 2 and 3.5 gives 4.
int32_t rounded(float value) { return toInt(Runtime::roundEven(static_cast<double>(value))); }

// How a talent's value changes the parameters, in the order in which talents count.
struct TalentEffect {
    TalentType talent;
    void (*apply)(HeroParams&, float value);
};
// BOOST must stay behind HEALTH and ATTACK, since it takes its share of maxHp and baseDamage as
// they stand by then.
constexpr TalentEffect TALENT_EFFECTS[] = {
    {TalentType::HEALTH, [](HeroParams& p, float v) { p.maxHp += toInt(v); }},
    {TalentType::HEALING, [](HeroParams& p, float v) { p.combatHeal += toInt(v); }},
    {TalentType::LEADERSHIP, [](HeroParams& p, float v) { p.levelUpHeal += toInt(v); }},
    {TalentType::BLOCK, [](HeroParams& p, float v) { p.block += toInt(v); }},
    {TalentType::ATTACK, [](HeroParams& p, float v) { p.baseDamage += toInt(v); }},
    {TalentType::AGILITY, [](HeroParams& p, float v) { p.attackSpeedBonus += v * PERCENT; }},
    {TalentType::IRON_SHIELD, [](HeroParams& p, float v) { p.collisionDamageReduction += v * PERCENT; }},
    {TalentType::ENHANCE_EQUIPMENT, [](HeroParams& p, float v) { p.equipBonus += v * PERCENT; }},
    {TalentType::MASTERY, [](HeroParams& p, float v) { p.critChance += v * PERCENT; }},
    {TalentType::SPEED, [](HeroParams& p, float v) { p.moveSpeedModifier += v * PERCENT; }},
    {TalentType::BOOST,
     [](HeroParams& p, float v) {
         // A value of 50 is a share of 0.5 and turns a maxHp of 600 into 900.
         const float share = v * PERCENT;
         p.maxHp += toInt(share * static_cast<float>(p.maxHp));
         p.baseDamage += toInt(share * static_cast<float>(p.baseDamage));
     }},
    {TalentType::TIME_REWARD, [](HeroParams&, float) {}},  // the game server counts it
};
// This is why even a talent without effect on the parameters has a line: one missing from the
// table stops the build.
static_assert(TalentTypeX::AllIn(TALENT_EFFECTS), "A talent does nothing: it has no line in TALENT_EFFECTS.");

// Where a rolled property goes. One for a family of weapons counts on a weapon of that family alone.
struct PropertyEffect {
    ItemProperty property;
    float HeroParams::*field;
    std::string_view family = {};
};
// The weapon families can share one field, because the family check decides beforehand whether a
// property counts.
constexpr float HeroParams::*DAMAGE = &HeroParams::damageModifier;
constexpr PropertyEffect PROPERTY_EFFECTS[] = {
    {ItemProperty::AttackSpeed, &HeroParams::attackSpeedBonus},
    {ItemProperty::CritChance, &HeroParams::critChance},
    {ItemProperty::CritDamage, &HeroParams::critBonus},
    {ItemProperty::GoldBonus, &HeroParams::coinBonus},
    {ItemProperty::BossDamage, &HeroParams::bossDamageModifier},
    {ItemProperty::HeartChance, &HeroParams::heartChanceBonus},
    {ItemProperty::DamageResist, &HeroParams::generalDamageReduction},
    {ItemProperty::BossDamageResist, &HeroParams::bossDamageReduction},
    {ItemProperty::MoveSpeed, &HeroParams::moveSpeedModifier},
    {ItemProperty::DodgeChance, &HeroParams::dodgeChance},
    {ItemProperty::FireDamage, &HeroParams::fireDamageModifier},
    {ItemProperty::FrostDamage, &HeroParams::frostDamageModifier},
    {ItemProperty::EnergyDamage, &HeroParams::energyDamageModifier},
    {ItemProperty::PoisonDamage, &HeroParams::poisonDamageModifier},
    {ItemProperty::MeleeDamage, &HeroParams::meleeDamageModifier},
    {ItemProperty::RangedDamage, &HeroParams::rangedDamageModifier},
    {ItemProperty::CollisionDamageRes, &HeroParams::collisionDamageReduction},
    {ItemProperty::MissileDamageRes, &HeroParams::missileDamageReduction},
    {ItemProperty::AxeDamage, DAMAGE, "AXE"},
    {ItemProperty::ChakramDamage, DAMAGE, "CHAKRAM"},
    {ItemProperty::KnifeDamage, DAMAGE, "KNIFE"},
    {ItemProperty::SpearDamage, DAMAGE, "SPEAR"},
    {ItemProperty::HugeAxeDamage, DAMAGE, "HUGE_AXE"},
    {ItemProperty::BroadSwordDamage, DAMAGE, "BROAD_SWORD"},
    {ItemProperty::DoubleSwordDamage, DAMAGE, "DOUBLE_EDGED_SWORD"},
    {ItemProperty::NaginataDamage, DAMAGE, "NAGINATA"},
};

// The item's record if it is of the right class; otherwise an error says that the slot adds nothing.
template <class T>
const T* recordOf(ResourceManager& manager, const HeroStructureEx::Item& item, std::string_view kind) {
    // The cast works on a pointer, so a record of another class gives null instead of an
    // exception. The record still belongs to the manager.
    if (const auto* record = dynamic_cast<const T*>(&manager.GetCurrencyResource(item->currency))) return record;
    Runtime::Console::error("Could not find {0} resource with id {1}", kind, name(item->currency));
    return nullptr;
}

}  // namespace

HeroParamsLoader::HeroParamsLoader()
    : resManager(GameRegister::Get<ResourceManager>()), repo(GameRegister::Get<Game::Config::ConfigRepository>()) {}

std::shared_ptr<HeroParams> HeroParamsLoader::FromUserProfile(const UserProfile& profile) const {
    return FromHeroStructure(profile.GetCurrentHeroStructure(), profile);
}

std::shared_ptr<HeroParams> HeroParamsLoader::FromHeroStructure(const HeroStructureEx::Hero& hero,
                                                                const ITalentsProvider& talents) const {
    auto params = std::make_shared<HeroParams>();
    // Talents come first because ENHANCE_EQUIPMENT raises equipBonus, which the weapon, armour and
    // ring steps multiply by.
    ApplyTalents(talents, *params);
    // Without loaded resources or a hero the result holds defaults and talents only; it is never
    // null.
    if (!resManager->IsInitialized() || !hero) return params;
    // The weapon sets critBonus afresh and the armour adds to maxHp, while the rings multiply
    // both, so rings must follow them.
    ApplyWeapon(hero, *params);
    ApplyArmor(HeroStructureEx::GetArmor(hero), *params);
    ApplyRing(HeroStructureEx::GetRing(hero), *params);
    ApplyRing(HeroStructureEx::GetRing2(hero), *params);
    ApplyAmulet(HeroStructureEx::GetAmulet(hero), *params);
    return params;
}

void HeroParamsLoader::ApplyTalents(const ITalentsProvider& talents, HeroParams& params) const {
    for (const TalentEffect& effect : TALENT_EFFECTS) {
        const int16_t level = talents.GetTalentLevelByType(effect.talent);
        // An unlearned talent and one without a record both become NaN, the mark for no value, and
        // are skipped; a value of 0 would still be applied.
        const auto* talent = level > 0 ? resManager->GetTalentResource(effect.talent) : nullptr;
        const float value = talent ? talent->GetCurLevelParam(level) : NAN;
        if (!std::isnan(value)) effect.apply(params, value);
    }
}

void HeroParamsLoader::ApplyWeapon(const HeroStructureEx::Hero& hero, HeroParams& params) const {
    const HeroStructureEx::Item item = HeroStructureEx::GetWeapon(hero);
    const auto* weapon = item ? recordOf<WeaponResource>(*resManager, item, "weapon") : nullptr;
    if (!weapon) return;

    constexpr float BASE_SPEED = Settings::DefaultPlayerSettings::BaseAttackSpeed;
    // The skill may be absent, for instance while the repository is empty; then the default base
    // speed stands and no melee protection is given.
    const auto* skill = repo->empty() ? nullptr : repo->GetSkillDef(HeroStructureEx::GetWeaponSkillId(hero));
    const float baseSpeed =
        skill ? Game::Config::Cfg::GetFloat(skill->customParams, "baseSpeed", BASE_SPEED) : BASE_SPEED;
    params.weaponDamage += toInt(params.equipBonus * static_cast<float>(weapon->GetAttack(item->level)));
    params.damageModifier *= weapon->damageModifier;
    params.attackSpeed = baseSpeed * weapon->attackSpeed;
    // Replaces the default critBonus and never falls below 2: with equipBonus 1, a critDamage of
    // 150 gives 2.5, while 80 would give 1.8 and is lifted to 2.
    params.critBonus = std::max(2.0f, params.equipBonus * weapon->critDamage / 100 + 1);
    if (skill && !skill->missileDef) params.generalDamageReductionFixed += MELEE_PROTECTION;
}

void HeroParamsLoader::ApplyArmor(const HeroStructureEx::Item& item, HeroParams& params) const {
    const auto* armor = item ? recordOf<ArmorResource>(*resManager, item, "armor") : nullptr;
    if (!armor) return;
    // Most armour figures are percentages that equipBonus enlarges: a healBonus of 20 at
    // equipBonus 1.5 adds 0.3. The health from GetMaxHp is a plain number and is enlarged the same
    // way.
    const float bonus = params.equipBonus;
    params.maxHp += toInt(bonus * static_cast<float>(armor->GetMaxHp(item->level)));
    params.healBonus += bonus * armor->healBonus / 100;
    params.collisionDamageReduction += bonus * armor->collisionsProtection / 100;
    params.generalDamageReduction += bonus * armor->damageProtection / 100;
    params.missileDamageReduction += bonus * armor->projectilesProtection / 100;
    params.dodgeChance += bonus * armor->dodgeBonus / 100;
}

void HeroParamsLoader::ApplyRing(const HeroStructureEx::Item& item, HeroParams& params) const {
    const auto* ring = item ? recordOf<RingResource>(*resManager, item, "ring") : nullptr;
    if (!ring) return;
    const float bonus = params.equipBonus;
    // Health and critBonus are multiplied, so two rings compound: at equipBonus 1, an hpBonus of
    // 50 on each takes 1000 to 1500 and then 2250. The other bonuses simply add up.
    params.maxHp = toInt((bonus * ring->hpBonus / 100 + 1) * static_cast<float>(params.maxHp));
    params.critBonus *= bonus * ring->critBonus / 100 + 1;
    params.dodgeChance += bonus * ring->dodgeBonus / 100;
    // These four are rounded to the nearest whole number, unlike maxHp, which goes through toInt
    // directly.
    params.airBonus += rounded(bonus * ring->GetDamageAirBonus(item->level));
    params.groundBonus += rounded(bonus * ring->GetDamageGroundBonus(item->level));
    params.meleeBonus += rounded(bonus * ring->GetDamageMeleeBonus(item->level));
    params.rangedBonus += rounded(bonus * ring->GetDamageRangedBonus(item->level));
    params.attackSpeedBonus += bonus * ring->attackSpeed / 100;
    params.coinBonus += bonus * ring->obtainedCoinsBonus / 100;
}

void HeroParamsLoader::ApplyAmulet(const HeroStructureEx::Item& item, HeroParams& params) const {
    // A record of another class is passed over without a log entry, unlike in the other slots.
    const auto* amulet =
        item ? dynamic_cast<const AmuletResource*>(&resManager->GetCurrencyResource(item->currency)) : nullptr;
    if (!amulet) return;
    // The elemental damage is assigned rather than added, and nothing in this step is enlarged by
    // equipBonus.
    params.elementalBonus = amulet->GetElementalDamage(item->level);
    params.bossDamageModifier += static_cast<float>(amulet->bossDamageBonus) * PERCENT;
    params.bossDamageReduction += static_cast<float>(amulet->bossDamageReduction) * PERCENT;
    params.heartChanceBonus += static_cast<float>(amulet->heartChanceBonus) * PERCENT;
    params.sphereDamageBonus += static_cast<float>(amulet->sphereDamageBonus) * PERCENT;
}

ItemPropertyService::ItemPropertyService() : resManager(GameRegister::Get<ResourceManager>()) {}

void ItemPropertyService::ApplyToHeroParams(const HeroStructureEx::Hero& hero, HeroParams& params) const {
    for (const HeroStructureEx::Item& item : hero->equipment) {
        if (!item) continue;
        for (const auto& rolled : item->props) {
            if (!rolled.has_value()) continue;
            const auto effect = std::find_if(std::begin(PROPERTY_EFFECTS), std::end(PROPERTY_EFFECTS), [&](auto& row) {
                return static_cast<int16_t>(row.property) == rolled->id;
            });
            // An id without a row in the table is ignored.
            if (effect == std::end(PROPERTY_EFFECTS)) continue;
            if (!effect->family.empty()) {
                // The family is checked on the item that carries the property, so a family bonus
                // on an item that is no weapon never counts.
                const auto* weapon =
                    dynamic_cast<const WeaponResource*>(&resManager->GetCurrencyResource(item->currency));
                if (!weapon || weapon->family != effect->family) continue;
            }
            // Values are stored in thousandths: 150 adds 0.15.
            params.*effect->field += static_cast<float>(rolled->value) / 1000;
        }
    }
}

PetParamLoader::PetParamLoader() : resManager(GameRegister::Get<ResourceManager>()) {}

std::shared_ptr<PetParams> PetParamLoader::FromUserProfile(const UserProfile& profile) const {
    return Build(profile.GetPet());
}

std::shared_ptr<PetParams> PetParamLoader::FromHeroStruct(const HeroStructureEx::Hero& hero) const {
    return Build(HeroStructureEx::GetPet(hero));
}

// The result is never null: an empty pet slot or a missing record leaves the defaults, with a
// baseDamage of 0, and only the missing record is logged.
std::shared_ptr<PetParams> PetParamLoader::Build(const HeroStructureEx::Item& pet) const {
    auto params = std::make_shared<PetParams>();
    if (!pet) return params;
    if (const auto* record = dynamic_cast<const PetResource*>(&resManager->GetCurrencyResource(pet->currency))) {
        params->baseDamage = record->GetAttack(pet->level);
        params->critBonus += record->critDamage / 100;
    } else {
        Runtime::Console::error("Pet resource with id {0} is missing!", name(pet->currency));
    }
    return params;
}

}  // namespace Korvath::Model::Agents
