#pragma once

namespace Korvath::GUI::Helpers {

// Knows whether the player has followed the menu's guides. Until then nothing extra is offered to him.
class GuiInstructorController {
public:
    static constexpr const char* EQUIP_TUTORIAL_PASSED = "EQUIP_TUTORIAL_PASSED";
    static constexpr const char* TALENTS_TUTORIAL_PASSED = "TALENTS_TUTORIAL_PASSED";

    bool IsTutorialPassed() const;
};

}  // namespace Korvath::GUI::Helpers
