/*
 * Shows a hero's name, attack type and figures in a panel, and in a popup that holds such a panel
 * and adds a description. The panel computes nothing and displays what it is given: the equipment
 * tab passes the player's own values, while the popup passes fixed ones.
 */
#include "gui/equipment/HeroInfo.h"

#include <string>

#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Factory.h"
#include "runtime/widgets/Localisation.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Equipment {

using Runtime::Localisation::translate;

void HeroInfoPanel::describe(Runtime::Fields& fields) {
    fields.ref("heroName", heroName);
    fields.ref("attack", attack);
    fields.ref("speed", speed);
    fields.ref("health", health);
    fields.ref("attackTypeIcon", attackTypeIcon);
}

void HeroInfoPanel::SetHero(const Resources::HeroResource& hero, int32_t attackValue, int32_t healthValue,
                            std::string_view speedText) {
    attack->setText(std::to_string(attackValue));
    health->setText(std::to_string(healthValue));
    speed->setText(speedText);
    // An empty text hides the parent and not just the number, so whatever else lies under that
    // parent goes with it. A later call with a text brings it back.
    speed->object().parent()->setActive(!speedText.empty());
    heroName->setText(translate(hero.nameKey));
    attackTypeIcon->setPicture(resources().GetSprite(std::string(Runtime::nameOf(hero.attackType)) + "Icon"));
}

void HeroInfoPopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("heroInfoPanel", heroInfoPanel);
    fields.ref("description", description);
    fields.call("Hide", &HeroInfoPopup::Hide);
}

// The figures are the same for every hero.
void HeroInfoPopup::Show(const Resources::HeroResource& hero) {
    // 125 is the attack and 500 the health; the empty speed makes the panel hide that entry.
    heroInfoPanel->SetHero(hero, 125, 500, {});
    description->setText(translate(hero.descriptionKey));
    Utils::WindowTweenHelper::ReOpen(*this);
}

void HeroInfoPopup::Hide() { Utils::WindowTweenHelper::Hide(*this); }

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::HeroInfoPanel>;
template struct Runtime::Registered<Korvath::GUI::Equipment::HeroInfoPopup>;
