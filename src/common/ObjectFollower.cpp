/*
 * Copies the target's position, but not its rotation or scale, in the late frame; without a target
 * the object stays put or, with disableIfNoTarget, is switched off.
 */
#include "common/ObjectFollower.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"

namespace Korvath::Common {

void ObjectFollower::describe(Runtime::Fields& fields) {
    fields.value("disableIfNoTarget", disableIfNoTarget);
    fields.optional("target", target);
}

void ObjectFollower::onLateFrame() {
    if (target)
        object().setPosition(target->position());
    else if (disableIfNoTarget)
        object().setActive(false);
}

}  // namespace Korvath::Common

template struct Runtime::Registered<Korvath::Common::ObjectFollower>;
