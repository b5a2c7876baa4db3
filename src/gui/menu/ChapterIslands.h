#pragma once

#include <cstdint>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::ChapterSelection {

// A small island for each chapter, with its boss, which a camera shows to the screens.
class ChapterIslands : public Runtime::Component {
public:
    // Of its island, or the sprite of a chapter that has none.
    static const Runtime::Picture* PictureOf(int32_t chapter);
    // Called in each frame by whatever shows that picture, so that a camera takes it.
    static void LookAt(int32_t chapter);

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;

private:
    struct Island {
        Runtime::Ref<Runtime::SceneObject> object;
        bool seen = false;  // in the last frame

        void describe(Runtime::Fields& fields);
    };
    static Island* IslandOf(int32_t chapter);

    std::vector<Island> islands;
};

}  // namespace Korvath::GUI::ChapterSelection
