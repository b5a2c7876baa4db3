/*
 * Plays tweens on the x of one scene object and compares its position after each World frame with
 * values worked out by hand. The fixture empties the world, restarts the time and makes a new box,
 * so every test begins at x = 0. move() builds linear tweens, which keeps the expected numbers
 * simple; nothing moves until play() is called and a frame has passed.
 */
#include "runtime/Tween.h"

#include <gtest/gtest.h>

#include <vector>

#include "runtime/Error.h"
#include "runtime/Scene.h"
#include "runtime/Time.h"
#include "runtime/World.h"

namespace Runtime {
namespace {

class Tweens : public testing::Test {
protected:
    void SetUp() override {
        World::clear();
        Time::restart();
        box = Scene::create("box");
    }
    void TearDown() override { World::clear(); }

    // The box' x after each of the next frames.
    std::vector<float> xAfter(int frames, float seconds = 0.25f) const {
        std::vector<float> all;
        for (int i = 0; i < frames; ++i) {
            World::frame(seconds);
            all.push_back(box->localPosition().x);
        }
        return all;
    }
    Tween move(float to, float seconds) const { return moveLocalAxis(*box, 0, to, seconds).ease(Ease::Linear); }

    Ref<SceneObject> box;
};

using Way = std::vector<float>;

TEST_F(Tweens, FirstMoveInTheNextFrameAndEndExactly) {
    bool completed = false;
    move(10, 1).onComplete([&] { completed = true; }).play();
    EXPECT_EQ(box->localPosition().x, 0);
    EXPECT_EQ(xAfter(3), (Way{2.5f, 5, 7.5f}));
    EXPECT_FALSE(completed);
    // The fourth frame completes the second and lands on 10; the fifth must not carry the box
    // further.
    EXPECT_EQ(xAfter(2), (Way{10, 10}));
    EXPECT_TRUE(completed);
}

TEST_F(Tweens, StartValueIsReadWhenTheDelayIsOver) {
    move(10, 0.5f).delay(0.5f).onStart([&] { box->setLocalPosition({2, 0, 0}); }).play();
    // The delay takes two frames of 0.25 s. onStart puts the box at 2 before the start value is
    // read, so the next frame is halfway from 2 to 10, which is 6.
    EXPECT_EQ(xAfter(4), (Way{0, 2, 6, 10}));
}

TEST_F(Tweens, SeriesKeepTheirTimeAcrossSteps) {
    Series series;
    series.append(move(3, 0.3f)).append(move(0, 0.3f)).wait(0.4f).append(move(5, 0.5f));
    EXPECT_EQ(xAfter(1), Way{0});
    series.play();
    const Way way = xAfter(6);
    // Time left over from one step goes into the next. At 0.5 s the second move is 0.2 s old, so x
    // = 3 - 3 * 0.2 / 0.3 = 1. The last move begins at 1.0 s and is halfway at 1.25 s.
    const Way expected{2.5f, 1, 0, 0, 2.5f, 5};
    for (size_t i = 0; i < way.size(); ++i) EXPECT_NEAR(way[i], expected[i], 1e-5f) << i;
    EXPECT_FALSE(series.playing());
}

}  // namespace
}  // namespace Runtime
