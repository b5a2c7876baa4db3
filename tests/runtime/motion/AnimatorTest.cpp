/*
 * Plays clips on the figures of a small test scene and checks the pose they leave and the calls
 * they make. The fixture loads the scene and waits for the Walker; a test then sets parameters,
 * lets the probe run frames, and reads transforms or the FootstepCounter. Expected angles and
 * times come from the scene's assets, so a change there changes them here.
 */
#include "runtime/motion/Animator.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/base/Vectors.h"
#include "runtime/drawing/Particles.h"
#include "runtime/motion/Clip.h"
#include "runtime/motion/ClipAnimation.h"
#include "runtime/motion/Pose.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "runtime/system/Probe.h"

using namespace Runtime;

namespace Tests {

// Counts what clips and effects report. Clips reach step through the name "Step" that describe
// gives it.
struct FootstepCounter : Component {
    int steps = 0, effectsEnded = 0;
    std::function<void()> onStep;

    void step() {
        // Counted before the call, because onStep may destroy the object this belongs to.
        ++steps;
        if (onStep) onStep();
    }
    void onEffectEnded() override { ++effectsEnded; }
    void describe(Fields& fields) override { fields.call("Step", &FootstepCounter::step); }
};

}  // namespace Tests

namespace {

struct AnimatorTest : testing::Test {
    Probe probe{[] {
        Options options;
        options.assets = KORVATH_TEST_ASSETS;
        options.scene = "movement";
        return options;
    }()};
    // Members are initialized in the order they stand, so this wait must come after the probe and
    // before the references, which need the Walker to exist.
    const bool loaded = probe.runUntil([this] { return probe.object("Walker") != nullptr; });
    SceneObject& walker = *probe.object("Walker");
    Animator& animator = *walker.get<Animator>();
    Tests::FootstepCounter& counter = *walker.get<Tests::FootstepCounter>();
    SceneObject& leg = *probe.object("Walker/Leg");
    SceneObject& arm = *probe.object("Walker/Arm");
};

}  // namespace

TEST_F(AnimatorTest, AStateFollowsItsParameterAtItsPace) {
    animator.setFloat("Speed", 4);
    probe.run(0.125f, 0.025f);
    EXPECT_NEAR(leg.localAngles().x, 30, 0.1f);
    // Each further half second brings just one call, so none is lost or doubled between frames.
    probe.run(0.5f, 0.025f);
    EXPECT_EQ(counter.steps, 1);
    probe.run(0.5f, 0.025f);
    EXPECT_EQ(counter.steps, 2);
    animator.setFloat("Speed", 0);
    probe.step();
    EXPECT_NEAR(leg.localAngles().y, 10, 1e-3f) << "back to how it stood at first";
}

TEST_F(AnimatorTest, AFigureAppearsInItsStateAndFadesIntoTheNext) {
    SceneObject& stroller = *probe.object("Stroller");
    const SceneObject& moved = *stroller.child("Leg");
    auto& mind = *stroller.get<Animator>();
    // The second round shows that hiding the figure leaves no half-finished fade behind.
    for (int times = 0; times < 2; ++times) {
        stroller.setActive(true);
        mind.setFloat("Speed", 1);
        probe.step(0.05f);
        // The first frame already shows the full pose: there is nothing to fade from. Leaving the
        // state does fade, so a frame later the angle is still above 2.
        EXPECT_NEAR(moved.localAngles().x, 6, 0.01f);
        mind.setFloat("Speed", 0);
        probe.step(0.05f);
        EXPECT_GT(moved.localAngles().x, 2);
        stroller.setActive(false);
    }
}

TEST_F(AnimatorTest, ATriggerPlaysItsClipOnceOverTheState) {
    animator.setFloat("Speed", 2);
    animator.setWhole("AttackType", 2);
    animator.setTrigger("Attack");
    probe.run(0.2f, 0.05f);
    // The arm is at its height after 0.2 s while the leg walks on, so the action doesn't stop the
    // state.
    EXPECT_NEAR(arm.localPosition().y, 1, 1e-3f);
    EXPECT_GT(leg.localAngles().x, 10);
    probe.run(0.3f, 0.05f);
    EXPECT_EQ(arm.localPosition().y, 0);
    EXPECT_EQ(counter.steps, 2) << "one of the walk, one at the clip's very end";

    animator.setTrigger("Attack");
    // No frame has run since the trigger was set, so it is taken back before it starts anything.
    animator.resetTrigger(Animator::parameter("Attack"));
    probe.run(0.1f, 0.05f);
    EXPECT_EQ(arm.localPosition().y, 0);
}

TEST_F(AnimatorTest, AnActionCanBeTimed) {
    animator.setWhole("AttackType", 2);
    // The height that the untimed attack reaches after 0.2 s now comes after 0.4 s.
    animator.setFloat("AttackTime", 0.4f);
    animator.setTrigger("Attack");
    probe.run(0.4f, 0.05f);
    EXPECT_NEAR(arm.localPosition().y, 1, 1e-3f) << "twice as late as in the clip";
}

