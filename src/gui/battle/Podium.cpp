/*
 * Stages the hero behind the results: a camera draws him into a picture of the screen's size, and
 * an image displays it. Show fits that picture, wakes the object and leaves active only the figure
 * named like the hero's template, equipped and set proud or not. FitScreen also runs when the
 * screen is resized.
 */
#include "gui/battle/Podium.h"

#include "data/Progress.h"
#include "runtime/base/Factory.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Screen.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"
#include "scene/hero/HeroMaker.h"

namespace Korvath::GUI::Scene {

void Podium::describe(Runtime::Fields& fields) {
    fields.ref("camera", camera);
    fields.ref("view", view);
    fields.ref("heroes", heroes);
    fields.ref("confetti", confetti);
}

void Podium::onCreated() { Runtime::Screen::resized().add({this, &Podium::FitScreen}); }

void Podium::FitScreen() {
    view->setPicture(&Runtime::Picture::live(camera->picture, Runtime::Screen::width(), Runtime::Screen::height()));
}

void Podium::Show(const Model::HeroStructureEx::Hero& hero, bool proud) {
    FitScreen();
    object().setActive(true);
    confetti->setActive(proud);
    const auto* resource = Model::HeroStructureEx::GetHeroResource(hero);
    for (Runtime::SceneObject* figure : heroes->children()) {
        // A hero without a resource matches no figure: all are switched off, and the stage stays
        // empty but for the confetti.
        figure->setActive(resource && figure->name() == resource->template_);
        if (!figure->activeSelf()) continue;
        Game::Scene::HeroMaker::ApplyEquipment(*figure, hero, nullptr, true);
        figure->below<Runtime::Animator>()->setBool("Proud", proud);
    }
}

void Podium::Hide() { object().setActive(false); }

}  // namespace Korvath::GUI::Scene

template struct Runtime::Registered<Korvath::GUI::Scene::Podium>;
