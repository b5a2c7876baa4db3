/*
 * Dresses the small scene in which a chest opens and links its animation to the window. Prepare
 * chooses background, chest and light colour and should come before SetTrigger, which hands the
 * same kind of name to the animator. The calls registered in describe go through Tell to the
 * window's methods of the same names.
 */
#include "gui/bank/ChestStage.h"

#include "gui/bank/OpenChestWindow.h"
#include "runtime/base/Factory.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/Fields.h"

namespace Korvath::GUI::Bank {

// The method pointer is a template argument, so each operation gets a member function without
// parameters that fields.call can take.
template <auto Operation>
void ChestStage::Tell() {
    ((*window).*Operation)();
}

void ChestStage::describe(Runtime::Fields& fields) {
    fields.ref("window", window);
    fields.ref("animator", animator);
    fields.ref("GoldColoredBack", GoldColoredBack);
    fields.ref("EpicColoredBack", EpicColoredBack);
    fields.ref("chests", chests);
    fields.ref("lights", lights);
    fields.call("PlayChestAppear", &ChestStage::Tell<&OpenChestWindow::PlayChestAppear>);
    fields.call("PlayChestOpen", &ChestStage::Tell<&OpenChestWindow::PlayChestOpen>);
    fields.call("DropItem", &ChestStage::Tell<&OpenChestWindow::DropItem>);
    fields.call("ShowTopMenu", &ChestStage::Tell<&OpenChestWindow::ShowTopMenu>);
    fields.call("DisableAnimating", &ChestStage::Tell<&OpenChestWindow::DisableAnimating>);
}

void ChestStage::Prepare(const std::string& trigger, bool isEpic, Runtime::Color glow) {
    EpicColoredBack->setActive(isEpic);
    GoldColoredBack->setActive(!isEpic);
    // The names have to match exactly; a trigger that no child is named after leaves all the
    // chests hidden.
    for (Runtime::SceneObject* chest : chests->children()) chest->setActive(chest->name() == trigger);
    for (const auto& light : lights) light->tint = mix(glow, {1, 1, 1, 1}, 0.3f);
}

void ChestStage::SetTrigger(const std::string& trigger) { animator->setTrigger(trigger); }

}  // namespace Korvath::GUI::Bank

template struct Runtime::Registered<Korvath::GUI::Bank::ChestStage>;
