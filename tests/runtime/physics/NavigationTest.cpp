/*
 * Puts walkers and path queries on a small walking ground and checks where they end up. The
 * fixture hangs a floor and a wall under one surface object and builds the ground from it, so a
 * test starts with the ground ready. Walkers stand beside the surface object, not below it, and
 * move as seconds() advances the world or when a test calls move(). The ground ends about 0.3
 * short of the wall and the floor's edges, which explains expected values such as -0.8 and 5.7.
 */
#include "runtime/physics/Navigation.h"

#include <gtest/gtest.h>

#include "runtime/physics/Collider.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

using namespace Runtime;

namespace {

// An arena of 10 × 12 with a wall across it that leaves a way on the right.
struct NavigationTest : testing::Test {
    SceneObject& surface = Scene::create("Surface");

    NavigationTest() {
        // The floor's top lies at y 0 and spans x -5 to 5 and z -6 to 6. The wall covers x -5 to 3
        // and z -0.5 to 0.5, so the way left open is x 3 to 5. Both must be in place before
        // build() runs.
        box("Floor", {0, -0.5f, 0}, {10, 1, 12}).walking = Walking::Ground;
        box("Wall", {-1, 0.5f, 0}, {8, 1, 1});
        Navigation::build(surface);
    }
    ~NavigationTest() override { World::clear(); }

    BoxCollider& box(const char* name, Vector3 at, Vector3 size) {
        SceneObject& made = Scene::create(name);
        made.setParent(&surface);
        made.setPosition(at);
        auto& shape = made.add<BoxCollider>();
        shape.size = size;
        return shape;
    }
    Walker& walker(Vector3 at) {
        SceneObject& made = Scene::create("Walker");
        // Without a parent, the walker outlives the surface when a test destroys that.
        made.setPosition(at);
        return made.add<Walker>();
    }
    void seconds(float count) {
        // Advances in steps of 0.02, so a count of 0.02 is exactly one frame. Longer counts add up
        // float steps and may come out one frame longer than the division suggests.
        for (float t = 0; t < count; t += 0.02f) World::frame(0.02f);
    }
};

}  // namespace

TEST_F(NavigationTest, APathGoesAroundAWall) {
    const auto path = Navigation::path({-3, 0, -3}, {-3, 0, 3});
    EXPECT_TRUE(path.complete);
    ASSERT_GE(path.corners.size(), 3u);
    EXPECT_EQ(path.corners.front(), (Vector3{-3, 0, -3}));
    EXPECT_EQ(path.corners.back(), (Vector3{-3, 0, 3}));
    // The first and last corners are the ends asked for; those between must pass the wall's end at
    // x 3 with some clearance.
    for (size_t i = 1; i + 1 < path.corners.size(); ++i) EXPECT_GT(path.corners[i].x, 3.05f);
    // z 30 lies far beyond the floor's edge at 6, so the way there can't be complete.
    EXPECT_FALSE(Navigation::path({-3, 0, -3}, {-3, 0, 30}).complete);
}

TEST_F(NavigationTest, AStraightWalkStopsShortOfTheWall) {
    const auto blocked = Navigation::cast({-3, 0, -3}, {-3, 0, 3});
    EXPECT_TRUE(blocked.blocked);
    // The wall's face is at z -0.5 and the ground stops about 0.3 before it, at -0.8. From z -3
    // that makes a walk of 2.2.
    EXPECT_NEAR(blocked.end.z, -0.8f, 0.11f);
    EXPECT_NEAR(blocked.distance, 2.2f, 0.11f);
    const auto open = Navigation::cast({-3, 0, -3}, {3, 0, -3});
    EXPECT_FALSE(open.blocked);
    EXPECT_EQ(open.end, (Vector3{3, 0, -3}));
}