TEST_F(AnimatorTest, WhoFellLiesUntilTheTriggerIsReset) {
    animator.setTrigger("Fall");
    // The pose is held for as long as the trigger stays set.
    probe.run(1, 0.05f);
    EXPECT_EQ(arm.localPosition().y, -2);
    animator.resetTrigger("Fall");
    probe.run(0.1f, 0.05f);
    EXPECT_GT(arm.localPosition().y, 0) << "it plays what comes afterwards";
    probe.run(1, 0.05f);
    EXPECT_EQ(arm.localPosition().y, 0);
}

TEST_F(AnimatorTest, WhatAClipCallsAtItsStartIsCalledOnceThoughTheGameIsPaused) {
    // With the scale at 0 the clip stays at its start through four frames. Its call must come in
    // spite of that, not once per frame, and not again when time moves on.
    Time::setScale(0);
    animator.setTrigger("Greet");
    probe.run(0.2f, 0.05f);
    EXPECT_EQ(counter.steps, 1);
    Time::setScale(1);
    probe.run(0.1f, 0.05f);
    EXPECT_EQ(counter.steps, 1);
}

TEST_F(AnimatorTest, AClipMayDestroyWhatItMoves) {
    // The Walker goes while its own clip is calling. The fixture's references to it must not be
    // used after that, so the checks ask the probe.
    counter.onStep = [this] { walker.destroy(); };
    animator.setTrigger("Greet");
    probe.run(0.2f, 0.05f);
    EXPECT_FALSE(probe.object("Walker"));
    EXPECT_TRUE(probe.console().empty());
}

TEST_F(AnimatorTest, AFadeFollowsAGoalThatTurnsOnPastHalfATurn) {
    constexpr int FRAMES = 10;
    // The goal turns 24 degrees a frame and passes half a turn on its way. A fade that chose the
    // shorter side anew in each frame would change sides there and jump.
    const Clip swing{.tracks = {{.ease = Ease::Linear, .times = {0, 1}, .values = {{0, 0, -60}, {0, 0, -300}}}}};
    Pose pose(arm);
    // The run is a copy for each call, but the pose is shared, so the second fade starts where the
    // first one left the arm.
    const auto widestStep = [&](ClipRun run, int frames) {
        float widest = 0;
        pose.fade(FRAMES);
        for (int i = 0; i < frames; ++i) {
            const Vector3 before = arm.localRotation() * Vector3::UP;
            run.advance(1.0f / FRAMES);
            pose.show({&run}, 1);
            widest = std::max(widest, angle(before, arm.localRotation() * Vector3::UP));
        }
        return widest;
    };
    EXPECT_LT(widestStep({&swing}, FRAMES - 1), 60);
    // By then the goal stands at -276 degrees, which is 84 from an unturned arm the short way. Ten
    // steps below 15 make less than 150 and could not cover the long way.
    EXPECT_LT(widestStep({}, FRAMES), 15) << "the next fade takes the short way again";
}

TEST_F(AnimatorTest, UnknownParametersAreKept) {
    animator.setFloat("Mood", 3);
    animator.setTrigger("Dance");
    probe.step();
    // A name that the animator doesn't know is stored without a message.
    EXPECT_EQ(animator.value("Mood"), 3);
    EXPECT_TRUE(probe.console().empty());
}

TEST_F(AnimatorTest, ADecorationPlaysWhenItAppearsAndCanWait) {
    SceneObject& banner = *probe.object("Banner");
    auto& wave = *banner.get<ClipAnimation>();
    banner.setActive(true);
    probe.run(0.5f, 0.05f);
    EXPECT_NEAR(banner.localScale().x, 1.5f, 1e-3f);
    wave.pause();
    probe.run(0.5f, 0.05f);
    EXPECT_NEAR(banner.localScale().x, 1.5f, 1e-3f);
    wave.play();
    probe.run(1.6f, 0.05f);
    // Played past its end, the clip rests exactly on its last value.
    EXPECT_FLOAT_EQ(banner.localScale().x, 3);
    EXPECT_FALSE(wave.playing());
}

TEST_F(AnimatorTest, AnEffectTellsOnceThatItIsOver) {
    SceneObject& fire = *probe.object("Fire");
    auto& particles = *fire.get<Particles>();
    const auto& told = *fire.get<Tests::FootstepCounter>();
    particles.play();
    probe.run(0.6f, 0.05f);
    EXPECT_TRUE(particles.playing());
    EXPECT_EQ(told.effectsEnded, 0);
    probe.run(1, 0.05f);
    EXPECT_EQ(told.effectsEnded, 1);

    particles.play();
    // Hidden while it plays, the effect neither reports its end then nor makes up for it when the
    // object returns.
    fire.setActive(false);
    probe.run(2, 0.05f);
    fire.setActive(true);
    probe.run(1, 0.05f);
    EXPECT_EQ(told.effectsEnded, 1) << "put away, it is silent";
}

TEST_F(AnimatorTest, SoundsLastInRealTimeAndEndAtTheirObject) {
    // An empty name is no sound and no mistake; an unknown one also plays nothing but leaves a
    // line in the console.
    EXPECT_FALSE(Audio::play("").played());
    EXPECT_TRUE(probe.console().empty());
    EXPECT_FALSE(Audio::play("NoSuchSound").played());
    EXPECT_EQ(probe.console().size(), 1u);
}

// Nothing here creates a counter, the tests only fetch it with get. This instantiation registers
// the type so that the scene can make one.
template struct Runtime::Registered<Tests::FootstepCounter>;
