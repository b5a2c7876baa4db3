#include "common/ObjectFollower.h"

#include "runtime/Factory.h"
#include "runtime/Fields.h"
#include "runtime/SceneObject.h"

namespace Korvath::Common {

static const Runtime::Registered<Runtime::Component(), ObjectFollower> registered;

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