TEST_F(NavigationTest, AClosedGatewayEndsTheWay) {
    SceneObject& gate = Scene::create("Gate");
    gate.setPosition({4, 0, 0});
    auto& obstacle = gate.add<Obstacle>();
    // The gate covers x 2.5 to 5.5, overlapping the wall's end and the floor's edge, so no gap is
    // left. The ground isn't built again: switching the obstacle on or off must be enough to
    // change the next path.
    obstacle.size = {3, 1, 1};
    EXPECT_FALSE(Navigation::path({-3, 0, -3}, {-3, 0, 3}).complete);
    obstacle.setEnabled(false);
    EXPECT_TRUE(Navigation::path({-3, 0, -3}, {-3, 0, 3}).complete);
}

TEST_F(NavigationTest, AWalkerArrivesAndStands) {
    Walker& walk = walker({-3, 0, -3});
    walk.speed = 5;
    walk.setDestination({-3, 0, 3});
    seconds(0.5f);
    EXPECT_NEAR(walk.velocity().length(), 5, 0.05f);
    // The way round the wall is about 15 long, 3 seconds at speed 5, so 4.5 seconds in all leave
    // time to brake and stand.
    seconds(4);
    EXPECT_LT(distance(walk.object().position(), {-3, 0, 3}), 0.01f);
    EXPECT_EQ(walk.velocity(), Vector3::ZERO);
}

TEST_F(NavigationTest, StepsSlideAlongBorders) {
    Walker& walk = walker({-3, 0, -1});
    // The whole step would end at z 1, behind the wall. The part along the wall is kept, x -3 to
    // -2, while z is held at the border near -0.8.
    walk.move({1, 0, 2});
    EXPECT_NEAR(walk.object().position().x, -2, 0.05f);
    EXPECT_NEAR(walk.object().position().z, -0.8f, 0.11f);
}

// The ground is made of polygons, and these steps end where two of them meet.
TEST_F(NavigationTest, StepsGoNoFurtherThanTheyAreLong) {
    const struct {
        Vector3 from, step;
    } CASES[]{{{3.5f, 0, 2.2f}, {0.0498087406f, 0, -0.0224611759f}},
              {{3.9f, 0, -3}, {-0.0573298931f, 0, -0.0744271278f}},
              {{4.1f, 0, -3.6f}, {-0.0497956276f, 0, -0.110001087f}}};
    for (const auto& [from, step] : CASES) {
        Walker& walk = walker(from);
        walk.move(step);
        EXPECT_LT(distance(walk.object().position(), from + step), 0.002f);
    }
}

TEST_F(NavigationTest, WhoeverIsPutOutsideComesBackWhenHisWalkerIsOn) {
    Walker& walk = walker({-3, 0, -3});
    walk.setEnabled(false);
    // A walker that is off leaves its object where it was put. Once on, it brings the object back
    // to the nearest ground, whose border is at 6 - 0.3 = 5.7.
    walk.object().setPosition({0, 0, 20});
    seconds(0.1f);
    EXPECT_EQ(walk.object().position().z, 20);
    walk.setEnabled(true);
    seconds(0.1f);
    EXPECT_NEAR(walk.object().position().z, 5.7f, 0.15f);
    EXPECT_TRUE(walk.onMesh());
}

TEST_F(NavigationTest, WithoutGroundNobodyWalks) {
    Walker& walk = walker({-3, 0, -3});
    walk.setDestination({3, 0, -3});
    seconds(0.1f);
    EXPECT_GT(walk.velocity().length(), 0);
    // The ground goes with its surface while the walker is on its way, so it must stop where it
    // stands, and path queries must answer instead of failing.
    surface.destroy();
    const Vector3 place = walk.object().position();
    seconds(0.1f);
    EXPECT_EQ(walk.velocity(), Vector3::ZERO);
    EXPECT_EQ(walk.object().position(), place);
    EXPECT_FALSE(walk.onMesh());
    EXPECT_FALSE(walk.pathTo({}).complete);
}

TEST_F(NavigationTest, WalkersKeepApart) {
    Walker& a = walker({0, 0, -3});
    Walker& b = walker({0.1f, 0, -3});
    seconds(0.5f);
    EXPECT_GE(distance(a.object().position(), b.object().position()), 0.55f);
}

