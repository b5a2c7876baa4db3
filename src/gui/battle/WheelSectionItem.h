#pragma once

#include "data/Progress.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Event::FortuneWheel {

// One of a wheel's six rewards.
class WheelSectionItem : public Runtime::Component {
public:
    using Reward = Shared<Resources::FortuneWheelResource>;

    void Init(Runtime::Action<const Reward&> onStopCallback, Reward rewardItem);
    void SetReward(const Resources::FortuneWheelResource& reward);
    void SetSelected();  // the wheel has stopped here
    void PlaySoundOnSelected() const;
    const Resources::FortuneWheelResource& Resource() const { return *res; }

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;

private:
    static constexpr float SELECTED_CALLBACK_DELAY = 1.0f;
    static constexpr float NEVER = -1;

    void ShowCheck();

    Runtime::Ref<Runtime::SceneObject> skillContainer, itemContainer, selectedIcon;
    Runtime::Ref<Runtime::Image> skillIcon, itemIcon;
    Runtime::Ref<Runtime::Text> itemCount;
    Runtime::Ref<Runtime::SceneObject> rewardContainer;  // the one in use
    Runtime::Action<const Reward&> callback;
    Reward res;
    float callbackTime = NEVER;  // in real time: the stage is paused
};

}  // namespace Korvath::GUI::Event::FortuneWheel
