/*
 * Limits a column's measured height to maxHeight, a field that can be set with the column's own.
 */
#include "windows/ScrolledColumn.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

namespace Korvath::GUI::Common {

void ScrolledColumn::describe(Runtime::Fields& fields) {
    Column::describe(fields);
    fields.value("maxHeight", maxHeight);
}

Runtime::Vector2 ScrolledColumn::measure(const std::vector<Cell>& cells) const {
    const Runtime::Vector2 needed = Column::measure(cells);
    // Only the height is capped: content needing 1000 gets 800 by default, and 300 stays 300.
    return {needed.x, std::min(needed.y, maxHeight)};
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::ScrolledColumn>;
