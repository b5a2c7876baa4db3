#include "common/SpritesStore.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Utils {

static const Runtime::Registered<Runtime::Component(), SpritesStore> registered;

void SpritesStore::describe(Runtime::Fields& fields) { fields.value("Sprites", Sprites); }

}  // namespace Korvath::Utils
