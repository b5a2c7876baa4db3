/*
 * Checks that children are spread evenly along a curve when they are arranged.
 */
#include "windows/SplineChildsArrangeHelper.h"

#include "../common/PlayTest.h"
#include "runtime/scene/SceneObject.h"

struct ChildrenOnASpline : PlayTest {
    ChildrenOnASpline() : PlayTest("spline") {}
};

TEST_F(ChildrenOnASpline, KeepEqualDistancesAndStayOffItsEnd) {
    probe->step();
    probe->object("Curve")->get<Korvath::GUI::Utils::SplineChildsArrangeHelper>()->Arrange();
    // Five children share a length of 100 in steps of 25, but the last is held at 99, just short
    // of the end.
    float expected[] = {0, 25, 50, 75, 99};
    for (int i = 0; i < 5; ++i) {
        const auto place = probe->object(std::string("Curve/") + "ABCDE"[i])->position();
        EXPECT_NEAR(place.x, 10, 1e-3);
        EXPECT_NEAR(place.y, expected[i], 1e-3);
    }
}
