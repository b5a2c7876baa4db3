#include "gui/bank/ChestStage.h"

#include "gui/bank/OpenChestWindow.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/drawing/Screen.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/Fields.h"

namespace Korvath::GUI::Bank {

static const Runtime::Registered<Runtime::Component(), ChestStage> registered;

template <auto Operation>
void ChestStage::Tell() {
    ((*window).*Operation)();
}

void ChestStage::describe(Runtime::Fields& fields) {
    fields.ref("window", window);
    fields.ref("animator", animator);
    fields.ref("camera", camera);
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
    for (Runtime::SceneObject* chest : chests->children()) chest->setActive(chest->name() == trigger);
    for (const auto& light : lights) light->tint = glow;
}

const Runtime::Picture& ChestStage::Play(const std::string& trigger) {
    // One picture for each size that the window had.
    const int width = Runtime::Screen::width(), height = Runtime::Screen::height();
    camera->picture = Runtime::format("chest {0} {1}", width, height);
    object().setActive(true);
    SetTrigger(trigger);
    return Runtime::Picture::live(camera->picture, width, height);
}

void ChestStage::SetTrigger(const std::string& trigger) { animator->setTrigger(trigger); }

}  // namespace Korvath::GUI::Bank
