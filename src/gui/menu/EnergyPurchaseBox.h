#pragma once

#include "features/economy/ProductReceivingService.h"
#include "gui/framework/TweenableWindow.h"
#include "runtime/widgets/Pointer.h"

namespace Runtime {
class Button;
}

namespace Korvath::GUI::Main {

// Sells energy to whoever lacks it for a run.
class EnergyPurchaseBox : public Common::TweenableWindow<>, public Runtime::ClickHandler {
public:
    void Show();
    void Close();

    void describe(Runtime::Fields& fields) override;
    void onPointerClick(Runtime::Pointer&) override { Close(); }

private:
    void OnBuyEnergyBtnClick();

    Runtime::Ref<Runtime::Button> buyEnergyBtn;
    Runtime::Ref<Runtime::Text> buyEnergyCreditsPrice;
};

}  // namespace Korvath::GUI::Main
