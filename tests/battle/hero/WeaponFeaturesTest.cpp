/*
 * Exercises weapon features against a hero with a melee weapon, reading the outcome from the
 * strikes he lands or from his attack speed bonus. A test builds a feature through make, which
 * ties it to that weapon and hero and starts it. Damage and crit features then show themselves in
 * strike, while the attack speed features are driven by hand through Update with seconds of the
 * test's choosing. Expected numbers rest on a plain blow of 100.
 */
#include <deque>

#include "HeroBattle.h"
#include "battle/hero/HeroMeleeSkill.h"
#include "battle/hero/WeaponFeatures.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "protocol/Enums.h"
#include "services/GameRegister.h"

namespace {

using namespace Korvath::Model::Skills::Heroic::Features;
using Korvath::Common::ResourceRarity;
using Korvath::Model::Abilities::AbilityType;

struct Features : HeroBattle {
    Features() { wield<Korvath::Model::Skills::Heroic::HeroMeleeSkill>(skillDef("Heroic.HeroMeleeSkill")); }

    // Definitions go into a deque because push_back leaves references to its elements valid, so a
    // second make can't pull the definition from under a feature made before.
    template <class F>
    std::unique_ptr<F> make(std::vector<float> values, const char* params = "{}",
                            ResourceRarity rarity = ResourceRarity::EPIC) {
        defs.push_back({.values = std::move(values), .customParams = Runtime::parseJson(params)});
        auto feature = std::make_unique<F>(defs.back(), *hero.weapon, hero, rarity);
        feature->Start();
        return feature;
    }
    float speedBonus() const { return hero.heroParams->attackSpeedBonus; }

    std::deque<WeaponFeatureDef> defs;
};

TEST_F(Features, MakeEveryFewthHitCritical) {
    struct Row {
        ResourceRarity rarity;
        int every;
    };
    for (const auto& [rarity, every] :
         {Row{ResourceRarity::EPIC, 4}, {ResourceRarity::ANCIENT, 3}, {ResourceRarity::LEGENDARY, 3}}) {
        // With the values 4 and 3, an epic weapon crits on hits 4, 8 and 12, the two rarer ones on
        // 3, 6, 9 and 12. Each row makes its own feature, so counting starts anew.
        const auto feature = make<CritChanceFeature>({4, 3}, "{}", rarity);
        for (int hit = 1; hit <= 12; ++hit) EXPECT_EQ(strike(foe).isCrit, hit % every == 0) << every << ", " << hit;
    }
}

TEST_F(Features, RewardAHeroWhoKeepsHisPlace) {
    const auto feature = make<AttackDamageWhileStationaryFeature>({0.1f}, R"({"maxBonusValue": 0.3})");
    hero.Place(1, 1);
    // Each further blow from the same place adds 0.1 until maxBonusValue stops it at 0.3, hence
    // 130 twice. One step away and the count begins at 100 again.
    for (const int32_t value : {100, 110, 120, 130, 130}) EXPECT_EQ(strike(foe).value, value);
    hero.Place(1, 2);
    for (const int32_t value : {100, 110}) EXPECT_EQ(strike(foe).value, value);
}

TEST_F(Features, QuickenWhoStandsStill) {
    hero.Place(1, 1);
    const auto feature = make<AttackSpeedWhileStationaryFeature>({0.25f});
    // This first update only takes note of the place, so the bonus needs three more full seconds.
    feature->Update(1);  // he has just come
    for (int second = 0; second < 2; ++second) feature->Update(1);
    EXPECT_FLOAT_EQ(speedBonus(), 1);
    feature->Update(1);
    EXPECT_FLOAT_EQ(speedBonus(), 1.25f);
    hero.Place(1, 2);
    feature->Update(1);
    EXPECT_FLOAT_EQ(speedBonus(), 1);
}

TEST_F(Features, QuickenWhoIsNearHisEnd) {
    hero.hp.Reset(100);
    const auto feature = make<AttackSpeedOnLowHpFeature>({0.25f});
    // Half of the 100 hp is the border and belongs to the low side. Healing to 60 takes the bonus
    // back, and 10 after 50 doesn't add a second one.
    for (const auto& [hp, bonus] : {std::pair{51, 1.0f}, {50, 1.25f}, {10, 1.25f}, {60, 1.0f}, {20, 1.25f}}) {
        hero.hp.ChangeTo(hp, false);
        feature->Update(0);
        EXPECT_FLOAT_EQ(speedBonus(), bonus) << hp;
    }
    feature->Stop();
    EXPECT_FLOAT_EQ(speedBonus(), 1);
}

TEST_F(Features, LookAtWhatTheTargetHasLeft) {
    hero.heroParams->critChance = 1;
    hero.heroParams->critBonus = 2;
    const auto harder = make<DamageBonusFeature>({0.8f}, R"({"bonusValue": 0.5})");
    const auto critical = make<CritDamageFeature>({1});
    // From 800 hp up both features count: 100 * 1.5 * (2 + 1) = 450. From 500 to 799 only the crit
    // bonus is left, 300, and below that the hero's own 200.
    for (const auto& [hp, value] : {std::pair{1000, 450}, {800, 450}, {799, 300}, {500, 300}, {499, 200}}) {
        foe.hp.Reset(1000, 0, hp);
        EXPECT_EQ(strike(foe).value, value) << hp;
    }
}

TEST_F(Features, GrantTheirAbilityOnceInARun) {
    const auto& abilities = Korvath::GameRegister::Get<Korvath::Model::UserProfile>()->GetSceneData()->abilities;
    const auto feature = make<HeadshotFeature>({1});
    // A second feature of the same kind must not list its ability twice.
    make<HeadshotFeature>({1});
    make<PierceFeature>({1});
    EXPECT_EQ(abilities, (std::vector{AbilityType::Headshot, AbilityType::Pierce}));

    CreatureDef bossDef = monsterDef();
    bossDef.isBoss = true;
    AiCreature& boss = addMonster(1, 2, bossDef);
    for (AiCreature* target : {&foe, &boss}) {
        // The blow at 301 hp takes the usual 100. At 201 the next one fells the common foe
        // outright, but a boss loses just another 100.
        target->hp.Reset(1000, 0, 301);
        strike(*target);
        EXPECT_EQ(target->hp.value, 201) << "it was no headshot";
        strike(*target);
        EXPECT_EQ(target->hp.value, target == &boss ? 101 : 0);
    }
}

}  // namespace
