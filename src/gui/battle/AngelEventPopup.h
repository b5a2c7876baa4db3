/*
 * Offers a few abilities in a window and reports the one picked. Show arms it with a callback and
 * clears isSelected; the first pick sets the flag and uses up the callback, so one showing reports
 * at most one ability.
 */
#pragma once

#include <vector>

#include "data/EnumsNames.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "windows/GamePausingUIWindow.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Ability {
class AbilityCell;
}

namespace Korvath::GUI::Event {

// The angel gives one of a few abilities.
class AngelEventPopup : public Common::SuddenWindow<Common::GamePausingUIWindow> {
public:
    using AbilityType = Model::Abilities::AbilityType;

    void Init() override;
    void Show(const std::vector<AbilityType>& abilities, Runtime::Action<AbilityType> onSelected);
    void Hide() override;
    void OnAbilitySelected(AbilityType type);
    void ToggleCellsInteraction(bool enable);

    void describe(Runtime::Fields& fields) override;

private:
    using GamePausingUIWindow::Show;

    // Their number limits how many abilities one showing can offer.
    std::vector<Runtime::Ref<Ability::AbilityCell>> AbilityCells;
    Runtime::Ref<Runtime::Text> note;
    Runtime::Action<AbilityType> onSelected;
    bool isSelected = false;
};

}  // namespace Korvath::GUI::Event
