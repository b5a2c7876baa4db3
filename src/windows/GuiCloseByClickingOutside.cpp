/*
 * Switches guiObject off at each click that this component receives, unless donNotClose is set.
 */
#include "windows/GuiCloseByClickingOutside.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

namespace Korvath::GUI::Common {

void GuiCloseByClickingOutside::describe(Runtime::Fields& fields) {
    fields.ref("guiObject", guiObject);
    fields.value("donNotClose", donNotClose);
}

void GuiCloseByClickingOutside::onPointerClick(Runtime::Pointer&) {
    // The panel is only deactivated, so it can be switched on again later.
    if (!donNotClose) guiObject->setActive(false);
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::GuiCloseByClickingOutside>;
