/*
 * Fills a cell with an ability and lets it be picked. SetAbility has to come first, since Pick
 * reads the resource stored there; SetInteractable then opens the cell, and Pick marks it and
 * passes the type to the listener.
 */
#include "gui/battle/AbilityCell.h"

#include <cstdint>

#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "runtime/base/Factory.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Localisation.h"

namespace Korvath::GUI::Ability {

void AbilityCell::describe(Runtime::Fields& fields) {
    CommonCell::describe(fields);
    fields.ref("Frame", Frame);
    fields.ref("SelectedFrame", SelectedFrame);
    fields.ref("Description", Description);
}

void AbilityCell::SetAbility(AbilityType type) {
    using Runtime::Localisation::translate;
    res = resources().GetAbility(static_cast<int32_t>(type));
    if (!res)
        throw Runtime::KeyNotFoundError("There is no ability " + std::to_string(static_cast<int32_t>(type)) + ".");
    Icon->setPicture(resources().GetSprite(res->name));
    Label->setText(translate(res->nameKey));
    Description->setText(translate(res->descriptionKey));
    SelectedFrame->object().setActive(false);
}

void AbilityCell::SetInteractable(bool value) {
    interactable = value;
    // The frame stops taking touches, while the flag also turns away a direct call of Pick.
    Frame->setCatchesTouches(value);
}

void AbilityCell::Pick() {
    if (!interactable) return;
    SelectedFrame->object().setActive(true);
    // Closed before the listener runs, so a second tap does nothing until SetInteractable opens
    // the cell again.
    interactable = false;
    Runtime::punchScale(object(), Runtime::Vector3::ONE * 0.15f, 0.1f, {.vibrato = 5, .elasticity = 0.5f})
        .unscaled()
        .play();
    onClick(res->abilityType);
    Runtime::Audio::play("SpinAbilityChoose");
}

}  // namespace Korvath::GUI::Ability

template struct Runtime::Registered<Korvath::GUI::Ability::AbilityCell>;
