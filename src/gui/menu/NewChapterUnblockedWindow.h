#pragma once

#include <cstdint>

#include "runtime/base/Signal.h"
#include "windows/TweenableWindow.h"

namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::GUI::ChapterSelection {

// Announces a chapter that a run has opened, and the abilities that first appear there.
class NewChapterUnblockedWindow : public Common::TweenableWindow<> {
public:
    void Show(int16_t sceneId, Runtime::Action<> onClose);  // an unknown scene raises
    void Hide();

    Utils::WindowTweenType TweenType() const override { return Utils::WindowTweenType::DownUpBounce; }
    void describe(Runtime::Fields& fields) override;
    void onLateFrame() override;

private:
    void ShowAbilities(int32_t chapter);

    Runtime::Ref<Runtime::Image> chapterIcon;
    Runtime::Ref<Runtime::Text> chapterDescription, newAbilitiesText;
    Runtime::Ref<Runtime::SceneObject> abilityCellsContainer;
    Runtime::Ref<::Korvath::Utils::ObjectPool> abilityCellsPool;
    Runtime::Action<> onClose;
    int32_t shownChapter = 0;
};

}  // namespace Korvath::GUI::ChapterSelection
