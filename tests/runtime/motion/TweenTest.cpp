/*
 * Runs tweens and series frame by frame and compares where a box stands afterwards. A tween is
 * built by chaining calls, starts with play, and moves only inside World::frame, so most tests
 * advance time through xAfter and read the way from it. World and Time are shared by all tests and
 * are therefore reset before and after each one.
 */
#include "runtime/motion/Tween.h"

#include <gtest/gtest.h>

#include <vector>

#include "runtime/base/Time.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

using Way = std::vector<float>;

class Tweens : public testing::Test {
protected:
    void SetUp() override {
        World::clear();
        Time::restart();
        box = Scene::create("box");
    }
    void TearDown() override {
        World::clear();
        Time::restart();
    }

    // The box' x after each of the next frames.
    Way xAfter(int frames, float seconds = 0.25f) const {
        // The usual frame of 0.25 s is exact in binary, which lets many tests compare whole ways
        // for equality.
        Way all;
        for (int i = 0; i < frames; ++i) {
            World::frame(seconds);
            all.push_back(box->localPosition().x);
        }
        return all;
    }
    Tween move(float to, float seconds) const { return moveLocalAxis(*box, 0, to, seconds).ease(Ease::Linear); }
    std::function<void()> count() {
        return [this] { ++completed; };
    }

    Ref<SceneObject> box;
    int completed = 0;
};

TEST_F(Tweens, FirstMoveInTheNextFrameAndEndExactly) {
    Tween tween = move(10, 1).onComplete(count()).play();
    // Playing alone moves nothing. The first frame then brings 10 * 0.25 = 2.5.
    EXPECT_EQ(box->localPosition().x, 0);
    box->setActive(false);  // doesn't matter
    EXPECT_EQ(xAfter(3), (Way{2.5f, 5, 7.5f}));
    EXPECT_EQ(completed, 0);
    // The fourth frame reaches the goal, and the fifth neither moves the box nor completes the
    // tween again.
    EXPECT_EQ(xAfter(2), (Way{10, 10}));
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(tween.playing());
}

TEST_F(Tweens, StartValueIsReadWhenTheDelayIsOver) {
    move(10, 0.5f).delay(0.5f).onStart([&] { box->setLocalPosition({2, 0, 0}); }).play();
    // The delay takes two frames. At its end onStart puts the box at 2, and only then is the start
    // value read, so the way goes from 2 over 6 to 10.
    EXPECT_EQ(xAfter(4), (Way{0, 2, 6, 10}));
}

TEST_F(Tweens, OnlyUnscaledOnesRunWhilePaused) {
    Time::setScale(0);
    moveLocalAxis(*box, 1, 4, 1).play();
    move(4, 1).unscaled().play();
    EXPECT_EQ(xAfter(4), (Way{1, 2, 3, 4}));
    EXPECT_EQ(box->localPosition().y, 0);
}

TEST_F(Tweens, KilledOnesStayOrComplete) {
    int started = 0;
    move(10, 1).onComplete(count()).play();
    moveLocalAxis(*box, 1, 4, 1).delay(9).onStart([&] { ++started; }).onComplete(count()).play();
    xAfter(1);
    killTweens(*box);
    // A plain kill leaves the box where the one frame brought it and calls no onComplete.
    EXPECT_EQ(xAfter(1), Way{2.5f});
    EXPECT_EQ(completed, 0);

    move(10, 1).onComplete(count()).play();
    moveLocalAxis(*box, 1, 4, 1).delay(9).onStart([&] { ++started; }).onComplete(count()).play();
    // Completing jumps to the end values and calls onComplete, even for the tween still in its
    // delay of 9 s. That one never began, so its onStart stays uncalled.
    killTweens(*box, true);
    EXPECT_EQ(box->localPosition(), (Vector3{10, 4, 0}));
    EXPECT_EQ(completed, 2);
    EXPECT_EQ(started, 0);
}

TEST_F(Tweens, ADestroyedTargetEndsThemInSilence) {
    const Ref<SceneObject> other = Scene::create("other");
    moveLocal(*other, {1, 1, 1}, 1).onComplete(count()).play();
    // The target goes in the midst of a tween's own step. Six frames are longer than either tween,
    // so a completion would have shown.
    tweenValue(other, 0, 1, 1, [&](float) { other->destroy(); }).onComplete(count()).play();
    xAfter(6);
    EXPECT_EQ(completed, 0);
}

