#include "scene/makers/CreatureData.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Game::Behaviours {

static const Runtime::Registered<Runtime::Component(), CreatureData> registered;

void CreatureData::describe(Runtime::Fields& fields) { fields.value("id", id); }

}  // namespace Korvath::Game::Behaviours
