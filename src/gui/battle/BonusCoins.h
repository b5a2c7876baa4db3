#pragma once

#include <cstdint>

#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Runtime {
class Button;
class Text;
}  // namespace Runtime

namespace Korvath::GUI::Scene {

// Offers a run's coins once more, for credits, below its results.
class BonusCoins : public Runtime::Component {
public:
    // Whether there is an offer.
    bool Show(int32_t coins, Runtime::Action<int32_t> onReceived);
    void Hide();

    void OnBuyBtnClick();

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> price, creditsButtonDescription;
    Runtime::Ref<Runtime::Button> buyBtn;

    int32_t bonusCreditsPrice = 0;
    Runtime::Action<int32_t> onReceived;
};

}  // namespace Korvath::GUI::Scene
