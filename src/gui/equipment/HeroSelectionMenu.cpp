/*
 * Runs the window in which a hero is previewed and chosen. Show fills the cells from HEROES,
 * selects a hero and wakes the figures. A tap on a cell goes through SelectHero, which moves
 * selectedHero and with it the attack type, the figure and the marks on the cells. The profile
 * stays untouched until OnSubmitClick writes selectedHero into it and then closes by the same path
 * as the close button.
 */
#include "gui/equipment/HeroSelectionMenu.h"

#include <algorithm>
#include <string>
#include <utility>

#include "common/Wait.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/dao/UserProfileDao.h"
#include "gui/Shortcuts.h"
#include "gui/equipment/EquipmentMenu.h"
#include "gui/equipment/HeroCell.h"
#include "gui/equipment/MenuViews.h"
#include "gui/menu/MainMenu.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Factory.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Localisation.h"
#include "scene/hero/HeroMaker.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Equipment {

void HeroSelectionMenu::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("renderCameraRoot", renderCameraRoot);
    fields.ref("heroViews", heroViews);
    fields.ref("attackType", attackType);
    fields.ref("attackTypeIcon", attackTypeIcon);
    fields.ref("cells", cells);
    fields.call("OnSubmitClick", &HeroSelectionMenu::OnSubmitClick);
    fields.call("OnCloseClick", &HeroSelectionMenu::OnCloseClick);
}

void HeroSelectionMenu::Show(Runtime::Action<> callback) {
    onHide = std::move(callback);
    // The shorter list sets the limit: with three cells and two HEROES, two cells are filled and
    // the third stays as it was.
    const size_t count = std::min(cells.size(), HEROES.size());
    std::vector<const HeroResource*> heroes;
    for (size_t i = 0; i < count; ++i) {
        const HeroResource& hero = *heroes.emplace_back(resources().GetHeroResource(HEROES[i].heroId));
        HeroCell& cell = *cells[i];
        cell.SetHero(hero, {}, "Big");
        cell.Icon->useNativeSize();
        cell.object().setActive(true);
        // The capture binds to the resource that the reference names, not to a local of the loop,
        // so the listener stays valid for as long as the resource lives.
        cell.SetListener({this, [this, &hero] { SelectHero(hero); }});
    }
    // The first hero is the fallback. If the current hero has a cell as well, the second call
    // replaces the choice.
    SelectHero(*heroes.front());
    const int32_t current = player().GetCurrentHeroId();
    const auto own = std::ranges::find(heroes, current, &HeroResource::id);
    if (own != heroes.end()) SelectHero(**own);
    object().setActive(true);
    Runtime::Audio::play("WindowOpen");
    const auto wakeFigures = [this] {
        // The window may have been hidden again before the next frame comes; the camera root then
        // has to stay off.
        if (object().activeSelf()) renderCameraRoot->setActive(true);
    };
    ::Korvath::Utils::Wait::ForNextFrame({this, wakeFigures});
}

void HeroSelectionMenu::SelectHero(const HeroResource& hero) {
    Runtime::Audio::play("Click");
    selectedHero = &hero;
    // The enum's name forms both keys: a value named X looks up the sprite "XIcon" and the text
    // "XType", so renaming a value breaks both.
    const std::string type(Runtime::nameOf(hero.attackType));
    attackTypeIcon->setPicture(resources().GetSprite(type + "Icon"));
    attackType->setText(Runtime::Localisation::translate(type + "Type"));
    UpdatePreview();
    // Cells are matched by address, so the hero passed in must be the same resource object that
    // the cell was given, not a copy.
    for (const auto& cell : cells) cell->SetSelected(cell->HeroRes() == &hero);
}

void HeroSelectionMenu::UpdatePreview() {
    renderCameraRoot->setActive(true);
    // A hero without an entry in HEROES still has his figure shown, but nothing is put on it.
    const auto worn = std::ranges::find(HEROES, selectedHero->id, &HeroMenuViewParams::heroId);
    for (const auto& view : heroViews) {
        view->object().setActive(view->heroId == selectedHero->id);
        if (view->heroId == selectedHero->id && worn != HEROES.end())
            Game::Scene::HeroMaker::ApplyEquipment(view->object(), static_cast<int16_t>(worn->setId),
                                                   std::string(worn->weaponName), nullptr, false);
    }
}

void HeroSelectionMenu::OnSubmitClick() {
    // The choice is stored before closing, because Hide updates the equipment menu, which should
    // find the new hero in the profile.
    player().SetCurrentHero(selectedHero->id);
    GameRegister::Get<Dao::UserProfileDao>()->Persist();
    Runtime::Audio::play("Click");
    OnCloseClick();
}

void HeroSelectionMenu::OnCloseClick() {
    Hide();
    menu().IgnoreTouches();  // a second tap would open the item behind
}

void HeroSelectionMenu::Hide() {
    renderCameraRoot->setActive(false);
    menu().equipmentMenu->UpdateMenu();
    Runtime::Audio::play("WindowClose");
    object().setActive(false);
    onHide();
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::HeroSelectionMenu>;
