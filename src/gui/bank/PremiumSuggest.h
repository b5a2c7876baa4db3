#pragma once

#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Premium {

// Premium takes the advertisements away.
struct Status {
    bool offered, active;
};
Status GetStatus();

// A button in other popups that leads to premium, for players who can have it.
class PremiumSuggest : public Runtime::Component {
public:
    static constexpr float PUNCH_INTERVAL = 3;  // seconds of real time: it moves while the stage is paused

    // `onSubscribeActive` runs when he has it.
    void ConditionalActive(Runtime::Action<> onSubscribeActive);
    void Hide();
    void OnClick();

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;
    void onDestroyed() override;

private:
    static constexpr float NEVER = -1;

    Runtime::Ref<Runtime::Button> button;
    Runtime::Action<> onSubscribeActive;
    float lastAnimationTime = NEVER;
};

}  // namespace Korvath::GUI::Premium
