#pragma once

#include "runtime/scene/Component.h"

namespace Korvath::GUI::Main {

// Leads to the prompt that gives crystals for rating the game.
class RateAppRewardButton : public Runtime::Component {
public:
    void SetVisible(bool value);  // never without a store page
    void OnClick();

    void describe(Runtime::Fields& fields) override;
};

}  // namespace Korvath::GUI::Main