TEST_F(Tweens, LoopsBeginAgainAndATweenMayBePlayedAgainInItsEnd) {
    move(4, 1).loop().play();
    // The frame that would reach 4 shows the start again.
    EXPECT_EQ(xAfter(6), (Way{1, 2, 3, 0, 1, 2}));
    killTweens(*box);
    box->setLocalPosition({});

    // The callback holds the tween by reference, so it can replay the tween it belongs to; its own
    // counter stops it after two runs.
    Tween again = move(4, 0.5f).onComplete([&, plays = 0]() mutable {
        box->setLocalPosition({});
        if (++plays < 2) again.play();
    });
    again.play();
    // At the end of each run the callback sets the box back to 0, and the replay moves it first in
    // the frame after: 2, 0, 2, 0.
    EXPECT_EQ(xAfter(5), (Way{2, 0, 2, 0, 0}));
}

TEST_F(Tweens, SwingsEndWhereTheyBegan) {
    const Vector3 place{1, 2, 3};
    box->setLocalPosition(place);
    box->setLocalScale({1, 1, 1});
    const Rotation rest = Rotation::euler(10, 20, 30);
    box->setLocalRotation(rest);
    punchScale(*box, {0.5f, 0.5f, 0.5f}, 1, {5, 0.5f}).play();
    shakePosition(*box, 1, {{2, 2, 1}, 10, 30, false}).ease(Ease::InElastic).play();
    shakeRotation(*box, 1).play();
    float largest = 0, smallest = 9;
    // 19 frames of 0.05 s make 0.95 s, just before the swings of 1 s end; the two frames further
    // down go past that.
    for (int i = 0; i < 19; ++i) {
        xAfter(1, 0.05f);
        largest = std::max(largest, box->localScale().x);
        smallest = std::min(smallest, box->localScale().x);
    }
    EXPECT_GT(largest, 1.2f);
    // The scale must also swing below its rest value, but not far.
    EXPECT_LT(smallest, 0.95f);
    EXPECT_GT(smallest, 0.7f);
    EXPECT_NE(box->localPosition(), place);
    xAfter(2, 0.05f);
    // Compared exactly: the end restores the old values instead of coming close to them.
    EXPECT_EQ(box->localPosition(), place);
    EXPECT_EQ(box->localScale(), Vector3::ONE);
    EXPECT_EQ(box->localRotation(), rest);

    for (int i = 0; i < 5; ++i) {  // shakes that are killed on the way don't add up
        shakeRotation(*box, 1).play();
        xAfter(2, 0.03f);
        EXPECT_NE(box->localRotation(), rest);
        killTweens(*box);
        // Unlike a killed move, a killed shake puts its target back at once. Otherwise the next
        // one would take a tilted box for its rest.
        EXPECT_EQ(box->localRotation(), rest);
    }
}

TEST_F(Tweens, CurvesPassTheirPointsAndTurnsGoPastAFullCircle) {
    moveAlong(*box, {{0, 0, 0}, {1, 2, 0}, {2, 0, 0}}, 1).ease(Ease::Linear).play();
    // Two frames are half the time, where the curve meets the middle one of its three points.
    xAfter(2);
    EXPECT_LT(distance(box->localPosition(), {1, 2, 0}), 1e-4f);
    xAfter(2);
    EXPECT_EQ(box->localPosition(), (Vector3{2, 0, 0}));

    turnTo(*box, {0, 0, 720}, 1).ease(Ease::Linear).play();
    // An eighth of 720 degrees is 90. As a mere orientation 720 equals 0, and the box would not
    // turn at all.
    xAfter(1, 0.125f);
    EXPECT_NEAR(box->localAngles().z, 90, 1e-3f);
    killTweens(*box);
    turnBy(*box, {0, 0, -30}, 0.1f).play();
    xAfter(1);
    // The turn is relative to where the kill left the box: 90 - 30 = 60.
    EXPECT_NEAR(box->localAngles().z, 60, 1e-3f);
}

