/*
 * Drives the hero's leap from both ends: by steering him directly, and by pressing keys that reach
 * him through the input handler. The fixture gives him a blade and the leap as a passive skill,
 * then places the foe between their two ranges. A leap needs a long enough run followed by a stop,
 * and the tests read it from the skill's state, the hero's immunity and his hits. Several of them
 * put hero and foe back in place between rounds, because a leap moves him.
 */
#include "HeroBattle.h"
#include "battle/effects/Effects.h"
#include "battle/hero/HeroLeapSkill.h"
#include "battle/hero/HeroMeleeSkill.h"
#include "game/run/LocalLevelRunner.h"
#include "game/run/SceneObjectContainer.h"
#include "runtime/physics/Navigation.h"
#include "scene/Navigation.h"
#include "scene/controls/KeyboardControls.h"
#include "scene/controls/NavMeshInputHandler.h"

namespace {

using Korvath::Model::Skills::Heroic::HeroLeapSkill;
using Korvath::Model::Skills::Heroic::HeroMeleeSkill;

// With a blade that reaches 2 units, and 0.35 more to a monster's middle.
struct Leaper : HeroBattle {
    Leaper() {
        context.levelRunner = &runner;
        SkillDef blade = skillDef("Heroic.HeroMeleeSkill");
        blade.range = 2;
        wield<HeroMeleeSkill>(blade);
        SkillDef def = skillDef("Heroic.HeroLeapSkill");
        def.attackTimeStamps.clear();
        def.totalTime = 1.2f;
        def.range = 5;
        hero.passiveSkills.emplace_back(&dynamic_cast<HeroLeapSkill&>(*make(def, hero).release()));
        // At 4.5 the foe is beyond the blade's range of 2 but within the leap's 5, so a run
        // followed by a stop is enough to set it off.
        put(4.5f);
    }

    void put(float ahead) {
        foe.behaviour->object().setPosition({0, 0, ahead});
        frame();
    }
    // On the spot: what counts is that he is steered.
    void run(float seconds) {
        // The direction is zero, so he counts as steered while the distance to the foe stays as
        // put() left it.
        hero.navigation->SetDirection({0, 0, 0});
        play(seconds);
        hero.navigation->StopDirectedMovement();
        // The leap does not start in the call that stops him but in the frames after it, and this
        // leaves time for them.
        play(0.1f);
    }

    HeroLeapSkill& leap() { return dynamic_cast<HeroLeapSkill&>(*hero.passiveSkills.front()); }

    Korvath::Game::Local::LocalLevelRunner runner{
        Runtime::Scene::create("Container").add<Korvath::Scene::SceneObjectContainer>()};
};

TEST_F(Leaper, LeapsWhenHeStopsAfterALongEnoughRun) {
    // 0.7 s of running is too short and 0.9 s is enough. The other tests use 0.9 s where they want
    // a leap.
    run(0.7f);
    EXPECT_FALSE(leap().IsActive());
    run(0.9f);
    EXPECT_TRUE(leap().IsActive());
    EXPECT_TRUE(hero.immune());
    EXPECT_TRUE(hits.empty());
    play(0.55f);
    EXPECT_FALSE(leap().IsActive());
    EXPECT_FALSE(hero.immune());
    EXPECT_TRUE(hero.effects->HasEffect("LeapEvasion"));
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_EQ(hits[0].value, 100);
    // He lands 0.8 inside his reach to the foe's middle: 2 + 0.35 - 0.8 = 1.55 away from it, at
    // about z = 2.95.
    EXPECT_NEAR(hero.pos.z, 4.5 - (2 + 0.35 - 0.8), 0.05);
    play(0.4f);
    EXPECT_FALSE(hero.effects->HasEffect("LeapEvasion"));
}

TEST_F(Leaper, ChargesOnlyBeyondHisWeaponAndWithinHisLeap) {
    // The pairs close in on both limits. At 2.2 he leaps although the blade would reach 2.35 to
    // the foe's middle, so the lower limit is the bare weapon range. 4.9 and 5.1 lie on either
    // side of the leap's 5.
    for (const auto& [ahead, leaps] : {std::pair{2.0f, false}, {2.2f, true}, {4.9f, true}, {5.1f, false}}) {
        put(ahead);
        run(0.9f);
        EXPECT_EQ(leap().IsActive(), leaps) << ahead;
        // Halting a leap that never began must do no harm, since this also runs for the distances
        // at which he stays put.
        leap().Halt();
        heroObject.setPosition({0, 0, 0});
        play(0.1f);
    }
}

TEST_F(Leaper, IsProtectedInEveryFrameUntilHisEvasionEnds) {
    run(0.9f);
    bool evaded = false;
    for (float played = 0; played < 0.6f; played += Runtime::Probe::FRAME) {
        frame();
        const bool evades = hero.effects->HasEffect("LeapEvasion");
        // Immunity and evasion may overlap but must leave no frame between them in which he can be
        // hurt.
        EXPECT_TRUE(hero.immune() || evades) << played;
        evaded |= evades;
    }
    EXPECT_TRUE(evaded);
    EXPECT_FALSE(hero.immune());
}

TEST_F(Leaper, LandsBesideAStoneNotInIt) {
    for (const Vector3 place : {Vector3{-0.5f, 0, 1}, Vector3{0.5f, 0, 3}}) {  // he heads for the second one
        SceneObject& stone = Runtime::Scene::create("Stone");
        stone.setPosition(place);
        stone.add<Runtime::Obstacle>();
    }
    run(0.9f);
    ASSERT_TRUE(leap().IsActive());
    Vector3 last = heroObject.position();
    for (float played = 0; played < 0.6f; played += Runtime::Probe::FRAME) {
        frame();
        // Had he come down inside the stone, being pushed out would show as one large jump between
        // two frames.
        EXPECT_LT(distance(heroObject.position(), last), 0.2f) << "thrown out of it after " << played;
        last = heroObject.position();
    }
}

TEST_F(Leaper, StrikesNobodyWhenStoppedInMidAir) {
    run(0.9f);
    leap().Halt();
    EXPECT_FALSE(hero.immune());
    play(0.4f);
    EXPECT_TRUE(hits.empty());
}

TEST_F(Leaper, HitsEveryoneOnceWithAShockWave) {
    const AiCreature& beside = addMonster(1, 3.5);
    leap().shockWave = true;
    leap().AddLeapDamageModifier(0.5f);
    run(0.9f);
    play(0.5f);
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_NE(hits[0].target, hits[1].target);
    // The modifier adds to the full damage: 100 * (1 + 0.5) = 150. The monster beside the foe
    // takes the same amount.
    EXPECT_EQ(hits[0].value, 150);
    EXPECT_EQ(beside.hp.value, beside.hp.maxValue - 150);
}

TEST_F(Leaper, IsGuardedAfterOneLandingInThreeSeconds) {
    leap().AddImmunityDuration(0.5f);
    // One round lasts about 2.05 s (0.9 + 0.1 + 0.55 + 0.5), so the second landing falls within
    // three seconds of the first and gives no guard.
    for (const bool guarded : {true, false}) {
        heroObject.setPosition({0, 0, 0});
        put(4.5f);
        run(0.9f);
        play(0.55f);
        EXPECT_FALSE(leap().IsActive());
        EXPECT_EQ(hero.immune(), guarded);
        play(0.5f);
    }
}

// Steered by keys, slowly from side to side before the foe.
struct Turner : Leaper {
    Turner() {
        heroObject.add<Client::Controls::KeyboardControls>().Init(handler);
        hero.speed = 1;
    }

