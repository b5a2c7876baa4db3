#include "gui/equipment/MenuViews.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"

namespace Korvath::GUI::Equipment {

static const Runtime::Registered<Runtime::Component(), HeroEquipmentMenuView> hero;
static const Runtime::Registered<Runtime::Component(), PetEquipmentMenuView> pet;

void HeroEquipmentMenuView::describe(Runtime::Fields& fields) { fields.value("heroId", heroId); }
void PetEquipmentMenuView::describe(Runtime::Fields& fields) { fields.value("family", type); }

}  // namespace Korvath::GUI::Equipment
