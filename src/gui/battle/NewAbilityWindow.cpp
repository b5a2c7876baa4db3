#include "gui/battle/NewAbilityWindow.h"

#include <utility>

#include "common/Actions.h"
#include "game/run/AdventureAbilitiesController.h"
#include "gui/battle/AbilityScrollView.h"
#include "gui/framework/WindowTweenHelper.h"
#include "platform/ProfileEventService.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Ability {

using Quorvane::Common::Actions::DelayedCall;
using Utils::WindowTweenType;

constexpr const char *ABILITY_CHOICE = "AbilityChoice", *SAMPLE = "Sample", *CHOICE = "Choice";

static const Runtime::Registered<Runtime::Component(), NewAbilityWindow> registered;

void NewAbilityWindow::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("title", title);
    fields.ref("abilityScrollView", abilityScrollView);
}

void NewAbilityWindow::Init() {
    GamePausingUIWindow::Init();
    abilityScrollView->Init({this, &NewAbilityWindow::OnAbilitySelected});
    abilitiesController = GameRegister::Get<Game::Player::AdventureAbilitiesController>();
}

void NewAbilityWindow::Show(int32_t lvl, Runtime::Action<AbilityType> selected, Runtime::Action<> hidden) {
    const auto offered = abilitiesController->GetRandomCommonAbilities(BASE_SCROLL_REPEATS);
    if (offered.empty()) return DelayedCall(hidden);
    onSelected = std::move(selected);
    onHide = std::move(hidden);
    isSelected = false;
    Utils::WindowTweenHelper::ReOpen(*this, WindowTweenType::ScaleBounce);
    abilityScrollView->StartScrolling(BASE_SCROLL_REPEATS, offered);
    if (lvl > 0) title->setText(Runtime::format(Runtime::Localisation::translate("LevelInCurrentAdventure"), lvl));
    title->object().parent()->setActive(lvl > 0);
    GamePausingUIWindow::Show();
}

void NewAbilityWindow::ForceStopSpin() { abilityScrollView->ForceStop(); }

bool NewAbilityWindow::IsSpinning() const { return abilityScrollView->IsSpinning(); }

void NewAbilityWindow::OnAbilitySelected(AbilityType type) {
    if (std::exchange(isSelected, true)) return;
    abilityScrollView->EnableInteraction(false);
    abilitiesController->OnAbilitySelected(type, true);
    GameRegister::Get<Services::ProfileEventService>()->FireProfileEventAsync(
        ABILITY_CHOICE, {{SAMPLE, abilityScrollView->GetAbilitiesStr()}, {CHOICE, static_cast<int32_t>(type)}});
    DelayedCall(std::exchange(onSelected, {}), type);
    GamePausingUIWindow::Hide();
    Utils::WindowTweenHelper::Hide(*this, WindowTweenType::ScaleBounce, std::exchange(onHide, {}));
}

}  // namespace Korvath::GUI::Ability
