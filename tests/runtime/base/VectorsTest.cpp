/*
 * Pins down the conventions of vectors, rotations and matrices: Euler angles in degrees, the sense
 * and order of turns, and the depth range of projections. Most checks send a vector through a
 * rotation or matrix and compare the result by distance.
 */
#include "runtime/base/Vectors.h"

#include <gtest/gtest.h>

namespace Runtime {
namespace {

void expectNear(Vector3 a, Vector3 b, float tolerance = 1e-5f) {
    EXPECT_LT(distance(a, b), tolerance) << a.x << " " << a.y << " " << a.z << " instead of " << b.x << " " << b.y
                                         << " " << b.z;
}

TEST(Rotations, YawTurnsForwardToTheRight) {
    expectNear(Rotation::euler(0, 90, 0) * Vector3::FORWARD, Vector3::RIGHT);
    expectNear(Rotation::euler(90, 0, 0) * Vector3::FORWARD, -Vector3::UP);
    expectNear(Rotation::euler(0, 0, 90) * Vector3::RIGHT, Vector3::UP);
    expectNear(Rotation::euler(0, 90, 90) * Vector3::UP, Vector3::FORWARD);  // about z first, about y last
}

TEST(Rotations, AnglesReadBackFromZeroTo360) {
    const Vector3 rows[] = {{0, 0, 0}, {10, 20, 30}, {0, 270, 0}, {350, 180, 5}, {0, 0, 359}, {45, 1, 200}};
    // The comparison is by number, not by turn: 359 has to come back as 359 and not as -1.
    for (const Vector3 angles : rows) expectNear(Rotation::euler(angles).angles(), angles, 2e-3f);
    expectNear(Rotation::euler(0, -90, 0).angles(), {0, 270, 0}, 1e-3f);
    const Rotation upright = Rotation::euler(90, 40, 0);  // where yaw and roll are one
    // The angles read back need not be 90, 40, 0, so only the turn they make is compared.
    expectNear(Rotation::euler(upright.angles()) * Vector3::RIGHT, upright * Vector3::RIGHT, 1e-3f);
}

TEST(Rotations, LookAlongADirection) {
    for (const Vector3 direction : {Vector3{1, 0, 0}, Vector3{0, 0, -2}, Vector3{1, -2, 3}, Vector3{0, 1, 0}}) {
        const Rotation look = Rotation::look(direction);
        expectNear(look * Vector3::FORWARD, direction.normalized());
        // The right side stays level, even for the direction straight up, which by itself leaves
        // the roll open.
        EXPECT_NEAR((look * Vector3::RIGHT).y, 0, 1e-6f);
    }
    const Rotation before = Rotation::euler(0, 30, 0);
    EXPECT_EQ(Rotation::look({}, before), before);
}

TEST(Rotations, MixTheShortWay) {
    const Rotation a = Rotation::euler(0, 350, 0);
    const Rotation b = Rotation::euler(0, 30, 0);
    // From 350 to 30 it is 40 degrees by way of 0, so the middle is 10; the long way would give
    // 190. A share of 7 is held at 1.
    EXPECT_NEAR(slerp(a, b, 0.5f).angles().y, 10, 1e-3f);
    EXPECT_NEAR(slerp(a, b, 7).angles().y, 30, 1e-3f);
}

TEST(VectorRules, HoldAtTheirEdges) {
    EXPECT_EQ(Vector3{}.normalized(), Vector3::ZERO);
    EXPECT_TRUE((Vector3{5e-6f, 0, 0}).isZero());
    EXPECT_FLOAT_EQ(signedAngle(Vector3::RIGHT, Vector3::FORWARD), -90);
    expectNear(reflect({1, 0, -1}, {0, 0, 1}), {1, 0, 1});
    // The limit is in radians, unlike the -90 degrees above. The result keeps the first vector's
    // length of 2.
    expectNear(rotateToward({2, 0, 0}, {0, 0, 5}, PI / 4), {std::sqrt(2.0f), 0, std::sqrt(2.0f)});
    expectNear(rotateToward({2, 0, 0}, {0, 0, 5}, 3), {0, 0, 2});
    // Opposite vectors name no plane to turn in, yet the length must hold.
    EXPECT_FLOAT_EQ(rotateToward({2, 0, 0}, {-1, 0, 0}, 1).length(), 2);
    const Bounds box{{0, 0, 0}, {2, 2, 2}};
    // Boxes 2 wide and 2 apart share just a face, which counts as meeting.
    EXPECT_TRUE(box.intersects({{2, 0, 0}, {2, 2, 2}}));
    EXPECT_FALSE(box.intersects({{2.01f, 0, 0}, {2, 2, 2}}));
}

TEST(Matrices, InvertAndProject) {
    const Matrix4 place = Matrix4::place({1, 2, 3}, Rotation::euler(10, 20, 30), {2, 3, 4});
    expectNear(place.inverse().point(place.point({5, 6, 7})), {5, 6, 7}, 1e-4f);
    const Matrix4 view = Matrix4::perspective(90, 0.5f, 1, 100);
    expectNear(view.point({0, 0, 1}), {0, 0, -1});
    // At 90 degrees the view is as high to each side as it is deep, 100 at depth 100, and half as
    // wide. Depth runs from -1 at the near plane to 1 at the far one.
    expectNear(view.point({50, 100, 100}), {1, 1, 1}, 1e-4f);
    expectNear(Matrix4::orthographic(4, 2, 0, 10).point({4, -2, 10}), {1, -1, 1});
}

}  // namespace
}  // namespace Runtime
