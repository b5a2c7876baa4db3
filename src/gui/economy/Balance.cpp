/*
 * Writes the account's coins and credits into two texts on every frame, so no caller has to report
 * a change, and keeps the optional run counter switched off while this component is enabled.
 */
#include "gui/economy/Balance.h"

#include <string>

#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"

namespace Korvath::GUI::Common {

void Balance::describe(Runtime::Fields& fields) {
    fields.ref("coins", coins);
    fields.ref("credits", credits);
    fields.optional("runCounter", runCounter);
}

void Balance::onEnabled() {
    if (runCounter) runCounter->setActive(false);
}

void Balance::onDisabled() {
    // Switches it on whatever its state was before onEnabled.
    if (runCounter) runCounter->setActive(true);
}

void Balance::onFrame() {
    coins->setText(std::to_string(player().GetCoins()));
    credits->setText(std::to_string(player().GetCredits()));
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::Balance>;
