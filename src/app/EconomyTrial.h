#pragma once

#include <string>

#include "runtime/scene/Component.h"

namespace Runtime {
class SceneObject;
class Text;
}  // namespace Runtime

namespace Korvath {

// Lets developers send the requests whose own screens don't exist yet: one button for each. See docs/server.md.
class EconomyTrial : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;
    void onStarted() override;
    void onFrame() override;

private:
    Runtime::Ref<Runtime::SceneObject> buttons;
    Runtime::Ref<Runtime::Text> balance;
};

}  // namespace Korvath
