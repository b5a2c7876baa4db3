#pragma once

#include <cstdint>

#include "protocol/Enums.h"
#include "runtime/scene/Component.h"

// Marks of the figures that the menu shows.
namespace Korvath::GUI::Equipment {

class HeroEquipmentMenuView : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;

    int32_t heroId = 0;
};

class PetEquipmentMenuView : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;

    Korvath::Common::CurrencyType type{};  // its name is that of the family
};

}  // namespace Korvath::GUI::Equipment
