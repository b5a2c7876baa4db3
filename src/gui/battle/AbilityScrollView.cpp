/*
 * Spins a snapping strip of ability cells for a number of steps and unlocks them when it stands.
 * StartScrolling fills and locks the cells and takes the first step; each halt comes back through
 * OnChanged, which steps again or ends the spin. onFrame cuts short a spin that lasts too long, so
 * both ways lead through Stop and onSpinStop.
 */
#include "gui/battle/AbilityScrollView.h"

#include <algorithm>

#include "data/Progress.h"
#include "gui/battle/AbilityCell.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/SnappingView.h"

namespace Korvath::GUI::Ability {

void AbilityScrollView::describe(Runtime::Fields& fields) {
    fields.ref("ScrollView", ScrollView);
    fields.ref("AbilityCells", AbilityCells);
}

void AbilityScrollView::Init(const Runtime::Action<AbilityType>& selectAbility) {
    ScrollView->onStopped.add({this, &AbilityScrollView::OnChanged});
    for (const auto& cell : AbilityCells) cell->SetOnClickListener(selectAbility);
}

void AbilityScrollView::StartScrolling(int32_t repeatCount, const std::vector<AbilityType>& abilities) {
    forceStopTime = Runtime::Time::realTime() + MAX_SPIN_TIME;
    spinSound = Runtime::Audio::play("Spin");
    EnableInteraction(false);
    for (size_t i = 0; i < AbilityCells.size(); ++i) {
        // Fewer abilities than cells repeat: of three, cell 4 gets number 1. The list must not be
        // empty, as its size is the divisor.
        AbilityCells[i]->SetAbility(abilities[i % abilities.size()]);
        Runtime::Touch::renew(AbilityCells[i]->object());
    }
    ScrollView->setUp();  // a forced stop may have left it anywhere
    ScrollView->setEnabled(true);
    spinsLeft = repeatCount;
    // Set before the first step, because OnChanged ignores halts while it is false.
    spinning = true;
    ScrollView->step(-1);
}

void AbilityScrollView::OnChanged() {
    if (!spinning) return;
    // For a repeatCount of 3, one step was taken at the start and two follow here; the third halt
    // ends the spin.
    if (--spinsLeft <= 0)
        Stop();
    else
        ScrollView->step(-1);
}

void AbilityScrollView::onFrame() {
    if (spinning && Runtime::Time::realTime() >= forceStopTime) ForceStop();
}

void AbilityScrollView::ForceStop() {
    spinsLeft = 0;
    Stop();
}

void AbilityScrollView::Stop() {
    spinning = false;
    ScrollView->setEnabled(false);
    for (const auto& cell : AbilityCells) {
        Runtime::killTweens(cell->object());
        Runtime::punchPosition(cell->object(), {0, -200, 0}, 0.2f, {.vibrato = 1, .elasticity = 1}).unscaled().play();
    }
    EnableInteraction(true);
    spinSound.stop();
    Runtime::Audio::play("SpinStop");
    onSpinStop();
}

void AbilityScrollView::EnableInteraction(bool enable) {
    for (const auto& cell : AbilityCells) cell->SetInteractable(enable);
}

std::string AbilityScrollView::GetAbilitiesStr() const {
    const auto selected = std::ranges::find_if(
        AbilityCells, [&](const auto& cell) { return &cell->object() == ScrollView->selectedObject(); });
    // The selected object may belong to none of the cells.
    if (selected == AbilityCells.end()) return "";
    const size_t count = AbilityCells.size();
    const auto at = static_cast<size_t>(selected - AbilityCells.begin());
    const auto number = [&](size_t index) {
        return std::to_string(static_cast<int32_t>(AbilityCells[index % count]->Resource()->abilityType));
    };
    // The selected one, the next and the previous, wrapping round: with seven cells and the first
    // selected, 0, 1 and 6. Adding count first keeps the unsigned index from falling below zero.
    return number(at) + "," + number(at + 1) + "," + number(at + count - 1);
}

}  // namespace Korvath::GUI::Ability

template struct Runtime::Registered<Korvath::GUI::Ability::AbilityScrollView>;
