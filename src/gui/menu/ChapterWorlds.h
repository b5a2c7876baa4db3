#pragma once

#include <cstdint>
#include <vector>

#include "runtime/scene/Component.h"

namespace Korvath::GUI::Main {

// What stands behind the map: a piece of the chosen chapter's arena, its boss, and the player's hero in front.
class ChapterWorlds : public Runtime::Component {
public:
    void Show(int32_t chapter);  // the last one stands for those beyond
    void ShowHero();

    void describe(Runtime::Fields& fields) override;
    void onEnabled() override;

private:
    std::vector<Runtime::Ref<Runtime::SceneObject>> chapters;
    Runtime::Ref<Runtime::SceneObject> heroes;  // one figure for each, named like his template
};

}  // namespace Korvath::GUI::Main
