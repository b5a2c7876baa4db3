#pragma once

#include <cstdint>
#include <vector>

#include "runtime/base/Signal.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Ability {
class AbilityCell;
}

namespace Korvath::GUI::ChapterSelection {

// Announces a chapter that a run has opened, and the abilities that first appear there.
class NewChapterUnblockedWindow : public Common::TweenableWindow<> {
public:
    void Show(int16_t sceneId, Runtime::Action<> onClose);  // an unknown scene raises
    void Hide();

    void describe(Runtime::Fields& fields) override;
    void onLateFrame() override;

private:
    void ShowAbilities(int32_t chapter);

    Runtime::Ref<Runtime::Image> chapterIcon;
    Runtime::Ref<Runtime::Text> chapterDescription, newAbilitiesText;
    std::vector<Runtime::Ref<Ability::AbilityCell>> abilityCells;
    Runtime::Action<> onClose;
    int32_t shownChapter = 0;
};

}  // namespace Korvath::GUI::ChapterSelection
