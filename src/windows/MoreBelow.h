#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {

// The shade at the lower edge of a list or a long text, as long as something lies below.
class MoreBelow : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;
    void onLateFrame() override;

private:
    Runtime::Ref<Runtime::ScrollArea> scroll;
    Runtime::Ref<Runtime::Image> shade;
};

}  // namespace Korvath::GUI::Common
