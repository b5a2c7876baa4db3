/*
 * Checks the profile's balances, its equipment and its test group, and the hero parameters that
 * are computed from talents, weapons, rings and rolled properties. The parameter tests edit the
 * resource tables in place, change the profile, and then read heroParams. Such a change has to be
 * followed by RecalculateParameters, which wear calls at its end. The last test looks at SceneData
 * alone and needs no fixture.
 */
#include "data/UserProfile.h"

#include "GameData.h"
#include "battle/skills/SkillDef.h"
#include "data/ABTestGroup.h"
#include "data/HeroParams.h"
#include "data/HeroParamsLoader.h"
#include "data/SceneData.h"
#include "game/config/ConfigRepository.h"
#include "protocol/Profile.h"

using namespace Korvath::Common;
using namespace Korvath::Model;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::EquipmentRef;
using Korvath::makeShared;

class UserProfileTest : public HeroData {
protected:
    void wear(EquipmentType slot, CurrencyType kind, int level) {
        profile.SetEquipment(1, slot, makeShared<EquipmentItem>(kind, static_cast<int16_t>(level)));
        profile.RecalculateParameters();
    }
    template <class T>
    T& row(CurrencyType kind) {
        // A cast to a reference throws std::bad_cast if the row is of another type. What is
        // returned is the table's own row, so edit it before wear is called.
        return dynamic_cast<T&>(manager.GetCurrencyResource(kind));
    }
};

