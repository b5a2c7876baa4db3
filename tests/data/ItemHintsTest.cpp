/*
 * Compares the hint texts of items with expected ones that say() makes from keys in braces. Items
 * are built by hand with a few fields set, so a text shows which lines a value brings and how it
 * grows with the level. Special effects also need a ConfigRepository in the GameRegister, whose
 * definitions fill the placeholders of the description.
 */
#include <gtest/gtest.h>

#include "../common/Say.h"
#include "battle/skills/SkillDef.h"
#include "data/Items.h"
#include "game/config/ConfigRepository.h"
#include "services/GameRegister.h"

using namespace Korvath;
using namespace Korvath::Resources::Items::Currency;

TEST(ItemHints, ShowWhatAnItemBrings) {
    ArmorResource armor;
    EXPECT_TRUE(armor.GetAttributesDescriptions(1, false) == nullptr);
    armor.maxHp = 105;
    // 105 grows by a tenth for the one level above the first, 105 + 10.5 = 115.5, and the fraction
    // is dropped.
    EXPECT_EQ(armor.GetAttributesDescriptions(2, false), (List<std::string>{say("{MaxHp}: +115")}));
    EXPECT_EQ(CurrencyResource::GetParamHintValue("MaxHp", 115, 126, true, "+", ""),
              say("{MaxHp}: +115 <color=#00ff00>(+11)</color>"));
    // In float, 4.4 - 4 comes out slightly above 0.4, so the difference has to be rounded before
    // it is printed.
    EXPECT_EQ(CurrencyResource::GetParamHintValue("MaxHp", 4, 4.4f, true, "+", ""),
              say("{MaxHp}: +4 <color=#00ff00>(+0.4)</color>"));
    EXPECT_EQ(armor.GetAdditionToHint(1, false), "\n");
    armor.healBonus = 1.5f;
    EXPECT_EQ(armor.GetAdditionToHint(1, false), say("\n\n{HealBonus}: +1.5%"));

    RingResource ring;
    // Unlike armour, a ring without a bonus gives a list and not null.
    EXPECT_TRUE(ring.GetAttributesDescriptions(1, false) != nullptr);
    ring.damageAirBonus = 10;
    EXPECT_EQ(ring.GetAttributesDescriptions(3, false), (List<std::string>{say("{DamageAirBonus}: +12")}));

    PetResource pet;
    pet.attack = 30;
    pet.critDamage = 40;
    EXPECT_EQ(pet.GetAttributesDescriptions(1, false),
              (List<std::string>{say("{PetAttack}: +30"), say("{PetCritDamage}: +40%")}))
        << "they are its own, not the hero's";

    AmuletResource amulet;
    amulet.elementalDamage = 8;
    amulet.elementalDamagePerLevel = 2;
    amulet.bossDamageBonus = 5;
    // One level above the first adds 2 to the elemental damage of 8.
    EXPECT_EQ(amulet.GetAttributesDescriptions(2, false),
              (List<std::string>{say("{ElementalDamage}: +10"), say("{BossDamagePropDesc}: +5%")}));
}

TEST(ItemHints, TellAWeaponsDamageAndSpeed) {
    WeaponResource weapon;
    const auto hint = [&](float damage, float speed) {
        weapon.damageModifier = damage;
        weapon.attackSpeed = speed;
        return weapon.GetAdditionToHint(1, false);
    };
    EXPECT_EQ(hint(1.25f, 0.8f), say("\n\n{DamageBonus} +25%\n{AttackSpeed} {AttackSpeedSlow}"));
    EXPECT_EQ(hint(1, 1), say("\n\n{AttackSpeed} {AttackSpeedMedium}"));
    // 1.125 and 0.875 are exact in binary, so 12.5 and -12.5 are true halves and become 12 and
    // -12.
    EXPECT_EQ(hint(1.125f, 1.1f), say("\n\n{DamageBonus} +12%\n{AttackSpeed} {AttackSpeedFast}"))
        << "halves go to the even number";
    EXPECT_EQ(hint(0.875f, 1), say("\n\n{DamageBonus} -12%\n{AttackSpeed} {AttackSpeedMedium}"));
}

TEST(ItemHints, DescribeSpecialEffectsFromTheirDefinitions) {
    using Game::Config::ConfigRepository;
    const auto repository = std::make_shared<ConfigRepository>();
    GameRegister::Set(repository);
    WeaponResource weapon;
    weapon.id = 8305;
    weapon.rarity = Common::ResourceRarity::LEGENDARY;
    EXPECT_EQ(weapon.GetSpecialEffectHint(), "") << "nobody asks an empty repository";

    auto skill = std::make_shared<Drund::Skills::SkillDef>();
    skill->id = 8300;
    auto feature = std::make_shared<Model::Skills::Heroic::Features::WeaponFeatureDef>();
    feature->descriptionKey = "{sign}{value}% below {param}% health";
    feature->values = {0.1f, -0.25f};
    feature->customParams = Runtime::parseJson(R"({"health":0.5})");
    skill->weaponFeatureDef = feature;
    repository->AddSkillDef(skill);
    // The weapon is 8305, yet its feature is found under 8300. LEGENDARY lies beyond the two
    // values, so the last one counts: -0.25 gives the sign "-" and 25, and health 0.5 becomes 50.
    EXPECT_EQ(weapon.GetSpecialEffectHint(), "-25% below 50% health") << "the last value serves all better grades";
    weapon.rarity = Common::ResourceRarity::RARE;
    EXPECT_EQ(weapon.GetSpecialEffectHint(), "");

    auto active = std::make_shared<Model::Skills::Heroic::Active::ActiveSkillDef>();
    active->id = 11100;
    active->customParams = Runtime::parseJson(R"({"meteors":7})");
    repository->AddActiveSkillDef(active);
    AmuletResource amulet;
    amulet.id = 11100;
    amulet.family = "FIRE_AMULET";
    EXPECT_EQ(amulet.GetSpecialEffectHint(), "");
    amulet.abilityDescriptionKey = "{count} meteors";
    EXPECT_EQ(amulet.GetSpecialEffectHint(), "7 meteors");
    // The count is taken from the skill's meteors for FIRE_AMULET; this other family gets 0 and no
    // error.
    amulet.family = "OTHER";
    EXPECT_EQ(amulet.GetSpecialEffectHint(), "0 meteors");
    // The register outlives the test and no fixture empties it here, so the repository has to be
    // taken out by hand.
    GameRegister::reset();
}
