/*
 * Tests a set of creature tags against single ones, and puts tags and definitions into words for
 * people to read.
 */
#include "battle/CreatureDef.h"

#include <algorithm>

namespace Korvath::Model::Agents {

bool CreatureTagExtensions::HasAnyTag(CreatureTag tag, std::span<const CreatureTag> targets) {
    // One target that fits is enough; with no targets the answer is false.
    return std::any_of(targets.begin(), targets.end(), [tag](CreatureTag target) { return HasTag(tag, target); });
}

// Tries each named tag in turn, so 5 gives fly and boss, while 0 or bits without a name give an
// empty list.
std::vector<CreatureTag> CreatureTagExtensions::ExtractAllTags(CreatureTag tag) {
    std::vector<CreatureTag> found;
    for (const auto& row : Runtime::valuesOf<CreatureTag>())
        if (HasTag(tag, row.value)) found.push_back(row.value);
    return found;
}

std::string toText(CreatureTag tags) {
    std::vector<std::string> names;
    for (const CreatureTag tag : CreatureTagExtensions::ExtractAllTags(tags)) names.emplace_back(Runtime::nameOf(tag));
    return names.empty() ? "0" : Runtime::join(", ", names);
}

std::string CreatureDef::ToString() const {
    return Runtime::format("CreatureDef#{0}{{ {1}: {2}, {3}: {4}}}", id, "prefab", templateName, "isBoss", isBoss);
}

}  // namespace Korvath::Model::Agents