TEST_F(UserProfileTest, BalancesStayInTheirBounds) {
    profile.SetCoins(100);
    // Adding stops at 0 and at the largest int32_t: 100 - 500 gives 0, and 4,000,000,000 is cut to
    // 2,147,483,647 instead of wrapping to a negative number.
    profile.AddCoins(-500);
    EXPECT_EQ(profile.GetCoins(), 0);
    profile.SetCoins(2'000'000'000);
    profile.AddCoins(2'000'000'000);
    EXPECT_EQ(profile.GetCoins(), 2'147'483'647) << "a rich player stays rich";
    // Setting keeps a negative number and adding doesn't: -5 stays, but -5 - 500 ends at 0. The
    // energy's setter has a floor of its own at -20.
    profile.SetCredits(-5);
    EXPECT_EQ(profile.GetCredits(), -5);
    profile.AddCredits(-500);
    EXPECT_EQ(profile.GetCredits(), 0);
    profile.SetEnergy(-50);
    EXPECT_EQ(profile.GetEnergy(), -20);
    // Scrolls have no floor at 0, so 2 - 3 leaves -1. A count of exactly 0 removes the entry.
    profile.SetScroll(CurrencyType::ARMOR_SCROLL, 2);
    profile.AddScroll(CurrencyType::ARMOR_SCROLL, -3);
    EXPECT_EQ(profile.GetScrollsCount(CurrencyType::ARMOR_SCROLL), -1);
    profile.SetScroll(CurrencyType::ARMOR_SCROLL, 0);
    EXPECT_TRUE(profile.GetScrolls().empty());
}

TEST_F(UserProfileTest, OnlyOwnedHeroesCanBeChosen) {
    profile.SetCurrentHero(2);
    EXPECT_EQ(profile.GetCurrentHeroId(), 1);
    EXPECT_EQ(UserProfile().GetCurrentHeroId(), 0);
    // For a hero who isn't owned, a write through GetEquipments reaches no stored slot, and
    // SetEquipment ignores him as well.
    profile.GetEquipments(2)[0] = makeShared<EquipmentItem>(CurrencyType::SPEAR, int16_t{1});
    EXPECT_EQ(profile.GetEquipments(2)[0], nullptr) << "nobody keeps what is put there";
    profile.SetEquipment(2, EquipmentType::WEAPON, makeShared<EquipmentItem>(CurrencyType::SPEAR, int16_t{1}));
    EXPECT_EQ(profile.GetEquipmentItem(2, EquipmentType::WEAPON), nullptr);
}

TEST_F(UserProfileTest, ASlotThatIsWrittenIsWorn) {
    profile.GetCurrentEquipments()[0] = makeShared<EquipmentItem>(CurrencyType::SPEAR, int16_t{1});
    EXPECT_EQ(profile.GetWeapon()->currency, CurrencyType::SPEAR);
}

TEST_F(UserProfileTest, FindsAnItemThatMovedToAnotherSlot) {
    wear(EquipmentType::RING2, CurrencyType::BULL_RING, 4);
    EquipmentRef ref;
    ref.currency = CurrencyType::BULL_RING;
    ref.level = 4;
    ref.isEquipped = true;
    ref.equippedByHeroId = 1;
    ref.equippedAt = EquipmentType::RING;
    // The reference names RING while the ring sits in RING2, and it is found all the same. The
    // level has to agree, though: 5 instead of 4 gives -1.
    EXPECT_EQ(profile.GetItemByRef(ref).index, 4);
    ref.level = 5;
    EXPECT_EQ(profile.GetItemByRef(ref).index, -1);
}

TEST_F(UserProfileTest, KnowsItsTestGroup) {
    EXPECT_FALSE(profile.IsInABGroup("offers", "show"));
    profile.abGroup = makeShared<const Korvath::Resources::ABTestGroup>("Offers", "SHOW");
    EXPECT_TRUE(profile.IsInABGroup("offers", "show"));
}

TEST_F(UserProfileTest, AHeroWithNothingHasTheBaseValues) {
    const auto& params = *profile.heroParams;
    EXPECT_EQ(params.maxHp, 500);
    EXPECT_EQ(params.GetTotalDamage(), 125);
    EXPECT_EQ(params.attackSpeed, 1.6f);
    EXPECT_EQ(params.critBonus, 2);
}

TEST_F(UserProfileTest, AWeaponCountsToTheLastBit) {
    auto& weapon = row<Korvath::Resources::Items::Currency::WeaponResource>(CurrencyType::SPEAR);
    weapon.attack = 100;
    weapon.attackPerLevel = 10;
    weapon.damageModifier = 1.2f;
    weapon.attackSpeed = 1;
    weapon.critDamage = 150;
    auto skill = std::make_shared<Drund::Skills::SkillDef>();
    skill->id = 8300;
    skill->customParams = Runtime::Value::Map{};
    skill->missileDef = std::make_shared<Korvath::Model::Skills::MissileDef>();
    Korvath::GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->AddSkillDef(skill);

    wear(EquipmentType::WEAPON, CurrencyType::SPEAR, 3);
    // Level 3 is two levels above the first: 100 + 2 * 10 = 120. The modifier then counts on the
    // sum with the base damage: (125 + 120) * 1.2 = 294. A critDamage of 150 gives 1 + 1.5 = 2.5.
    EXPECT_EQ(profile.heroParams->weaponDamage, 120);
    EXPECT_EQ(profile.heroParams->GetTotalDamage(), 294);
    EXPECT_EQ(profile.heroParams->critBonus, 2.5f);
    EXPECT_EQ(profile.heroParams->generalDamageReductionFixed, 0);

    // The repository was given this same shared skill, so the change reaches it. A critDamage of
    // 50 would give 1.5, which is below the base value, so 2 stays.
    skill->missileDef = nullptr;
    weapon.critDamage = 50;
    // This copies the pointer only. Recalculating has to put a new object in its place and leave
    // the old one as it was.
    const auto before = profile.heroParams;
    profile.RecalculateParameters();
    EXPECT_EQ(profile.heroParams->generalDamageReductionFixed, 60);
    EXPECT_EQ(profile.heroParams->critBonus, 2);
    EXPECT_EQ(before->critBonus, 2.5f) << "whoever kept the old numbers still has them";
}

TEST_F(UserProfileTest, TalentsAndRingsBuildOnEachOther) {
    // The upgrades are indexed by talent level, so level 1 adds 100 health here and 10 percent
    // below.
    const_cast<Korvath::Resources::TalentResource*>(manager.GetTalentResource(TalentType::HEALTH))->levelUpgrades = {
        0, 100};
    const_cast<Korvath::Resources::TalentResource*>(manager.GetTalentResource(TalentType::BOOST))->levelUpgrades = {0,
                                                                                                                    10};
    profile.SetTalent(TalentType::HEALTH, 1);
    profile.SetTalent(TalentType::BOOST, 1);
    profile.RecalculateParameters();
    EXPECT_EQ(profile.heroParams->maxHp, 659) << "a tenth of 600 in single precision is 59";
    EXPECT_EQ(profile.heroParams->baseDamage, 137);

    profile.SetTalent(TalentType::BOOST, 0);
    row<Korvath::Resources::Items::Currency::RingResource>(CurrencyType::BULL_RING).hpBonus = 10;
    wear(EquipmentType::RING, CurrencyType::BULL_RING, 1);
    wear(EquipmentType::RING2, CurrencyType::BULL_RING, 1);
    // The rings multiply: 600 * 1.1 = 660 and 660 * 1.1 = 726. Added up, they would give only 720.
    EXPECT_EQ(profile.heroParams->maxHp, 726);
}

TEST_F(UserProfileTest, RolledPropertiesOfAWeaponFamilyCountOnItsWeapons) {
    const auto rolled = [](CurrencyType kind) {
        auto item = makeShared<EquipmentItem>(kind, int16_t{1});
        item->props.emplace_back(Generated::Korvath::Model::ItemProperty(7, 50));
        item->props.emplace_back(nullptr);
        return item;
    };
    // Applies the rolled properties to fresh parameters and empties the slot again, so no case
    // sees the item of the one before. The value 50 counts as 0.05.
    const auto modifier = [&](EquipmentType slot, CurrencyType kind) {
        profile.SetEquipment(1, slot, rolled(kind));
        Agents::HeroParams params;
        Korvath::GameRegister::Get<Agents::ItemPropertyService>()->ApplyToHeroParams(hero, params);
        profile.SetEquipment(1, slot, nullptr);
        return params.damageModifier;
    };
    EXPECT_FLOAT_EQ(modifier(EquipmentType::WEAPON, CurrencyType::AXE), 1.05f);
    EXPECT_FLOAT_EQ(modifier(EquipmentType::WEAPON, CurrencyType::SPEAR), 1);
    EXPECT_FLOAT_EQ(modifier(EquipmentType::RING, CurrencyType::BULL_RING), 1);
}

TEST(SceneData, CountsLootAndStageTimes) {
    SceneData run(7);
    EXPECT_FALSE(run.AtMainMenu());
    EXPECT_EQ(run.lastChapterHp, -1);
    run.AddScrolls(1, CurrencyType::RING_SCROLL, 3);
    EXPECT_EQ(run.scrolls.size(), 3u);
    EXPECT_EQ(run.GetScrollSummary()[CurrencyType::RING_SCROLL], 3);
    EXPECT_EQ(run.RememberStageTime(10, true), 0);
    EXPECT_EQ(run.RememberStageTime(25.5f, false), 15.5f);
    EXPECT_EQ(run.duration, 15.5f);
}
