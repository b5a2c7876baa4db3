/*
 * Shows the world of one chapter together with the player's current hero. Show leaves a single
 * world active, and the hero is refreshed both there and whenever this is enabled.
 */
#include "gui/menu/ChapterWorlds.h"

#include <algorithm>

#include "data/Progress.h"
#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "scene/hero/HeroMaker.h"

namespace Korvath::GUI::Main {

void ChapterWorlds::describe(Runtime::Fields& fields) {
    fields.ref("chapters", chapters);
    fields.ref("heroes", heroes);
}

void ChapterWorlds::Show(int32_t chapter) {
    // The chapter is held within the worlds there are: of five, chapter 8 shows the last and
    // chapter 0 the first.
    const size_t shown = std::min(static_cast<size_t>(std::max(chapter, 1)), chapters.size()) - 1;
    for (size_t i = 0; i < chapters.size(); ++i) chapters[i]->setActive(i == shown);
    ShowHero();
}

void ChapterWorlds::onEnabled() { ShowHero(); }

void ChapterWorlds::ShowHero() {
    const auto& profile = player();
    const auto hero = profile.GetCurrentHeroStructure();
    const auto* resource = profile.GetHeroResource();
    for (Runtime::SceneObject* figure : heroes->children()) {
        // Figures are matched by object name; without a hero or its resource all of them go off,
        // and none is dressed.
        figure->setActive(hero && resource && figure->name() == resource->template_);
        if (figure->activeSelf()) Game::Scene::HeroMaker::ApplyEquipment(*figure, hero, nullptr, true);
    }
}

}  // namespace Korvath::GUI::Main

template struct Runtime::Registered<Korvath::GUI::Main::ChapterWorlds>;