TEST_F(NavigationTest, WhoeverLandsOnAnotherOneLeavesHimAlsoAtABorder) {
    // The outer places are the ground's borders, 5 - 0.3 = 4.7, where one side offers no room to
    // step aside. Earlier pairs stay in the world but are 4.7 away, too far to matter.
    for (const float x : {-4.7f, 0.0f, 4.7f}) {
        const Vector3 place{x, 0, -3};
        walker(place).avoidance = false;
        seconds(0.1f);
        const Walker& monster = walker(place);
        seconds(0.1f);
        // Measured from the spot itself, not from the first walker, so the newcomer must have made
        // the whole distance of 0.6.
        EXPECT_NEAR(distance(monster.object().position(), place), 0.6f, 0.01f) << x;
    }
}

TEST_F(NavigationTest, WhoStandsKeepsHisPlace) {
    for (const bool avoidance : {true, false}) {
        Walker& hero = walker({0, 0, -3});
        hero.avoidance = avoidance;
        seconds(0.1f);
        Walker& monster = walker({-3, 0, -3});
        monster.speed = 2;
        monster.setDestination(hero.object().position());
        seconds(3);
        EXPECT_EQ(hero.object().position(), (Vector3{0, 0, -3}));
        // 0.6 is the distance that two walkers of default size keep. The monster needs about 1.2
        // seconds for the 2.4 to there, so it has long been standing when checked.
        EXPECT_NEAR(monster.object().position().x, -0.6f, 0.05f) << "he stops at the hero";
        monster.setDestination({3, 0, -3});
        seconds(4);
        EXPECT_EQ(hero.object().position(), (Vector3{0, 0, -3}));
        EXPECT_NEAR(monster.object().position().x, 3, 0.05f) << "he goes round the hero";
        // Both go before the next round, or the old hero would still stand on the new one's place.
        hero.object().destroy();
        monster.object().destroy();
    }
}

// Beside a hero at a border there is often less room than a monster needs.
TEST_F(NavigationTest, NobodyIsPushedToAndFroBetweenNeighbours) {
    const auto stands = [&](float x, float radius) {
        Walker& made = walker({x, 0, -3});
        made.avoidance = false;
        made.radius = radius;
    };
    stands(-4.7f, 0.4f);
    for (int i = 0; i < 4; ++i) stands(-4.7f, 0.24f);
    // Between the two big ones no place fits a radius of 0.24: the left one asks for x of at least
    // -4.7 + 0.64 = -4.06, the right one for at most -3.75 - 0.69 = -4.44.
    stands(-3.75f, 0.45f);
    stands(3, 0.4f);
    seconds(0.1f);
    Walker& monster = walker({-4.2f, 0, -3});
    monster.radius = 0.24f;
    monster.setDestination({-4.7f, 0, -3});
    // Gives the straight distance between start and end, so going to and fro within the time
    // wouldn't show. That is why the check for trembling asks frame by frame.
    const auto goes = [&](float time) {
        const Vector3 start = monster.object().position();
        seconds(time);
        return distance(monster.object().position(), start);
    };
    seconds(0.3f);
    for (int i = 0; i < 20; ++i) EXPECT_LT(goes(0.02f), 0.01f);

    // Without a destination, what moves the monster next is the push alone: 3 + 0.4 + 0.24 = 3.64,
    // reached in a single frame.
    monster.resetPath();
    monster.object().setPosition({3.1f, 0, -3});
    seconds(0.02f);
    EXPECT_NEAR(monster.object().position().x, 3.64f, 0.01f) << "whoever blinks to somebody is pushed away at once";

    monster.object().setPosition({-4.2f, 0, -3});
    seconds(0.3f);
    monster.setDestination({-4.2f, 0, -5});
    EXPECT_GT(goes(0.5f), 1.5f) << "he walks out";
}
