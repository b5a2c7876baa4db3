/*
 * Spreads the followers evenly over the spline, from its start to just before its end.
 */
#include "windows/SplineChildsArrangeHelper.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/motion/Spline.h"
#include "runtime/scene/Fields.h"

namespace Korvath::GUI::Utils {

void SplineChildsArrangeHelper::describe(Runtime::Fields& fields) {
    fields.ref("spline", spline);
    fields.ref("childs", childs);
}

void SplineChildsArrangeHelper::Arrange() {
    const float length = spline->length();
    // A lone child gets a gap of 0 instead of a division by zero. Three on a length of 10 get 5
    // and stand at 0, 5 and 9.
    const float gap = childs.size() > 1 ? length / static_cast<float>(childs.size() - 1) : 0;
    for (size_t i = 0; i < childs.size(); ++i) {
        childs[i]->setPositionMode(Runtime::SplineFollower::PositionMode::WorldUnits);
        childs[i]->setPosition(std::min(gap * static_cast<float>(i), length - 1));  // the end itself is no place
    }
}

}  // namespace Korvath::GUI::Utils

template struct Runtime::Registered<Korvath::GUI::Utils::SplineChildsArrangeHelper>;
