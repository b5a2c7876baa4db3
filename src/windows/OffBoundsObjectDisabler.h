#pragma once

#include <optional>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {

// Hides what belongs to a page that has been scrolled out of its frame, to the left or to the right.
class OffBoundsObjectDisabler : public Runtime::Component {
public:
    void SetEnable(bool enable);

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;

private:
    void CheckVisibility();

    Runtime::Ref<Runtime::Rectangle> bounds;
    Runtime::Ref<Runtime::Rectangle> body;
    std::vector<Runtime::Ref<Runtime::SceneObject>> objToHide;
    std::optional<Runtime::Vector2> lastPos;
};

}  // namespace Korvath::GUI::Common
