/*
 * Covers what a hero gains within a run: levels from experience, abilities picked in the roulette,
 * and what is carried into the next stage or restored from the save point. Tests mostly skip the
 * fighting: they add experience and raise the pickup event, or hand abilities straight to their
 * controller. They then compare the controllers, the hero and the screen with the run's data,
 * which is the state they all share.
 */
#include <set>

#include "../../gui/battle/StageTest.h"
#include "battle/effects/TemporalEffects.h"
#include "battle/hero/ActiveSkill.h"
#include "data/HeroParams.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "game/run/AdventureAbilitiesController.h"
#include "game/run/AdventureLevelUpController.h"
#include "game/run/CinematicMode.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/PickupBehaviour.h"
#include "game/run/PickupResolver.h"
#include "game/run/SceneLoader.h"
#include "game/run/SceneObjects.h"
#include "gui/battle/SceneMenu.h"
#include "gui/battle/TrainerEventPopup.h"
#include "protocol/Equipment.h"
#include "protocol/Items.h"
#include "protocol/Profile.h"
#include "runtime/drawing/Camera.h"
#include "runtime/widgets/Rectangle.h"
#include "windows/AppMenu.h"

using Korvath::Game::Behaviours::PickupType;
using Korvath::Game::Player::AdventureAbilitiesController;
using Korvath::Game::Player::AdventureLevelUpController;
using Korvath::Model::Abilities::AbilityType;

namespace {

// The hero grows within a run.
struct RunLevels : StageTest {
    // The fight stands still, or it would bring coins of its own.
    RunLevels() { context.gameMaster->ChangeStatus(Korvath::Game::GameStatus::Inactive); }

    // As long as the roulette offers some.
    void pick(size_t picked) {
        // The number is the total in the run, not how many to add. Each try taps the first cell
        // that responds and then waits, as the strip may still be moving or the next roulette not
        // yet open. A hundred tries bound the wait to about 20 seconds.
        for (int tries = 0; tries < 100 && run().abilities.size() < picked; ++tries) {
            for (char cell = '1'; cell <= '9'; ++cell)
                if (probe->tap(std::string("Screens/Roulette/Panel/Strip/Cells/") + cell)) break;
            probe->run(0.2f);
        }
        ASSERT_EQ(run().abilities.size(), picked);
        probe->run(1);
    }
    void takeCoin(int32_t value) {
        // The experience is added before the event is raised, so that whoever handles the event
        // finds the new total.
        run().experience += static_cast<float>(value);
        context.pickupResolver->OnPickedUp.raise(PickupType::Coin);
    }
    // What it takes to get from this level to the next one, not the sum since the start; the tests
    // add several up to cross more than one threshold.
    static int32_t need(int32_t level) {
        return the<Korvath::Resources::ResourceManager>().GetAdventureExperience(level);
    }
    float barWidth() const {
        return Runtime::rectangle(*probe->object("Screens/Fight/Hud/Bars/Experience/Fill")).width();
    }
    std::string levelText() const { return text("Screens/Fight/Hud/Bars/Experience/Level"); }

