#pragma once

#include <string>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Bank {

class OpenChestWindow;

// Where a chest opens: a small scene of its own. The clips of the chests call the window's operations.
class ChestStage : public Runtime::Component {
public:
    // The chest whose name the trigger bears, before it moves.
    void Prepare(const std::string& trigger, bool isEpic, Runtime::Color glow);
    void SetTrigger(const std::string& trigger);

    void describe(Runtime::Fields& fields) override;

private:
    template <auto Operation>
    void Tell();

    Runtime::Ref<OpenChestWindow> window;
    Runtime::Ref<Runtime::Animator> animator;
    Runtime::Ref<Runtime::SceneObject> GoldColoredBack, EpicColoredBack;
    Runtime::Ref<Runtime::SceneObject> chests;
    std::vector<Runtime::Ref<Runtime::Renderer>> lights;  // out of the chest, before the item
};

}  // namespace Korvath::GUI::Bank
