#include "gui/battle/TrainerEventPopup.h"

#include <utility>

#include "common/Actions.h"
#include "game/run/EventsController.h"
#include "gui/battle/AbilityCell.h"
#include "gui/framework/WindowTweenHelper.h"
#include "runtime/base/Factory.h"
#include "runtime/sound/Audio.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Event {

using Utils::WindowTweenType;

static const Runtime::Registered<Runtime::Component(), TrainerEventPopup> registered;

void TrainerEventPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("AbilityCell", AbilityCell);
    fields.call("Hide", &TrainerEventPopup::Hide);
}

void TrainerEventPopup::Init() {
    GamePausingUIWindow::Init();
    AbilityCell->SetOnClickListener({this, &TrainerEventPopup::OnAbilitySelected});
}

void TrainerEventPopup::Show(AbilityType ability, Runtime::Action<AbilityType> selected) {
    onSelected = std::move(selected);
    Runtime::Audio::play("NpcWindow");
    Utils::WindowTweenHelper::ReOpen(*this, WindowTweenType::ScaleBounce);
    isSelected = false;
    AbilityCell->SetInteractable(false);
    AbilityCell->SetAbility(ability);
    GamePausingUIWindow::Show();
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
