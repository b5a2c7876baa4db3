#pragma once

#include <array>
#include <cstdint>

#include "runtime/base/Signal.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI {
class ResourceCell;
}
namespace Korvath::GUI::Equipment {

// The six slots of the current hero.
class HeroSlotsPanel : public Runtime::Component {
public:
    using Listener = Runtime::Action<ResourceCell&>;

    void Init(Listener onCellClick);
    void UpdateSlots();
    void AnimateCell(int32_t index);          // a slot that exists bounces
    int32_t GetItemsReadyForUpgrade() const;  // of the current hero, counted from the profile

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<ResourceCell> weaponCell, ringCell, petCell, armorCell, ring2Cell, amuletCell;
    std::array<Runtime::Ref<ResourceCell>, 6> cells;  // by EquipmentType
    Listener onCellClick;
};

}  // namespace Korvath::GUI::Equipment
