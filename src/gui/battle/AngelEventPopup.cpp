/*
 * Lets the player pick one of the offered abilities in a window that pauses the game. Show stores
 * the callback, starts the opening tween, fills the cells and writes the hero's health into the
 * note. A pick comes back through OnAbilitySelected, which passes the type on and hides the
 * window.
 */
#include "gui/battle/AngelEventPopup.h"

#include <algorithm>
#include <utility>

#include "battle/Hero.h"
#include "game/run/GameContext.h"
#include "gui/battle/AbilityCell.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Event {

void AngelEventPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("AbilityCells", AbilityCells);
    fields.ref("note", note);
}

void AngelEventPopup::Init() {
    GamePausingUIWindow::Init();
    for (const auto& cell : AbilityCells) cell->SetOnClickListener({this, &AngelEventPopup::OnAbilitySelected});
}

void AngelEventPopup::Show(const std::vector<AbilityType>& abilities, Runtime::Action<AbilityType> selected) {
    onSelected = std::move(selected);
    Utils::WindowTweenHelper::ReOpen(*this, {this, [this] { ToggleCellsInteraction(true); }}, "NpcWindow");
    // Locked until the callback of the opening tween unlocks them.
    ToggleCellsInteraction(false);
    isSelected = false;
    for (size_t i = 0; i < AbilityCells.size(); ++i) {
        // Abilities beyond the last cell are left out, and cells beyond the last ability are
        // hidden.
        if (i < abilities.size()) AbilityCells[i]->SetAbility(abilities[i]);
        AbilityCells[i]->object().setActive(i < abilities.size());
    }
    // Read without a check: the run and its hero have to exist before Show.
    const auto& health = GameRegister::Get<Game::GameContext>()->playerHero->hp;
    note->setText(Runtime::format(Runtime::Localisation::translate("AngelNote"), health.value, health.maxValue));
    GamePausingUIWindow::Show();
}

void AngelEventPopup::ToggleCellsInteraction(bool enable) {
    for (const auto& cell : AbilityCells) cell->SetInteractable(enable);
}

void AngelEventPopup::OnAbilitySelected(AbilityType type) {
    // The first pick finds false here and goes on; later ones return until the next Show.
    if (std::exchange(isSelected, true)) return;
    ToggleCellsInteraction(false);
    std::exchange(onSelected, {})(type);
    Hide();
}

void AngelEventPopup::Hide() {
    Utils::WindowTweenHelper::Hide(*this);
    GamePausingUIWindow::Hide();
}

}  // namespace Korvath::GUI::Event

template struct Runtime::Registered<Korvath::GUI::Event::AngelEventPopup>;
