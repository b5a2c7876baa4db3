/*
 * Binds the hero id and the pet type of the figures to named fields, the pet's under "family"
 * rather than the member's own name.
 */
#include "gui/equipment/MenuViews.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

namespace Korvath::GUI::Equipment {

void HeroEquipmentMenuView::describe(Runtime::Fields& fields) { fields.value("heroId", heroId); }
void PetEquipmentMenuView::describe(Runtime::Fields& fields) { fields.value("family", type); }

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::HeroEquipmentMenuView>;
template struct Runtime::Registered<Korvath::GUI::Equipment::PetEquipmentMenuView>;
