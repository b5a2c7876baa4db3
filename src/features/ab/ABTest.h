#pragma once

#include <memory>
#include <string>

#include "data/ABTestGroup.h"
#include "data/ProgressNames.h"
#include "runtime/base/Date.h"
#include "runtime/scene/Component.h"

namespace Korvath::Services::AB {

enum class ABEvent { AppInit, TestChanged };

// One test of the game: what it changes for the players of each group.
class ABTest {
public:
    using Group = Shared<const Resources::ABTestGroup>;

    // The local time at which this run of the game began its tests.
    static inline Runtime::Date APP_START_TIME;
    static constexpr const char* DEFAULT_GROUP = "_default_";

    virtual ~ABTest() = default;

    virtual std::string Name() const = 0;
    // With TestChanged comes the group that the player leaves.
    virtual void HandleEvent(ABEvent event, const Group& left) = 0;
    std::string ToString() const { return Name(); }

    // It has a row, which is switched on and hasn't ended. When it begins doesn't matter.
    bool Valid() const;

    const Resources::ABTestResource* resource = nullptr;
};

// Brings a test into the scene, below the service.
class ABTestComponent : public Runtime::Component {
public:
    virtual std::unique_ptr<ABTest> GetTest() const = 0;
};

}  // namespace Korvath::Services::AB
