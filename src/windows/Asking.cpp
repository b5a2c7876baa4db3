/*
 * Switches off the buttons it is given and remembers those that were on, so that Settle brings
 * back just these.
 */
#include "windows/Asking.h"

#include <utility>

#include "runtime/widgets/Button.h"

namespace Korvath::GUI::Common {

Asking::Asking(std::vector<Runtime::Ref<Runtime::Control>> asked) {
    for (auto& button : asked) {
        // Keeping a button that was off already would make Settle switch it on.
        if (!button || !button->interactable()) continue;
        button->setInteractable(false);
        buttons.push_back(std::move(button));
    }
}

void Asking::Settle() {
    // The exchange empties the list, so a second Settle, such as the destructor's, does nothing.
    for (const auto& button : std::exchange(buttons, {}))
        if (button) button->setInteractable(true);
}

std::shared_ptr<Asking> SwitchOff(std::vector<Runtime::Ref<Runtime::Control>> buttons) {
    return std::make_shared<Asking>(std::move(buttons));
}

}  // namespace Korvath::GUI::Common
