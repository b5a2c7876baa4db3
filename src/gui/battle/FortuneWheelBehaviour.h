#pragma once

#include <cstdint>
#include <vector>

#include "gui/battle/WheelSectionItem.h"
#include "runtime/base/Names.h"

namespace Korvath::GUI::Event::FortuneWheel {

// A wheel of six sections. It turns in real time, since the stage is paused.
class FortuneWheelBehaviour : public Runtime::Component {
public:
    static constexpr int32_t SECTION_WIDTH_ANGLE = 60;
    static constexpr float SPINS_COUNT = 7.0f;
    static constexpr float SPINNING_DURATION = 5.0f;
    using Reward = WheelSectionItem::Reward;

    // Needs a reward for each section. The callback gets the one at which the wheel stops.
    void Init(Runtime::Action<const Reward&> onStopCallback, std::vector<Reward> rewards);
    void StartSpinning(WheelSectionItem* target);  // null: any
    const std::vector<Runtime::Ref<WheelSectionItem>>& Sections() const { return sections; }

    void describe(Runtime::Fields& fields) override;
    void onLateFrame() override;

    Runtime::Ref<Runtime::Button> startBtn;
    Runtime::Ref<Runtime::Button> secondaryBtn;  // buys a turn; not every wheel has one

private:
    Runtime::Ref<Runtime::SceneObject> wheel;
    std::vector<Runtime::Ref<WheelSectionItem>> sections;
    Runtime::Ref<WheelSectionItem> targetSection;
    bool spinning = false;
    int32_t toTick = 0;  // degrees until the next sound
    int32_t prevAngle = 0;
};

}  // namespace Korvath::GUI::Event::FortuneWheel
