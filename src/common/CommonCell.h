#pragma once

#include "runtime/base/Signal.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"

namespace Korvath::Common {

// A cell of a list: icon, label and button, each where the scene gives it.
class CommonCell : public Runtime::Component {
public:
    Runtime::Ref<Runtime::Image> Icon;
    Runtime::Ref<Runtime::Text> Label;
    Runtime::Ref<Runtime::Button> Button;

    // In place of the callback of the cell's last use.
    void SetListener(Runtime::Action<> callback);

    void describe(Runtime::Fields& fields) override;
};

}  // namespace Korvath::Common
