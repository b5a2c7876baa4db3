#include "gui/battle/TrainerEventPopup.h"

#include <utility>

#include "common/Actions.h"
#include "features/economy/Prices.h"
#include "features/economy/SpendMoneyController.h"
#include "game/run/EventsController.h"
#include "gui/battle/AbilityCell.h"
#include "gui/framework/WindowTweenHelper.h"
#include "network/NetworkMonitor.h"
#include "runtime/base/Factory.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Event {

using Utils::WindowTweenType;

static const Runtime::Registered<Runtime::Component(), TrainerEventPopup> registered;

void TrainerEventPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("AbilityCell", AbilityCell);
    fields.ref("currencyBtn", currencyBtn);
    fields.ref("currencyPrice", currencyPrice);
    fields.call("Hide", &TrainerEventPopup::Hide);
}

void TrainerEventPopup::Init() {
    GamePausingUIWindow::Init();
    currencyBtn->addHandler({this, &TrainerEventPopup::OnCurrencyBtnClick});
    AbilityCell->SetOnClickListener({this, &TrainerEventPopup::OnAbilitySelected});
}

void TrainerEventPopup::Show(AbilityType ability, Runtime::Action<AbilityType> selected) {
    onSelected = std::move(selected);
    Runtime::Audio::play("NpcWindow");
    Utils::WindowTweenHelper::ReOpen(*this, WindowTweenType::ScaleBounce,
                                     {this, [this] { currencyBtn->setInteractable(true); }});
    currencyBtn->setInteractable(false);
    isSelected = false;
    AbilityCell->SetInteractable(false);
    AbilityCell->SetAbility(ability);
    currencyPrice->setText(std::to_string(Bank::GetNpcAbilityCostInCredits()));
    RefreshButtons();
    GamePausingUIWindow::Show();
}

void TrainerEventPopup::RefreshButtons() {
    currencyBtn->object().setActive(GameRegister::Get<Network::NetworkMonitor>()->IsServerReachable());
}

void TrainerEventPopup::OnCurrencyBtnClick() {
    if (isSelected) return;
    Runtime::Audio::play("Click");
    currencyBtn->setInteractable(false);
    GameRegister::Get<Network::Controllers::SpendMoneyController>()->BuyNpcAbilityByCredits(
        {this,
         [this](const auto&, const auto&) {
             AbilityCell->SetInteractable(true);
             AbilityCell->Pick();
         }},
        {this, [this](auto) { currencyBtn->setInteractable(true); }});
}

void TrainerEventPopup::OnAbilitySelected(AbilityType type) {
    if (std::exchange(isSelected, true)) return;
    Quorvane::Common::Actions::DelayedCall(std::exchange(onSelected, {}), type);
    Hide();
}

void TrainerEventPopup::Hide() {
    Runtime::Audio::play("WindowClose");
    Utils::WindowTweenHelper::Hide(*this, WindowTweenType::ScaleBounce);
    GamePausingUIWindow::Hide();
    GameRegister::Get<Game::Player::EventsController>()->FinishEvent();
}

}  // namespace Korvath::GUI::Event
