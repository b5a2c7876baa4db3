/*
 * Each step starts the next: OnClick shows the video, and its success calls onSuccesAdsWatch.
 */
#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Main {

// Gives crystals for a video.
class FreeCrystalsButton : public Runtime::Component {
public:
    // Switches the parent object, not just the button.
    void SetVisible(bool value);
    void OnClick();
    void onSuccesAdsWatch();

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Image> Icon;
};

}  // namespace Korvath::GUI::Main
