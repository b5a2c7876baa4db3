/*
 * Puts the figures of armor, weapons, rings, amulets and pets into words. There are three kinds of
 * text: attribute lines for a level, which may also show what the next level adds; an addition to
 * the hint with bonuses that don't depend on the level; and the special effect. CurrencyResource
 * answers all of them with nothing, so that each sort overrides only what it has. The effects of
 * weapons and amulets draw on the skill definitions as well, and have to cope when those are
 * empty.
 */
#include <cmath>

#include "battle/skills/SkillDef.h"
#include "data/Cfg.h"
#include "data/Items.h"
#include "game/config/ConfigRepository.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/CashPrice.h"
#include "windows/EquipmentHelper.h"

// What the item's card says about it.
using Korvath::Game::Config::Cfg;
using Korvath::Game::Config::ConfigRepository;
using Korvath::GUI::Utils::EquipmentHelper;
using Korvath::GUI::Utils::WithPercentSign;
using Runtime::Localisation::translate;

namespace Korvath::Resources::Items::Currency {

namespace {

// A ring's bonus smaller than this counts as none.
constexpr float ALMOST_ZERO = 0.00001f;

std::string number(float value) { return Korvath::GUI::Utils::WithDecimalMark(Runtime::toText(value)); }

// Without the traces that subtracting leaves: 4.4 - 4 is 0.4.
float difference(float from, float to) { return std::round((to - from) * 10000) / 10000; }

struct Bonus {
    std::string_view term;
    float value;
};

// One line below the other for each bonus that there is.
std::string bonusLines(std::initializer_list<Bonus> bonuses, float smallest) {
    // Starts with a line break even if no bonus follows, so the result is never empty. Two bonuses
    // give a blank line and then one line for each, apart from the description above them.
    std::string lines = "\n";
    for (const auto& [term, value] : bonuses)
        if (value != 0 && std::abs(value) >= smallest)
            lines += "\n" + CurrencyResource::GetParamHintValue(term, value, value, false, "+", WithPercentSign(""));
    return lines;
}

// A companion's figures are its own: they add nothing to the hero's.
struct AttackTerms {
    std::string_view attack, critDamage;
};
constexpr AttackTerms OF_WEAPON{"Attack", "CritDamage"}, OF_PET{"PetAttack", "PetCritDamage"};

// attacks comes from the base value, and without it the attack has no line at any level.
// critDamage is passed as both the current and the next value, so it never shows a gain.
List<std::string> attackLines(const AttackTerms& terms, int32_t attack, int32_t next, bool attacks, float critDamage,
                              bool canUpgrade) {
    List<std::string> lines;
    if (attacks)
        lines.push_back(CurrencyResource::GetParamHintValue(terms.attack, static_cast<float>(attack),
                                                            static_cast<float>(next), canUpgrade, "+", ""));
    if (critDamage != 0)
        lines.push_back(CurrencyResource::GetParamHintValue(terms.critDamage, critDamage, critDamage, canUpgrade, "+",
                                                            WithPercentSign("")));
    return lines;
}

// An empty repository counts as none, which leaves callers a single pointer to check.
const ConfigRepository* definitions() {
    const auto* repository = GameRegister::Get<ConfigRepository>();
    return repository->empty() ? nullptr : repository;
}

}  // namespace

List<std::string> CurrencyResource::GetAttributesDescriptions(int32_t, bool) const { return nullptr; }
std::string CurrencyResource::GetAdditionToHint(int32_t, bool) const { return {}; }
std::string CurrencyResource::GetSpecialEffectHint() const { return {}; }
std::string CurrencyResource::GetSpecialEffectTitle() const { return translate("SpecialEffect"); }

std::string CurrencyResource::GetParamHintValue(std::string_view key, float current, float next, bool canUpgrade,
                                                std::string_view prefix, std::string_view suffix) {
    // Some terms end with a colon and others don't; both come out with exactly one.
    std::string label = translate(key);
    if (!label.ends_with(':')) label += ':';
    std::string line = Runtime::format("{0} {1}{2}{3}", label, prefix, number(current), suffix);
    // The gain is shown only if an upgrade is possible and the value really rises. Going from 4 to
    // 4.4 with the prefix "+" reads "+4 (+0.4)", the bracket in green and without the suffix.
    if (canUpgrade && next - current > 0)
        line += Runtime::format(" <color=#00ff00>(+{0})</color>", number(difference(current, next)));
    return line;
}

List<std::string> ArmorResource::GetAttributesDescriptions(int32_t level, bool upgradable) const {
    // Goes by the base value, so armor without health has no line at any level.
    if (maxHp == 0) return nullptr;
    // The value for the next level is worked out below in any case, but it shows only when this is
    // true.
    const bool canUpgrade = upgradable && EquipmentHelper::IsUpdateAvailable(type, level);
    return {GetParamHintValue("MaxHp", static_cast<float>(GetMaxHp(level)), static_cast<float>(GetMaxHp(level + 1)),
                              canUpgrade, "+", "")};
}

std::string ArmorResource::GetAdditionToHint(int32_t, bool) const {
    return bonusLines({{"DodgeBonus", dodgeBonus},
                       {"ProjectilesProtection", projectilesProtection},
                       {"CollisionsProtection", collisionsProtection},
                       {"DamageProtection", damageProtection},
                       {"HealBonus", healBonus}},
                      0);
}

List<std::string> WeaponResource::GetAttributesDescriptions(int32_t level, bool upgradable) const {
    const bool canUpgrade = upgradable && EquipmentHelper::IsUpdateAvailable(type, level);
    return attackLines(OF_WEAPON, GetAttack(level), GetAttack(level + 1), attack != 0, critDamage, canUpgrade);
}

std::string WeaponResource::AttackSpeedAsWord(float attackSpeed) {
    // Exactly 1 is medium: 0.9 is slow and 1.1 is fast.
    return translate(attackSpeed < 1 ? "AttackSpeedSlow" : attackSpeed > 1 ? "AttackSpeedFast" : "AttackSpeedMedium");
}

std::string WeaponResource::GetAdditionToHint(int32_t, bool) const {
    std::string hint = "\n\n";
    // Rounded before the comparison, so that a trace of float error around 1 doesn't bring up a
    // line for a bonus of 0. A modifier of 1.15 gives +15 and one of 0.8 gives -20.
    const int32_t percent = Runtime::toInt(Runtime::roundEven(damageModifier * 100));
    if (percent != 100)
        hint += translate("DamageBonus") + " " + WithPercentSign(Runtime::format("{0:+0;-#}", percent - 100)) + "\n";
    return hint + translate("AttackSpeed") + " " + AttackSpeedAsWord(attackSpeed);
}

std::string WeaponResource::GetSpecialEffectHint() const {
    // Only rarities above RARE have an effect to describe.
    if (rarity <= Common::ResourceRarity::RARE) return {};
    const auto* repository = definitions();
    // Dropping the last digit lets items share one definition: 1234 and 1237 both look for 1230.
    const auto* skill = repository ? repository->GetSkillDef(id / 10 * 10) : nullptr;
    if (!skill || !skill->weaponFeatureDef) return {};

    const auto& feature = *skill->weaponFeatureDef;
    std::string hint = translate(feature.descriptionKey);
    if (!feature.values.empty()) {
        // EPIC takes the first value, and rarities beyond the end of the list take the last. With
        // three values, grade 4 uses index 2. The subtraction is unsigned and relies on the check
        // above having kept out everything below EPIC.
        const size_t grade = static_cast<size_t>(rarity) - static_cast<size_t>(Common::ResourceRarity::EPIC);
        const float value = feature.values[std::min(grade, feature.values.size() - 1)];
        // {value} is a percentage without its sign, which {sign} supplies, while {valueRaw} keeps
        // its own. For -0.25 they become 25, "-" and -0.25. The closing brace keeps {value} from
        // matching within {valueRaw}.
        hint = Runtime::replaceAll(hint, "{value}", number(std::abs(value * 100)));
        hint = Runtime::replaceAll(hint, "{valueRaw}", number(value));
        hint = Runtime::replaceAll(hint, "{sign}", value < 0 ? "-" : "+");
    }
    if (feature.customParams.isMap() && !feature.customParams.toMap().empty()) {
        // Takes the first entry whatever its name is, so a feature with several parameters can
        // show only that one. A value of 0.3 becomes 30 for {param} and 0.3 for {paramRaw}.
        const float param = Cfg::ParseFloat(feature.customParams.toMap().begin()->second);
        hint = Runtime::replaceAll(hint, "{param}", number(param * 100));
        hint = Runtime::replaceAll(hint, "{paramRaw}", number(param));
    }
    return hint;
}

List<std::string> RingResource::GetAttributesDescriptions(int32_t level, bool upgradable) const {
    const bool canUpgrade = upgradable && EquipmentHelper::IsUpdateAvailable(type, level);
    List<std::string> lines = Empty{};
    // The base value decides whether there is a line, and GetUpgradedParam then works out what is
    // shown for this level and the next. The order here is the order on the card.
    for (const auto& [term, value] : std::initializer_list<Bonus>{{"DamageGroundBonus", damageGroundBonus},
                                                                  {"DamageMeleeBonus", damageMeleeBonus},
                                                                  {"DamageAirBonus", damageAirBonus},
                                                                  {"DamageRangedBonus", damageRangedBonus}})
        if (std::abs(value) >= ALMOST_ZERO)
            lines.push_back(GetParamHintValue(term, GetUpgradedParam(level, value), GetUpgradedParam(level + 1, value),
                                              canUpgrade, "+", ""));
    return lines;
}

std::string RingResource::GetAdditionToHint(int32_t, bool) const {
    // These bonuses are the same at each level, so they stand in the addition and not among the
    // attributes.
    return bonusLines({{"HpBonus", hpBonus},
                       {"ObtainedCoinsBonus", obtainedCoinsBonus},
                       {"CritBonus", critBonus},
                       {"AttackSpeed", attackSpeed},
                       {"DodgeBonus", dodgeBonus}},
                      ALMOST_ZERO);
}

List<std::string> AmuletResource::GetAttributesDescriptions(int32_t level, bool upgradable) const {
    List<std::string> lines;
    if (elementalDamage != 0)
        lines.push_back(GetParamHintValue("ElementalDamage", static_cast<float>(GetElementalDamage(level)),
                                          static_cast<float>(GetElementalDamage(level + 1)),
                                          upgradable && EquipmentHelper::IsUpdateAvailable(type, level), "+", ""));
    // These are whole percentages already and don't grow with the level, so they bypass
    // GetParamHintValue: 15 reads "+15%" after the term.
    for (const auto& [term, percent] :
         std::initializer_list<std::pair<std::string_view, int32_t>>{{"SphereDamage", sphereDamageBonus},
                                                                     {"HeartChancePropDesc", heartChanceBonus},
                                                                     {"BossDamagePropDesc", bossDamageBonus},
                                                                     {"BossDamageResistPropDesc", bossDamageReduction}})
        if (percent != 0) lines.push_back(translate(term) + ": +" + WithPercentSign(std::to_string(percent)));
    return lines;
}

std::string AmuletResource::GetSpecialEffectTitle() const { return translate("ActiveSkill"); }

std::string AmuletResource::GetSpecialEffectHint() const {
    if (abilityDescriptionKey.empty()) return {};
    // Names, for each family, the custom parameter of its skill that holds the number for the
    // text. A family that isn't listed gets a count of 0.
    static const Runtime::OrderedMap<std::string, std::string> COUNTED = {{"FROZEN_AMULET", "shards"},
                                                                          {"FIRE_AMULET", "meteors"},
                                                                          {"ENERGY_AMULET", "targetsPerShot"},
                                                                          {"POISON_AMULET", "ghosts"}};
    const auto* repository = definitions();
    const auto* skill = repository ? repository->GetActiveSkillDef(id) : nullptr;
    const std::string* param = COUNTED.get(family);
    // Any missing link, be it the definitions, the skill or the family's entry, makes the count 0.
    // The description is still returned then, whereas a weapon without its definition has no hint
    // at all.
    const int32_t count = skill && param && skill->customParams.isMap() ? Cfg::GetInt(skill->customParams, *param) : 0;
    return translate(abilityDescriptionKey, count);
}

List<std::string> PetResource::GetAttributesDescriptions(int32_t level, bool upgradable) const {
    const bool canUpgrade = upgradable && EquipmentHelper::IsUpdateAvailable(type, level);
    // Same rules as for a weapon, but with terms of its own, so that the card doesn't present a
    // pet's attack as the hero's.
    return attackLines(OF_PET, GetAttack(level), GetAttack(level + 1), attack != 0, critDamage, canUpgrade);
}

}  // namespace Korvath::Resources::Items::Currency
