#include "gui/menu/EnergyPurchaseBox.h"

#include "data/Products.h"
#include "data/ResourceManager.h"
#include "features/economy/EnergyController.h"
#include "gui/framework/AppMenu.h"
#include "gui/framework/WindowTweenHelper.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/TopMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Main {

using Utils::WindowTweenType;

static const Runtime::Registered<Runtime::Component(), EnergyPurchaseBox> registered;

constexpr const char* PRODUCT = "energy.20";

void EnergyPurchaseBox::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("buyEnergyBtn", buyEnergyBtn);
    fields.ref("buyEnergyCreditsPrice", buyEnergyCreditsPrice);
    fields.call("Close", &EnergyPurchaseBox::Close);
}

void EnergyPurchaseBox::Show() {
    Runtime::Audio::play("WindowOpen");
    buyEnergyBtn->setHandler({this, &EnergyPurchaseBox::OnBuyEnergyBtnClick});
    Utils::WindowTweenHelper::ReOpen(*this, WindowTweenType::ScaleBounce);
    using Generated::Korvath::Common::WithdrawKindEnum;
    if (const auto product = GameRegister::Get<Resources::ResourceManager>()->GetPaymentResource(PRODUCT))
        buyEnergyCreditsPrice->setText("x" + std::to_string(Bank::GetPriceByKind(product, WithdrawKindEnum::CREDITS)));
}

void EnergyPurchaseBox::OnBuyEnergyBtnClick() {
    const auto bought = [](const auto&, const auto&) {
        GameRegister::Get<AppMenu>()->mainMenu->topMenu->UpdateAllParameters(true, true);
    };
    GameRegister::Get<Network::Controllers::EnergyController>()->BuyEnergyByCredits(bought);
    Close();
}

void EnergyPurchaseBox::Close() {
    Utils::WindowTweenHelper::Hide(*this, WindowTweenType::ScaleBounce);
    Runtime::Audio::play("WindowClose");
}

}  // namespace Korvath::GUI::Main
