#pragma once

#include <cstdint>
#include <vector>

#include "gui/menu/MainMenuTab.h"

namespace Runtime {
class Image;
class Text;
}  // namespace Runtime
namespace Korvath::Model {
class UserProfile;
}
namespace Korvath::Resources {
class ResourceManager;
struct SceneResource;
}  // namespace Korvath::Resources

namespace Korvath::GUI::Main {

class ChapterWorlds;

// The tab with the chosen chapter, and the way into it.
class MapMenu : public MainMenuTab {
public:
    static constexpr const char* SELECTED_CHAPTER_NUMBER_PREF = "SELECTED_CHAPTER_NUMBER_PREF";
    static constexpr int32_t ENERGY_PLAY_COST = 5;

    void Init();
    void UpdateMenu();
    void SelectChapter(int32_t number);  // one beyond the player's own becomes his own
    const Resources::SceneResource& SelectedChapter() const { return *selectedChapter; }
    // A reinstalled game goes on in the chapter that the server knows.
    void RestoreChapterOnReinstall(bool force);

    void OnPlayBtnClick();
    void OnSelectChapterClick();
    void LoadTutorialIfNeeded();
    bool ShouldStartTutorial() const;
    void StartTutorial();

    void describe(Runtime::Fields& fields) override;

private:
    void LoadScene();
    void ShowGoal();
    int32_t Progress(int32_t chapter) const;

    Runtime::Ref<Runtime::Button> playBtn;
    Runtime::Ref<Runtime::Text> chapterName, curChapterProgress, goalsText;
    Runtime::Ref<Runtime::Image> progressBar;
    Runtime::Ref<ChapterWorlds> worlds;
    Model::UserProfile* profile = nullptr;
    Resources::ResourceManager* resourceManager = nullptr;
    const Resources::SceneResource* selectedChapter = nullptr;
    bool freshInstall = false;
};

}  // namespace Korvath::GUI::Main
