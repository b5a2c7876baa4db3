#pragma once

#include "runtime/base/Enum.h"
#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {

// Bounces beside something that the player shall tap.
class ArrowPointer : public Runtime::Component {
public:
    enum class Direction { Up = 0, Left = 90, Down = 180, Right = 270 };  // in degrees

    // Nothing changes while it points already.
    void Show(Runtime::SceneObject& target, Direction direction, float offsetX, float offsetY, float scale,
              bool showRing);
    void Hide();
    void Return();  // to its pool, if it came from one

    void describe(Runtime::Fields& fields) override;
    void onLateFrame() override;

private:
    void SurroundTarget();
    void Bounce(float height, float seconds);

    Runtime::Ref<Runtime::SceneObject> container;
    Runtime::Ref<Runtime::Image> arrow;
    Runtime::Ref<Runtime::SceneObject> ring;
    Runtime::Ref<Runtime::SceneObject> target;
    bool stopped = true;
    float offsetX = 0;
    float offsetY = 0;
};

}  // namespace Korvath::GUI::Common
