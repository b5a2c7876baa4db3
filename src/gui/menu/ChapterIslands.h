#pragma once

#include <cstdint>
#include <vector>

#include "runtime/scene/Component.h"

namespace Runtime {
class Picture;
}

namespace Korvath::GUI::ChapterSelection {

// A small island for each chapter, with its boss. A camera shows it to the screens as long as somebody looks.
class ChapterIslands : public Runtime::Component {
public:
    // The picture of a chapter: its island, or the sprite of one that has none.
    static const Runtime::Picture* PictureOf(int32_t chapter);
    static void SetSeen(int32_t chapter, bool seen);

    void describe(Runtime::Fields& fields) override;

private:
    static Runtime::SceneObject* IslandOf(int32_t chapter);

    std::vector<Runtime::Ref<Runtime::SceneObject>> islands;
};

}  // namespace Korvath::GUI::ChapterSelection
