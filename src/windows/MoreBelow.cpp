/*
 * Sets the opacity of a shade in each late frame by how much content still lies below the view.
 */
#include "windows/MoreBelow.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/ScrollArea.h"

namespace Korvath::GUI::Common {

constexpr float FULL = 60;  // so much below makes it as dark as it gets

void MoreBelow::describe(Runtime::Fields& fields) {
    fields.ref("scroll", scroll);
    fields.ref("shade", shade);
}

void MoreBelow::onLateFrame() {
    const float room = scroll->content().height() - scroll->view().height();
    // With 200 of room and a position of 0.15, 30 lie below and the alpha is 0.5. Content shorter
    // than the view makes the room negative, hence the lower limit.
    shade->setAlpha(std::clamp(room * scroll->position().y / FULL, 0.0f, 1.0f));
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::MoreBelow>;
