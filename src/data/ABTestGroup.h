#pragma once

#include <string>
#include <string_view>

#include "protocol/Values.h"

namespace Korvath::Resources {

// The group of a test that the player belongs to, or Idle for nobody's group.
class ABTestGroup {
public:
    static constexpr std::string_view DELIMITER = ".";
    static const Shared<const ABTestGroup> Idle;

    ABTestGroup(std::string testName, std::string name) : testName(std::move(testName)), name(std::move(name)) {}

    bool IsIdle() const { return testName.empty(); }
    bool IsTestName(std::string_view other) const;
    std::string SerializeToString() const { return testName + std::string(DELIMITER) + name; }
    std::string ToString() const { return SerializeToString(); }
    friend bool operator==(const ABTestGroup&, const ABTestGroup&) = default;

    static bool isPresent(const Shared<const ABTestGroup>& group) { return group && !group->IsIdle(); }
    static Text SerializeToString(const Shared<const ABTestGroup>& group);
    // "test.group"; what isn't of this form gives no group and a warning.
    static Shared<const ABTestGroup> RestoreFromString(const Text& text);

    const std::string testName;
    const std::string name;
};

}  // namespace Korvath::Resources

template <>
struct std::hash<Korvath::Resources::ABTestGroup> {
    size_t operator()(const Korvath::Resources::ABTestGroup& group) const {
        return std::hash<std::string>()(group.testName) * 397 ^ std::hash<std::string>()(group.name);
    }
};
