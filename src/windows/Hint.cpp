/*
 * Shows a name with its description by switching the object on and filling two texts.
 */
#include "windows/Hint.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"

namespace Korvath::GUI::Common {

void Hint::describe(Runtime::Fields& fields) {
    fields.ref("title", title);
    fields.ref("desc", desc);
}

// A call while the hint is visible replaces both texts, so no HideHint is needed in between.
void Hint::ShowHint(std::string_view name, std::string_view description) {
    object().setActive(true);
    title->setText(name);
    desc->setText(description);
}

void Hint::HideHint() { object().setActive(false); }

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::Hint>;
