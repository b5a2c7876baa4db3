#include "gui/battle/Podium.h"

#include "data/Progress.h"
#include "runtime/base/Factory.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/Fields.h"
#include "scene/hero/HeroMaker.h"

namespace Korvath::GUI::Scene {

static const Runtime::Registered<Runtime::Component(), Podium> registered;

void Podium::describe(Runtime::Fields& fields) {
    fields.ref("heroes", heroes);
    fields.ref("confetti", confetti);
}

void Podium::Show(const Model::HeroStructureEx::Hero& hero, bool proud) {
    object().setActive(true);
    confetti->setActive(proud);
    const auto* resource = Model::HeroStructureEx::GetHeroResource(hero);
    for (Runtime::SceneObject* figure : heroes->children()) {
        figure->setActive(resource && figure->name() == resource->template_);
        if (!figure->activeSelf()) continue;
        Game::Scene::HeroMaker::ApplyEquipment(*figure, hero, nullptr, true);
        figure->below<Runtime::Animator>()->setBool("Proud", proud);
    }
}

void Podium::Hide() { object().setActive(false); }

}  // namespace Korvath::GUI::Scene
