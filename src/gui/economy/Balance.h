#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {

// The coins and crystals of the account, for windows in front of a run, whose own counter they hide.
class Balance : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;
    void onFrame() override;

private:
    Runtime::Ref<Runtime::Text> coins, credits;
    Runtime::Ref<Runtime::SceneObject> runCounter;
};

}  // namespace Korvath::GUI::Common
