#pragma once

#include <cstdint>
#include <vector>

#include "common/CommonCell.h"
#include "data/ProgressNames.h"
#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "windows/TweenableWindow.h"

namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::GUI::ChapterSelection {

// The light behind a chapter's picture.
struct ChapterZoneCellParams {
    int32_t chapterNumber = 0;
    Runtime::Color glowColor{1, 1, 1, 1};
    Runtime::Vector3 glowScale = Runtime::Vector3::ONE;
    Runtime::Vector3 glowPosition;
    float glowAlphaMin = 0, glowAlphaMax = 1;

    void describe(Runtime::Fields& fields);
};

// The card of a chapter, or of those that are still to come. In the middle of the carousel it is the largest.
class ChapterZoneCell : public ::Korvath::Common::CommonCell {
public:
    void Init(const Resources::SceneResource* chapter);
    void SetLock(int32_t maxChapter, int32_t maxProgress);
    void UpdateLocalization();
    int32_t ChapterNumber() const;  // −1 for those to come
    bool Locked() const;

    void describe(Runtime::Fields& fields) override;
    void onLateFrame() override;

private:
    void SetGlow();

    std::vector<ChapterZoneCellParams> zonesParams;
    Runtime::Ref<Runtime::Image> Shade, Glow, Lock;
    Runtime::Ref<Runtime::Text> chapterDescription, chapterProgress;
    Runtime::Ref<Runtime::SceneObject> voidZone;
    Runtime::Ref<Runtime::CanvasGroup> words;  // of the card in the middle alone
    const Resources::SceneResource* res = nullptr;
    float glowAlphaMin = 0;
    float glowAlphaMax = 1;
};

// Where the player picks the chapter that Play leads into.
class ChapterSelectionWindow : public Common::TweenableWindow<> {
public:
    void Init();
    void Show(int32_t further = 0);  // at the chosen chapter, or so many beyond it
    void Hide();
    void OnSelectClick();

    void OnScrolling();
    void OnSelectionChange(Runtime::SceneObject* selected);

    Utils::WindowTweenType TweenType() const override { return Utils::WindowTweenType::DownUpBounce; }
    void describe(Runtime::Fields& fields) override;

private:
    void SpawnCell(const Resources::SceneResource* chapter);
    const ChapterZoneCell& Selected() const;

    Runtime::Ref<::Korvath::Utils::ObjectPool> chapterCellsPool;
    Runtime::Ref<Runtime::SnappingView> scrollView;
    Runtime::Ref<Runtime::SceneObject> chaptersContainer;
    Runtime::Ref<Runtime::Text> chapterName, chapterRequirements;
    Runtime::Ref<Runtime::Button> selectBtn;
    Runtime::Ref<Runtime::Rectangle> header;
    std::vector<Runtime::Ref<ChapterZoneCell>> chapterCells;
    bool scrolling = false;  // the header is hidden as long
};

}  // namespace Korvath::GUI::ChapterSelection
