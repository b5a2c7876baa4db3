/*
 * Ties the picture list to the field name "Sprites"; the component adds no other behaviour.
 */
#include "common/SpritesStore.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

namespace Korvath::Utils {

void SpritesStore::describe(Runtime::Fields& fields) { fields.value("Sprites", Sprites); }

}  // namespace Korvath::Utils

template struct Runtime::Registered<Korvath::Utils::SpritesStore>;
