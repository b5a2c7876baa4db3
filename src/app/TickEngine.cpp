/*
 * Gives registered services a Tick per frame through a component on a scene object named "Ticker".
 * TickEngine's constructor reuses the object and the component if they exist and creates them
 * otherwise, so engines that find the same object share one list.
 */
#include "app/TickEngine.h"

#include <exception>

#include "runtime/base/Error.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Scene.h"
#include "services/DebugUtils.h"

namespace Korvath::Common {

void TickBehaviour::onFrame() {
    // Goes by index because a service may add another during its Tick, and a growing vector would
    // invalidate iterators. The newcomer is ticked in the same frame.
    for (size_t i = 0; i < ticked.size(); ++i) {
        try {
            // Thrown inside the try, so a null entry is reported like any failing service and the
            // loop goes on.
            if (!ticked[i]) throw Runtime::NullReferenceError("Somebody added a missing service to the ticks.");
            ticked[i]->Tick(Runtime::Time::delta());
        } catch (const std::exception& error) {
            Utils::DebugUtils::reportBug(error, true);
        }
    }
}

TickEngine::TickEngine() {
    Runtime::SceneObject* object = Runtime::Scene::find("Ticker");
    if (!object) object = &Runtime::Scene::create("Ticker");
    TickBehaviour* present = object->get<TickBehaviour>();
    ticker = present ? present : &object->add<TickBehaviour>();
}

}  // namespace Korvath::Common

template struct Runtime::Registered<Korvath::Common::TickBehaviour>;