    AdventureLevelUpController& levels = the<AdventureLevelUpController>();
};

TEST_F(RunLevels, OneCoinCanBeWorthTwoPicks) {
    auto& hp = context.playerHero->hp;
    // Starting at 1 leaves room to see the healing, which is expected once for each level gained
    // and is capped at the maximum.
    hp.ChangeTo(1, true);
    // Pays for levels 2 and 3 in full and leaves half of what level 4 costs.
    takeCoin(need(1) + need(2) + need(3) / 2);
    EXPECT_EQ(levels.CurrentLvl(), 3);
    EXPECT_EQ(hp.GetValue(), std::min(1 + 2 * context.playerHero->heroParams->GetLevelUpHeal(), hp.GetMaxValue()));
    pick(2);
    EXPECT_FALSE(shown("Screens/Roulette")) << "one after the other, and no more";
    EXPECT_EQ(levelText(), say("{Lvl} 3"));
    const float full = 752;
    // The half is an integer division, so the expected width uses the same one: a need of 75
    // leaves 37, and 752 * 37 / 75 is about 371.
    EXPECT_NEAR(barWidth(), full * static_cast<float>(need(3) / 2) / static_cast<float>(need(3)), 1);

    // Resuming works the level out again from the stored experience. It must not repeat the
    // rewards, so health stays at 1 and no roulette opens.
    hp.ChangeTo(1, true);
    levels.ResumeFromSavePoint();
    EXPECT_EQ(levels.CurrentLvl(), 3);
    EXPECT_EQ(hp.GetValue(), 1) << "what was reached before heals nobody";
    probe->run(1);
    EXPECT_FALSE(shown("Screens/Roulette"));
}

TEST_F(RunLevels, AreKeptByWhoResumesExactlyOnAThreshold) {
    for (const int32_t level : {1, 2}) {
        // The total lands exactly on the threshold each time, where reaching and exceeding it
        // would differ. Resuming has to decide as the pickup did, or the hero would drop a level.
        takeCoin(need(level));
        ASSERT_EQ(levels.CurrentLvl(), level + 1);
        levels.ResumeFromSavePoint();
        EXPECT_EQ(levels.CurrentLvl(), level + 1);
    }
}

TEST_F(RunLevels, LetThePlayerChooseWhenWhoeverHeMetHasGone) {
    auto& screens = *the<Korvath::GUI::AppMenu>().sceneMenu();
    // An open popup holds the choices back. Both levels are gained meanwhile, and the roulette has
    // to wait until the popup is hidden.
    screens.trainerEventPopup->Show(AbilityType::Heal, {});
    takeCoin(need(1) + need(2));
    probe->run(1);
    EXPECT_FALSE(shown("Screens/Roulette"));
    screens.trainerEventPopup->Hide();
    ASSERT_TRUE(until([&] { return shown("Screens/Roulette"); }));
    EXPECT_FALSE(shown("Screens/Trainer")) << "nor is he seen behind it";
    // The choices come in the order of the levels, so the first is for level 2 although the hero
    // is already at 3.
    EXPECT_NE(text("Screens/Roulette/Panel/Level/Text").find('2'), std::string::npos);
    pick(2);
    EXPECT_FALSE(shown("Screens/Roulette"));
}

TEST_F(RunLevels, AskNothingOfWhoLeavesTheRunBeforeHisTurn) {
    auto& screens = *the<Korvath::GUI::AppMenu>().sceneMenu();
    screens.trainerEventPopup->Show(AbilityType::Heal, {});
    takeCoin(need(1));
    probe->run(1);
    screens.QuitToMainMenu();  // somebody else signs in
    // The choice was still waiting behind the popup when the run was left. Three seconds give it
    // time to turn up wrongly in the menu.
    EXPECT_FALSE(probe->runUntil([&] { return shown("Screens/Roulette"); }, 3));
}

TEST_F(RunLevels, EndAtTheHighest) {
    takeCoin(1'000'000);
    const int32_t highest = levels.CurrentLvl();
    EXPECT_TRUE(levels.IsMaxLvl());
    probe->run(1);
    EXPECT_EQ(levelText(), say("{Lvl} MAX"));
    // Beyond the highest level coins still count as experience; they just don't raise the level
    // any more.
    const float experience = run().experience;
    takeCoin(100);
    EXPECT_EQ(levels.CurrentLvl(), highest);
    EXPECT_EQ(run().experience, experience + 100);
}

TEST_F(RunLevels, AnAbilityThatIsPickedBehindTheDoorWaitsForTheNextStage) {
    context.levelRunner->Shutdown();
    // No stage is running at this point, yet the choice has to be written to the run, from which
    // the next stage takes it.
    the<AdventureAbilitiesController>().OnAbilitySelected(AbilityType::MaxHealthBoost, true);
    EXPECT_EQ(run().abilities.back(), AbilityType::MaxHealthBoost);
}

// What he has learned makes him as strong as before in each stage. That heals nobody.
TEST_F(RunLevels, TheNextStageShowsNoHealing) {
    const auto shown = [this] {
        std::string texts;
        // Gathers the floating numbers that begin with a plus, in the order they are found, so two
        // gains of 200 read "+200+200".
        for (const auto* number : probe->object("Screens")->allBelow<Runtime::Text>())
            if (number->text().starts_with('+')) texts += number->text();
        return texts;
    };
    auto& abilities = the<AdventureAbilitiesController>();
    for (int meal = 0; meal < 2; ++meal) abilities.OnAbilitySelected(AbilityType::MaxHealthBoost, true);
    EXPECT_EQ(shown(), "+200+200");
    const int32_t full = context.playerHero->hp.GetMaxValue();
    // Gives the numbers of the two picks time to vanish; otherwise they could be mistaken for
    // healing in the next stage.
    probe->run(5);

    enterNextStage();
    EXPECT_EQ(shown(), "");
    const auto& hero = *context.playerHero;
    EXPECT_EQ(hero.stats.totalHeal, 0);
    EXPECT_EQ(hero.hp.GetMaxValue(), full);
    EXPECT_EQ(hero.hp.GetValue(), full);
}

TEST_F(RunLevels, TheNextStageFindsTheAmuletAsChargedAsItWas) {
    using namespace Korvath::Common;
    // The run's equipment is only a record here, and the hero has it after the next door. That is
    // why a stage is entered once to get the skill and once more to see its charge kept.
    run().hero->equipment.at(static_cast<size_t>(EquipmentType::AMULET)) =
        Korvath::makeShared<Generated::Korvath::Model::EquipmentItem>(CurrencyType::FIRE_AMULET, int16_t{1});
    enterNextStage();
    ASSERT_TRUE(context.playerHero->activeSkill);
    context.playerHero->activeSkill->SetCharge(3);
    enterNextStage();
    EXPECT_EQ(context.playerHero->activeSkill->GetCharge(), 3);
}

TEST_F(RunLevels, ABlowIsDrawnAsFarAsItReaches) {
    using Korvath::Common::CurrencyType;
    const auto enterWith = [this](CurrencyType weapon) {
        run().hero->equipment.at(0) = Korvath::makeShared<Generated::Korvath::Model::EquipmentItem>(weapon, int16_t{1});
        enterNextStage();
    };
    // Looked up anew on each call, since the stage, the weapon and the ability can all change what
    // is drawn.
    const auto drawn = [this] { return context.playerObject->child("Model")->child("Trails")->localScale(); };
    using Runtime::Vector3;
    enterWith(CurrencyType::BROAD_SWORD);
    EXPECT_EQ(drawn(), Vector3::ONE);
    the<AdventureAbilitiesController>().OnAbilitySelected(AbilityType::AttackRadiusBoost, true);
    const Vector3 longer = drawn();
    EXPECT_NEAR(longer.x, 1.5f, 0.01f);
    // The boost is applied to a fresh scale in each stage. If it were multiplied onto the old one,
    // 1.5 would grow to 2.25.
    enterWith(CurrencyType::BROAD_SWORD);
    EXPECT_EQ(drawn(), longer);
    enterWith(CurrencyType::SPEAR);
    EXPECT_EQ(drawn(), Vector3::ONE) << "it is thrown";
}

TEST_F(RunLevels, AnAbilityIsOfferedAsOftenAsItMayBeTaken) {
    auto& abilities = the<AdventureAbilitiesController>();
    const auto offered = [&](AbilityType type) {
        // Asks for far more than there are, so that a type missing from the answer is really not
        // on offer and not just undrawn.
        const auto all = abilities.GetRandomCommonAbilities(1000);
        return std::ranges::find(all, type) != all.end();
    };
    for (const auto& [id, ability] : the<Korvath::Resources::ResourceManager>().GetAbilities()) {
        if (!offered(ability->abilityType)) continue;
        // Abilities that the run already holds count towards the limit: with a maximum of 3 and
        // one taken, two more offers are expected.
        const auto taken = std::ranges::count(run().abilities, ability->abilityType);
        for (auto left = ability->maxLevel - taken; left > 0; --left) {
            EXPECT_TRUE(offered(ability->abilityType)) << id;
            abilities.OnAbilitySelected(ability->abilityType, false);
        }
        EXPECT_FALSE(offered(ability->abilityType)) << id;
    }
    EXPECT_EQ(abilities.GetRandomAbilityByNpc(""), AbilityType::Heal) << "nothing else is left";
    // The picks above were made with false and aren't part of what is resumed, so there are
    // abilities to offer again.
    abilities.ResumeFromSavePoint();
    EXPECT_TRUE(abilities.IsAnyCommonAbilityLeft());
}

// It adds levels, and nobody gets that far any more.
TEST_F(RunLevels, FastLearnerIsNotOfferedOnTheHighest) {
    auto& abilities = the<AdventureAbilitiesController>();
    profile().SetCurrentChapter(3);
    abilities.ResetAbilities();
    const auto isOffered = [&] {
        const auto all = abilities.GetRandomCommonAbilities(1000);
        return std::ranges::find(all, AbilityType::XpBonus) != all.end();
    };
    // The ability is on offer on each level below the highest and gone on reaching it.
    for (int32_t level = levels.CurrentLvl(); level < levels.MaxLevel(); ++level) {
        EXPECT_TRUE(isOffered()) << level;
        takeCoin(need(level));
    }
    EXPECT_FALSE(isOffered());
    // Uses up whatever else is on offer, to show that the excluded ability isn't counted as one
    // that is left.
    for (const AbilityType other : abilities.GetRandomCommonAbilities(1000))
        for (int taken = 0; taken < 9; ++taken) abilities.OnAbilitySelected(other, false);
    EXPECT_FALSE(abilities.IsAnyCommonAbilityLeft()) << "or the roulette would open with nothing on it";
    abilities.OnAbilitySelected(AbilityType::XpBonus, true);
    EXPECT_TRUE(isOffered()) << "there are further levels now";
}

TEST_F(RunLevels, NoPickGivesHitsAnEffectThatTheyHave) {
    for (const auto& [id, ability] : the<Korvath::Resources::ResourceManager>().GetAbilities())
        for (int32_t taken = 0; taken < ability->maxLevel; ++taken)
            the<AdventureAbilitiesController>().OnAbilitySelected(ability->abilityType, true);
    std::set<std::string> names;
    // insert reports false for a name that is already there, so a second effect of the same name
    // fails. The check for one known name below keeps an empty list from passing.
    for (const auto& effect : context.playerHero->effectsOnHit)
        EXPECT_TRUE(names.insert(effect->GetName()).second) << effect->GetName() << " only merges with the first one";
    EXPECT_TRUE(names.contains("Burn"));
}

TEST_F(RunLevels, AreHighFromTheStartWhereARunIsRecorded) {
    auto& mode = the<Korvath::Game::Scene::CinematicModeController>();
    EXPECT_FALSE(mode.IsEnabled());
    auto& root = *the<Korvath::Scene::SceneObjects>().rootSceneObject;
    mode.Init(&root.add<Korvath::Game::Config::Chapter::CinematicModeSettings>());
    auto& loader = the<Korvath::Scene::SceneLoader>();
    // Raised twice on purpose: the levels and picks of this mode may be given only once in a run,
    // so exactly ten are expected.
    loader.OnLoadFinished.raise();
    loader.OnLoadFinished.raise();
    EXPECT_EQ(levels.CurrentLvl(), levels.MaxLevel());
    pick(10);
    EXPECT_FALSE(shown("Screens/Roulette")) << "once a run";
    EXPECT_EQ(levelText(), say("{Lvl} MAX"));
    // The camera stands level with the hero in x and 11 units behind him in z.
    const auto camera = Runtime::Camera::main()->object().position(), hero = context.playerObject->position();
    EXPECT_EQ(camera.x, hero.x);
    EXPECT_NEAR(camera.z, hero.z - 11, 1e-4f);
}

}  // namespace
