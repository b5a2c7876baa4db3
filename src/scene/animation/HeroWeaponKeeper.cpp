/*
 * Shows one weapon model out of a list and hides the others. Both ways to select end in the one by
 * index, which sets selected and selectedWeapon together; showing, hiding and colouring then act
 * on that weapon alone.
 */
#include "scene/animation/HeroWeaponKeeper.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "scene/animation/WeaponMaterialKeeper.h"

namespace Client::Animation {

void HeroWeaponKeeper::describe(Runtime::Fields& fields) {
    fields.optional("weapons", weapons);
    fields.value("selected", selected);
}

void HeroWeaponKeeper::Select(const std::string& name) {
    std::string key = Runtime::toLower(name);
    // Only the wanted name loses its underscores, so a model whose own name has one is never
    // found.
    std::erase(key, '_');
    const auto found = std::find_if(weapons.begin(), weapons.end(), [&key](const auto& weapon) {
        return weapon && Runtime::toLower(weapon->name()) == key;
    });
    Select(found == weapons.end() ? -1 : static_cast<int>(found - weapons.begin()));
}

void HeroWeaponKeeper::Select(int index) {
    // Whatever lies outside the list becomes -1: with three weapons 0 to 2 are kept, while 3 and
    // -5 empty the hand.
    selected = index >= 0 && index < static_cast<int>(weapons.size()) ? index : -1;
    selectedWeapon = selected < 0 ? nullptr : weapons[static_cast<size_t>(selected)];
    for (const auto& weapon : weapons)
        if (weapon) weapon->setActive(weapon == selectedWeapon);
}

void HeroWeaponKeeper::ShowWeapon() {
    if (selectedWeapon) selectedWeapon->setActive(true);
}

void HeroWeaponKeeper::HideWeapon() {
    if (selectedWeapon) selectedWeapon->setActive(false);
}

void HeroWeaponKeeper::SetWeaponMaterial(const std::string& name) {
    // The material belongs to the model selected now; one selected later keeps its own.
    auto* keeper = selectedWeapon ? selectedWeapon->get<::Korvath::Animation::WeaponMaterialKeeper>() : nullptr;
    if (keeper) keeper->SetMaterial(name);
}

}  // namespace Client::Animation

template struct Runtime::Registered<Client::Animation::HeroWeaponKeeper>;
