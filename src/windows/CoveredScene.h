#pragma once

#include <vector>

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {

// Puts a scene to sleep while something fills the whole screen before it: drawing what nobody sees takes as long.
class CoveredScene : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;
    void onLateFrame() override;

private:
    bool IsCovered() const;

    Runtime::Ref<Runtime::SceneObject> scene;
    std::vector<Runtime::Ref<Runtime::Rectangle>> covers;
};

}  // namespace Korvath::GUI::Common
