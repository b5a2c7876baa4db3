/*
 * Turns a test group into text and back. No group is written as empty text and Idle, whose names
 * are both empty, as the bare delimiter, so that the two stay distinct when they are read again.
 */
#include "data/ABTestGroup.h"

#include "common/MobileLogger.h"
#include "runtime/base/Text.h"

namespace Korvath::Resources {

const Shared<const ABTestGroup> ABTestGroup::Idle = std::make_shared<const ABTestGroup>("", "");

bool ABTestGroup::IsTestName(std::string_view other) const { return Runtime::equalsCaseBlind(testName, other); }

Text ABTestGroup::SerializeToString(const Shared<const ABTestGroup>& group) {
    return group ? Text(group->SerializeToString()) : Text();
}

Shared<const ABTestGroup> ABTestGroup::RestoreFromString(const Text& text) {
    if (text.empty()) return nullptr;
    // Has to come before the split: a bare delimiter leaves no pieces and would end in the
    // warning.
    if (text == DELIMITER) return Idle;
    auto pieces = Runtime::split(text, DELIMITER);
    std::erase(pieces, "");  // blanks belong to the names
    // "a.b" gives two names; "a" and "a.b.c" fall through to the warning.
    if (pieces.size() == 2) return std::make_shared<const ABTestGroup>(std::string(pieces[0]), std::string(pieces[1]));
    Quorvane::Logging::MobileLogger::logWarning("ABTestGroup.RestoreFromString: invalid compound name '" + text + "'",
                                                true);
    return nullptr;
}

}  // namespace Korvath::Resources
