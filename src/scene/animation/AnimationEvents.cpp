/*
 * Publishes by name the methods that animation clips can call, and switches a referenced object on
 * or off when they do.
 */
#include "scene/animation/AnimationEvents.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

void AnimationEventHandler::describe(Runtime::Fields& fields) {
    fields.call("PlayFirstSound", &AnimationEventHandler::PlayFirstSound);
    fields.call("PlaySecondSound", &AnimationEventHandler::PlaySecondSound);
}

void ObjectToggle::describe(Runtime::Fields& fields) {
    fields.ref("target", target);
    fields.call("Disable", &ObjectToggle::Disable);
    fields.call("Enable", &ObjectToggle::Enable);
}

// Without a target this does nothing, and so does Enable, so a clip may call either on an object
// that has none.
void ObjectToggle::Disable() {
    if (target) target->setActive(false);
}

void ObjectToggle::Enable() {
    if (target) target->setActive(true);
}

template struct Runtime::Registered<AnimationEventHandler>;
template struct Runtime::Registered<ObjectToggle>;