TEST_F(Tweens, SeriesKeepTheirTimeAcrossSteps) {
    Series series;
    // The z move takes no time, so these steps last 0.3 + 0.3 + 0.4 = 1 s.
    series.append(moveLocalAxis(*box, 2, 9, 0)).append(move(3, 0.3f)).append(move(0, 0.3f)).wait(0.4f);
    series.append(move(5, 0.5f)).join(moveLocalAxis(*box, 1, 7, 0.25f)).onComplete(count());
    EXPECT_EQ(xAfter(1), Way{0});
    series.play();
    const Way way = xAfter(5);
    // What a frame has left over goes into the next step: at 0.5 s the way back from 3 is 0.2 s
    // old, which gives 3 - 2 = 1. The joined y move starts together with the move to 5.
    const Way expected{2.5f, 1, 0, 0, 2.5f};
    // 0.3 has no exact binary form, hence the tolerance.
    for (size_t i = 0; i < way.size(); ++i) EXPECT_NEAR(way[i], expected[i], 1e-5f) << i;
    EXPECT_TRUE(series.playing());
    xAfter(1);
    EXPECT_EQ(box->localPosition(), (Vector3{5, 7, 9}));
    EXPECT_FALSE(series.playing());
    EXPECT_EQ(completed, 1);
}

TEST_F(Tweens, ASeriesLosesTheStepWhoseTargetIsNamed) {
    const Ref<SceneObject> named = Scene::create("named");
    Series series;
    series.append(move(4, 1)).play();
    // A step may be added while the series runs. killedWith puts the named object in the box'
    // place as the one whose kill ends it.
    series.append(move(8, 1).killedWith(named)).onComplete(count());
    xAfter(2);
    killTweens(*named);
    EXPECT_EQ(xAfter(3), (Way{3, 4, 5})) << "it hasn't begun";
    killTweens(*box);
    EXPECT_EQ(xAfter(1), Way{6}) << "another one speaks for it";
    killTweens(*named);
    // With its last step lost, the series still counts as completed.
    EXPECT_EQ(xAfter(3), (Way{6, 6, 6}));
    EXPECT_EQ(completed, 1);
}

TEST_F(Tweens, AKilledSeriesDropsWhatIsQueuedAndRunsLaterStepsAlone) {
    Series series;
    series.unscaled().onComplete(count());
    // The kill comes from inside a step at 0.5 s, so the queued move to 99 never shows and the
    // series' own onComplete stays silent.
    series.append(move(10, 0.5f).onComplete([&] {
        box->setLocalPosition({});
        series.kill();
    }));
    series.append(move(99, 0.5f)).play();
    EXPECT_EQ(xAfter(4), (Way{5, 0, 0, 0}));
    EXPECT_EQ(completed, 0);

    // The series can be used again after the kill and is still unscaled, since it moves at scale
    // 0. Only the step's callback counts; one left on the series would make it two.
    Time::setScale(0);
    series.append(move(4, 0.5f).onComplete(count())).play();
    EXPECT_EQ(xAfter(3), (Way{2, 4, 4}));
    EXPECT_EQ(completed, 1);
}

TEST(Eases, BeginAtZeroAndEndAtOne) {
    // Goes through the values of the enum, so a new kind is checked as soon as it is listed there.
    for (const auto& [kind, name] : valuesOf<Ease>()) {
        EXPECT_EQ(ease(kind, 0), 0) << name;
        EXPECT_EQ(ease(kind, 1), 1) << name;
        // Close to both ends the curve must be near its end value too, which rules out a jump
        // there.
        EXPECT_NEAR(ease(kind, 0.001f), 0, 0.05f) << name;
        EXPECT_NEAR(ease(kind, 0.999f), 1, 0.05f) << name;
    }
    // 1 - 0.5 * 0.5 = 0.75. The Back kinds leave the range from 0 to 1 on purpose, so callers
    // can't rely on it.
    EXPECT_FLOAT_EQ(ease(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_GT(ease(Ease::OutBack, 0.7f), 1);
    EXPECT_LT(ease(Ease::InBack, 0.3f), 0);
    EXPECT_NEAR(ease(Ease::OutBounce, 1 / 2.75f), 1, 1e-5f);
}

}  // namespace
}  // namespace Runtime
