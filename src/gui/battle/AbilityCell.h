#pragma once

#include "common/CommonCell.h"
#include "data/EnumsNames.h"
#include "data/ProgressNames.h"
#include "runtime/widgets/Pointer.h"

namespace Korvath::GUI::Ability {

// An ability with its picture, name and what it does. It can be picked once, while it is interactable.
class AbilityCell : public ::Korvath::Common::CommonCell, public Runtime::ClickHandler {
public:
    using AbilityType = Model::Abilities::AbilityType;

    void SetAbility(AbilityType type);
    void SetOnClickListener(Runtime::Action<AbilityType> listener) { onClick = std::move(listener); }
    void SetInteractable(bool value);
    void Pick();  // as a finger would
    const Resources::AbilityResource* Resource() const { return res; }

    void describe(Runtime::Fields& fields) override;
    void onPointerClick(Runtime::Pointer&) override { Pick(); }
    Runtime::Rest rest() const override { return Runtime::Rest::Glance; }

private:
    Runtime::Ref<Runtime::Image> Frame;  // takes the taps
    Runtime::Ref<Runtime::Image> SelectedFrame;
    Runtime::Ref<Runtime::Text> Description;
    Runtime::Action<AbilityType> onClick;
    bool interactable = false;
    const Resources::AbilityResource* res = nullptr;
};

}  // namespace Korvath::GUI::Ability
