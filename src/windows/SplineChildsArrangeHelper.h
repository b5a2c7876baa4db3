#pragma once

#include <vector>

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Utils {

// Lays widgets out along a curve, as far from each other as it allows.
class SplineChildsArrangeHelper : public Runtime::Component {
public:
    void Arrange();

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Spline> spline;
    std::vector<Runtime::Ref<Runtime::SplineFollower>> childs;
};

}  // namespace Korvath::GUI::Utils
