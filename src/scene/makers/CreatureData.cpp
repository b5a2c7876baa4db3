/*
 * Exposes the creature id as the field "id" and registers the component type with the runtime.
 */
#include "scene/makers/CreatureData.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Game::Behaviours {

void CreatureData::describe(Runtime::Fields& fields) { fields.value("id", id); }

}  // namespace Korvath::Game::Behaviours

template struct Runtime::Registered<Korvath::Game::Behaviours::CreatureData>;