    bool leapsWithin(float seconds, float step = Runtime::Probe::FRAME) {
        // Half a step is taken off to get the nearest whole number of frames despite rounding:
        // 0.03 s at 60 frames a second makes two. Zero seconds plays no frame at all.
        for (float played = 0; played < seconds - step / 2; played += step) {
            frame(step);
            if (hero.immune()) return true;
        }
        return false;
    }

    // Hands let go of one key shortly before they press the next, or shortly after. Then they rest.
    void expectOneLeap(float run, float gap, float step) {
        const char *held = "D", *next = "A";
        probe->holdKey(held);
        for (int turn = 0; turn < 4; ++turn) {
            bool leaps = leapsWithin(run, step);
            // With a positive gap no key is down for a while. With a negative one both are down
            // for that long, and the old key is released last.
            gap > 0 ? probe->releaseKey(held) : probe->holdKey(next);
            // The operator does not short-circuit, so the gap is played even if a leap was already
            // seen.
            leaps |= leapsWithin(std::abs(gap), step);
            gap > 0 ? probe->holdKey(next) : probe->releaseKey(held);
            std::swap(held, next);
            EXPECT_FALSE(leaps) << "turn " << turn;
        }
        probe->releaseKey(held);
        // The wait is longer than the longest gap of 0.07 s. With legs of 0.3 s, each too short by
        // itself, he leaps only if the run is counted across the turns: four legs make 1.2 s.
        EXPECT_TRUE(leapsWithin(0.12f, step));
        play(1);
        heroObject.setPosition({0, 0, 0});
        put(4.5f);
    }

    Client::Controls::NavMeshInputHandler handler{heroView};
};

TEST_F(Turner, TurningIsNoStop) {
    for (const float rate : {30.0f, 60.0f, 144.0f})
        for (const float gap : {0.03f, 0.05f, 0.07f, -0.03f, -0.05f, -0.07f})
            for (const float run : {0.3f, 0.9f}) {
                SCOPED_TRACE(testing::Message() << run << " s, " << gap << " s between keys, " << rate << " frames");
                expectOneLeap(run, gap, 1 / rate);
            }
}

TEST_F(Turner, NobodyRisesWithALeap) {
    // He falls either right as the key is released or 0.03 s later, when the stop has begun but no
    // leap has. The pending leap must not start while he is down, nor once he is revived.
    for (const float stood : {0.0f, 0.03f}) {
        probe->holdKey("D");
        EXPECT_FALSE(leapsWithin(0.9f));
        probe->releaseKey("D");
        EXPECT_FALSE(leapsWithin(stood));
        hero.lastChanceUsed = true;
        hit(hero, hero.hp.value);
        play(0.5f);
        ASSERT_FALSE(hero.active);
        EXPECT_FALSE(leap().IsActive()) << "its arrow would stay above the foe";
        heroView.Revive();
        play(0.1f);
        EXPECT_FALSE(leap().IsActive()) << stood;
        play(3);
    }
}

}  // namespace
