#pragma once

#include "runtime/widgets/Layout.h"

namespace Korvath::GUI::Common {

// The view of a scroll area that takes as much height as its content needs, up to a limit.
class ScrolledColumn : public Runtime::Column {
public:
    void describe(Runtime::Fields& fields) override;

protected:
    Runtime::Vector2 measure(const std::vector<Cell>& cells) const override;

private:
    float maxHeight = 800;
};

}  // namespace Korvath::GUI::Common
