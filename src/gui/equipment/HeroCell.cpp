/*
 * Shows one hero in a choice and reports when it becomes selected. SetHero has to come first,
 * since SetSelected reads the stored hero and calls the stored action. SetBlocked belongs before
 * SetSelected, because a blocked cell refuses selection but blocking doesn't undo one already
 * made.
 */
#include "gui/equipment/HeroCell.h"

#include <string>
#include <utility>

#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Localisation.h"

namespace Korvath::GUI::Equipment {

using Runtime::Localisation::translate;

void HeroCell::describe(Runtime::Fields& fields) {
    CommonCell::describe(fields);
    fields.ref("body", body);
    fields.ref("typeIcon", typeIcon);
    fields.ref("lockIcon", lockIcon);
    fields.ref("selectedIcon", selectedIcon);
    fields.ref("defaultFrame", defaultFrame);
    fields.optional("selectedFrame", selectedFrame);
}

void HeroCell::SetHero(const HeroResource& hero, Runtime::Action<const HeroResource&> onSelect,
                       std::string_view portraitSuffix) {
    heroRes = &hero;
    selectHero = std::move(onSelect);
    typeIcon->setPicture(resources().GetSprite(std::string(Runtime::nameOf(hero.attackType)) + "Icon"));
    Icon->setPicture(resources().GetSprite(hero.name + "Portrait" + std::string(portraitSuffix)));
    Label->setText(translate(hero.nameKey));
}

void HeroCell::SetBlocked(bool blocked) {
    isBlocked = blocked;
    lockIcon->setEnabled(blocked);
    typeIcon->setEnabled(!blocked);
    Label->setEnabled(!blocked);
}

void HeroCell::SetSelected(bool selected) {
    Label->setText(translate(heroRes->nameKey));
    isSelected = selected && !isBlocked;
    selectedIcon->setEnabled(isSelected);
    if (selectedFrame) selectedFrame->setEnabled(isSelected);
    // Without a selectedFrame in the scene the default frame stays on even while selected, so the
    // cell keeps a frame.
    defaultFrame->setEnabled(!isSelected || !selectedFrame);
    // Runs on each call that ends in selection, even if the cell was selected before, so the
    // receiver must cope with repeats.
    if (isSelected) selectHero(*heroRes);
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::HeroCell>;
