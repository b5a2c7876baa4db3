#pragma once

#include <cstdint>
#include <optional>

#include "runtime/base/Names.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Scene {

// The small bar over a creature. What it loses lingers for a moment.
class HealthBar : public Runtime::Component {
public:
    void Init(int32_t maxHp) { Init(maxHp, maxHp); }
    void Init(int32_t maxHp, int32_t curHp);
    void Change(int32_t delta, bool instant);
    void RestoreHp() { Change(maxValue - curValue, true); }
    void Reset();  // shows a full bar, whatever its values

    void describe(Runtime::Fields& fields) override;
    void onStarted() override;

private:
    void ShowText();

    Runtime::Ref<Runtime::Image> progressbar;
    Runtime::Ref<Runtime::Image> tweenProgress;  // follows the other one
    Runtime::Ref<Runtime::Text> hpText;
    float internalProgressWidth = 170;
    int32_t maxValue = 0;
    int32_t curValue = 0;
    std::optional<Runtime::Tween> following;
};

}  // namespace Korvath::GUI::Scene
